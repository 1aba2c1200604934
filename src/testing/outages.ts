import { breakableLine, type Cut, type Mishap } from './slow-lines';

/** Something that an admin has entered, and is about to send. */
export interface Errand {
  readonly send: () => Promise<unknown>;
  /** Whether the dashboard says that it is done. */
  readonly isTold: () => boolean;
  /** How often it is stored. */
  readonly stored: () => Promise<number>;
  /** Whether the live lists show it: then people don't send it again. */
  readonly isShown?: () => boolean;
  /** It takes several steps, and only the last one counts. */
  readonly isLong?: boolean;
}

/** What may be stored after the first try, when the line breaks or somebody refuses, and when it is fine at once. */
const troubles = {
  'a line that is cut before, during and after it, or a refusal,': {
    before: [0],
    during: [1],
    after: [1],
    refused: [0],
  },
  'an answer that gets lost, or is the second one, on a line that is fine at once,': { unheard: [1], twice: [1] },
} satisfies Readonly<Record<string, Partial<Readonly<Record<Cut | Mishap | 'refused', readonly number[]>>>>>;
type Trouble = keyof typeof troubles;
export const allTroubles = Object.keys(troubles) as readonly Trouble[];

/** Another one for each outage of the same trouble, by the name that `expectOutlived` gives. */
export const numberOf = (name: string): number =>
  Math.max(...Object.values(troubles).map((cuts) => Object.keys(cuts).findIndex((cut) => name.endsWith(cut))));

/** Breaks the line of this device in each way, once for every errand that the answer gets. */
export function outagesOfThisDevice(trouble: Trouble) {
  // The SDK logs each lost answer.
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  const line = breakableLine();

  /** The errand is told as done only when it is, and stored once in the end. */
  return async function expectOutlived(what: string, open: (name: string) => Promise<Errand>): Promise<void> {
    for (const [cut, outcomes] of Object.entries<readonly number[]>(troubles[trouble])) {
      const name = `${what}, ${cut}`;
      const { send, isTold, isShown, stored, isLong } = await open(name);
      expect.soft(await stored(), name).toBe(0);
      line.cut(cut as Cut | Mishap);
      await send();
      line.mend();
      const found = await stored();
      expect.soft(isLong ? [0, 1] : outcomes, name).toContain(found);
      if (found === 0) expect.soft(isTold(), `${name}: told too early`).toBe(false);

      if (found > 0 && isShown) await expect.poll(isShown, { message: `${name}: shown` }).toBe(true);
      else if (!isTold()) await send();
      expect.soft(isTold() || isShown?.(), `${name}: told in the end`).toBe(true);
      expect.soft(await stored(), `${name}: stored in the end`).toBe(1);
    }
  };
}
