import { inject, Injectable, untracked } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { ClubPlayer } from '../../../core/data/people/club-player.record';
import { LeagueMembershipService } from '../../../core/rights/league-membership.service';
import { cellOfUser } from '../../../core/session/cell-of-user';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import {
  clubIdOf,
  divisionIdsOf,
  isClubWide,
  linkedLeagueIds,
  mentionCandidates,
  namelessUserIds,
  type ChatMentionCandidate,
  type KnownProfile,
  type MentionScene,
} from './mention-candidates.rules';

const profileBatch = 12;

/** Who can be mentioned in a channel. What that takes is read once, when somebody first types "@" there. */
@Injectable({ providedIn: 'root' })
export class ChatMentionService {
  private readonly read = inject(FirebaseReadService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly leagueMembers = inject(LeagueMembershipService);
  private readonly divisionMembers = inject(DivisionMembershipService);
  private readonly divisions = inject(DivisionService);
  private readonly seasons = inject(SeasonContextService);

  private readonly profiles = cellOfUser<ReadonlyMap<string, KnownProfile>>(() => new Map());
  private readonly clubPlayers = cellOfUser<ReadonlyMap<string, readonly ClubPlayer[]>>(() => new Map());
  private readonly errors = cellOfUser<ReadonlyMap<string, string>>(() => new Map());
  private readonly loads = cellOfUser<ReadonlyMap<string, Promise<void>>>(() => new Map());
  /** The leagues, divisions and clubs that were read for a mention. */
  private readonly refreshed = cellOfUser(() => new Set<string>());

  readonly isLoadingForChannel = (channelId: string): boolean => this.loads().has(channelId);
  readonly getErrorForChannel = (channelId: string): string | undefined => this.errors().get(channelId);

  /** Those whom `query` finds, or everybody, up to as many as a list can show. */
  getCandidatesForChannel(
    channel: ChatChannel | undefined,
    leagueId = '',
    clubId = '',
    query = '',
  ): ChatMentionCandidate[] {
    return channel ? mentionCandidates(this.sceneOf(channel, leagueId, clubId), query) : [];
  }

  private sceneOf(channel: ChatChannel, leagueId = '', clubId = ''): MentionScene {
    return {
      channel,
      leagueId,
      leagueMembers: this.leagueMembers.memberships(),
      divisionMembers: this.divisionMembers.members(),
      clubPlayers: this.clubPlayers().get(clubIdOf(channel, clubId)) ?? [],
      profiles: this.profiles(),
      divisionOf: (divisionId) => this.divisions.getDivisionById(divisionId),
      currentUserId: this.currentUser()?.id ?? '',
    };
  }

  /** Never fails: the error stands beside what is known. */
  ensureCandidatesForChannel(channel: ChatChannel, leagueId?: string, clubId?: string): Promise<void> {
    return untracked(() => {
      const running = this.loads().get(channel.id);
      if (running) return running;
      const load = this.loadCandidatesForChannel(channel, leagueId, clubId).finally(() =>
        this.loads.update((loads) => new Map([...loads].filter(([id, held]) => id !== channel.id || held !== load))),
      );
      this.loads.update((loads) => new Map(loads).set(channel.id, load));
      return load;
    });
  }

  private async loadCandidatesForChannel(channel: ChatChannel, leagueId?: string, clubId?: string): Promise<void> {
    const refreshed = this.refreshed();
    const isCurrent = () => untracked(this.refreshed) === refreshed;
    const begun: string[] = [];
    const once = (key: string, refresh: () => Promise<void>): Promise<void> | undefined => {
      if (refreshed.has(key)) return undefined;
      refreshed.add(key);
      begun.push(key);
      return refresh();
    };
    try {
      const club = isClubWide(channel) ? clubIdOf(channel, clubId) : '';
      await Promise.all([
        ...linkedLeagueIds(channel).map((id) =>
          once(`league ${id}`, () => this.leagueMembers.refreshLeagueMemberships(id)),
        ),
        ...this.divisionsAround(channel).map((id) =>
          once(`division ${id}`, () => this.divisionMembers.refreshDivisionMembers(id)),
        ),
        club && this.read.isConfigured()
          ? once(`club ${club}`, async () => {
              const players = await this.read.getClubPlayersForClub(club);
              if (isCurrent()) this.clubPlayers.update((held) => new Map(held).set(club, players));
            })
          : undefined,
      ]);
      if (isCurrent()) await this.loadProfiles(channel, isCurrent, leagueId, clubId);
      if (isCurrent()) this.errors.update((errors) => new Map([...errors].filter(([id]) => id !== channel.id)));
    } catch (error) {
      if (!isCurrent()) return;
      for (const key of begun) refreshed.delete(key);
      const message = failureText(error, 'Não foi possível carregar os participantes.');
      this.errors.update((errors) => new Map(errors).set(channel.id, message));
    }
  }

  /** Where people play tells those of one name apart, so a channel of a whole league asks all of its divisions. */
  private divisionsAround(channel: ChatChannel): string[] {
    const own = divisionIdsOf(channel);
    if (own.length > 0 || channel.type === 'match') return own;
    return untracked(() =>
      linkedLeagueIds(channel).flatMap((leagueId) => {
        const season = this.seasons.getActiveSeasonForLeague(leagueId);
        return season ? this.divisions.getDivisionsForSeason(season.id).map(({ id }) => id) : [];
      }),
    );
  }

  private async loadProfiles(
    channel: ChatChannel,
    isCurrent: () => boolean,
    leagueId?: string,
    clubId?: string,
  ): Promise<void> {
    if (!this.read.isConfigured()) return;
    const scene = untracked(() => this.sceneOf(channel, leagueId, clubId));
    const wanted = new Set([...namelessUserIds(scene), ...mentionCandidates(scene).map(({ userId }) => userId)]);
    const missing = [...wanted].filter((userId) => !untracked(this.profiles).has(userId));
    for (let start = 0; start < missing.length; start += profileBatch) {
      const batch = missing.slice(start, start + profileBatch);
      const found = await this.read.getUserProfilesByIds(batch);
      if (!isCurrent()) return;
      const read = batch.map((userId) => {
        const profile = found.find(({ id }) => id === userId);
        const { name = '', nickname = '', avatarUrl = '' } = profile ?? {};
        return [userId, { name, nickname, avatarUrl }] as const;
      });
      this.profiles.update((held) => new Map([...held, ...read]));
    }
  }
}
