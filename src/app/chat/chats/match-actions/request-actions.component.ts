import { Component, computed, input } from '@angular/core';

import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { ResultRequest } from '../../../domain/match-workflow/requests/result-request.rules';
import type { ScheduleRequest } from '../../../domain/match-workflow/requests/schedule-requests.rules';
import type { SubstituteRequest } from '../../../domain/match-workflow/requests/substitute-requests.rules';
import { WinnerMarkComponent } from '../../../shared/winner-mark.component';
import { winnersLine } from '../../../shared/winners.texts';
import type { ChatsTopic } from '../chats.topic';

interface AnswerButton {
  readonly label: string;
  readonly disabled: boolean;
  readonly run: () => unknown;
}

interface Answer {
  readonly winners?: string;
  readonly summary: string;
  readonly button?: AnswerButton;
  /** Undoes a step. It is less prominent, to avoid accidental taps. */
  readonly undo?: AnswerButton;
  /** What the user has already done, or who has to act. Only shown without buttons. */
  readonly note?: string;
}

/** The state of a request, and the user's next step for it. */
@Component({
  selector: 'app-request-actions',
  imports: [WinnerMarkComponent],
  template: `
    @if (answer(); as answer) {
      @if (answer.winners; as winners) {
        <app-winner-mark [text]="winners" />
      }
      <span class="pill">{{ answer.summary }}</span>
      @if (answer.button; as button) {
        <button type="button" class="button" [disabled]="button.disabled" (click)="button.run()">
          {{ button.label }}
        </button>
      }
      @if (answer.undo; as undo) {
        <button type="button" class="button quiet" [disabled]="undo.disabled" (click)="undo.run()">
          {{ undo.label }}
        </button>
      }
      @if (answer.note && !answer.button && !answer.undo) {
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
      .button:not(.quiet) {
        flex: 1 1 100%;
      }
    }
  `,
})
export class RequestActionsComponent {
  readonly chats = input.required<ChatsTopic>();
  readonly message = input.required<ChatMessage>();

  protected readonly answer = computed((): Answer | undefined => {
    const { id } = this.message();
    const { result, schedule = [], substitutes = [] } = this.chats().match.requests() ?? {};
    if (result?.messageId === id) return this.resultAnswer(result);
    const day = schedule.find(({ messageId }) => messageId === id);
    if (day) return this.scheduleAnswer(day);
    const substitute = substitutes.find(({ messageId }) => messageId === id);
    return substitute && this.substituteAnswer(substitute);
  });

  private resultAnswer(request: ResultRequest): Answer {
    const { match, result, scene } = this.chats();
    const texts = scene.texts();
    return {
      winners: winnersLine(scene.language(), match.playersLabel(), request.score),
      summary: texts.playersAccepted(request.approvers.length, request.required),
      button:
        request.canApprove && match.isInUse()
          ? {
              label: texts.agreeWithResult,
              disabled: result.isSettling() || match.isAwaited(),
              run: result.approveSubmittedMatchResult,
            }
          : undefined,
      note: request.hasApproved ? texts.resultAgreed : request.isOwn ? texts.resultOwn : undefined,
    };
  }

  private scheduleAnswer(request: ScheduleRequest): Answer {
    const { match, schedule, scene, askFirst } = this.chats();
    const texts = scene.texts();
    if (request.isOver) return { summary: texts.requestOver };
    const withdraw = () => schedule.withdrawScheduleRequest(request);
    return {
      summary: texts.playersAccepted(request.approvals, request.required),
      button:
        request.canApprove && match.isInUse()
          ? {
              label: texts.acceptChange,
              disabled: schedule.isSettling() || match.isAwaited(),
              run: () => schedule.approveScheduleRequest(request),
            }
          : undefined,
      undo:
        request.canWithdraw && match.isInUse()
          ? {
              label: texts.withdrawRequest,
              disabled: schedule.isSettling() || match.isAwaited(),
              // Ask only if players have accepted, because a withdrawal loses their answers.
              run: () => (request.approvals > 0 ? askFirst('withdrawal', texts.withdrawRequest, withdraw) : withdraw()),
            }
          : undefined,
      note: request.hasApproved ? texts.changeAccepted : request.isOwn ? texts.changeOwn : undefined,
    };
  }

  private substituteAnswer(request: SubstituteRequest): Answer {
    const { match, substitutes, scene, askFirst } = this.chats();
    const texts = scene.texts();
    const isBusy = substitutes.substitutePickerSubmitting();
    const isBusyOrLoading = substitutes.isUndoing() || match.isAwaited();
    if (request.isOver) return { summary: texts.requestOver };
    const { isForAdmins, requesterId } = request;
    const partner = match.partnerNameOf(requesterId);
    const asked = isForAdmins ? texts.anAdmin : partner;
    const waiting = asked ? texts.waitingFor(asked) : texts.waitingForPartner;
    const others = partner ? texts.onlyPartner(partner) : texts.onlyThePartner;
    if (request.isAssigned) {
      const summary = request.substitute ? texts.substituteIs(request.substitute) : texts.substituteAdded;
      const release = () => substitutes.releaseSubstitute(request);
      return {
        summary,
        undo:
          request.canRelease && match.isInUse()
            ? {
                label: texts.releaseSubstitute,
                disabled: isBusyOrLoading,
                run: () => askFirst('release', texts.releaseSubstitute, release),
              }
            : undefined,
        note: texts.substituteAdded,
      };
    }
    return {
      summary: request.isPartner || request.isAsked ? texts.selectSubstitute : waiting,
      button: substitutes.canAddSubstituteToRequest(request)
        ? {
            label: isBusy ? texts.adding : texts.addSubstitute,
            disabled: isBusy || match.isAwaited(),
            run: () => substitutes.openSubstitutePicker(request),
          }
        : undefined,
      undo:
        request.canWithdraw && match.isInUse()
          ? {
              label: texts.withdrawRequest,
              disabled: isBusyOrLoading,
              run: () => substitutes.withdrawRequest(request),
            }
          : undefined,
      note: request.isOwn ? undefined : isForAdmins ? texts.onlyAdmins : others,
    };
  }
}
