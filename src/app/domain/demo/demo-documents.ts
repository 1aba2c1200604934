import { computed, effect, untracked, type Injector } from '@angular/core';

import { setDefaultProbe } from '../../core/connection/caught-up';
import { answerCallsWith } from '../../core/connection/server-functions';
import type { ClubMemberRole } from '../../core/data/clubs/club-account.record';
import { collectionNames, documentIds, userPath } from '../../core/data/collections';
import { mapDivisionMember, type DivisionMember } from '../../core/data/competition/division-member.record';
import { mapDivision } from '../../core/data/competition/division.record';
import { mapPlayerAvailability } from '../../core/data/competition/player-availability.record';
import { mapRound } from '../../core/data/competition/round.record';
import { mapSeason, type Season } from '../../core/data/competition/season.record';
import { mapChatChannel } from '../../core/data/chat/chat-channel.record';
import type { StoredFields } from '../../core/data/document';
import { Connection, DocumentStore } from '../../core/data/document-store';
import { mapLeague, type League } from '../../core/data/leagues/league.record';
import { mapMatch } from '../../core/data/matches/match.record';
import { memoryDocuments, type WrittenDocuments } from '../../core/data/memory-documents';
import type { AdminRole, UserProfile } from '../../core/data/people/user-profile.record';
import { buildSeasonId, getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { demoLeagues } from '../../core/selection/demo-leagues';
import { getLeagueClubId } from '../../core/selection/league-club.rules';
import { CurrentUserService } from '../../core/session/current-user.service';
import { pickMembership } from '../divisions/division-member.rules';
import { normalizeDivisions } from '../divisions/division.rules';
import { freeHoursOn } from '../matches/availability.rules';
import { buildMockMatches } from '../matches/demo-matches.rules';
import { matchSettingsOf } from '../matches/match-settings.rules';
import { buildRound, roundCalendarOf } from '../matches/round.rules';
import { addDemoChat, demoChannels } from './demo-chat';
import { demoFunctions, keepPlaces } from './demo-functions';
import { buildMockMembersForDivision, demoDivisionOfUser, memberMatchesUserIdentity } from './demo-members.rules';
import { demoRosters, type DemoRosters } from './demo-roster';
import { demoSeasons } from './demo-seasons';

/** The role that a demo user gets in each club, by the role in the user's profile. */
const clubRoleOf: Readonly<Record<AdminRole, ClubMemberRole>> = {
  super_admin: 'club_owner',
  league_admin: 'club_admin',
  player: 'member',
};

type Mapper<T> = (id: string, stored: StoredFields) => T;

interface Viewer {
  readonly user: UserProfile | null;
  readonly isAdmin: boolean;
  readonly visitorId: string;
}

/** The database of the demo mode. */
export function openDemoDocuments(injector: Injector): Connection {
  const { currentUser } = injector.get(CurrentUserService);
  const { isLeagueAdmin } = injector.get(GlobalAdminAccessService);
  const { visitorId = '' } = injector.get(DocumentStore);
  const viewer = computed(() => ({ user: currentUser(), isAdmin: isLeagueAdmin(), visitorId }));
  const rosters = demoRosters();
  const documents = memoryDocuments(
    (written) => demoDocuments(written, rosters, untracked(viewer)),
    (changes, stored) => {
      keepPlaces(changes, stored);
      linkUser(changes, untracked(currentUser));
      rosters.storeChanged(changes, stored);
    },
  );
  // Listeners of a database in memory are always up to date: `caughtUp` need not wait for them.
  setDefaultProbe(async () => undefined);
  answerCallsWith(demoFunctions(documents, () => untracked(currentUser) ?? { id: visitorId, email: '' }));
  // Generate the documents again when the user changes: they contain a place and the chats of the user.
  let seated = untracked(viewer);
  effect(
    () => {
      if (seated === viewer()) return;
      seated = viewer();
      untracked(documents.refresh);
    },
    { injector },
  );
  return new Connection(undefined, Promise.resolve(documents));
}

/** Links places with the user's name to the user: demo players have no accounts. */
function linkUser(changes: Map<string, StoredFields | undefined>, user: UserProfile | null): void {
  for (const [path, fields] of changes) {
    if (!user || !fields || !path.startsWith(`${collectionNames.divisionMembers}/`)) continue;
    if (memberMatchesUserIdentity(mapDivisionMember(path, fields), user)) {
      changes.set(path, { ...fields, userId: user.id });
    }
  }
}

/**
 * Builds all documents of the demo leagues. Those that were not written are generated from the written ones, so that
 * changed settings or players give another calendar.
 */
function demoDocuments(
  written: WrittenDocuments,
  rosters: DemoRosters,
  { user, isAdmin, visitorId }: Viewer,
): Map<string, StoredFields> {
  const documents = new Map<string, StoredFields>();
  /** Adds generated records. Returns them merged with the written ones. */
  const add = <T extends { readonly id: string }>(collection: string, records: readonly T[], map: Mapper<T>): T[] => {
    const all = new Map(records.map((record) => [`${collection}/${record.id}`, record]));
    for (const [path, record] of all) documents.set(path, { ...record });
    // Keep the order: the generated calendar depends on it.
    for (const [path, fields] of written) {
      if (!path.startsWith(`${collection}/`)) continue;
      if (fields) all.set(path, map(path.slice(collection.length + 1), fields));
      else all.delete(path);
    }
    return [...all.values()];
  };
  const writtenIn = <T>(collection: string, map: Mapper<T>): T[] =>
    [...written].flatMap(([path, fields]) =>
      fields && path.startsWith(`${collection}/`) ? [map(path.slice(collection.length + 1), fields)] : [],
    );

  const leagues = add(collectionNames.leagues, demoLeagues, mapLeague);
  if (user) {
    documents.set(userPath(user.id), { ...user });
    for (const league of leagues) {
      const { id: leagueId, createdAt: joinedAt } = league;
      const membership = { leagueId, userId: user.id, role: 'player', status: 'active', joinedAt };
      documents.set(`${collectionNames.leagueMemberAccess}/${leagueId}/members/${user.id}`, membership);
      const clubId = getLeagueClubId(league);
      const role = clubRoleOf[user.adminRole ?? 'player'];
      documents.set(`${collectionNames.userClubAccess}/${user.id}/clubs/${clubId}`, { clubId, role });
    }
  }
  const seasons = add(collectionNames.seasons, demoSeasons, mapSeason);
  const changedMatches = writtenIn(collectionNames.matches, mapMatch);
  const ownDivisionIds: string[] = [];

  for (const season of seasons) {
    const league = leagues.find(({ id }) => id === season.leagueId);
    // The pilot season has no players or matches.
    if (!league || !demoLeagues.some(({ id }) => id === league.id) || season.id === buildSeasonId(league.id, 0))
      continue;
    const { structureSettings: settings } = league;
    const divisions = add(collectionNames.divisions, normalizeDivisions(season.id, [], settings), mapDivision).filter(
      ({ seasonId }) => seasonId === season.id,
    );
    const members = add(
      collectionNames.divisionMembers,
      [...rosters.of(season).members, ...divisions.flatMap(({ id }) => playersOf(id, season, league, rosters, user))],
      mapDivisionMember,
    );

    // Generate no matches after a reset, or in a league with a calendar of its own: an admin does that.
    const ofSeason = `${collectionNames.matches}/${season.id}-`;
    const isReset = [...written].some(([path, fields]) => !fields && path.startsWith(ofSeason));
    const hasOwnCalendar = isReset || league.dataMode !== 'demo';
    for (const division of divisions) {
      const isOfDivision = ({ divisionId }: { readonly divisionId: string }) => divisionId === division.id;
      const players = members.filter(isOfDivision);
      const ownPlace = pickMembership(players.filter(({ userId }) => userId === user?.id));
      if (ownPlace && season.status === 'active') ownDivisionIds.push(division.id);
      if (hasOwnCalendar) continue;
      const calendar = roundCalendarOf(season, division, settings.scheduling);
      const rounds = add(
        collectionNames.rounds,
        Array.from({ length: settings.roundsPerSeason }, (_, index) => buildRound(division.id, index + 1, calendar)),
        mapRound,
      ).filter(isOfDivision);
      const matches = buildMockMatches({
        rounds: rounds.sort((a, b) => a.number - b.number),
        members: players,
        settings: matchSettingsOf(league),
        otherMatches: changedMatches.filter((match) => match.seasonId === season.id && !isOfDivision(match)),
        hoursOf: ({ userId }, weekday) => {
          const id = documentIds.playerAvailability(season.id, userId);
          const stored = written.get(`${collectionNames.playerAvailabilities}/${id}`);
          const whose = { leagueId: league.id, seasonId: season.id, userId };
          return stored && freeHoursOn(mapPlayerAvailability(id, stored, whose).slots, weekday);
        },
      });
      for (const match of matches) documents.set(`${collectionNames.matches}/${match.id}`, { ...match });
    }
  }
  const channels = add(collectionNames.chats, demoChannels, mapChatChannel);
  addDemoChat(documents, channels, { userId: user?.id ?? visitorId, divisionIds: ownDivisionIds, isAdmin });
  return documents;
}

function playersOf(
  id: string,
  season: Season,
  league: League,
  rosters: DemoRosters,
  user: UserProfile | null,
): DivisionMember[] {
  if (rosters.of(season).managedDivisionIds.includes(id)) return [];
  const isOwn = user !== null && season.status === 'active' && demoDivisionOfUser(league, season.id) === id;
  return buildMockMembersForDivision({
    id,
    leagueId: getLeagueIdFromDivisionId(id),
    playerCount: league.structureSettings.playersPerDivision,
    user: isOwn ? user : undefined,
  });
}
