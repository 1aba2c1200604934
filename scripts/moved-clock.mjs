/** Moves what a program takes for the present by so many milliseconds. Browsers get it as text: it needs nothing from here. */
export function moveClock(ahead) {
  const Real = Date;
  const now = () => Real.now() + ahead;
  globalThis.Date = new Proxy(Real, {
    construct: (_, given, asked) => Reflect.construct(Real, given.length > 0 ? given : [now()], asked),
    apply: () => new Real(now()).toString(),
    get: (_, name) => (name === 'now' ? now : Reflect.get(Real, name)),
  });
  Real.prototype.constructor = globalThis.Date;
}

// Every program of a run at another moment loads this file first.
const ahead = Number(globalThis.process?.env?.TOVALO_CLOCK_AHEAD ?? 0);
if (ahead) moveClock(ahead);
