import { changedFields } from '../../core/tools/lists';

/**
 * Returns a function that adds the user's edits of a form to the stored fields, which another admin may have changed
 * since the form was opened.
 */
export function editsSince<T extends object>(opened: T) {
  const edits: Partial<T> = {};
  return (form: T, stored = opened): T => {
    // Also compare with the last attempt: it may be stored, although its response was lost.
    Object.assign(edits, changedFields({ ...opened, ...edits }, form));
    return { ...stored, ...edits };
  };
}
