export type LightingPeriod = 'night' | 'golden-hour' | 'day';

/** The coordinates of a place, in degrees. */
interface SunLocation {
  readonly latitude: number;
  readonly longitude: number;
}

export const defaultSunLocation: SunLocation = { latitude: 39.5572, longitude: -7.8537 };

const minute = 60_000;

export function getLightingPeriod(instant: Date | string | number, location = defaultSunLocation): LightingPeriod {
  const time = new Date(instant).getTime();
  if (Number.isNaN(time)) return 'day';
  const { sunrise, sunset } = getSunTimes(time, location);
  if (time < sunrise - 30 * minute || time > sunset + 30 * minute) return 'night';
  return time >= sunset - 90 * minute ? 'golden-hour' : 'day';
}

const day = 86_400_000;
const unixEpoch = 2440588;
const j2000 = 2451545;
const radians = Math.PI / 180;
const obliquity = 23.4397 * radians;
/** The altitude of the sun at sunrise and sunset, corrected for its radius and refraction. */
const horizon = -0.833 * radians;
const transitOffset = 0.0009;

/** Sunrise and sunset on the day of `time`, by the low-precision sunrise equation. All times are in milliseconds. */
export function getSunTimes(time: number, { latitude, longitude }: SunLocation): { sunrise: number; sunset: number } {
  const west = (-longitude * radians) / (2 * Math.PI);
  const cycle = Math.round(time / day - 0.5 + unixEpoch - j2000 - transitOffset - west);
  const meanTransit = transitOffset + west + cycle;

  const anomaly = radians * (357.5291 + 0.98560028 * meanTransit);
  const centre = radians * (1.9148 * Math.sin(anomaly) + 0.02 * Math.sin(2 * anomaly) + 0.0003 * Math.sin(3 * anomaly));
  const perihelion = radians * 102.9372;
  const ecliptic = anomaly + centre + perihelion + Math.PI;
  const declination = Math.asin(Math.sin(ecliptic) * Math.sin(obliquity));

  const transit = j2000 + meanTransit + 0.0053 * Math.sin(anomaly) - 0.0069 * Math.sin(2 * ecliptic);
  const hourAngle = Math.acos(
    (Math.sin(horizon) - Math.sin(latitude * radians) * Math.sin(declination)) /
      (Math.cos(latitude * radians) * Math.cos(declination)),
  );
  const halfDay = hourAngle / (2 * Math.PI);
  return { sunrise: instantOf(transit - halfDay), sunset: instantOf(transit + halfDay) };
}

const instantOf = (julianDate: number): number => Math.trunc((julianDate + 0.5 - unixEpoch) * day);
