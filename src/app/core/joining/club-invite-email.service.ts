import { Injectable } from '@angular/core';
import { inviteRefusals } from './invite-refusals.texts';
import { Refusal } from '../connection/refusal';

import { answerField, callServerFunction } from '../connection/server-functions';
import { text } from '../data/stored-values';
import { uniqueId } from '../tools/unique-id';

@Injectable({ providedIn: 'root' })
export class ClubInviteEmailService {
  /** Request ids by invite: a retry after a lost response does not send a second mail. */
  private readonly unanswered = new Map<string, string>();

  async sendInviteEmail(inviteId: string): Promise<{ readonly queuedAt: string }> {
    const id = inviteId.trim();
    if (!id) throw new Refusal(inviteRefusals, 'invalid');
    const requestId = this.unanswered.get(id) ?? uniqueId();
    this.unanswered.set(id, requestId);
    const answer = await callServerFunction('sendClubInviteEmail', { inviteId: id, requestId });
    this.unanswered.delete(id);
    return { queuedAt: text(answerField(answer, 'queuedAt')) };
  }
}
