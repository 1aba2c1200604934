import { ChangeDetectionStrategy, Component, input } from '@angular/core';

import { DialogComponent } from '../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { PasswordStrengthComponent } from '../password-strength.component';
import type { ProfileSceneTopic } from './profile-scene.topic';
import type { SecurityEditorTopic } from './security-editor.topic';

/** A new password or a new address. */
@Component({
  selector: 'app-security-editor',
  imports: [DialogComponent, FeedbackLinesComponent, PasswordStrengthComponent],
  template: `
    @let texts = scene().texts();
    @let typed = security().typed();
    @let isPassword = security().securityAction() === 'password';
    <app-dialog
      [eyebrow]="texts.securityEyebrow"
      [heading]="isPassword ? texts.changePasswordLabel : texts.changeEmailLabel"
      [closeLabel]="texts.closeLabel"
      [locked]="security().securitySaving()"
      [open]="security().securityEditorOpen()"
      (closed)="security().closeSecurityEditor()"
    >
      <ng-template>
        <form novalidate (submit)="$event.preventDefault(); security().saveSecurityChange()">
          <fieldset [disabled]="security().securitySaving()">
            <label class="field">
              <span class="label">{{ texts.currentPasswordLabel }}</span>
              <input
                #current
                class="input"
                type="password"
                autocomplete="current-password"
                [value]="typed.currentPassword"
                (input)="security().onSecurityInput({ currentPassword: current.value })"
              />
            </label>
            @if (isPassword) {
              <label class="field">
                <span class="label">{{ texts.newPasswordLabel }}</span>
                <input
                  #fresh
                  class="input"
                  type="password"
                  autocomplete="new-password"
                  [value]="typed.newPassword"
                  (input)="security().onSecurityInput({ newPassword: fresh.value })"
                />
              </label>
              <label class="field">
                <span class="label">{{ texts.repeatNewPasswordLabel }}</span>
                <input
                  #repeated
                  class="input"
                  type="password"
                  autocomplete="new-password"
                  [value]="typed.confirmPassword"
                  (input)="security().onSecurityInput({ confirmPassword: repeated.value })"
                />
              </label>
              <app-password-strength
                [strength]="security().securityPasswordStrength()"
                [heading]="texts.passwordStrengthLabel"
                [label]="security().getLocalizedPasswordStrengthLabel()"
                [note]="texts.passwordStrengthHint"
              />
              @if (security().passwordsDiffer()) {
                <p class="notice bad" role="status">{{ texts.passwordsMismatchLabel }}</p>
              }
            } @else {
              <label class="field">
                <span class="label">{{ texts.newEmailLabel }}</span>
                <input
                  #email
                  class="input"
                  type="email"
                  autocomplete="email"
                  inputmode="email"
                  autocapitalize="none"
                  [value]="typed.newEmail"
                  (input)="security().onSecurityInput({ newEmail: email.value })"
                />
                <span class="hint">{{ texts.newEmailHint }}</span>
              </label>
            }
          </fieldset>

          <app-feedback-lines [message]="security().securityMessage()" [error]="security().securityError()" />
          <div class="buttons">
            <button
              type="button"
              class="button quiet"
              [disabled]="security().securitySaving()"
              (click)="security().closeSecurityEditor()"
            >
              {{ texts.cancelLabel }}
            </button>
            <button type="submit" class="button" [disabled]="!security().canSaveSecurityChange()">
              {{ security().securitySaving() ? texts.savingLabel : texts.saveChangeLabel }}
            </button>
          </div>
        </form>
      </ng-template>
    </app-dialog>
  `,
  styleUrl: './editor.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SecurityEditorComponent {
  readonly scene = input.required<ProfileSceneTopic>();
  readonly security = input.required<SecurityEditorTopic>();
}
