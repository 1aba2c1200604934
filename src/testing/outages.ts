import { breakableLine, type Cut, type Mishap } from './slow-lines';

/** A form that an admin has filled in and is about to submit. */
export interface Submission {
  readonly send: () => Promise<unknown>;
  /** Whether the dashboard shows a success message. */
  readonly showsSuccess: () => boolean;
  /** How many times the entry is stored. */
  readonly stored: () => Promise<number>;
  /** Whether the live lists show the entry. If they do, an admin does not submit it again. */
  readonly isShown?: () => boolean;
  /** Whether submitting takes several writes, of which only the last one stores the entry. */
  readonly isLong?: boolean;
}

/** How many copies may be stored after the first attempt, for each kind of failure. */
const troubles = {
  'a lost connection or a refusal': {
    before: [0],
    during: [1],
    after: [1],
    refused: [0],
  },
  'a lost or duplicated response': { unheard: [1], twice: [1] },
} satisfies Readonly<Record<string, Partial<Readonly<Record<Cut | Mishap | 'refused', readonly number[]>>>>>;
type Trouble = keyof typeof troubles;
export const allTroubles = Object.keys(troubles) as readonly Trouble[];

/** The index of a failure within its trouble. `name` is the one that `expectStoredOnce` passes to `open`. */
export const numberOf = (name: string): number =>
  Math.max(...Object.values(troubles).map((cuts) => Object.keys(cuts).findIndex((cut) => name.endsWith(cut))));

/** Returns a check that submits an entry once for each failure of this trouble. */
export function outagesOfThisDevice(trouble: Trouble) {
  // The SDK logs each lost response.
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  const line = breakableLine();

  /**
   * Submits an entry during each failure. Success may not be shown before the entry is stored, and in the end there
   * must be exactly one copy.
   */
  return async function expectStoredOnce(what: string, open: (name: string) => Promise<Submission>): Promise<void> {
    for (const [cut, outcomes] of Object.entries<readonly number[]>(troubles[trouble])) {
      const name = `${what}, ${cut}`;
      const { send, showsSuccess, isShown, stored, isLong } = await open(name);
      expect.soft(await stored(), name).toBe(0);
      line.cut(cut as Cut | Mishap);
      await send();
      line.mend();
      const found = await stored();
      expect.soft(isLong ? [0, 1] : outcomes, name).toContain(found);
      if (found === 0) expect.soft(showsSuccess(), `${name}: success shown too early`).toBe(false);

      if (found > 0 && isShown) await expect.poll(isShown, { message: `${name}: shown` }).toBe(true);
      else if (!showsSuccess()) await send();
      expect.soft(showsSuccess() || isShown?.(), `${name}: success shown in the end`).toBe(true);
      expect.soft(await stored(), `${name}: stored in the end`).toBe(1);
    }
  };
}
