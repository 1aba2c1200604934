import { Injectable } from '@angular/core';

import { cellOfUser } from '../../core/session/cell-of-user';

/**
 * What a section showed when it was last open: it begins with that while it reads anew. Only for as long as the app runs
 * and its user stays.
 */
@Injectable({ providedIn: 'root' })
export class LastShownService {
  /** A section asks for it once: what it leaves behind is its own user's. */
  readonly ofUser = cellOfUser(() => new Map<string, unknown>());
}
