// The simulated time of tests and pictures.

/**
 * A Wednesday, 10:00 in Lisbon. The seeds contain weekly events and events "in three days", whose order depends on the
 * weekday. Later than all dates in the code, such as those of the demo leagues.
 */
export const defaultTime = '2027-05-12T09:00';

/** Environment variables that set the clock of a process and its children to a time in UTC, or to the real one (`now`). */
export function clockAt(time) {
  if (time === 'now') return {};
  const ahead = Date.parse(`${time}Z`) - Date.now();
  if (Number.isNaN(ahead)) throw new Error(`This is neither a date and time nor "now": ${time}`);
  const { NODE_OPTIONS: options = '' } = process.env;
  const preload = new URL('preload-clock.mjs', import.meta.url).href;
  return { TOVALO_CLOCK_AHEAD: String(ahead), NODE_OPTIONS: `${options} --import=${preload}`.trim() };
}
