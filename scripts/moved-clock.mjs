/** Shifts the clock by `ahead` milliseconds. Browsers get this function as text, so it must not use outer variables. */
export function moveClock(ahead) {
  const Real = Date;
  const present = Real.now;
  const now = () => present() + ahead;
  // Set on the real `Date`, so that a test can mock it.
  Real.now = now;
  globalThis.Date = new Proxy(Real, {
    construct: (_, given, asked) => Reflect.construct(Real, given.length > 0 ? given : [now()], asked),
    apply: () => new Real(now()).toString(),
  });
  Real.prototype.constructor = globalThis.Date;
}

export const ahead = Number(globalThis.process?.env?.TOVALO_CLOCK_AHEAD ?? 0);

/** Applies the clock of this process to the pages of a browser context. */
export async function moveClockOf(context) {
  if (ahead) await context.addInitScript(moveClock, ahead);
}
