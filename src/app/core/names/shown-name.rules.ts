/** The first name that is not blank and contains no email address: other users must not see addresses. */
export const shownName = (...names: readonly (string | undefined)[]): string =>
  names.map((name) => name?.trim() ?? '').find((name) => name !== '' && !/\S@\S/.test(name)) ?? '';
