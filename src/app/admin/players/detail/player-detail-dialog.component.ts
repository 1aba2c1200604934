import { Component, computed, input, output } from '@angular/core';

import { initialsOf } from '../../../core/names/initials';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { FieldComponent } from '../../../shared/field.component';
import { GenderSelectComponent } from '../../../shared/gender-select.component';
import { PersonComponent } from '../../../shared/person.component';
import { ConflictNoticeComponent } from '../people/conflict-notice.component';
import type { PlayerDirectoryItem } from '../people/directory.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import { peopleTexts } from '../people/people.texts';
import type { PlayersHost } from '../players-host';
import { seasonExitTexts } from '../roster/season-exit.texts';
import type { AccountAccessTopic } from './account-access.topic';
import { LeagueDraftsComponent } from './league-drafts.component';
import type { PlayerDetailTopic } from './player-detail.topic';
import { playerDetailTexts } from './player-detail.texts';

@Component({
  selector: 'app-player-detail-dialog',
  imports: [
    ConflictNoticeComponent,
    TranslatedDialogComponent,
    FeedbackLinesComponent,
    FieldComponent,
    GenderSelectComponent,
    LeagueDraftsComponent,
    PersonComponent,
  ],
  templateUrl: './player-detail-dialog.component.html',
  styleUrl: './player-detail-dialog.component.css',
})
export class PlayerDetailDialogComponent {
  readonly host = input.required<PlayersHost>();
  readonly directory = input.required<DirectoryTopic>();
  readonly detail = input.required<PlayerDetailTopic>();
  readonly access = input.required<AccountAccessTopic>();
  /** A warning if the disabled player still has a place in a locked roster, or else "". */
  readonly stillPlays = input('');
  readonly exitWanted = output<PlayerDirectoryItem>();
  /** Emits a possible duplicate whose details should open. */
  readonly opened = output<PlayerDirectoryItem>();

  protected readonly labels = computed(() => this.host().labels());
  protected readonly initialsOf = initialsOf;
  protected readonly texts = computed(() => peopleTexts[this.host().language()]);
  protected readonly exitTexts = computed(() => seasonExitTexts[this.host().language()]);
  protected readonly captions = computed(() => playerDetailTexts[this.host().language()]);
  protected readonly item = computed(() => this.detail().item());
  protected readonly isDisabled = computed(() => this.item()?.isGloballyDisabled ?? false);
  protected readonly risks = computed(() => {
    const item = this.item();
    return item ? this.directory().getPlayerDuplicateRisks(item) : [];
  });
  protected readonly eyebrow = computed(() => {
    const { eyebrow, eyebrowDisabled, eyebrowReview } = this.texts();
    return this.isDisabled() ? eyebrowDisabled : this.risks().length > 0 ? eyebrowReview : eyebrow;
  });
  protected readonly accountState = computed(() => {
    const state = this.detail().accountState();
    return state && this.texts().accountStates[state];
  });
  /** The date on which the player was created, in Portuguese format for users of all languages. */
  protected readonly createdAt = computed(() => {
    const time = new Date(this.item()?.createdAt ?? '');
    const format = { day: '2-digit', month: 'short', year: 'numeric' } as const;
    return Number.isNaN(time.getTime()) ? '—' : time.toLocaleDateString('pt-PT', format).replace('.', '');
  });
  protected readonly gender = computed(() => this.texts().genders[this.item()?.gender ?? 'male']);
}
