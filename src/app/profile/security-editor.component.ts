import { Component, input } from '@angular/core';

import { DialogComponent } from '../shared/dialog.component';
import { FeedbackLinesComponent } from '../shared/feedback-lines.component';
import { FieldComponent } from '../shared/field.component';
import { PasswordStrengthComponent } from '../shared/password-strength.component';
import type { ProfileSceneTopic } from './profile-scene.topic';
import type { SecurityEditorTopic } from './security-editor.topic';

@Component({
  selector: 'app-security-editor',
  imports: [DialogComponent, FeedbackLinesComponent, FieldComponent, PasswordStrengthComponent],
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
            <app-field
              type="password"
              autocomplete="current-password"
              [label]="texts.currentPasswordLabel"
              [value]="typed.currentPassword"
              (valueChange)="security().onSecurityInput({ currentPassword: $event })"
            />
            @if (isPassword) {
              <app-field
                type="password"
                autocomplete="new-password"
                [label]="texts.newPasswordLabel"
                [value]="typed.newPassword"
                (valueChange)="security().onSecurityInput({ newPassword: $event })"
              />
              <app-field
                type="password"
                autocomplete="new-password"
                [label]="texts.repeatNewPasswordLabel"
                [value]="typed.confirmPassword"
                (valueChange)="security().onSecurityInput({ confirmPassword: $event })"
              />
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
              <app-field
                type="email"
                autocomplete="email"
                [label]="texts.newEmailLabel"
                [hint]="texts.newEmailHint"
                [value]="typed.newEmail"
                (valueChange)="security().onSecurityInput({ newEmail: $event })"
              />
            }
          </fieldset>

          <app-feedback-lines [message]="security().securityMessage()" [error]="security().securityError()" />
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="security().closeSecurityEditor()">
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
})
export class SecurityEditorComponent {
  readonly scene = input.required<ProfileSceneTopic>();
  readonly security = input.required<SecurityEditorTopic>();
}
