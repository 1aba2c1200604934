import { breakableLine, type Cut } from './slow-lines';

/** Something that an admin has entered, and is about to send. */
export interface Errand {
  readonly send: () => Promise<unknown>;
  /** Whether the dashboard says that it is done. */
  readonly isTold: () => boolean;
  /** How often it is stored. */
  readonly stored: () => Promise<number>;
  /** It takes several steps, and only the last one counts. */
  readonly isLong?: boolean;
}

/** What may be stored after the first try. */
const outages: Readonly<Record<Cut | 'refused', readonly number[]>> = {
  before: [0],
  during: [1],
  after: [1],
  refused: [0],
};

/** Another one for each outage, by the name that `expectOutlived` gives. */
export const numberOf = (name: string): number => Object.keys(outages).findIndex((cut) => name.endsWith(cut));

/** Breaks the line of this device in each way, once for every errand that the answer gets. */
export function outagesOfThisDevice() {
  // The SDK logs each lost answer.
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  const line = breakableLine();

  /** The errand is told as done only when it is, and stored once in the end. */
  return async function expectOutlived(what: string, open: (name: string) => Promise<Errand>): Promise<void> {
    for (const [cut, outcomes] of Object.entries(outages)) {
      const name = `${what}, ${cut}`;
      const { send, isTold, stored, isLong } = await open(name);
      expect.soft(await stored(), name).toBe(0);
      line.cut(cut as Cut);
      await send();
      line.mend();
      const found = await stored();
      expect.soft(isLong ? [0, 1] : outcomes, name).toContain(found);
      if (found === 0) expect.soft(isTold(), `${name}: told too early`).toBe(false);

      if (!isTold()) await send();
      expect.soft(isTold(), `${name}: told in the end`).toBe(true);
      expect.soft(await stored(), `${name}: stored in the end`).toBe(1);
    }
  };
}
