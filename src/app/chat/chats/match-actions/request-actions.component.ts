import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { requestState, substituteRequestState } from '../../../domain/match-workflow/messages/read-workflow';
import type { ChatsTopic } from '../chats.topic';

interface Answer {
  readonly summary: string;
  readonly button?: { readonly label: string; readonly disabled: boolean; readonly run: () => unknown };
  /** What the reader has done, or who has to do it. */
  readonly note?: string;
}

/** What a request in the chat waits for, and the one thing that the reader can do about it. */
@Component({
  selector: 'app-request-actions',
  template: `
    @if (answer(); as answer) {
      <span class="pill">{{ answer.summary }}</span>
      @if (answer.button; as button) {
        <button type="button" class="button" [disabled]="button.disabled" (click)="button.run()">
          {{ button.label }}
        </button>
      } @else if (answer.note) {
        <span class="pill plain">{{ answer.note }}</span>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-2);
    }

    :host:empty {
      display: none;
    }

    .pill {
      white-space: normal;
    }

    .button {
      min-height: 44px;
      padding: 0 var(--space-4);
    }

    @media (width <= 820px) {
      .button {
        flex: 1 1 100%;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RequestActionsComponent {
  readonly chats = input.required<ChatsTopic>();
  readonly message = input.required<ChatMessage>();

  protected readonly answer = computed((): Answer | undefined => {
    switch (this.message().systemKind) {
      case 'match_result_submitted':
        return this.resultAnswer();
      case 'reschedule_requested':
        return this.scheduleAnswer();
      case 'substitute_requested':
        return this.substituteAnswer();
      default:
        return undefined;
    }
  });

  private resultAnswer(): Answer | undefined {
    const { match, result, scene } = this.chats();
    const message = this.message();
    const texts = scene.texts();
    const state = requestState(match.workflow(), message);
    if (state.closed || !match.isNewestResult(message)) return undefined;
    return {
      summary: texts.playersAccepted(state.approvals, state.required),
      button: state.canApprove
        ? {
            label: texts.agreeWithResult,
            disabled: result.isSettling() || match.isAwaited(),
            run: () => result.approveSubmittedMatchResult(message),
          }
        : undefined,
      note: state.hasApproved ? texts.resultAgreed : state.isOwn ? texts.resultOwn : undefined,
    };
  }

  private scheduleAnswer(): Answer {
    const { match, schedule, scene } = this.chats();
    const message = this.message();
    const texts = scene.texts();
    const state = requestState(match.workflow(), message);
    return {
      summary: texts.playersAccepted(state.approvals, state.required),
      button: state.canApprove
        ? {
            label: texts.acceptChange,
            disabled: schedule.isSettling() || match.isAwaited(),
            run: () => schedule.approveScheduleRequest(message),
          }
        : undefined,
      note: state.hasApproved ? texts.changeAccepted : state.isOwn ? texts.changeOwn : undefined,
    };
  }

  private substituteAnswer(): Answer {
    const { match, substitutes, scene } = this.chats();
    const message = this.message();
    const texts = scene.texts();
    const state = substituteRequestState(match.workflow(), message);
    const isBusy = substitutes.substitutePickerSubmitting();
    const waiting = state.partner ? texts.waitingFor(state.partner) : texts.waitingForPartner;
    const partnerOnly = state.partner ? texts.onlyPartner(state.partner) : texts.onlyThePartner;
    if (state.isAssigned) {
      const summary = state.substitute ? texts.substituteIs(state.substitute) : texts.substituteAdded;
      return { summary, note: texts.substituteAdded };
    }
    return {
      summary: state.isPartner ? texts.selectSubstitute : waiting,
      button: substitutes.canAddSubstituteToRequest(message)
        ? {
            label: isBusy ? texts.adding : texts.addSubstitute,
            disabled: isBusy || match.isAwaited(),
            run: () => substitutes.openSubstitutePicker(message),
          }
        : undefined,
      note: state.isOwn ? undefined : partnerOnly,
    };
  }
}
