import { userKeep } from './storage';

const keptAs = 'looks';

const kept = (): Readonly<Record<string, unknown>> => userKeep.read(keptAs) ?? {};

/** How a page looked when it was last here, for this user: it keeps the place of what is still being read. */
export const lastTimeOf = <T>(page: string): Partial<T> | undefined => kept()[page] as Partial<T> | undefined;

export const keepForNextTime = (page: string, look: object): void => userKeep.keep(keptAs, { ...kept(), [page]: look });
