import { inject, Injectable, untracked } from '@angular/core';

import { mayHaveHappened } from '../../core/connection/failure.rules';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { Match, MatchSubstitution } from '../../core/data/matches/match.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { getMatchPlayerDisplayNames } from '../../core/names/match-player-name.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { clock } from '../../core/tools/clock';
import { ChatService } from '../chat/chat.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { matchChannelRequest, matchChannelTitle } from '../match-workflow/match-channel';
import { asStep, messageInMatch, withdrawnPlayerMessage } from '../match-workflow/messages/match-workflow';
import { MatchService } from '../matches/match.service';
import { RoundService } from '../matches/round.service';
import { needsSubstitute, unpostedRequestsOf } from './season-roster.rules';

const askingTakesAtMost = 60_000;

/**
 * Updates the channels of matches after a player has left, returned to or joined the season: posts substitute requests,
 * and adds and removes players. The roster and the matches are already stored: if the connection is lost here, the
 * device of the next admin can post the missing requests.
 */
@Injectable({ providedIn: 'root' })
export class RosterNewsService {
  private readonly chat = inject(ChatService);
  private readonly divisions = inject(DivisionService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly rounds = inject(RoundService);
  private readonly matches = inject(MatchService);
  private readonly language = inject(AppLanguageService).language;
  /** The ids of requests that this device posts for another one. */
  private readonly takenOver = new Set<string>();

  /** Posts the missing substitute requests. Returns the matches in which this has failed. */
  async askForSubstitutes(matches: readonly Match[]): Promise<readonly Match[]> {
    return (await this.post(matches)).failed;
  }

  private async post(matches: readonly Match[]): Promise<{ readonly failed: readonly Match[]; isCutOff: boolean }> {
    const failed: Match[] = [];
    let isCutOff = false;
    for (const match of matches) {
      try {
        if (isCutOff) failed.push(match);
        else for (const request of unpostedRequestsOf(match)) await this.ask(match, request);
      } catch (error) {
        console.error('Failed to ask for a substitute in the channel of a match:', error);
        isCutOff = mayHaveHappened(error);
        failed.push(match);
      }
    }
    return { failed, isCutOff };
  }

  /**
   * Posts the requests that another device could not post, because it lost the connection or the app was ended. Call this
   * whenever the matches or the time change.
   */
  async askForThoseLeft(matches: readonly Match[]): Promise<void> {
    const latest = clock.now().getTime() - askingTakesAtMost;
    const idsOf = (match: Match) => unpostedRequestsOf(match).map(({ id }) => id);
    const left = matches.filter((match) =>
      unpostedRequestsOf(match).some(
        ({ id, requestedAt }) => !this.takenOver.has(id) && Date.parse(requestedAt) < latest,
      ),
    );
    for (const id of left.flatMap(idsOf)) this.takenOver.add(id);
    const { failed, isCutOff } = await this.post(left);
    if (isCutOff) for (const id of failed.flatMap(idsOf)) this.takenOver.delete(id);
  }

  async replaceInChannels(
    matches: readonly Match[],
    member: DivisionMember,
    replacement: DivisionMember,
  ): Promise<void> {
    try {
      for (const match of matches) await this.replaceInChannel(match, member, replacement);
    } catch (error) {
      console.error('Failed to add a new player to the channel of a match:', error);
    }
  }

  /** Posts that a returned player needs no substitute any more, and adds the player to the channels again. */
  async welcomeBack(matches: readonly Match[], member: DivisionMember): Promise<void> {
    try {
      for (const match of matches) await this.bringBack(match, member);
    } catch (error) {
      console.error('Failed to add a returned player to the channel of a match:', error);
    }
  }

  private async bringBack(match: Match, member: DivisionMember): Promise<void> {
    const request = match.substitutions?.find(
      ({ status, replacedPlayerId }) => status === 'cancelled' && replacedPlayerId === personIdOf(member),
    );
    if (!request?.sourceChannelId) return;
    const division = untracked(() => this.memberships.getMembersForDivision(match.divisionId));
    const channel = await this.openChannel(match);
    const { id, step } = asStep.substituteWithdrawn(channel.id, request);
    const told = { ...step!, language: this.language() };
    const message = messageInMatch(told, { match, members: division });
    if (message) await this.chat.tellOnce(channel, { ...message, id, step: told });
  }

  private async ask(match: Match, request: MatchSubstitution): Promise<void> {
    const channel = await this.openChannel(match);
    const asks = withdrawnPlayerMessage(this.language(), request.replacedPlayerName, request.partnerPlayerName ?? '');
    await this.chat.tellOnce(channel, { ...asks, ...asStep.substituteRequested(channel.id, request) });
    await this.matches.change({ divisionId: match.divisionId, matchId: match.id }, ({ substitutions }) => ({
      substitutions: substitutions?.map((one) =>
        one.id === request.id ? { ...one, sourceChannelId: channel.id } : one,
      ),
    }));
  }

  private async openChannel(match: Match): Promise<ChatChannel> {
    const places = untracked(() => this.memberships.getMembersForDivision(match.divisionId));
    const division = untracked(() => this.divisions.getDivisionById(match.divisionId))?.name;
    const round = untracked(() => this.rounds.getRoundById(match.roundId))?.name;
    const subtitle = [division, round, needsSubstitute(match) && 'Substituto necessário'].filter(Boolean).join(' · ');
    const request = matchChannelRequest(match, places, subtitle);
    const { participantUserIds } = request;
    return this.storeChannel(this.chat.ensureMatchChannel(request), { status: 'active', participantUserIds });
  }

  private async replaceInChannel(match: Match, member: DivisionMember, replacement: DivisionMember): Promise<void> {
    const leagueId = getLeagueIdFromDivisionId(match.divisionId);
    const channel = untracked(() => this.chat.getChannelById(this.chat.getMatchChannelId(leagueId, match.id)));
    if (!channel) return;
    const names = getMatchPlayerDisplayNames(match);
    const userIds = (channel.participantUserIds ?? []).filter((userId) => userId !== member.userId);
    await this.storeChannel(channel, {
      title: matchChannelTitle(names),
      participantNames: names,
      participantUserIds: [...new Set([...userIds, replacement.userId])],
    });
  }

  /**
   * Changes a match's channel. Creates or loads the channel first, because this device may not have its latest data.
   */
  private async storeChannel(channel: ChatChannel, changes: Partial<ChatChannel>): Promise<ChatChannel> {
    await this.chat.persistMatchChannel(channel);
    const prepared = untracked(() => this.chat.getChannelById(channel.id)) ?? channel;
    await this.chat.updateChatChannel({ ...prepared, ...changes });
    return { ...prepared, ...changes };
  }
}
