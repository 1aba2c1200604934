import { computed, inject, Injectable } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { derivedByKey } from '../../../core/data/kept/derived-by-key';
import type { Match } from '../../../core/data/matches/match.record';
import { matchRights } from '../../../core/rights/own-rights';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { sameFields } from '../../../core/tools/lists';
import { ChatService } from '../../chat/chat.service';
import { DivisionMembershipService } from '../../divisions/division-membership.service';
import { MatchService } from '../../matches/match.service';
import { matchRequests, type MatchRequests } from './match-requests.rules';
import type { MatchViewer } from './match-scene.rules';

/**
 * What a match waits for, and from whom. Home, the inbox, the match's own page and the chats all ask here, so that they
 * never tell different stories:
 *
 *     requests.of(match).result?.canApprove // The user should agree with the submitted result.
 */
@Injectable({ providedIn: 'root' })
export class MatchRequestsService {
  private readonly chat = inject(ChatService);
  private readonly matches = inject(MatchService);
  private readonly members = inject(DivisionMembershipService);
  private readonly rights = matchRights();
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly selectedLeague = inject(LeagueContextService).selectedLeague;
  private readonly selectedLeagueId = computed(() => this.selectedLeague()?.id ?? '');

  /** The user as matches and messages may mean them. */
  readonly viewer = computed((): MatchViewer | undefined => {
    const [user, leagueId] = [this.currentUser(), this.selectedLeagueId()];
    if (!user) return undefined;
    const playerIds = this.members.getPersonIdsOfUser(user.id, leagueId);
    return { userId: user.id, playerIds, rights: this.rights() };
  });

  // An admin sees hundreds of matches: a message makes anew what its own channel tells, no more.
  private readonly channelOf = derivedByKey(
    (channelId) => this.chat.getChannelById(channelId),
    (a, b) => a === b || (!!a && !!b && sameFields(a, b)),
  );
  private readonly messagesOf = derivedByKey((channelId) => this.chat.getMessagesForChannelId(channelId));
  private readonly requests = derivedByKey((key): MatchRequests => {
    const [channelId = '', divisionId = '', matchId = ''] = key.split('/');
    return matchRequests({
      match: divisionId ? this.matches.getMatchById(divisionId, matchId) : undefined,
      channel: this.channelOf(channelId),
      messages: this.messagesOf(channelId),
      viewer: this.viewer(),
      members: divisionId ? this.members.getMembersForDivision(divisionId) : undefined,
    });
  });

  of({ id, divisionId }: Pick<Match, 'id' | 'divisionId'>): MatchRequests {
    return this.requests([this.chat.getMatchChannelId(this.selectedLeagueId(), id), divisionId, id].join('/'));
  }

  ofChannel({ id, divisionId, matchId }: ChatChannel): MatchRequests {
    return this.requests([id, divisionId, matchId].join('/'));
  }
}
