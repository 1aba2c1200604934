import { inject, Injectable } from '@angular/core';
import { chatRefusals } from '../../core/data/chat/chat-refusals.texts';
import { withPatience } from '../../core/connection/patience';
import { Refusal } from '../../core/connection/refusal';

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
  /**
   * The messages of publications that the user has not seen succeed. Without a connection, they are sent later, so a retry
   * waits for the same ones.
   */
  private readonly posted = new Map<string, Promise<void>>();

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

  async publish({ leagueId, match, kind, channelIds, text }: MatchPublication): Promise<void> {
    const eligible = new Set(this.getEligibleChannels(leagueId).map((channel) => channel.id));
    const wanted = [...new Set(channelIds)].filter((channelId) => eligible.has(channelId));
    if (wanted.length === 0) throw new Refusal(chatRefusals, 'noChannelChosen');
    const user = this.currentUser();
    const senderName = user?.name.trim() || 'Admin da Liga';
    const keyOf = (channelId: string): string => [match.id, kind, text, channelId].join();
    const post = (channelId: string): Promise<void> => {
      const sending = this.chat.sendChannelMessage(channelId, senderName, text, {
        leagueId,
        kind: 'system',
        systemKind: 'announcement',
        divisionId: match.divisionId,
        matchId: match.id,
        matchPublicationKind: kind,
      });
      this.posted.set(keyOf(channelId), sending);
      sending.catch(() => this.posted.delete(keyOf(channelId)));
      return sending;
    };
    const sent = Promise.all(wanted.map((channelId) => this.posted.get(keyOf(channelId)) ?? post(channelId)));
    const recorded = sent.then(() =>
      this.matches.recordChatPublication({
        divisionId: match.divisionId,
        matchId: match.id,
        kind,
        channelIds: wanted,
        publishedByName: senderName,
        publishedByUserId: user?.id,
      }),
    );
    // Messages that are sent later are recorded as well, although nobody waits for them any more.
    recorded.catch(() => undefined);
    await withPatience(sent);
    await recorded;
    for (const channelId of wanted) this.posted.delete(keyOf(channelId));
  }
}
