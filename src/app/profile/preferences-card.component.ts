import { Component, computed, input } from '@angular/core';

import { appLanguages } from '../core/language/app-language';
import { languageLabels } from '../i18n/page-language';
import { FeedbackLinesComponent } from '../shared/feedback-lines.component';
import type { AvailabilityTopic } from './availability/availability.topic';
import type { PreferencesTopic, ProfileNotificationOption } from './preferences.topic';
import type { ProfileFeedbackTopic } from './profile-feedback.topic';
import type { ProfileSceneTopic } from './profile-scene.topic';

/** The player's availability, language and notifications. */
@Component({
  selector: 'app-preferences-card',
  imports: [FeedbackLinesComponent],
  template: `
    @let texts = scene().texts();
    <section class="card" [attr.aria-busy]="preferences().preferenceSaving()">
      <h2 class="card-title">{{ texts.preferencesSectionTitle }}</h2>

      <section>
        <header class="card-head">
          <h3>{{ texts.availabilityTitle }}</h3>
          <button
            type="button"
            class="button quiet small"
            [disabled]="!availability().canManageAvailability()"
            (click)="availability().openAvailabilityEditor()"
          >
            {{ texts.availabilityManageLabel }}
          </button>
        </header>
        @let isComing = availability().isAvailabilityComing();
        @if (availability().canManageAvailability() || isComing) {
          <p class="summary" [class.skeleton]="isComing">
            <strong>{{ availability().availabilitySummaryLabel() }}</strong>
            <span class="soft small">{{ texts.validationTitle }}</span>
          </p>
          @let outcome = availability().availabilityMessage();
          @let isSaved = availability().isAvailabilitySaved();
          @if (!isSaved) {
            <p class="good small" [class.awaited]="!outcome" role="status">
              {{ outcome ?? texts.loadedFirestoreLabel }}
            </p>
          }
          <app-feedback-lines [message]="isSaved ? outcome : null" [error]="availability().availabilityError()" />
        } @else {
          <p>
            <strong>{{ texts.availabilityUnavailableLabel }}</strong>
          </p>
          <p class="soft small">{{ texts.availabilityUnavailableBody }}</p>
        }
      </section>

      <section>
        <h3 id="profile-language">{{ texts.languageLabel }}</h3>
        <div class="segments" role="group" aria-labelledby="profile-language">
          @for (language of languages(); track language.code) {
            <button
              type="button"
              [lang]="language.code"
              [attr.aria-pressed]="language.code === scene().editableLanguage()"
              (click)="preferences().onLanguageChange(language.code)"
            >
              {{ language.label }}
            </button>
          }
        </div>
      </section>

      <section>
        <h3>{{ texts.notificationsLabel }}</h3>
        <ul>
          @for (option of preferences().notificationOptions(); track option.key) {
            <li>
              <label>
                <span class="words">
                  <strong [id]="option.key">{{ option.label }}</strong>
                  <span class="soft small" [id]="option.key + '-about'">{{ option.description }}</span>
                </span>
                <span class="switch small">
                  <span [id]="option.key + '-status'">{{ option.statusLabel }}</span>
                  <input
                    #toggle
                    type="checkbox"
                    role="switch"
                    [attr.aria-labelledby]="option.key"
                    [attr.aria-describedby]="option.key + '-about ' + option.key + '-status'"
                    [checked]="option.enabled"
                    (change)="change(option.key, toggle)"
                  />
                </span>
              </label>
            </li>
          }
        </ul>
      </section>

      <div class="autosave small" aria-live="polite" [attr.data-state]="preferences().preferenceSaveState()">
        @if (preferences().preferenceSaveLabel(); as label) {
          <span
            [class]="preferences().preferenceSaveState() === 'saving' ? 'spinner' : 'dot'"
            aria-hidden="true"
          ></span>
          {{ label }}
        }
      </div>
      <app-feedback-lines [message]="feedback().profileMessage()" [error]="feedback().profileError()" />
    </section>
  `,
  styles: `
    section section {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-2);
      padding-top: var(--space-3);
      border-top: 1px solid var(--line);
    }

    .card-head {
      flex-wrap: wrap;
    }

    h3 {
      font-size: var(--text-body);
      font-weight: var(--weight-card);
    }

    strong {
      font-weight: var(--weight-card);
    }

    .summary {
      display: flex;
      flex-wrap: wrap;
      align-items: baseline;
      justify-content: space-between;
      gap: 0 var(--space-3);
    }

    .good {
      color: var(--good);
    }

    /* Reserves the space, to avoid a layout shift. */
    .skeleton > *,
    .awaited {
      visibility: hidden;
    }

    label {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 0 var(--space-3);
      min-height: 56px;
      padding: var(--space-1) 0;
      cursor: pointer;
    }

    .words {
      display: grid;
      flex: 1 1 9rem;
    }

    .switch {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      margin-inline-start: auto;
      color: var(--ink-soft);
      font-weight: var(--weight-strong);
      text-align: end;
    }

    .switch > span {
      max-width: 6em;
    }

    /* On a narrow screen the label moves below its switch, to leave room for the text. */
    @container (width < 300px) {
      .switch {
        flex-direction: column-reverse;
        align-items: end;
        gap: 2px;
      }
    }

    .autosave {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      color: var(--ink-soft);
    }

    .autosave:empty {
      display: none;
    }

    .autosave[data-state='saved'] {
      color: var(--good);
    }

    .autosave[data-state='error'] {
      color: var(--bad);
    }

    .dot {
      width: 10px;
      height: 10px;
      border-radius: 50%;
      background: currentcolor;
    }

    .spinner {
      width: 14px;
      height: 14px;
    }
  `,
})
export class PreferencesCardComponent {
  readonly scene = input.required<ProfileSceneTopic>();
  readonly feedback = input.required<ProfileFeedbackTopic>();
  readonly preferences = input.required<PreferencesTopic>();
  readonly availability = input.required<AvailabilityTopic>();

  protected readonly languages = computed(() =>
    appLanguages.map((code) => ({ code, label: this.scene().texts()[languageLabels[code]] })),
  );

  /** The browser toggles the switch at once: reset it if the change failed. */
  protected async change(key: ProfileNotificationOption['key'], toggle: HTMLInputElement): Promise<void> {
    await this.preferences().toggleNotificationSetting(key);
    toggle.checked = this.preferences()
      .notificationOptions()
      .some((option) => option.key === key && option.enabled);
  }
}
