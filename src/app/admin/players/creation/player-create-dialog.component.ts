import { Component, computed, input, output } from '@angular/core';

import { EarlierInputComponent } from '../../../shared/earlier-input.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { FieldComponent } from '../../../shared/field.component';
import { ConflictNoticeComponent } from '../people/conflict-notice.component';
import type { PlayerDirectoryItem } from '../people/directory.rules';
import type { PlayersHost } from '../players-host';
import { creationTexts } from './creation.texts';
import type { NewPlayerLeagueStatus, PlayerCreationTopic } from './player-creation.topic';

@Component({
  selector: 'app-player-create-dialog',
  imports: [ConflictNoticeComponent, EarlierInputComponent, TranslatedDialogComponent, FieldComponent],
  templateUrl: './player-create-dialog.component.html',
  styleUrl: './player-create-dialog.component.css',
})
export class PlayerCreateDialogComponent {
  readonly host = input.required<PlayersHost>();
  readonly creation = input.required<PlayerCreationTopic>();
  /** Emits an existing player whose details should open. */
  readonly opened = output<PlayerDirectoryItem>();

  protected readonly labels = computed(() => this.host().labels());
  protected readonly texts = computed(() => creationTexts[this.host().language()]);
  protected readonly eyebrow = computed(() =>
    [this.texts().eyebrow, this.host().leagueName()].filter(Boolean).join(' · '),
  );
  protected readonly statuses: readonly NewPlayerLeagueStatus[] = ['active', 'substitute', 'inactive'];

  protected readonly modes = computed(() => {
    const { noAccount, noAccountDescription, inviteLater, inviteLaterDescription } = this.texts();
    return [
      { mode: 'local', label: noAccount, description: noAccountDescription },
      { mode: 'invite', label: inviteLater, description: inviteLaterDescription },
    ] as const;
  });
  protected readonly words = computed(() => {
    const { accountMode, leagueStatus } = this.creation().form();
    const texts = this.texts();
    const isLocal = accountMode === 'local';
    const hints = { active: texts.hintActive, substitute: texts.hintSubstitute, inactive: texts.hintInactive };
    return {
      access: isLocal ? texts.noAccount : texts.readyForInvite,
      accessDescription: isLocal ? texts.accessLocal : texts.accessInvite,
      hint: isLocal ? hints[leagueStatus] : texts.hintInvite,
      divisionHint: leagueStatus === 'active' ? texts.divisionRequired : texts.divisionOptional,
      noDivision:
        leagueStatus === 'active' ? this.labels().getPlayerDetailsChooseDivisionPlaceholder : texts.optionalDivision,
    };
  });

  protected changeStatus(status: string): void {
    this.creation().changeForm({ leagueStatus: status as NewPlayerLeagueStatus });
  }
}
