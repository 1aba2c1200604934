import { usualSettings } from '../../src/app/core/data/leagues/league-settings';
import { newClubPlayer } from '../../src/app/core/data/people/club-player.record';
import { canUsePartnerRotation } from '../../src/app/domain/matches/partner-rotation.rules';
import type { Draft } from '../documents/documents';
import { storedRecord, Timestamp, type Fields } from '../documents/values';
import { dateOf, daysFrom } from './calendar';
import { emailOf, type Club, type Person } from './seeded-people';

/** A league in one of its seasons. */
export interface League {
  readonly id: string;
  readonly name: string;
  /** The season's number, 1 by default. */
  readonly season?: number;
  readonly started: Date;
  readonly ended?: Date;
  readonly rosterLocked: boolean;
  readonly colour: string;
  /** The players of each division, top division first. */
  readonly divisions: readonly (readonly Person[])[];
  readonly substitutes?: readonly Person[];
  readonly rounds?: number;
  readonly courts?: number;
  readonly hidesLosses?: boolean;
}

export const seasonIdOf = ({ id, season = 1 }: League): string => `${id}-season-${season}`;
export const divisionIdOf = (league: League, order: number): string => `${seasonIdOf(league)}-division-${order}`;
export const divisionName = (order: number): string => `Divisão ${order}`;

export function addLeague(draft: Draft, club: Club, league: League): void {
  const started = league.started.toISOString();
  const stored = Timestamp.at(league.started);

  draft.set(`leagues/${league.id}`, {
    id: league.id,
    name: league.name,
    slug: league.id,
    clubAccountId: club.id,
    clubId: club.id,
    clubName: club.name,
    accountId: club.id,
    accountName: club.name,
    ownerClubName: club.name,
    setupStatus: 'active',
    setupCompletedAt: started,
    setupUpdatedAt: daysFrom(league.started, 1).toISOString(),
    dataMode: 'real',
    colors: { primary: league.colour, secondary: '#5260ff', accent: '#f4b400' },
    defaultLanguage: 'pt-PT',
    active: true,
    bannerUrl: '',
    bannerStoragePath: '',
    logoUrl: '',
    logoStoragePath: '',
    chatSettings: {
      attachmentsEnabled: true,
      imageMaxSizeMb: 5,
      documentMaxSizeMb: 10,
      allowedImageMimeTypes: ['image/jpeg', 'image/png', 'image/webp'],
      allowedDocumentMimeTypes: ['application/pdf'],
      customEmojis: [],
    },
    createdAt: started,
    createdBy: club.owner.uid,
    structureSettings: structureOf(league),
    updatedAt: stored,
  });

  addLeagueMember(draft, league, club.owner, 'super_admin');
  addSeason(draft, club, league);
}

export function addSeason(draft: Draft, club: Club, league: League): void {
  const { divisions, ended, season = 1, substitutes = [] } = league;
  const started = league.started.toISOString();
  const seasonId = seasonIdOf(league);
  draft.set(`seasons/${seasonId}`, {
    id: seasonId,
    leagueId: league.id,
    name: `Época ${season}`,
    status: ended ? 'closed' : 'active',
    startDate: dateOf(league.started),
    ...(ended && { endDate: dateOf(ended) }),
    createdAt: started,
    updatedAt: Timestamp.at(league.started),
    ...(league.rosterLocked && {
      rosterLockedAt: daysFrom(league.started, 2).toISOString(),
      rosterLockedByUserId: club.owner.uid,
      rosterLockedByName: club.owner.name,
    }),
  });

  divisions.forEach((players, index) => {
    const order = index + 1;
    addDivision(draft, league, divisionIdOf(league, order), divisionName(order), order, players.length);
    for (const player of players) addDivisionMember(draft, club, league, divisionIdOf(league, order), player);
  });
  const poolId = `${seasonId}-player-pool`;
  const playerCount = divisions.flat().length + substitutes.length;
  addDivision(draft, league, poolId, 'Bolsa de jogadores', divisions.length + 1, playerCount);
  for (const player of substitutes) addDivisionMember(draft, club, league, poolId, player, 'substitute');
}

