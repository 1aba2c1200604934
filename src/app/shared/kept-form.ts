import { fitsForm, keptInput } from '../core/session/kept-input';
import { liveFormIn, type Edit } from './live-form';

/** A `liveForm` that takes longer than a minute: its edits survive a restart of the app, see `keptInput`. */
export const keptForm = <T extends object>(fields: () => T, name: () => string) =>
  liveFormIn(
    fields,
    keptInput<Edit<T>>(name, ({ after }) => fitsForm(after, fields())),
  );
