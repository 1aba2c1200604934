import { Component, computed, input } from '@angular/core';

import { translateCourtLabel } from '../../../core/language/competition-label.rules';
import { DialogComponent } from '../../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { unsavedTexts } from '../../../shared/unsaved.texts';
import { ValueDirective } from '../../../shared/value.directive';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchScheduleTopic } from './match-schedule.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import { SlotSuggestionComponent } from './slot-suggestion.component';
import type { SlotSuggestionsTopic } from './slot-suggestions.topic';

/** Moves a match to a typed or a suggested time. */
@Component({
  selector: 'app-schedule-dialog',
  imports: [DialogComponent, FeedbackLinesComponent, LoadFailedComponent, SlotSuggestionComponent, ValueDirective],
  template: `
    @let texts = scene().uiText();
    @let words = scene().sentences();
    @let edited = schedule().schedule();
    <app-dialog
      [eyebrow]="texts.adminToolsEyebrow"
      [heading]="texts.changeDateLabel"
      [closeLabel]="words.close"
      [open]="schedule().editMatchModalOpen() && scene().canManageMatch()"
      [locked]="feedback().saving()"
      (closed)="schedule().closeEditMatchModal()"
    >
      <ng-template>
        <section>
          <h3 class="card-title">{{ texts.scheduleEditorTitle }}</h3>
          @if (suggestions().requestedGroup(); as group) {
            <app-slot-suggestion
              [group]="group"
              [applyLabel]="words.applySuggestion"
              [language]="scene().language()"
              (applied)="suggestions().applySuggestedScheduleGroup(group)"
            />
          }
          <label class="field">
            <span class="label">{{ texts.scheduleDateInputLabel }}</span>
            <input
              class="input"
              type="date"
              min="2000-01-01"
              max="2099-12-31"
              [appValue]="edited.date"
              (input)="schedule().onScheduledDateInput($event)"
            />
          </label>
          <div class="times">
            <label class="field">
              <span class="label">{{ texts.scheduleStartTimeInputLabel }}</span>
              <input
                class="input"
                type="time"
                [appValue]="edited.startTime"
                (input)="schedule().onScheduledTimeInput('start', $event)"
              />
            </label>
            <label class="field">
              <span class="label">{{ texts.scheduleEndTimeInputLabel }}</span>
              <input
                class="input"
                type="time"
                [appValue]="edited.endTime"
                (input)="schedule().onScheduledTimeInput('end', $event)"
              />
            </label>
          </div>
          @if (schedule().availableCourts().length > 0) {
            <div class="field" role="group" [attr.aria-label]="texts.scheduleCourtInputLabel">
              <span class="label" aria-hidden="true">{{ texts.scheduleCourtInputLabel }}</span>
              <div class="courts">
                @for (court of schedule().availableCourts(); track court.id) {
                  <button
                    type="button"
                    class="chip"
                    [attr.aria-pressed]="court.name === edited.courtName"
                    (click)="schedule().onCourtNameButtonClick(court.name)"
                  >
                    {{ courtLabel(court.name) }}
                  </button>
                }
              </div>
            </div>
          } @else {
            <label class="field">
              <span class="label">{{ texts.scheduleCourtInputLabel }}</span>
              <input
                class="input"
                type="text"
                [placeholder]="texts.scheduleCourtInputLabel"
                [appValue]="edited.courtName"
                (input)="schedule().onCourtNameChange($event)"
              />
            </label>
          }
          <label class="field">
            <span class="label">{{ texts.scheduleManualNoteInputLabel }}</span>
            <textarea
              class="input"
              rows="3"
              [placeholder]="texts.scheduleManualNotePlaceholder"
              [appValue]="edited.note"
              (input)="schedule().onSchedulingNoteInput($event)"
            ></textarea>
          </label>
        </section>

        @if (scene().match()?.status !== 'final') {
          <section>
            <h3 class="card-title">{{ texts.scheduleSuggestedSlotsTitle }}</h3>
            <ul [attr.aria-busy]="suggestions().loading()">
              @for (group of groups(); track group.id) {
                <li>
                  <app-slot-suggestion
                    [group]="group"
                    [applyLabel]="words.applySuggestion"
                    [recommendedLabel]="texts.scheduleSuggestedRecommendedLabel"
                    [language]="scene().language()"
                    (applied)="suggestions().applySuggestedScheduleGroup(group)"
                  />
                </li>
              } @empty {
                @if (suggestions().loading()) {
                  <li class="skeleton"></li>
                } @else if (suggestions().whyUnknown(); as reason) {
                  <li><app-load-failed [reason]="reason" (retried)="suggestions().loadAvailability()" /></li>
                } @else {
                  <li class="soft">{{ texts.scheduleNoSuggestedSlotsLabel }}</li>
                }
              }
            </ul>
          </section>
        }

        @if (schedule().scheduleAnnouncementTypePreview()) {
          <section>
            <label class="announce">
              <span>{{ words.announce }}</span>
              <input
                type="checkbox"
                role="switch"
                [checked]="schedule().scheduleAnnouncementEnabled()"
                (change)="schedule().onScheduleAnnouncementEnabledChange($event)"
              />
            </label>
            @if (schedule().scheduleAnnouncementEnabled()) {
              <div class="preview">
                <p class="eyebrow">{{ words.preview }}</p>
                <p class="message">{{ schedule().getScheduleAnnouncementPreviewMessage() }}</p>
              </div>
            }
          </section>
        }
        <app-feedback-lines [message]="feedback().saveMessage()" [error]="feedback().saveError()" />
        <div class="app-dialog-foot">
          @if (schedule().hasUnsavedScheduleChanges()) {
            <p class="small" role="status">{{ unsavedTexts[scene().language()] }}</p>
          }
          <button type="button" class="button" (click)="schedule().saveMatchToFirestore()">
            {{ feedback().saving() ? texts.savingMatchLabel : texts.saveMatchLabel }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    section,
    ul {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
    }

    .times {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 8em), 1fr));
      gap: var(--space-3);
    }

    .courts {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }

    .skeleton {
      height: 84px;
    }

    .announce {
      display: flex;
      gap: var(--space-3);
      align-items: center;
      justify-content: space-between;
      min-height: 44px;
      font-weight: var(--weight-strong);
    }

    .preview {
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    .message {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class ScheduleDialogComponent {
  readonly scene = input.required<MatchSceneTopic>();
  readonly feedback = input.required<MatchFeedbackTopic>();
  readonly schedule = input.required<MatchScheduleTopic>();
  readonly suggestions = input.required<SlotSuggestionsTopic>();

  protected readonly unsavedTexts = unsavedTexts;
  protected readonly courtLabel = (name: string) => translateCourtLabel(name, this.scene().language());
  protected readonly groups = computed(() =>
    this.suggestions().loading() ? [] : this.suggestions().groupedSuggestedScheduleOptions(),
  );
}