export function addLeagueMember(draft: Draft, league: League, { uid }: Person, role: string): void {
  const member = { leagueId: league.id, userId: uid, role, status: 'active', updatedAt: Timestamp.at(league.started) };
  const id = `${league.id}__${uid}`;
  draft.set(`leagueMembers/${id}`, { id, ...member, joinedAt: league.started.toISOString() });
  draft.set(`leagueMemberAccess/${league.id}/members/${uid}`, member);
}

export function addCard(
  draft: Draft,
  club: Club,
  player: Person,
  leagues: readonly League[],
  created: Date,
  accountStatus: 'active' | 'disabled' = 'active',
): void {
  const id = cardIdOf(club, player);
  const card = newClubPlayer({
    id,
    clubId: club.id,
    clubName: club.name,
    displayName: player.name,
    email: emailOf(player),
    userId: player.uid,
    gender: player.gender,
    accountStatus,
    activeLeagueIds: leagues.map((league) => league.id),
    source: 'setup_import',
    createdAt: created.toISOString(),
  });
  const updatedAt = daysFrom(created, 1);
  draft.set(`clubPlayers/${id}`, {
    ...storedRecord(card),
    updatedAt: updatedAt.toISOString(),
    firestoreUpdatedAt: Timestamp.at(updatedAt),
  });
}

export const cardIdOf = (club: Club, player: Person): string => `${club.id}__player__${player.uid}`;

function addDivision(draft: Draft, league: League, id: string, name: string, order: number, maxPlayers: number): void {
  draft.set(`divisions/${id}`, {
    id,
    seasonId: seasonIdOf(league),
    name,
    order,
    maxPlayers,
    preferredDaysOfWeek: [],
    updatedAt: Timestamp.at(league.started),
  });
}

function addDivisionMember(
  draft: Draft,
  club: Club,
  league: League,
  divisionId: string,
  player: Person,
  leagueStatus = 'active',
): void {
  const id = `${divisionId}-${player.uid}`;
  draft.set(`divisionMembers/${id}`, {
    id,
    divisionId,
    clubPlayerId: cardIdOf(club, player),
    playerId: cardIdOf(club, player),
    userId: player.uid,
    displayName: player.name,
    nickname: '',
    avatarUrl: '',
    accountStatus: 'active',
    accountRole: 'user',
    role: 'player',
    leagueStatus,
    createdAt: league.started.toISOString(),
    updatedAt: Timestamp.at(league.started),
  });
}

const structureOf = (league: League): Fields => ({
  ...usualSettings,
  divisionsCount: league.divisions.length,
  playersPerDivision: league.divisions[0]?.length ?? 4,
  roundsPerSeason: league.rounds ?? 3,
  courts: Array.from({ length: league.courts ?? 2 }, (_, index) => ({
    id: `court-${index + 1}`,
    name: `Campo ${index + 1}`,
    // A fifth court is closed.
    active: index < 4,
    order: index + 1,
  })),
  scheduling: {
    autoGenerateOnSeasonStart: true,
    preferredDaysOfWeek: [2, 4],
    startDate: dateOf(league.started),
    defaultStartTime: '19:00',
    matchDurationMinutes: 90,
    gapBetweenRoundsDays: 7,
    keepDivisionSameSlot: true,
    usePlayerAvailability: true,
    avoidRepeatedPartners: canUsePartnerRotation(league.divisions[0]?.length ?? 4, league.rounds ?? 3),
  },
  promotedPerDivision: 1,
  relegatedPerDivision: 1,
  adjustmentRules: [],
  tableRankingSettings: {
    classificationTable: {
      showWins: true,
      showLosses: !league.hidesLosses,
      showSetDifference: true,
      showAvatars: true,
    },
    leagueRanking: { enabled: false },
  },
});
