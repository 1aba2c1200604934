import { inject, Injectable, untracked } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { chatRefusals } from '../../../core/data/chat/chat-refusals.texts';
import { preferredLanguage } from '../../../core/language/preferred-language';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { cellOfUser } from '../../../core/session/cell-of-user';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { MatchService } from '../../../domain/matches/match.service';
import { ClubPeopleService } from './club-people.service';
import {
  clubIdOf,
  mentionCandidates,
  namesInChannel,
  type ChatMentionCandidate,
  type NamesScene,
} from './mention-candidates.rules';

@Injectable({ providedIn: 'root' })
export class ChatMentionService {
  private readonly people = inject(ClubPeopleService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly divisions = inject(DivisionService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly matches = inject(MatchService);
  private readonly leagues = inject(LeagueContextService);

  private readonly errors = cellOfUser<ReadonlyMap<string, string>>(() => new Map());
  private readonly loads = cellOfUser<ReadonlyMap<string, Promise<void>>>(() => new Map());

  readonly isLoadingForChannel = (channelId: string): boolean => this.loads().has(channelId);
  readonly getErrorForChannel = (channelId: string): string | undefined => this.errors().get(channelId);

  /** The people who match `query`, up to a limit. */
  getCandidatesForChannel(
    channel: ChatChannel | undefined,
    leagueId = '',
    clubId = '',
    query = '',
  ): ChatMentionCandidate[] {
    if (!channel) return [];
    const currentUserId = this.currentUser()?.id ?? '';
    return mentionCandidates({ ...this.sceneOf(channel, clubId), leagueId, currentUserId }, query);
  }

  /** Returns a function for the names in a channel, which adds a mark if people have the same name. */
  getNamesInChannel(channel: ChatChannel | undefined, clubId = ''): (userId: string, name: string) => string {
    return channel ? namesInChannel(this.sceneOf(channel, clubId)) : (_userId, name) => name;
  }

  private readonly sceneOf = (channel: ChatChannel, clubId: string): NamesScene => ({
    channel,
    match: channel.matchId ? this.matches.getMatchById(channel.divisionId ?? '', channel.matchId) : undefined,
    people: this.people.getPeople(clubIdOf(channel, clubId)),
    divisionOf: (divisionId) => this.divisions.getDivisionById(divisionId),
    placesIn: (divisionId) => this.memberships.getMembersForDivision(divisionId),
    leagueNameOf: (leagueId) => this.leagues.getLeagueById(leagueId)?.name,
  });

  /** Loads the people who can be mentioned. Never rejects: `getErrorForChannel` returns the error. */
  ensureCandidatesForChannel(channel: ChatChannel, _leagueId?: string, clubId?: string): Promise<void> {
    const { id } = channel;
    const running = untracked(this.loads).get(id);
    const load = running ?? this.people.ensurePeople(clubIdOf(channel, clubId));
    if (running || !load) return running ?? Promise.resolve();
    const without = <T>(held: ReadonlyMap<string, T>) => new Map([...held].filter(([key]) => key !== id));
    const settled = load.then(
      () => this.errors.update(without),
      (error: unknown) => {
        const message = failureText(error, chatRefusals[preferredLanguage()].peopleNotLoaded);
        this.errors.update((errors) => new Map(errors).set(id, message));
      },
    );
    const done = settled.finally(() => this.loads.update(without));
    this.loads.update((loads) => new Map(loads).set(id, done));
    return done;
  }
}
