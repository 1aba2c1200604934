import { inject, linkedSignal, type WritableSignal } from '@angular/core';

import { CurrentUserService } from './current-user.service';

/** A signal that is reset when the user signs out or another one signs in. */
export function cellOfUser<T>(empty: (userId: string | undefined) => T): WritableSignal<T> {
  const { currentUser } = inject(CurrentUserService);
  return linkedSignal<string | undefined, T>({
    source: () => currentUser()?.id,
    computation: (userId, previous) =>
      previous && (previous.source === undefined || previous.source === userId) ? previous.value : empty(userId),
  });
}
