import { inject } from '@angular/core';

import type { SentTo } from '../../core/connection/server-functions';
import { ClubContextService } from '../../core/selection/club-context.service';
import { keptInput } from '../../core/session/kept-input';

export interface KeptLeague {
  /** The league as it was sent, until the server has answered. */
  readonly sent?: SentTo<'createLeague'>;
}

/** The input in the wizard for a new league of the selected club. */
export function keptLeague<Input extends KeptLeague>(fits: (input: Input) => boolean = () => true) {
  const { selectedClub } = inject(ClubContextService);
  return keptInput(() => `new-league ${selectedClub()?.id}`, fits);
}
