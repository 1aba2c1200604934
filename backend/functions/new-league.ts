import type { DocumentWrite } from '../../src/app/core/data/document';
import { mapChatChannel } from '../../src/app/core/data/chat/chat-channel.record';
import { channelPath } from '../../src/app/core/data/chat/chat-channel.writes';
import { buildChatChannelCreatePayload } from '../../src/app/core/data/chat/chat-payloads';
import {
  divisionPath,
  seasonPath,
  storedDivision,
  storedSeason,
} from '../../src/app/core/data/competition/competition.writes';
import { divisionMemberFields, divisionMemberPath } from '../../src/app/core/data/competition/division-member.writes';
import { writeLeagueMember } from '../../src/app/core/data/competition/league-member.writes';
import { defaultLeagueChatSettings } from '../../src/app/core/data/leagues/league-chat-settings.record';
import {
  isInRange,
  leagueNumberNames,
  longestListedName,
  mostListedPlayers,
} from '../../src/app/core/data/leagues/league-settings';
import {
  mapLeagueStructureSettings,
  mostSettingItems,
  type LeagueStructureSettings,
} from '../../src/app/core/data/leagues/league-structure.record';
import { list } from '../../src/app/core/data/stored-values';
import { leagueFields, leaguePath } from '../../src/app/core/data/leagues/league.writes';
import {
  isCardInUse,
  mapClubPlayer,
  newClubPlayer,
  type ClubPlayer,
} from '../../src/app/core/data/people/club-player.record';
import { clubPlayerFields, clubPlayerPath } from '../../src/app/core/data/people/club-player.writes';
import { merge } from '../../src/app/core/data/write-values';
import { buildDivisionId, buildPlayerPoolId, buildSeasonId } from '../../src/app/core/names/competition-id.rules';
import { emailKey, isEmailAddress, slugOf } from '../../src/app/core/names/text-keys';
import { isTime } from '../../src/app/core/tools/calendar.rules';
import { globalChannelFor } from '../../src/app/domain/chat/channels/channel-list.rules';
import { getClubChatContextKey, normalizeSharedLeagueIds } from '../../src/app/domain/chat/channels/channel.rules';
import { setupStatusOf } from '../../src/app/domain/season-changes/league-size.rules';
import { applyWrite } from '../documents/app-writes';
import type { Draft } from '../documents/documents';
import { joined, Having } from '../documents/search';
import { hasSupportSession, leaguesOfClubs, permissionsOf } from '../rules/roles';
import { refuse } from '../errors';
import { removals } from '../removals/removals';
import { stampOf } from './document-tools';
import {
  invalid,
  isPayload,
  optionalId,
  requireId,
  requireInteger,
  requireList,
  requireOneOf,
  requireText,
  textOf,
  type Payload,
} from './payload';

/** A player on the list of a new league. */
export interface ListedPlayer {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
  /** "active" is in a division, "substitute" is a substitute of the league, and "outside" is only in the club. */
  readonly status: 'active' | 'substitute' | 'outside';
  readonly divisionNumber?: number;
  /** The id of the person in the club. Absent for a new one. */
  readonly personId?: string;
}

export interface NewLeague {
  readonly clubId: string;
  readonly clubName: string;
  readonly name: string;
  readonly structure: LeagueStructureSettings;
  readonly players: readonly ListedPlayer[];
  /** Identifies the league before it has an id, so that a retry doesn't create another one. */
  readonly requestId: string;
}

export function readNewLeague(data: Payload): NewLeague {
  const structure = readStructure(data);
  return {
    clubId: requireId(data, 'clubId'),
    clubName: textOf(data, 'clubName'),
    name: requireText(data, 'name', 'request'),
    structure,
    players: readPlayers(data, structure.divisionsCount, mostListedPlayers),
    requestId: requireId(data, 'requestId'),
  };
}

export function readPlayers(data: Payload, divisionsCount: number, most: number): ListedPlayer[] {
  const players = requireList(data, 'players').map((entry): ListedPlayer => {
    const player = isPayload(entry) ? entry : {};
    const status = requireOneOf(['active', 'substitute', 'outside'] as const, player['status'], 'request');
    return {
      displayName: requireText(player, 'displayName', 'request', { longest: longestListedName }),
      nickname: requireText(player, 'nickname', 'request', { shortest: 0, longest: longestListedName }) || undefined,
      email: textOf(player, 'email') || undefined,
      status,
      divisionNumber:
        status === 'active' ? requireInteger(player['divisionNumber'], 1, divisionsCount, 'request') : undefined,
      personId: optionalId(player, 'personId') || undefined,
    };
  });
  const known = players.flatMap(({ personId }) => personId ?? []);
  const isEachOnce = new Set(known).size === known.length;
  if (players.length === 0 || players.length > most || !isEachOnce) {
    throw invalid('requestField', 'players');
  }
  return players;
}

