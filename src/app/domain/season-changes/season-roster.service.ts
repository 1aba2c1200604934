import { inject, Injectable, untracked } from '@angular/core';

import { CurrentUserService } from '../../core/session/current-user.service';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { DivisionMember, RosterExitDestination } from '../../core/data/competition/division-member.record';
import type { Season } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { Match } from '../../core/data/matches/match.record';
import {
  buildPlayerPoolId,
  getSeasonIdFromDivisionId,
  isPlayerPoolDivisionId,
} from '../../core/names/competition-id.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { getMatchPlayerDisplayNames } from '../../core/names/match-player-name.rules';
import { playerFinder } from '../../core/names/player-names.rules';
import { nowText } from '../../core/tools/time';
import { ChatService } from '../chat/chat.service';
import { withdrawnPlayerMessage } from '../match-workflow/messages/match-workflow';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { partnerOf, playerNamesOf } from '../matches/match-players.rules';
import { MatchService } from '../matches/match.service';
import { RoundService } from '../matches/round.service';
import { SeasonContextService } from '../seasons/season-context.service';
import {
  analyzeMember,
  buildPlaceholder,
  capacityProblem,
  eligibleReplacements,
  getRosterCapacityState,
  getRosterLockState,
  matchChannelTitle,
  participantIdsOf,
  placeholderIdOf,
  placeholderName,
  withExit,
  type RosterCapacityState,
  type RosterLockState,
  type RosterMemberAnalysis,
} from './season-roster.rules';

export interface SeasonWithdrawalResult {
  readonly withdrawnMember: DivisionMember;
  readonly placeholderMember: DivisionMember;
  readonly requestsCreated: number;
  readonly requestFailures: number;
}

export interface DirectReplacementResult {
  readonly withdrawnMember: DivisionMember;
  readonly replacementMember: DivisionMember;
}

