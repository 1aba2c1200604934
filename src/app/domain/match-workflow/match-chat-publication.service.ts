import { inject, Injectable } from '@angular/core';
import { chatRefusals } from '../../core/data/chat/chat-refusals.texts';
import { Refusal } from '../../core/connection/refusal';

import { sha256 } from '../../core/tools/sha-256';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { ChatChannelType } from '../../core/data/chat/chat-channel.record';
import type { Match } from '../../core/data/matches/match.record';
import { naturalOrder } from '../../core/language/text-order';
import { MatchService } from '../matches/match.service';
import { ChatService } from '../chat/chat.service';

type PublicationChannelType = Exclude<ChatChannelType, 'match'>;

export interface PublicationChannelOption {
  readonly id: string;
  readonly title: string;
  readonly subtitle: string;
  readonly type: PublicationChannelType;
  /** Only for the channel of a division. */
  readonly divisionId?: string;
}

interface MatchPublication {
  readonly id: string;
  readonly leagueId: string;
  readonly match: Match;
  readonly kind: 'upcoming' | 'result';
  readonly channelIds: readonly string[];
  readonly text: string;
}

const typesInOrder: readonly PublicationChannelType[] = ['global', 'division', 'custom'];
const subtitles: Record<PublicationChannelType, string> = {
  global: 'Canal geral',
  division: 'Canal de divisão',
  custom: 'Canal personalizado',
};

/** Publishes an upcoming match or a result in channels in which admins allow it. */
@Injectable({ providedIn: 'root' })
export class MatchChatPublicationService {
  private readonly chat = inject(ChatService);
  private readonly matches = inject(MatchService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  readonly canPublish = inject(GlobalAdminAccessService).mayWriteInChats;

  getEligibleChannels(leagueId: string): PublicationChannelOption[] {
    const open = this.chat
      .getChannelsForLeague(leagueId)
      .filter((channel) => channel.status === 'active' && channel.adminVisible !== false)
      .filter((channel) => channel.matchPublicationsEnabled === true);
    return typesInOrder.flatMap((type) =>
      open
        .filter((channel) => channel.type === type)
        .map(({ id, title, subtitle, divisionId }) => ({
          id,
          title,
          subtitle: subtitle || subtitles[type],
          type,
          divisionId,
        }))
        .sort((a, b) => naturalOrder(a.title, b.title)),
    );
  }

  async publish({ id, leagueId, match, kind, channelIds, text }: MatchPublication): Promise<void> {
    const eligible = new Set(this.getEligibleChannels(leagueId).map((channel) => channel.id));
    const wanted = [...new Set(channelIds)].filter((channelId) => eligible.has(channelId));
    if (wanted.length === 0) throw new Refusal(chatRefusals, 'noChannelChosen');
    const user = this.currentUser();
    const senderName = user?.name.trim() || 'Admin da Liga';
    for (const channelId of wanted) {
      await this.chat.sendChannelMessage(channelId, senderName, text, {
        id: sha256(`${channelId} ${id}`),
        leagueId,
        kind: 'system',
        systemKind: 'announcement',
        divisionId: match.divisionId,
        matchId: match.id,
        matchPublicationKind: kind,
      });
    }
    await this.matches.recordChatPublication({
      divisionId: match.divisionId,
      matchId: match.id,
      kind,
      channelIds: wanted,
      publishedByName: senderName,
      publishedByUserId: user?.id,
    });
  }
}