/** Refuses settings that the wizard can't send. */
function readStructure(data: Payload): LeagueStructureSettings {
  const sent = isPayload(data['structure']) ? data['structure'] : {};
  const structure = mapLeagueStructureSettings(sent);
  const { preferredDaysOfWeek, defaultStartTime, matchDurationMinutes, gapBetweenRoundsDays } = structure.scheduling;
  const isValid =
    list(sent['courts']).length <= mostSettingItems &&
    JSON.stringify(structure).length <= 50_000 &&
    leagueNumberNames.every((name) => isInRange(name, structure[name])) &&
    preferredDaysOfWeek.every((day) => [0, 1, 2, 3, 4, 5, 6].includes(day)) &&
    isTime(defaultStartTime) &&
    [matchDurationMinutes, gapBetweenRoundsDays].every((length) => Number.isInteger(length) && length > 0);
  if (!isValid) throw invalid('requestField', 'structure');
  return structure;
}

/** The id is built from the name. Another league can have it, also a deleted one whose data is still being removed. */
export function freeLeagueId(draft: Draft, clubId: string, name: string): string {
  const wanted = `${clubId}--${slugOf(name) || `league-${draft.now.getTime()}`}`;
  for (let number = 1; ; number++) {
    const id = number === 1 ? wanted : `${wanted}-${number}`;
    if (!draft.get(leaguePath(id)) && !draft.get(`${removals}/${id}`)) return id;
  }
}

/** Adds the league to the draft, with its season, divisions, players and admin, and its place in the general channel. */
export function addLeague(draft: Draft, leagueId: string, wanted: NewLeague, createdBy: string): void {
  const { clubId, clubName, name, structure, players } = wanted;
  const now = draft.now.toISOString();
  const write = (...writes: readonly DocumentWrite[]) => writes.forEach((one) => applyWrite(draft, one));
  const { divisionsCount, playersPerDivision } = structure;
  const numbers = Array.from({ length: divisionsCount }, (_, index) => index + 1);
  const setupStatus = setupStatusOf(structure, players);
  const league = {
    id: leagueId,
    name,
    slug: slugOf(name) || leagueId,
    clubAccountId: clubId,
    clubName,
    setupStatus,
    setupUpdatedAt: now,
    setupCompletedAt: setupStatus === 'divisions_ready' ? now : undefined,
    setupRunId: wanted.requestId,
    colors: { primary: '#0f9f8f', secondary: '#2563eb', accent: '#f59e0b' },
    defaultLanguage: 'pt-PT',
    active: true,
    createdAt: now,
    createdBy,
    chatSettings: defaultLeagueChatSettings,
    structureSettings: structure,
  } as const;
  write(merge(leaguePath(leagueId), leagueFields(league)));

  const seasonId = buildSeasonId(leagueId, 1);
  const season = { id: seasonId, leagueId, name: 'Época 1', status: 'active', createdAt: now } as const;
  write(merge(seasonPath(seasonId), storedSeason({ ...season, startDate: now.slice(0, 10) })));
  // Support staff must not remain an admin of the league after their session ends.
  if (!hasSupportSession(draft, clubId, createdBy)) {
    write(
      ...writeLeagueMember({ leagueId, userId: createdBy, role: 'super_admin', status: 'active' }, { joinedAt: now }),
    );
  }
  const pool = {
    id: buildPlayerPoolId(seasonId),
    name: 'Bolsa de jogadores',
    maxPlayers: Math.max(players.length, playersPerDivision),
  };
  const divisions = numbers.map((number) => ({
    id: buildDivisionId(seasonId, number),
    name: `Divisão ${number}`,
    maxPlayers: playersPerDivision,
  }));
  for (const [index, division] of [...divisions, pool].entries()) {
    const fields = storedDivision({ ...division, seasonId, order: index + 1, preferredDaysOfWeek: [] });
    write(merge(divisionPath(division.id), fields));
  }
  addPlayers(draft, leagueId, wanted, createdBy);
  joinGeneralChannel(draft, clubId, leagueId);
}

export const leagueStatusOf = { active: 'active', substitute: 'substitute', outside: 'inactive' } as const;

/**
 * Adds a place in the season for each player, and a card for those without one. An existing card only gets the new
 * league, and its first email address. Players with equal names or addresses get separate cards.
 */
