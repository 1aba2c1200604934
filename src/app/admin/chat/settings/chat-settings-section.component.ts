import { Component, computed, input } from '@angular/core';

import { maxChatDocumentSizeMb, maxChatImageSizeMb } from '../../../core/data/leagues/league-chat-settings.record';
import { fileTypesLabel } from '../../../core/files/chat-attachment.rules';
import { NumberComponent } from '../../../shared/number.component';
import { normalizeAdminChatFileSizeLimit } from './chat-settings.rules';
import type { ChatSettingsTopic } from './chat-settings.topic';
import { DiscardEditsComponent } from '../../shared/discard-edits.component';
import { SwitchComponent } from '../../shared/switch.component';

/** Which files can be attached in chats, and how large they can be. */
@Component({
  selector: 'app-admin-chat-settings-section',
  imports: [DiscardEditsComponent, NumberComponent, SwitchComponent],
  template: `
    @let words = settings().texts();
    @let present = settings().settings();
    <div>
      <p class="eyebrow">{{ words.eyebrow }}</p>
      <h3 class="card-title">{{ words.title }}</h3>
      <p class="soft">{{ words.body }}</p>
    </div>
    <app-switch
      [label]="words.attachments"
      [value]="present.attachmentsEnabled"
      [disabled]="saving()"
      (chosen)="settings().change({ attachmentsEnabled: $event })"
    />
    @for (size of sizes(); track size.name) {
      <label class="size">
        {{ size.label }}
        <app-number
          #field
          [smallest]="1"
          [most]="size.most"
          [value]="present[size.name]"
          [disabled]="saving() || !present.attachmentsEnabled"
          (input)="changeSize(size, field.text())"
        />
      </label>
    }
    <div class="ways">
      <app-discard-edits
        [hasEdits]="settings().hasChanges()"
        [disabled]="saving()"
        (discarded)="settings().discard()"
      />
      <button type="button" class="button" [disabled]="saving()" (click)="settings().saveAdminChatFileSettings()">
        {{ saving() ? words.saving : words.save }}
      </button>
    </div>
    <dl class="small">
      <dt>{{ words.allowedTypes }}</dt>
      <dd class="soft">{{ allowedTypes() }}</dd>
    </dl>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
    }

    label {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-4);
      min-height: 48px;
      font-weight: var(--weight-strong);
    }

    .size > app-number {
      width: 96px;
      text-align: right;
    }

    .ways {
      display: flex;
      flex-wrap: wrap;
      justify-content: flex-end;
      gap: var(--space-2);
    }

    dl {
      padding-top: var(--space-3);
      border-top: 1px solid var(--line);
      overflow-wrap: anywhere;
    }

    dt {
      font-weight: var(--weight-strong);
    }
  `,
})
export class AdminChatSettingsSectionComponent {
  readonly settings = input.required<ChatSettingsTopic>();
  readonly saving = input(false);

  protected readonly sizes = computed(() => {
    const { imageSize, documentSize } = this.settings().texts();
    return [
      { name: 'imageMaxSizeMb', label: imageSize, most: maxChatImageSizeMb },
      { name: 'documentMaxSizeMb', label: documentSize, most: maxChatDocumentSizeMb },
    ] as const;
  });
  protected readonly allowedTypes = computed(() => {
    const { allowedImageMimeTypes: images, allowedDocumentMimeTypes: documents } = this.settings().settings();
    return this.settings().texts().allowedTypesBody(fileTypesLabel(images), fileTypesLabel(documents));
  });

  protected changeSize({ name, most }: { readonly name: string; readonly most: number }, typed: string): void {
    this.settings().change({ [name]: normalizeAdminChatFileSizeLimit(typed, most) });
  }
}
