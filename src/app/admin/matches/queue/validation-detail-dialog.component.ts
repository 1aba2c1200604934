import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { Router } from '@angular/router';

import type { AppLanguage } from '../../../core/language/app-language';
import { translateNumberedParts } from '../../../core/language/competition-label.rules';
import { winnersOf } from '../../../domain/matches/match-words.rules';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { DialogComponent } from '../../../shared/dialog.component';
import { winnersTexts } from '../../../shared/winners.texts';
import type { AdminReviewTexts } from '../../shared/admin-review.texts';
import { byWhomAndWhen } from '../../shared/timestamps.rules';
import type { DecisionsTopic } from '../decisions/decisions.topic';
import { FactsComponent, type Fact } from '../facts.component';
import type { MatchValidationItem, ResultItem } from '../lists/match-items';
import { queueTexts } from './validation-queue.texts';
import type { QueueTopic } from './validation-queue.topic';

/** A confirmed match: its history, and the button that closes it. */
@Component({
  selector: 'app-validation-detail-dialog',
  imports: [DialogComponent, FactsComponent, PhrasePipe],
  template: `
    @let result = item();
    <app-dialog
      [heading]="result?.playersLabel ?? ''"
      [eyebrow]="result ? named(result.divisionName) + ' · ' + named(result.roundName) : ''"
      [logo]="versus"
      [closeLabel]="'Fechar' | phrase"
      [open]="isOpen()"
      [locked]="!!result && decisions().isMatchQueuePrimaryActionBusy(result)"
      (closed)="queue().closeMatchValidationDetails()"
    >
      <ng-template>
        @if (result) {
          <app-facts [facts]="facts()" />
          @if (history().length > 0) {
            <app-facts class="history" [facts]="history()" />
          }
          <div class="app-dialog-foot">
            <button type="button" class="button quiet leave" (click)="queue().closeMatchValidationDetails()">
              {{ 'Fechar' | phrase }}
            </button>
            <button type="button" class="button quiet" (click)="openMatchPage(result)">
              {{ reviewTexts().getMatchDetailOpenMatchPageLabel }}
            </button>
            <button type="button" class="button" (click)="decisions().runMatchQueuePrimaryAction(result)">
              {{ decisions().getMatchQueuePrimaryActionLabel(result) }}
            </button>
          </div>
        }
      </ng-template>
    </app-dialog>
  `,
  styles: `
    /* Away from the button that closes the match. */
    .leave {
      margin-right: auto;
    }

    @media (width < 600px) {
      .app-dialog-foot {
        flex-direction: column-reverse;
      }

      .leave {
        margin-right: 0;
      }
    }

    .history {
      padding-top: var(--space-4);
      border-top: 1px solid var(--line);
    }
  `,
})
export class ValidationDetailDialogComponent {
  private readonly router = inject(Router);

  readonly queue = input.required<QueueTopic>();
  readonly decisions = input.required<DecisionsTopic>();
  readonly reviewTexts = input.required<AdminReviewTexts>();
  readonly language = input.required<AppLanguage>();

  protected readonly named = (name: string) => translateNumberedParts(name, this.language());
  protected readonly versus = { initials: 'VS', url: '' };
  protected readonly isOpen = computed(() => this.queue().selectedMatchValidationDetail() !== undefined);
  /** The match in the dialog. It stays visible while the dialog closes. */
  protected readonly item = linkedSignal<MatchValidationItem | undefined, ResultItem | undefined>({
    source: () => this.queue().selectedMatchValidationDetail(),
    computation: (detail, before) =>
      detail && detail.status !== 'overdue' && detail.status !== 'reschedule' ? detail : before?.value,
  });

  protected readonly facts = computed((): readonly Fact[] => {
    const [item, texts] = [this.item(), this.reviewTexts()];
    if (!item) return [];
    const winners = winnersOf(item.playersLabel, item.match.score);
    return [
      { label: texts.statusLabel, value: item.statusLabel },
      { label: texts.divisionLabel, value: this.named(item.divisionName) },
      { label: texts.roundLabel, value: this.named(item.roundName) },
      { label: texts.courtLabel, value: this.named(item.courtName) },
      { label: texts.getMatchDetailPlayersLabel, value: item.playersLabel },
      { label: queueTexts[this.language()].matchDetailScoreLabel, value: item.scoreLabel },
      ...(winners ? [{ label: winnersTexts[this.language()], value: winners }] : []),
    ];
  });
  protected readonly history = computed((): readonly Fact[] => {
    const [item, texts] = [this.item(), this.reviewTexts()];
    if (!item) return [];
    const step = (label: string, name: string | undefined, at: string | undefined): Fact[] =>
      name ? [{ label, value: byWhomAndWhen(name, at, this.language()) }] : [];
    const isDisputed = item.conflictMarkedByName || item.conflictReason;
    return [
      ...step(texts.submittedByLabel, item.submittedByName, item.submittedAt),
      ...step(
        texts.formatStatus('conflict'),
        isDisputed && (item.conflictMarkedByName || 'Admin'),
        item.conflictMarkedAt,
      ),
      ...step(queueTexts[this.language()].matchValidationNoteLabel, item.conflictReason, undefined),
      ...step(texts.confirmedByLabel, item.confirmedByName, item.confirmedAt),
      ...step(texts.finalizedByLabel, item.finalizedByName, item.finalizedAt),
    ];
  });

  protected openMatchPage({ divisionId, matchId }: ResultItem): void {
    this.queue().closeMatchValidationDetails();
    void this.router.navigate(['/app/league/division', divisionId, 'match', matchId]);
  }
}