/** Guards the players of a season once it has begun. */
@Injectable({ providedIn: 'root' })
export class SeasonRosterService {
  private readonly backend = inject(FirebaseReadService);
  private readonly dataService = injectDataService();
  private readonly leagues = inject(LeagueContextService);
  private readonly seasons = inject(SeasonContextService);
  private readonly divisions = inject(DivisionService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly rounds = inject(RoundService);
  private readonly matches = inject(MatchService);
  private readonly chat = inject(ChatService);
  private readonly currentUser = inject(CurrentUserService).currentUser;

  getRosterLockState(season: Season | undefined): RosterLockState {
    if (!season) return { locked: false, source: 'open' };
    const matches = this.divisions
      .getDivisionsForSeason(season.id)
      .flatMap(({ id }) => this.matches.getMatchesForDivision(id));
    return getRosterLockState(season, matches, nowText());
  }

  getRosterCapacityState(season: Season | undefined): RosterCapacityState {
    if (!season) return { divisionCount: 0, missingSlots: 0, excessPlayers: 0, complete: false };
    return getRosterCapacityState(
      this.divisions.getDivisionsForSeason(season.id).map((division) => ({
        division,
        members: this.memberships.getMembersForDivision(division.id),
      })),
    );
  }

  analyzeMember(member: DivisionMember): RosterMemberAnalysis {
    const { divisionId } = member;
    const members = this.memberships.getMembersForDivision(divisionId);
    return analyzeMember(member, members, this.matches.getMatchesForDivision(divisionId));
  }

  getEligibleDirectReplacements(member: DivisionMember): DivisionMember[] {
    return eligibleReplacements(member, this.memberships.getMembersForDivision(poolIdOf(member)));
  }

  async lockRoster(season: Season): Promise<Season> {
    const locked = this.buildRosterLock(season);
    if (locked === season) return season;
    if (this.backend.isConfigured()) await (await this.dataService()).upsertSeason(locked);
    this.seasons.upsertSeason(locked);
    return locked;
  }

  /** The season with its lock, still to be stored; the same season when it has one. Fails while places are open. */
  buildRosterLock(season: Season): Season {
    const problem = capacityProblem(untracked(() => this.getRosterCapacityState(season)));
    if (problem) throw new Error(problem);
    if (season.rosterLockedAt) return season;
    const state = untracked(() => this.getRosterLockState(season));
    return {
      ...season,
      rosterLockedAt: state.lockedAt ?? nowText(),
      rosterLockedByUserId: untracked(this.currentUser)?.id,
      rosterLockedByName: state.locked ? 'Sistema' : this.performerName(),
    };
  }

  /** The player's place stays open for the rest of the season, and a substitute is asked for in each match to come. */
  async withdrawPlayer(
    member: DivisionMember,
    destination: RosterExitDestination,
    reason?: string,
    annulHistoricalPoints = false,
  ): Promise<SeasonWithdrawalResult> {
    if (member.seasonPlaceholder) throw new Error('O lugar Sub não pode ser retirado como se fosse um jogador.');
    if (member.seasonRosterExit) throw new Error('Este jogador já foi retirado do plantel desta época.');
    const { remainingMatches } = untracked(() => this.analyzeMember(member));
    const now = nowText();
    const withdrawnMember = withExit(member, {
      ...this.exit(destination, reason, now),
      preserveHistoricalPoints: !annulHistoricalPoints,
      annulHistoricalPoints,
      placeholderMemberId: placeholderIdOf(member),
    });
    const placeholderMember = buildPlaceholder(member, now);
    await this.storeMembers([withdrawnMember, placeholderMember]);

    let requestsCreated = 0;
    let requestFailures = 0;
    for (const match of remainingMatches) {
      try {
        if (await this.requestSubstitute(match, withdrawnMember)) requestsCreated++;
      } catch (error) {
        console.error('Failed to request a substitute for a withdrawn player:', error);
        requestFailures++;
      }
    }
    return { withdrawnMember, placeholderMember, requestsCreated, requestFailures };
  }

  async directReplacePlayer(
    member: DivisionMember,
    replacement: DivisionMember,
    destination: RosterExitDestination,
    reason?: string,
  ): Promise<DirectReplacementResult> {
    const { canDirectReplace, remainingMatches } = untracked(() => this.analyzeMember(member));
    if (!canDirectReplace) {
      throw new Error('A substituição direta só é permitida enquanto o jogador não tiver participado em nenhum jogo.');
    }
    if (replacement.seasonPlaceholder) throw new Error('Seleciona um jogador real para a substituição direta.');
    const poolId = poolIdOf(member);
    if (replacement.divisionId !== poolId) {
      throw new Error('O jogador substituto tem de estar fora das divisões desta época.');
    }
    await this.matches.replacePlayerInOpenMatches({
      divisionId: member.divisionId,
      replacedPlayerName: member.displayName,
      replacementPlayerName: replacement.displayName,
    });

    const now = nowText();
    const exit = {
      ...this.exit(destination, reason, now),
      preserveHistoricalPoints: true,
      annulHistoricalPoints: false,
    };
    const withdrawnMember = { ...withExit(member, exit), divisionId: poolId };
    const replacementMember: DivisionMember = {
      ...replacement,
      divisionId: member.divisionId,
      leagueStatus: 'active',
      seasonRosterExit: undefined,
      updatedAt: now,
    };
    await this.storeMembers([withdrawnMember, replacementMember]);
    for (const match of remainingMatches) await this.replaceInChannel(match, member, replacement);
    return { withdrawnMember, replacementMember };
  }

  private exit(destination: RosterExitDestination, reason: string | undefined, effectiveAt: string) {
    return {
      status: 'withdrawn',
      destination,
      effectiveAt,
      reason: reason?.trim() || undefined,
      performedByUserId: untracked(this.currentUser)?.id,
      performedByName: this.performerName(),
    } as const;
  }

  private performerName(): string {
    return untracked(this.currentUser)?.name.trim() || 'Administrador';
  }

  private async storeMembers(members: readonly DivisionMember[]): Promise<void> {
    for (const member of members) this.memberships.upsertLocalMember(member);
    if (!this.backend.isConfigured()) return;
    const data = await this.dataService();
    await data.changeRecords(async (records) => {
      const places = await Promise.all(members.map(({ id }) => records.place(id)));
      members.forEach((member, index) => {
        const place = places[index];
        const { divisionId, leagueStatus, seasonRosterExit } = member;
        if (place) records.changePlace(place, { divisionId, leagueStatus, seasonRosterExit });
        else records.addPlace(member);
      });
    });
  }

  /** Answers false when the match has such a request already. */
  private async requestSubstitute(match: Match, member: DivisionMember): Promise<boolean> {
    const division = untracked(() => this.memberships.getMembersForDivision(member.divisionId));
    const find = playerFinder([member, ...division]);
    const isMember = (name: string) => find(name)?.id === member.id;
    const isRequested = match.substitutions?.some(
      ({ status, origin, replacedPlayerName }) =>
        status !== 'cancelled' && origin === 'season_withdrawal' && isMember(replacedPlayerName),
    );
    if (isRequested) return false;
    const league = untracked(this.leagues.selectedLeague);
    if (!league) throw new Error('Liga não encontrada.');

    const names = playerNamesOf(match);
    const partnerName = partnerOf(match, isMember) ?? '';
    const shownNames = getMatchPlayerDisplayNames(match).map((shown, place) =>
      isMember(names[place] ?? '') ? placeholderName : shown,
    );
    const channelId = await this.openChannel(league.id, match, shownNames, participantIdsOf(match, member, division));
    await this.matches.registerSubstituteRequest({
      divisionId: match.divisionId,
      matchId: match.id,
      replacedPlayerName: member.displayName,
      replacedPlayerUserId: member.userId,
      partnerPlayerName: partnerName,
      partnerPlayerUserId: find(partnerName)?.userId,
      requestedByName: member.displayName,
      requestedByUserId: member.userId,
      sourceChannelId: channelId,
      origin: 'season_withdrawal',
      displayPlaceholderName: placeholderName,
    });
    const { kind, text } = withdrawnPlayerMessage(member.displayName, partnerName);
    await this.chat.sendSystemMessage(channelId, text, kind);
    return true;
  }

  private async openChannel(
    leagueId: string,
    match: Match,
    participantNames: readonly string[],
    participantUserIds: readonly string[],
  ): Promise<string> {
    const division = untracked(() => this.divisions.getDivisionById(match.divisionId))?.name;
    const round = untracked(() => this.rounds.getRoundById(match.roundId))?.name;
    const draft = this.chat.ensureMatchChannel({
      leagueId,
      matchId: match.id,
      title: matchChannelTitle(participantNames),
      subtitle: [division, round, 'Substituto necessário'].filter(Boolean).join(' · '),
      divisionId: match.divisionId,
      participantUserIds,
      participantNames,
    });
    await this.storeChannel(draft, { status: 'active', participantUserIds, participantNames });
    return draft.id;
  }

  /** The channel may be new, or what is stored of it may be more than this device knows: it is prepared first. */
  private async storeChannel(channel: ChatChannel, changes: Partial<ChatChannel>): Promise<void> {
    await this.chat.persistMatchChannel(channel);
    const prepared = untracked(() => this.chat.getChannelById(channel.id)) ?? channel;
    await this.chat.updateChatChannel({ ...prepared, ...changes });
  }

  private async replaceInChannel(match: Match, member: DivisionMember, replacement: DivisionMember): Promise<void> {
    const leagueId = untracked(this.leagues.selectedLeague)?.id ?? '';
    const channel = untracked(() => this.chat.getChannelById(this.chat.getMatchChannelId(leagueId, match.id)));
    if (!channel) return;
    const isMember = playerFinder([member]);
    const names = (channel.participantNames ?? []).map((name) => (isMember(name) ? replacement.displayName : name));
    const userIds = (channel.participantUserIds ?? []).filter((userId) => userId !== member.userId);
    await this.storeChannel(channel, {
      title: matchChannelTitle(names),
      participantNames: [...new Set(names)],
      participantUserIds: [...new Set([...userIds, replacement.userId])],
    });
  }
}

const poolIdOf = ({ divisionId }: DivisionMember): string =>
  isPlayerPoolDivisionId(divisionId) ? divisionId : buildPlayerPoolId(getSeasonIdFromDivisionId(divisionId));
