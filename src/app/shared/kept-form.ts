import { untracked } from '@angular/core';

import { fitsForm, keptInput } from '../core/session/kept-input';
import { lastingEffect } from '../core/tools/lasting-effect';
import { liveFormIn, type Edit } from './live-form';

/**
 * A `liveForm` that takes longer than a minute: its edits survive a restart of the app, see `keptInput`. An edit ends
 * once the record has it. Pass `isLoaded` if `fields` returns defaults before the record is loaded.
 */
export function keptForm<T extends object>(fields: () => T, name: () => string, isLoaded = () => true) {
  const kept = keptInput<Edit<T>>(name, ({ after }) => fitsForm(after, fields()));
  const form = liveFormIn(fields, kept);
  lastingEffect(() => {
    const own = kept();
    form.stored();
    // If only the answer to a save was lost, the edit would undo later changes of other people.
    if (isLoaded() && untracked(own)) untracked(() => form.edit({}));
  });
  return form;
}
