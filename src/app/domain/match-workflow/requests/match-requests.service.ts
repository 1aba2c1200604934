import { computed, inject, Injectable } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { derivedByKey } from '../../../core/data/loaded/derived-by-key';
import type { Match } from '../../../core/data/matches/match.record';
import { matchRights } from '../../../core/rights/own-rights';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { sameFields } from '../../../core/tools/lists';
import { ChatService } from '../../chat/chat.service';
import { DivisionMembershipService } from '../../divisions/division-membership.service';
import { MatchResultFlowService } from '../../matches/match-result-flow.service';
import { MatchService } from '../../matches/match.service';
import { matchRequests, type MatchRequests } from './match-requests.rules';
import type { MatchViewer } from './match-scene.rules';

/**
 * The requests of a match, and who can answer them. Home, the inbox, the match page and the chats all use this service,
 * so that they always agree:
 *
 *     requests.of(match).result?.canApprove // The user is asked to accept the submitted result.
 */
@Injectable({ providedIn: 'root' })
export class MatchRequestsService {
  private readonly chat = inject(ChatService);
  private readonly matches = inject(MatchService);
  private readonly members = inject(DivisionMembershipService);
  private readonly results = inject(MatchResultFlowService);
  private readonly rights = matchRights();
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly selectedLeague = inject(LeagueContextService).selectedLeague;
  private readonly selectedLeagueId = computed(() => this.selectedLeague()?.id ?? '');

  /** The user, with the ids under which matches and messages can refer to them. */
  readonly viewer = computed((): MatchViewer | undefined => {
    const [user, leagueId] = [this.currentUser(), this.selectedLeagueId()];
    if (!user) return undefined;
    const playerIds = this.members.getPersonIdsOfUser(user.id, leagueId);
    return { userId: user.id, playerIds, rights: this.rights() };
  });

  // An admin sees hundreds of matches: a new message must only recompute the requests of its own channel.
  private readonly channelOf = derivedByKey(
    (channelId) => this.chat.getChannelById(channelId),
    (a, b) => a === b || (!!a && !!b && sameFields(a, b)),
  );
  private readonly messagesOf = derivedByKey((channelId) => this.chat.getMessagesForChannelId(channelId));
  private readonly requests = derivedByKey((key): MatchRequests => {
    const [channelId = '', divisionId = '', matchId = ''] = key.split('/');
    const sent = this.results.getSent(matchId);
    return matchRequests({
      match: divisionId ? this.matches.getMatchById(divisionId, matchId) : undefined,
      channel: this.channelOf(channelId),
      messages: this.messagesOf(channelId),
      viewer: this.viewer(),
      members: divisionId ? this.members.getMembersForDivision(divisionId) : undefined,
      isSeasonOver: this.matches.isSeasonOver(divisionId),
      // A refused result has to be submitted again.
      ...(sent && sent.refusal === undefined && { sentScore: sent.score }),
    });
  });

  of({ id, divisionId }: Pick<Match, 'id' | 'divisionId'>): MatchRequests {
    return this.requests([this.chat.getMatchChannelId(this.selectedLeagueId(), id), divisionId, id].join('/'));
  }

  ofChannel({ id, divisionId, matchId }: ChatChannel): MatchRequests {
    return this.requests([id, divisionId, matchId].join('/'));
  }
}
