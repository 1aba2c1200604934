import { Component, computed, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chatbubblesOutline } from 'ionicons/icons';

import { MenuComponent, type MenuItem } from '../../shared/layers/menu.component';

export interface MatchActionTexts {
  readonly actionsEyebrow: string;
  readonly closeActionsLabel: string;
  readonly matchControlsTitle: string;
}

export interface MatchNextStep {
  readonly label: string | undefined;
  readonly run: () => unknown;
  /** The step opens the chat, so the bar needs no second button for it. */
  readonly isInChat?: boolean;
}

/** A fixed bar with the next step of the match, its chat, and a menu with all actions. */
@Component({
  selector: 'app-match-actions',
  imports: [IonIcon, MenuComponent],
  template: `
    @if (nextStep(); as step) {
      <button type="button" class="button" [disabled]="chat()?.disabled ?? false" (click)="step.run()">
        {{ step.label }}
      </button>
    }
    @if (chat(); as chat) {
      @if (!nextStep()) {
        <button type="button" class="button quiet" [disabled]="chat.disabled ?? false" (click)="chat.run()">
          <ion-icon [icon]="chatIcon" aria-hidden="true" />
          {{ chat.label }}
        </button>
      }
    }
    <div class="others">
      @if (chat(); as chat) {
        @if (nextStep() && !nextStep()?.isInChat) {
          <button
            type="button"
            class="round"
            [attr.aria-label]="chat.label"
            [title]="chat.label"
            [disabled]="chat.disabled ?? false"
            (click)="chat.run()"
          >
            <ion-icon [icon]="chatIcon" aria-hidden="true" />
          </button>
        }
      }
      @if (hasMenu()) {
        <button
          #toggle
          type="button"
          class="round toggle"
          aria-haspopup="menu"
          [attr.aria-expanded]="open()"
          [attr.aria-label]="texts().actionsEyebrow"
          [title]="texts().actionsEyebrow"
          (click)="open.set(true)"
        >
          <span aria-hidden="true">+</span>
        </button>
        @if (open()) {
          <app-menu
            [items]="actions()"
            [label]="texts().matchControlsTitle"
            [closeLabel]="texts().closeActionsLabel"
            [button]="toggle"
            [above]="true"
            (chosen)="choose($event)"
            (closed)="open.set(false)"
          />
        }
      }
    </div>
  `,
  styles: `
    /* Below the scrolling content, not on top of it: the buttons would cover a result or points. */
    :host {
      position: relative;
      display: flex;
      /* Large font size: the button has its own line. */
      flex-wrap: wrap;
      align-items: center;
      justify-content: flex-end;
      flex: none;
      gap: var(--space-3);
      padding: var(--space-2) max(var(--page-side), (100% - var(--page-width)) / 2 + var(--page-side))
        calc(var(--space-3) + env(safe-area-inset-bottom));
      background: var(--ground);
    }

    /* The page fades out above the bar. */
    :host::before {
      content: '';
      position: absolute;
      inset: auto 0 100%;
      height: var(--space-5);
      background: linear-gradient(transparent, var(--ground));
      pointer-events: none;
    }

    .button {
      flex: 1;
    }

    .others {
      display: flex;
      gap: var(--space-3);
    }

    .others:empty {
      display: none;
    }

    .round {
      display: grid;
      place-items: center;
      flex: none;
      width: 56px;
      height: 56px;
      padding: 0;
      border: 1px solid var(--line);
      border-radius: 50%;
      background: var(--surface);
      color: var(--primary-deep);
      box-shadow: var(--shadow-card);
      font-size: 24px;
    }

    .toggle {
      font-size: 32px;
      font-weight: 400;
      line-height: 1;
    }

    /* The plus turns into a cross. */
    .toggle span {
      transition: transform var(--time-control);
    }

    .toggle[aria-expanded='true'] span {
      transform: rotate(45deg);
    }
  `,
})
export class MatchActionsComponent {
  readonly actions = input.required<readonly MenuItem[]>();
  readonly nextStep = input<MatchNextStep>();
  readonly texts = input.required<MatchActionTexts>();
  readonly open = model.required<boolean>();

  protected readonly chatIcon = chatbubblesOutline;
  protected readonly chat = computed(() => this.actions().find(({ id }) => id === 'chat'));

  /** False if the menu would only contain the chat, which has its own button. */
  protected readonly hasMenu = computed(() => this.actions().some((action) => action !== this.chat()));

  protected choose(action: MenuItem): void {
    this.open.set(false);
    action.run();
  }
}
