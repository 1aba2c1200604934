import { Component, input } from '@angular/core';

import { DialogComponent } from '../shared/dialog.component';
import { FeedbackLinesComponent } from '../shared/feedback-lines.component';
import { FieldComponent } from '../shared/field.component';
import { GenderSelectComponent } from '../shared/gender-select.component';
import { PersonComponent } from '../shared/person.component';
import { avatarPresets } from './avatar-presets';
import type { ProfileEditorTopic } from './profile-editor.topic';
import type { ProfileFeedbackTopic } from './profile-feedback.topic';
import type { ProfileSceneTopic } from './profile-scene.topic';

@Component({
  selector: 'app-profile-editor',
  imports: [DialogComponent, FeedbackLinesComponent, FieldComponent, GenderSelectComponent, PersonComponent],
  template: `
    @let texts = scene().texts();
    @let draft = editor().draft();
    <app-dialog
      [heading]="texts.editDataTitle"
      [closeLabel]="texts.closeLabel"
      [open]="editor().profileEditorOpen()"
      [locked]="editor().profileSaving()"
      (closed)="editor().closeProfileEditor()"
    >
      <ng-template>
        <form novalidate (submit)="$event.preventDefault(); editor().saveProfile()">
          <div class="avatar">
            <button type="button" class="preview" (click)="picker.click()">
              <span class="visually-hidden">{{ texts.choosePhotoLabel }}</span>
              <app-person
                [name]="draft.name"
                [userId]="scene().currentUser()?.id"
                [initials]="editor().editablePlayerInitials()"
                [photoUrl]="draft.avatarUrl"
                [size]="88"
              />
            </button>
            <input
              #picker
              type="file"
              accept="image/*"
              hidden
              (change)="editor().onAvatarFileSelected(picker.files?.[0]); picker.value = ''"
            />
            <div class="choices">
              <h3>{{ texts.avatarLabel }}</h3>
              <p class="soft small">{{ texts.avatarBody }}</p>
              <div class="presets" role="group" [attr.aria-label]="texts.avatarPresetLabel">
                @for (preset of presets; track preset.id) {
                  <button
                    type="button"
                    [attr.aria-label]="preset.label"
                    [style.--colours]="preset.gradient"
                    (click)="editor().selectAvatarPreset(preset)"
                  ></button>
                }
              </div>
            </div>
            <div class="photo">
              <button type="button" class="button quiet small" (click)="picker.click()">
                {{ texts.choosePhotoLabel }}
              </button>
              <button type="button" class="button quiet small" (click)="editor().clearAvatarSelection()">
                {{ texts.removePhotoLabel }}
              </button>
            </div>
          </div>

          <app-field
            autocomplete="name"
            [isName]="true"
            [label]="texts.nameLabel"
            [placeholder]="texts.nameLabel"
            [value]="draft.name"
            (valueChange)="editor().onNameInput($event)"
          />
          <app-field
            autocomplete="nickname"
            [isName]="true"
            [label]="texts.nicknameLabel"
            [placeholder]="texts.nicknamePlaceholder"
            [value]="draft.nickname"
            (valueChange)="editor().onNicknameInput($event)"
          />
          <div class="field">
            <span class="label" aria-hidden="true">{{ texts.genderLabel }}</span>
            <app-gender-select
              placement="top"
              [ariaLabel]="texts.genderLabel"
              [value]="draft.gender"
              (valueChange)="editor().onGenderChange($event)"
            />
          </div>
          <app-field
            type="email"
            [readOnly]="true"
            [label]="texts.emailLabel"
            [hint]="texts.emailReadonlyHint"
            [value]="scene().currentUser()?.email ?? ''"
          />

          <app-feedback-lines [error]="feedback().profileError()" />
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="editor().closeProfileEditor()">
              {{ texts.cancelLabel }}
            </button>
            <button type="submit" class="button">
              {{ editor().profileSaving() ? texts.savingLabel : texts.saveDataLabel }}
            </button>
          </div>
        </form>
      </ng-template>
    </app-dialog>
  `,
  styleUrl: './editor.css',
  styles: `
    .avatar {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      gap: var(--space-3) var(--space-4);
      align-items: center;
    }

    .preview {
      display: grid;
      padding: 0;
      border: 0;
      border-radius: 50%;
      background: transparent;
    }

    h3 {
      font-size: var(--text-body);
      font-weight: var(--weight-card);
    }

    .presets {
      display: flex;
      margin: 0 -6px;
    }

    /* The touch area is larger than the visible colour. */
    .presets > button {
      width: 44px;
      height: 44px;
      padding: 0;
      border: 6px solid transparent;
      border-radius: 50%;
      background: var(--colours) padding-box;
    }

    .photo {
      display: flex;
      flex-wrap: wrap;
      grid-column: 1 / -1;
      gap: var(--space-2);
    }
  `,
})
export class ProfileEditorComponent {
  readonly scene = input.required<ProfileSceneTopic>();
  readonly feedback = input.required<ProfileFeedbackTopic>();
  readonly editor = input.required<ProfileEditorTopic>();

  protected readonly presets = avatarPresets;
}
