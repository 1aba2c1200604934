/*
 * Seeds a club with 300 generated players besides the named people, three current leagues and
 * three past seasons of the first. The constants at the top decide who plays where, and
 * `seedLargeClub` writes it all in four transactions. Their order matters: matches and channels
 * follow the leagues, and `addRareRecords` changes a match and a message that the third
 * transaction wrote. The start dates have to fit the rounds that `grande-matches.ts` lists as this
 * week's.
 */
import type { Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import type { World } from '../world';
import { daysFrom } from './calendar';
import { marlume, selvane } from './clube';
import { addBaseChannels } from './grande-chats';
import { generalChannelIdOf } from './chats';
import { addSeasonMatches } from './grande-matches';
import { addSchool } from './grande-training';
import { addVideoChannel } from './grande-videos';
import { addCard, addLeague, addLeagueMember, addSeason, cardIdOf, divisionIdOf, type League } from './seeded-leagues';
import { manyPeople } from './many-people';
import { addClub, addClubMember, addPeople, people, type Person } from './seeded-people';

const { rita, ana, bruno, carla, duarte, eva, filipe, gil, helena } = people;
/**
 * Counted from 1, players 1 to 88 are in the summer league, 89 to 128 in the night league and 129
 * to 192 in the mixed one. Players 193 to 288 are substitutes, and the last twelve have no league.
 */
const players = manyPeople(300);

/** The players from `first` to `last`, counted from 1. */
const numbered = (first: number, last: number): readonly Person[] => players.slice(first - 1, last);

/**
 * Cuts a ladder into divisions of eight. The length should be a multiple of eight, as players left
 * over would be in no division.
 */
const divisionsOf = (ladder: readonly Person[]): readonly (readonly Person[])[] =>
  Array.from({ length: ladder.length / 8 }, (_, index) => ladder.slice(index * 8, index * 8 + 8));

/**
 * Puts four named players in each of the first two divisions, beside generated ones. The 96
 * players make twelve divisions.
 */
const ladder = [ana, bruno, carla, duarte, ...numbered(1, 4), eva, filipe, gil, helena, ...numbered(5, 88)];
const substitutes = numbered(193, 288);
/**
 * Disables every twelfth substitute, from index 5 on: 8 of 96. For anyone else `indexOf` gives -1,
 * and -1 % 12 is -1, so they stay active.
 */
const isDisabled = (player: Person): boolean => substitutes.indexOf(player) % 12 === 5;

/** A large club after three years. */
export function seedLargeClub(world: World, now: Date): void {
  const founded = daysFrom(now, -1100);
  // A start 82 days ago puts round 12 five days back and round 13 two days ahead, as the admin's
  // last line in the general channel says.
  const verao: League = {
    id: 'liga-de-verao',
    name: 'Liga de Verão',
    season: 4,
    started: daysFrom(now, -82),
    rosterLocked: true,
    colour: '#3880ff',
    divisions: divisionsOf(ladder),
    substitutes: substitutes.slice(0, 32),
    rounds: 14,
    courts: 5,
    hidesLosses: true,
  };
  // A start 31 days ago puts round 5 three days back and round 6 four days ahead. The eight named
  // players are in this league too.
  const noturna: League = {
    id: 'liga-noturna',
    name: 'Liga Noturna',
    started: daysFrom(now, -31),
    rosterLocked: true,
    colour: '#111827',
    divisions: divisionsOf([
      ana,
      bruno,
      carla,
      duarte,
      ...numbered(89, 92),
      eva,
      filipe,
      gil,
      helena,
      ...numbered(93, 128),
    ]),
    substitutes: substitutes.slice(32, 64),
    rounds: 7,
    courts: 4,
  };
  const mista: League = {
    id: 'liga-mista',
    name: 'Liga Mista',
    started: daysFrom(now, -5),
    rosterLocked: false,
    colour: '#0f766e',
    divisions: divisionsOf(numbered(129, 192)),
    substitutes: substitutes.slice(64),
    rounds: 7,
    courts: 4,
  };
  const leagues = [verao, noturna, mista];
  const earlier = [1, 2, 3].map((season) => earlierSeason(verao, season, now));

  // In several transactions, because each query searches all documents that its own transaction has written.
  world.serve((draft) => {
    addPeople(world, draft, [...Object.values(people), ...players], founded);
    addClub(draft, marlume, founded);
    addClub(draft, selvane, founded);
    addClubMember(draft, marlume.id, rita, 'club_admin', founded);
  });
  world.serve((draft) => {
    for (const league of leagues) addLeague(draft, marlume, league);
    for (const season of earlier) addSeason(draft, marlume, season);
    addLeagueMember(draft, verao, rita, 'league_admin');
    addCards(draft, leagues, founded);
  });
  world.serve((draft) => {
    // The mixed league is left out: it has channels, but no matches yet.
    for (const season of [...earlier, verao, noturna]) addSeasonMatches(draft, season, rita);
    addBaseChannels(draft, marlume, leagues, rita);
  });
  world.serve((draft) => {
    addSchool(draft, marlume, [ana, bruno, ...players], founded);
    addVideoChannel(draft, marlume, verao);
    addRareRecords(draft, verao);
  });
}

/** A substitute and an answer to a message: without them, no screen shows a mistake in these parts. */
function addRareRecords(draft: Draft, league: League): void {
  // Relies on `addSeasonMatches` having written this match. The substitute is the first one on the
  // league's own list.
  const match = draft.get(`matches/${divisionIdOf(league, 1)}-round-1-match-1`)!;
  const [absent, substitute] = [match.fields['teamA'] as Fields, substitutes[0]!];
  const substitution = {
    id: 'absence',
    status: 'assigned',
    replacedPlayerId: absent['player1Id']!,
    replacedPlayerName: absent['player1Name']!,
    substitutePlayerId: cardIdOf(marlume, substitute),
    substitutePlayerName: substitute.name,
    requestedAt: league.started.toISOString(),
    scoringMode: 'replaced_player_zero_points',
  };
  draft.merge(match.path, { substitutions: [substitution] });
  // The last message of the general channel is the admin's, about the next round, so it fits as an
  // answer to Bruno's question.
  const { lastMessageId } = draft.get(`chats/${generalChannelIdOf(marlume)}`)!.fields;
  const replyTo = { messageId: 'earlier', senderName: bruno.name, text: 'Quando é a próxima jornada?' };
  draft.merge(`messages/${String(lastMessageId)}`, { replyTo });
}

/** An earlier season with the same players, in which neighbouring divisions have exchanged some of them. */
function earlierSeason(league: League, season: number, now: Date): League {
  // `splice` changes the array in place, so it works on a copy: the current season still needs
  // `ladder` as it is.
  const order = [...ladder];
  // Swaps the last two players above a border with the first two below it. At border 8, indexes 6
  // and 7 trade places with 8 and 9. Odd seasons use borders 8, 24, 40 and so on, even ones 16,
  // 32, 48, so a division takes part in one exchange at most and keeps eight players.
  for (let border = season % 2 === 0 ? 16 : 8; border < order.length; border += 16) {
    order.splice(border - 2, 4, ...order.slice(border, border + 2), ...order.slice(border - 2, border));
  }
  // Seasons start 330 days apart: season 3 began 412 days ago and season 1 1072 days ago, after
  // the club was founded. Round 14 starts on day 91, before the end on day 100.
  const started = daysFrom(now, -82 - (4 - season) * 330);
  return { ...league, season, started, ended: daysFrom(started, 100), divisions: divisionsOf(order), substitutes: [] };
}

function addCards(draft: Draft, leagues: readonly League[], founded: Date): void {
  // Collects the leagues of each player first, because `addCard` takes them all at once. Ana, for
  // example, ends up with two. Persons are compared by identity, so all lists have to hold the
  // same objects.
  const placed = new Map<Person, League[]>();
  for (const league of leagues) {
    for (const player of [...league.divisions.flat(), ...(league.substitutes ?? [])]) {
      placed.set(player, [...(placed.get(player) ?? []), league]);
    }
  }
  // The set matters because players 1 to 88 are in both lists. Those without a league still get a
  // card, with an empty list.
  for (const player of new Set([...ladder, ...players])) {
    addCard(draft, marlume, player, placed.get(player) ?? [], founded, isDisabled(player) ? 'disabled' : 'active');
  }
}
