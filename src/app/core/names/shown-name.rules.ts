/**
 * What others read of a person: the first of these names that says something. An e-mail address is none, wherever it
 * stands: who doesn't know it already shall not learn it here.
 */
export const shownName = (...names: readonly (string | undefined)[]): string =>
  names.map((name) => name?.trim() ?? '').find((name) => name !== '' && !/\S@\S/.test(name)) ?? '';
