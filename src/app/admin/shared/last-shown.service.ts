import { computed, inject, Injectable, linkedSignal, untracked } from '@angular/core';

import { CurrentUserService } from '../../core/session/current-user.service';

/**
 * What a section showed when it was last open: it begins with that while it reads anew. Only for as long as the app runs
 * and its user stays.
 */
@Injectable({ providedIn: 'root' })
export class LastShownService {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly userId = computed(() => this.currentUser()?.id);
  private readonly shown = linkedSignal({ source: this.userId, computation: () => new Map<string, unknown>() });

  of<T>(section: string): T | undefined {
    return untracked(this.shown).get(section) as T | undefined;
  }

  keep(section: string, shown: object): void {
    untracked(this.shown).set(section, shown);
  }
}
