import { Injectable } from '@angular/core';

import { answerField, callServerFunction } from '../connection/server-functions';
import { text } from '../data/stored-values';

/** Has the server mail an invite to the person it is for. */
@Injectable({ providedIn: 'root' })
export class ClubInviteEmailService {
  async sendInviteEmail(inviteId: string): Promise<{ readonly queuedAt: string }> {
    const id = inviteId.trim();
    if (!id) throw new Error('Convite inválido.');
    return {
      queuedAt: text(answerField(await callServerFunction('sendClubInviteEmail', { inviteId: id }), 'queuedAt')),
    };
  }
}
