import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import type { FixedText } from '../../../i18n/static-ui/phrases';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import type { ModeratedMessage } from './moderation.rules';
import type { ModerationTopic } from './moderation.topic';

interface Shown {
  readonly message: ModeratedMessage;
  readonly eyebrow: string;
  readonly heading: string;
  readonly closeLabel: FixedText;
}

/** One reported or deleted message. An admin decides on an open report here. */
@Component({
  selector: 'app-moderation-detail',
  imports: [PhrasePipe, FeedbackLinesComponent, RouterLink, TranslatedDialogComponent],
  template: `
    @let topic = moderation();
    @let words = topic.texts().detail;
    @let busy = topic.isUpdating();
    <app-translated-dialog
      [eyebrow]="shown()?.eyebrow"
      [heading]="shown()?.heading ?? words.report"
      [closeLabel]="shown()?.closeLabel ?? '' | phrase"
      [open]="!!shown()"
      [locked]="busy"
      (closed)="topic.closeAdminChatModerationDetail()"
    >
      <ng-template>
        @if (shown(); as opened) {
          <blockquote translate="no">{{ opened.message.preview }}</blockquote>
          <dl class="facts">
            @for (fact of opened.message.facts; track fact.label) {
              <dt>{{ fact.label }}</dt>
              <dd>{{ fact.value }}</dd>
            }
          </dl>
          @if (topic.selectedReport(); as report) {
            @if (report.status === 'open') {
              <p class="soft">{{ words.deletesNothing }}</p>
            }
            @if (report.link; as message) {
              <a class="button quiet small" routerLink="/app/chats" [queryParams]="message">{{ words.openMessage }}</a>
            }
            @if (report.status === 'open') {
              <div class="app-dialog-foot">
                <app-feedback-lines [error]="topic.error()" />
                <button
                  type="button"
                  class="button quiet"
                  (click)="topic.updateAdminChatReportStatusFromList(report.id, 'dismissed')"
                >
                  {{ busy ? words.updating : words.dismiss }}
                </button>
                <button
                  type="button"
                  class="button quiet"
                  (click)="topic.updateAdminChatReportStatusFromList(report.id, 'reviewed')"
                >
                  {{ words.markReviewed }}
                </button>
                <button
                  type="button"
                  class="button"
                  (click)="topic.updateAdminChatReportStatusFromList(report.id, 'action_taken')"
                >
                  {{ words.actionTaken }}
                </button>
              </div>
            }
          }
        }
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    :host {
      display: contents;
    }

    blockquote {
      margin: 0;
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
      font-weight: var(--weight-strong);
      overflow-wrap: anywhere;
    }

    a {
      justify-self: start;
    }

    app-feedback-lines {
      flex: 1 1 100%;
    }
  `,
})
export class ModerationDetailComponent {
  readonly moderation = input.required<ModerationTopic>();

  protected readonly shown = computed((): Shown | undefined => {
    const topic = this.moderation();
    const words = topic.texts().detail;
    const report = topic.selectedReport();
    if (report) {
      const closeLabel = 'Fechar detalhes da denúncia';
      return { message: report, eyebrow: words.reports, heading: words.report, closeLabel };
    }
    const message = topic.selectedDeletion();
    const closeLabel = 'Fechar detalhes da mensagem apagada';
    return message && { message, eyebrow: words.deletions, heading: words.deletion, closeLabel };
  });
}
