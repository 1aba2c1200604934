/**
 * The database SDK brings a regular-expression engine for its query pipelines, 45 kB in every start of the app.
 * The app runs no pipelines, so this stands in for it.
 */
export const RE2JS = {
  compile() {
    throw new Error('Query pipelines are left out of this app.');
  },
};
