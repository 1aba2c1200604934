import { defaultSunLocation, getLightingPeriod, getSunTimes } from './lighting-period.rules';

const minute = 60_000;

describe('lighting period', () => {
  it.each([
    ['Lisbon', { latitude: 38.7223, longitude: -9.1393 }, '2026-06-21T23:00Z', '05:11', '20:05'],
    ['London', { latitude: 51.5074, longitude: -0.1278 }, '2026-12-21T01:00Z', '08:04', '15:53'],
  ])('calculates sunrise and sunset in %s', (_city, location, instant, sunrise, sunset) => {
    const sun = getSunTimes(Date.parse(instant), location);
    const published = (time: string) => Date.parse(`${instant.slice(0, 10)}T${time}Z`);
    expect(Math.abs(sun.sunrise - published(sunrise))).toBeLessThan(3 * minute);
    expect(Math.abs(sun.sunset - published(sunset))).toBeLessThan(3 * minute);
  });

  it('starts the golden hour 90 minutes before sunset, and the night 30 minutes after it', () => {
    const { sunrise, sunset } = getSunTimes(Date.parse('2026-06-21T12:00:00Z'), defaultSunLocation);
    const periods = [
      sunrise - 30 * minute - 1,
      sunrise - 30 * minute,
      sunset - 90 * minute - 1,
      sunset - 90 * minute,
      sunset + 30 * minute,
      sunset + 30 * minute + 1,
    ].map((time) => getLightingPeriod(time));
    expect(periods).toEqual(['night', 'day', 'day', 'golden-hour', 'golden-hour', 'night']);
  });

  it('treats an invalid time as day', () => {
    expect(getLightingPeriod('amanhã')).toBe('day');
  });
});
