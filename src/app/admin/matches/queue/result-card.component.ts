import { Component, computed, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';

import type { AppLanguage } from '../../../core/language/app-language';
import { byWhomAndWhen } from '../../shared/timestamps.rules';
import type { AdminReviewTexts } from '../../shared/admin-review.texts';
import type { DecisionsTopic } from '../decisions/decisions.topic';
import type { ResultItem } from '../lists/match-items';
import { MatchRowComponent } from '../../shared/matches/match-row.component';
import type { Approvals } from '../../shared/matches/result-approvals';
import { ResultBasisComponent } from '../../shared/matches/result-basis.component';
import { queueTexts } from './validation-queue.texts';

const tones = { submitted: 'warn', conflict: 'bad', confirmed: 'good' } as const;

/** A result, with the possible decisions. */
@Component({
  selector: 'app-result-card',
  imports: [MatchRowComponent, ResultBasisComponent, RouterLink],
  template: `
    @let result = item();
    <app-match-row
      [item]="result"
      [chip]="result.status === 'conflict' ? texts().filters.conflict : result.statusLabel"
      [tone]="tones[result.status]"
      [score]="result.match.score"
      [language]="language()"
    >
      @for (fact of facts(); track fact.label) {
        <p>
          <span class="soft">{{ fact.label }}:&ngsp;</span><span [class.score]="$first">{{ fact.value }}</span>
        </p>
      }
      <app-result-basis [match]="result" [approvals]="approvals()" [language]="language()" />
      @switch (result.status) {
        @case ('submitted') {
          <button
            row-action
            type="button"
            class="act"
            [disabled]="isBusy()"
            (click)="decisions().rejectSubmittedMatchResult(result)"
          >
            {{ rejecting() ? texts().matchQueueRejectingActionLabel : texts().matchQueueRejectActionLabel }}
          </button>
        }
        @case ('conflict') {
          <a
            row-action
            class="act"
            [routerLink]="['/app/league/division', result.divisionId, 'match', result.matchId]"
            [queryParams]="{ focus: 'conflict' }"
          >
            {{ texts().matchConflictOpenMatchPageLabel }}
          </a>
        }
        @case ('confirmed') {
          <button row-action type="button" class="act" (click)="detailsWanted.emit()">
            {{ texts().matchQueueDetailsLabel }}
          </button>
        }
      }
      <button
        row-action
        type="button"
        class="button small"
        [class.quiet]="result.status !== 'submitted'"
        [disabled]="isBusy()"
        (click)="decisions().runMatchQueuePrimaryAction(result)"
      >
        {{ decisions().getMatchQueuePrimaryActionLabel(result) }}
      </button>
    </app-match-row>
  `,
  styles: `
    .score {
      font-size: var(--text-body);
      font-weight: var(--weight-card);
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class ResultCardComponent {
  readonly item = input.required<ResultItem>();
  readonly approvals = input<Approvals>();
  readonly decisions = input.required<DecisionsTopic>();
  readonly language = input.required<AppLanguage>();
  readonly reviewTexts = input.required<AdminReviewTexts>();
  readonly detailsWanted = output();

  protected readonly tones = tones;
  protected readonly texts = computed(() => queueTexts[this.language()]);
  protected readonly rejecting = computed(() => this.decisions().isRejectingSubmittedResult(this.item()));
  protected readonly isBusy = computed(
    () => this.rejecting() || this.decisions().isMatchQueuePrimaryActionBusy(this.item()),
  );
  protected readonly facts = computed(() => {
    const [item, language, texts, review] = [this.item(), this.language(), this.texts(), this.reviewTexts()];
    const by = (name: string | undefined, at: string | undefined) => name && byWhomAndWhen(name, at, language);
    return [
      { label: texts.matchDetailScoreLabel, value: item.scoreLabel },
      { label: review.submittedByLabel, value: by(item.submittedByName, item.submittedAt) },
      { label: texts.matchValidationNoteLabel, value: item.conflictReason?.trim() },
      { label: review.confirmedByLabel, value: by(item.confirmedByName, item.confirmedAt) },
    ].filter(({ value }) => value);
  });
}
