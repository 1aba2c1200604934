import { localKeep } from './storage';

const keepKey = 'tovalo-last-time';

function kept(): Readonly<Record<string, unknown>> {
  try {
    return JSON.parse(localKeep.read(keepKey) ?? '{}') ?? {};
  } catch {
    return {};
  }
}

/** How a page looked when it was last here, for this user: it keeps the place of what is still being read. */
export const lastTimeOf = <T>(page: string): Partial<T> | undefined => kept()[page] as Partial<T> | undefined;

export const keepForNextTime = (page: string, look: object): void =>
  localKeep.keep(keepKey, JSON.stringify({ ...kept(), [page]: look }));

/** Nothing of a user who leaves stays on the device. */
export const forgetLastTime = (): void => localKeep.keep(keepKey, undefined);