function addPlayers(draft: Draft, leagueId: string, { clubId, clubName, players }: NewLeague, uid: string): void {
  const seasonId = buildSeasonId(leagueId, 1);
  const known = draft.find('clubPlayers', { clubId }).map(({ id, fields }) => mapClubPlayer(id, fields));
  const cards = new Map(known.map((card) => [card.id, card]));
  const [places, cardIds] = [new Set<string>(), new Set(cards.keys())];
  const addresses = new Set(known.filter(isCardInUse).map(({ email }) => emailKey(email)));
  const maySetAddress = maySetAddresses(draft, clubId, uid);

  for (const [index, player] of players.entries()) {
    const { displayName, nickname, status, divisionNumber, personId } = player;
    const card = cards.get(personId ?? '');
    if (card?.accountStatus === 'disabled') throw refuse('failed-precondition', 'listedDisabled', card.displayName);
    const ofClub = `${clubId}__player__`;
    // All players of a league can read these ids, so they must not contain an email address.
    const name = slugOf([displayName, nickname].filter(Boolean).join('-')) || `player-${index + 1}`;
    const cardId = personId && (card || isCardId(clubId, personId)) ? personId : firstFree(ofClub + name, cardIds);
    const key = firstFree(slugOf(cardId.replace(ofClub, '')), places);
    const email = isEmailAddress(player.email ?? '') ? player.email : undefined;
    const address = emailKey(email);
    // If several players share an address, only the first one can be invited by it.
    const accountStatus = address && !addresses.has(address) ? 'invited' : 'local';
    addresses.add(address);
    const createdAt = new Date(draft.now.getTime() + index).toISOString();
    const activeLeagueIds = status === 'outside' ? [] : [leagueId];

    if (!card) {
      const added = newClubPlayer({
        ...{ id: cardId, clubId, clubName, displayName, nickname, email, accountStatus, activeLeagueIds, createdAt },
        source: 'setup_import',
      });
      applyWrite(draft, merge(clubPlayerPath(added), clubPlayerFields(added)));
    } else {
      const changes = {
        ...(activeLeagueIds.length > 0 && { activeLeagueIds: [...card.activeLeagueIds, leagueId] }),
        ...(maySetAddress && firstAddress(card, address)),
      };
      if (Object.keys(changes).length > 0) draft.update(clubPlayerPath(card), { ...changes, ...stampOf(draft) });
    }

    const divisionId = divisionNumber ? buildDivisionId(seasonId, divisionNumber) : buildPlayerPoolId(seasonId);
    const place = {
      id: `${divisionId}-${key}`,
      divisionId,
      clubPlayerId: cardId,
      playerId: cardId,
      userId: card?.userId || `local-player-${cardId}`,
      displayName: card?.displayName ?? displayName,
      nickname: card ? card.nickname : nickname,
      accountStatus: card?.userId ? 'active' : card && card.accountStatus !== 'invited' ? 'local' : accountStatus,
      accountRole: 'user',
      role: 'player',
      leagueStatus: leagueStatusOf[status],
      createdAt,
    } as const;
    applyWrite(draft, merge(divisionMemberPath(place.id), divisionMemberFields(place)));
  }
}

export const maySetAddresses = (draft: Draft, clubId: string, uid: string): boolean =>
  hasSupportSession(draft, clubId, uid) ||
  permissionsOf(draft, uid, clubId).some((permission) => ['players', 'editPlayers'].includes(permission));

/** The fields to store if the card has no email address yet. */
export const firstAddress = ({ email, earlierEmail, userId }: ClubPlayer, address: string) =>
  address && !email && !earlierEmail && !userId ? { email: address, normalizedEmail: address } : undefined;

/** Whether the id can be one of the club. People in older places have such an id, but no card. */
const isCardId = (clubId: string, id: string): boolean =>
  id.startsWith(clubId) && /^(-|__)(player(-|__).+|[0-9a-f]{16})$/.test(id.slice(clubId.length));

/** Returns "ana", or else "ana-2", "ana-3" and so on, and adds it to `taken`. */
function firstFree(wanted: string, taken: Set<string>): string {
  let candidate = wanted;
  for (let number = 2; taken.has(candidate); number++) candidate = `${wanted}-${number}`;
  taken.add(candidate);
  return candidate;
}

/** Adds the league to the club's general channel. The first league creates it. */
function joinGeneralChannel(draft: Draft, clubId: string, leagueId: string): void {
  const leagueIds = leaguesOfClubs(draft, new Set([clubId])).map(({ id }) => id);
  const sharedGroupId = getClubChatContextKey(clubId);
  const channels = joined(
    draft.find('chats', { type: 'global', leagueId: new Set(leagueIds) }),
    draft.find('chats', { sharedLeagueIds: new Having(leagueIds) }),
  ).map(({ id, fields }) => mapChatChannel(id, fields));
  const found = globalChannelFor(channels, leagueIds, sharedGroupId);
  if (found) {
    const sharedLeagueIds = normalizeSharedLeagueIds(found.leagueId, [...(found.sharedLeagueIds ?? []), ...leagueIds]);
    draft.update(channelPath(found.id), { sharedGroupId, sharedLeagueIds, ...stampOf(draft) });
    return;
  }
  const channel = buildChatChannelCreatePayload({
    id: `${clubId}__global`,
    leagueId,
    type: 'global',
    status: 'active',
    title: 'Geral',
    subtitle: 'Canal geral do clube',
    sharedGroupId,
    sharedLeagueIds: leagueIds,
    counterEpoch: draft.newId(),
    createdAt: draft.now.toISOString(),
  });
  applyWrite(draft, merge(channelPath(`${clubId}__global`), channel));
}
