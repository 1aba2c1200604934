import { ChangeDetectionStrategy, Component, input } from '@angular/core';

import { DialogComponent } from '../../shared/dialog.component';
import type { MatchPublicationTopic } from './match-publication.topic';
import type { MatchSceneTopic } from './match-scene.topic';

/** Chooses the channels that are told of the match. */
@Component({
  selector: 'app-publication-dialog',
  imports: [DialogComponent],
  template: `
    @let texts = scene().uiText();
    @let saving = publication().publicationSaving();
    @let selected = publication().selectedPublicationChannelIds();
    <app-dialog
      [eyebrow]="texts.channelsEyebrow"
      [heading]="texts.publishMatchLabel"
      [closeLabel]="scene().sentences().close"
      [open]="publication().publicationModalOpen()"
      [locked]="saving"
      (closed)="publication().closePublicationModal()"
    >
      <ng-template>
        <p class="soft">{{ texts.publicationBody }}</p>
        <ul>
          @for (channel of publication().publicationChannelOptions(); track channel.id) {
            @let isSelected = selected.has(channel.id);
            <li>
              <button
                type="button"
                role="checkbox"
                [attr.aria-checked]="isSelected"
                [disabled]="saving"
                (click)="publication().togglePublicationChannel(channel.id)"
              >
                <span class="box" aria-hidden="true">{{ isSelected ? '✓' : '' }}</span>
                <span class="name">
                  <strong>{{ channel.title }}</strong>
                  <span class="soft small">{{ channel.subtitle }}</span>
                </span>
              </button>
            </li>
          }
        </ul>
        <div class="actions">
          <button
            type="button"
            class="button quiet"
            [disabled]="saving"
            (click)="publication().closePublicationModal()"
          >
            {{ texts.cancelLabel }}
          </button>
          <button
            type="button"
            class="button"
            [disabled]="saving || selected.size === 0"
            (click)="publication().publishMatchFromDetails()"
          >
            {{ saving ? texts.publishingLabel : texts.publishLabel }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    ul {
      display: grid;
      gap: var(--space-2);
    }

    li > button {
      display: flex;
      gap: var(--space-3);
      align-items: center;
      width: 100%;
      min-height: 56px;
      padding: var(--space-2) var(--space-3);
      border: 1px solid var(--line);
      border-radius: var(--corner-control);
      background: var(--surface);
      text-align: left;
    }

    li > button[aria-checked='true'] {
      border-color: var(--primary-fill);
      background: var(--primary-wash);
    }

    .box {
      display: grid;
      place-items: center;
      flex: none;
      box-sizing: border-box;
      width: 24px;
      height: 24px;
      border: 2px solid var(--ink-faint);
      border-radius: 7px;
      color: var(--on-primary);
      font-weight: var(--weight-title);
    }

    [aria-checked='true'] .box {
      border-color: var(--primary-fill);
      background: var(--primary-fill);
    }

    .name {
      display: grid;
      min-width: 0;
      overflow-wrap: anywhere;
    }

    .actions {
      display: flex;
      gap: var(--space-3);
    }

    .actions > * {
      flex: 1 1 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PublicationDialogComponent {
  readonly scene = input.required<MatchSceneTopic>();
  readonly publication = input.required<MatchPublicationTopic>();
}
