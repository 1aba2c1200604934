import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { Router } from '@angular/router';

import type { AppLanguage } from '../../../core/language/app-language';
import { translateNumberedParts } from '../../../core/language/competition-label.rules';
import { clock } from '../../../core/tools/clock';
import { winnerOf } from '../../../domain/matches/match-score.rules';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { DialogComponent } from '../../../shared/dialog.component';
import type { AdminReviewTexts } from '../../shared/admin-review.texts';
import { byWhomAndWhen } from '../../shared/timestamps.rules';
import { matchSlotLabel } from '../../shared/matches/match-labels.rules';
import { MatchPlayersComponent } from '../../shared/matches/match-players.component';
import { attentionTexts } from '../attention/attention.texts';
import { FactsComponent, type Fact } from '../facts.component';
import type { MatchReviewItem } from '../lists/match-items';
import { queueTexts } from '../queue/validation-queue.texts';
import { getFinalizedMatchTrackingAgeLabel } from './communication.rules';
import { communicationTexts } from './communication.texts';
import type { FinalizedTrackingTopic } from './finalized-tracking.topic';

/** A finished match: its result, who entered and confirmed it, and links to its chat and page. */
@Component({
  selector: 'app-finalized-detail-dialog',
  imports: [DialogComponent, FactsComponent, MatchPlayersComponent, PhrasePipe],
  template: `
    <app-dialog
      [eyebrow]="texts().finalizedMatchTrackingEyebrow"
      [heading]="texts().finalizedMatchDetailModalTitle"
      [closeLabel]="'Fechar' | phrase"
      [open]="tracking().selectedFinalizedMatchTrackingDetail() !== undefined"
      (closed)="tracking().closeFinalizedMatchTrackingDetails()"
    >
      <ng-template>
        @if (item(); as match) {
          <p class="soft">
            {{ named(match.divisionName) }} · {{ named(match.roundName) }} · {{ named(match.courtName) }}
          </p>
          <p>
            <span class="pill plain">{{ match.statusLabel }}</span>
            <span class="soft small"> {{ age() }}</span>
          </p>
          <app-match-players
            [players]="match.avatarItems"
            [winner]="winnerOf(match.match.score)"
            [language]="language()"
          />
          <app-facts [facts]="facts()" />
          <div class="app-dialog-foot">
            @if (tracking().hasChat() !== false) {
              <button
                type="button"
                class="button quiet"
                [disabled]="tracking().hasChat() === undefined"
                (click)="openChat(match)"
              >
                {{ texts().finalizedMatchDetailChatLabel }}
              </button>
            }
            <button type="button" class="button" (click)="openPage(match)">
              {{ texts().finalizedMatchDetailOpenPageLabel }}
            </button>
          </div>
        }
      </ng-template>
    </app-dialog>
  `,
  styles: ``,
})
export class FinalizedDetailDialogComponent {
  private readonly router = inject(Router);

  readonly tracking = input.required<FinalizedTrackingTopic>();
  readonly language = input.required<AppLanguage>();
  readonly reviewTexts = input.required<AdminReviewTexts>();

  protected readonly winnerOf = winnerOf;
  protected readonly named = (name: string) => translateNumberedParts(name, this.language());
  protected readonly texts = computed(() => communicationTexts[this.language()]);
  /** The match in the dialog. It stays visible while the dialog closes. */
  protected readonly item = linkedSignal<MatchReviewItem | undefined, MatchReviewItem | undefined>({
    source: () => this.tracking().selectedFinalizedMatchTrackingDetail(),
    computation: (chosen, before) => chosen ?? before?.value,
  });
  protected readonly age = computed(() => {
    const item = this.item();
    return item && getFinalizedMatchTrackingAgeLabel(item, clock.now(), this.language());
  });
  protected readonly facts = computed((): readonly Fact[] => {
    const [item, language, review] = [this.item(), this.language(), this.reviewTexts()];
    if (!item) return [];
    const step = (label: string, name: string | undefined, at: string | undefined): Fact[] =>
      name ? [{ label, value: byWhomAndWhen(name, at, language) }] : [];
    return [
      { label: queueTexts[language].matchDetailScoreLabel, value: item.scoreLabel },
      { label: queueTexts[language].matchValidationDivisionFilterLabel, value: this.named(item.divisionName) },
      { label: this.texts().finalizedTrackingRoundFilterLabel, value: this.named(item.roundName) },
      {
        label: attentionTexts[language].pendingRescheduleCurrentSlotLabel,
        value: this.named(matchSlotLabel(item.match, language)),
      },
      ...step(review.submittedByLabel, item.submittedByName, item.submittedAt),
      ...step(review.confirmedByLabel, item.confirmedByName, item.confirmedAt),
      ...step(review.finalizedByLabel, item.finalizedByName, item.finalizedAt),
    ];
  });

  protected openChat(item: MatchReviewItem): void {
    const channelId = this.tracking().getFinalizedMatchChatChannelId(item);
    this.tracking().closeFinalizedMatchTrackingDetails();
    void this.router.navigate(['/app/chats'], { queryParams: { channelId } });
  }

  protected openPage({ divisionId, matchId }: MatchReviewItem): void {
    this.tracking().closeFinalizedMatchTrackingDetails();
    void this.router.navigate(['/app/league/division', divisionId, 'match', matchId]);
  }
}
