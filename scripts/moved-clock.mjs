/** Moves the present by so many milliseconds. Browsers get this function as text, so it refers to nothing outside. */
export function moveClock(ahead) {
  const Real = Date;
  const present = Real.now;
  const now = () => present() + ahead;
  // On the real object, so that a test can replace it.
  Real.now = now;
  globalThis.Date = new Proxy(Real, {
    construct: (_, given, asked) => Reflect.construct(Real, given.length > 0 ? given : [now()], asked),
    apply: () => new Real(now()).toString(),
  });
  Real.prototype.constructor = globalThis.Date;
}

export const ahead = Number(globalThis.process?.env?.TOVALO_CLOCK_AHEAD ?? 0);

/** Gives the pages of a browser context the clock of this program. */
export async function moveClockOf(context) {
  if (ahead) await context.addInitScript(moveClock, ahead);
}
