/*
 * Checks who can be mentioned in a channel and under which label. `scene` supplies a small club,
 * and each test replaces only the parts that matter to it. `getEligibleUserIds` is tested alone
 * for the access rules; the other tests go through `mentionCandidates`, which filters by those
 * rules, sorts, limits the list and then adds the labels.
 */
import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import { mapClubPerson, type ClubPerson } from '../../../core/data/clubs/club-person.record';
import { aDivision } from '../../../core/data/competition/division.fixture';
import { aMatch } from '../../../core/data/matches/match.fixture';
import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import { listedName, toldApart } from '../../../core/names/alike-names.rules';
import { getEligibleUserIds, mentionCandidates, type MentionScene } from './mention-candidates.rules';

/**
 * `fields` replace whole values after the mapping, so `leagueIds: []` takes a person out of the
 * default league.
 */
const person = (name: string, fields: Partial<ClubPerson> = {}): ClubPerson => ({
  ...mapClubPerson({ name, leagueIds: ['liga'] }),
  ...fields,
});
/**
 * The people differ in why they get access: ana and rui play in d1, eva in d2, rita runs the
 * league, olga runs the club without being in a league, and nuno belongs only to another league.
 */
const people = {
  ana: person('Ana Sá', { divisionIds: ['d1'] }),
  rui: person('Rui', { divisionIds: ['d1'] }),
  eva: person('ana sa', { nickname: 'Evita', divisionIds: ['d2'] }),
  rita: person('Rita', { runsLeagueIds: ['liga'] }),
  olga: person('Olga', { leagueIds: [], runsClub: true }),
  nuno: person('Nuno', { leagueIds: ['outra'], runsLeagueIds: ['outra'] }),
  // Got an account after the channels had listed the card.
  gil: mapClubPerson({ name: 'Gil', leagueIds: ['liga'], cardIds: ['card-gil'] }),
};

const scene = (fields: Partial<MentionScene>): MentionScene => ({
  channel: aChatChannel(),
  match: undefined,
  leagueId: 'liga',
  people: new Map(Object.entries(people)),
  // Drops the first letter of the id: "d1" becomes "Divisão 1".
  divisionOf: (id: string) => aDivision({ id, name: `Divisão ${id.slice(1)}` }),
  // Without places, names come from the accounts alone. Tests about cards or numbering must
  // replace this.
  placesIn: () => [],
  leagueNameOf: (id) => id,
  currentUserId: 'user',
  ...fields,
});

// A row has the channel's fields and the expected ids in alphabetical order. nuno is listed in
// both the match and the custom channel, but only the custom one admits him, because a match also
// requires the league. Without a member list, only league membership counts, so olga is missing
// although she runs the club.
it.each<[string, Parameters<typeof aChatChannel>[0], string]>([
  ['the club-wide channel', { clubWideAccess: true }, 'ana eva gil nuno olga rita rui'],
  ['a channel in which admins write', { writeMode: 'admins' }, 'olga rita'],
  ['a match', { type: 'match', accessMode: 'players', participantUserIds: ['ana', 'nuno'] }, 'ana gil olga rita'],
  ['a division', { type: 'division', accessMode: 'divisions', divisionId: 'd1' }, 'ana olga rita rui'],
  [
    'a channel for some people',
    { type: 'custom', accessMode: 'custom', allowedUserIds: ['nuno'], allowedPlayerIds: ['card-gil'] },
    'gil nuno olga rita',
  ],
  ['a channel without a member list', { type: 'custom', accessMode: 'custom' }, 'ana eva gil rita rui'],
])('suggests the readers of %s', (_, channel, userIds) => {
  // gil isn't among the participants. He is found because the id on court, "card-gil", is one of
  // his `cardIds`.
  const teamA = { player1Name: 'Gil', player1Id: 'card-gil', player2Name: 'Ana' };
  const match = channel?.type === 'match' ? aMatch({ teamA }) : undefined;
  const found = getEligibleUserIds(scene({ channel: aChatChannel(channel), match }));
  expect([...found].sort().join(' ')).toEqual(userIds);
});

it('distinguishes people with the same name, and leaves out the user', () => {
  const { ana, rui, eva } = people;
  const namesakes = new Map(Object.entries({ ana, rui, eva, rita: person('Ana Sá', { divisionIds: ['d2'] }) }));
  // rui may read the channel as well, so only `currentUserId` keeps him out of the result.
  const candidates = mentionCandidates(scene({ people: namesakes, currentUserId: 'rui' }));
  // All three names sort as equal, so the user id decides the order: ana, eva, rita. The second
  // label prefers the division to the nickname, which is why eva has "Divisão 2" there although
  // "Evita" marks her name.
  expect(candidates.map(({ mentionLabel, secondaryLabel }) => [mentionLabel, secondaryLabel])).toEqual([
    ['Ana Sá (Divisão 1)', 'Divisão 1'],
    ['ana sa (Evita)', 'Divisão 2'],
    ['Ana Sá', 'Divisão 2'],
  ]);
});

it('numbers equal names as in the table of the division, which includes players without an account', () => {
  const ana = person('Ana Sá', { divisionIds: ['d1'] });
  const at = (userId: string, createdAt: string) =>
    aDivisionMember({ clubPlayerId: `card-${userId}`, userId, displayName: 'Ana Sá', divisionId: 'd1', createdAt });
  // "local" has no entry in `people`, so it can't be mentioned, but it still takes the number 2.
  const division = [at('zoe', '2026-01-01'), at('local', '2026-01-02'), at('abel', '2026-01-03')];
  const candidates = mentionCandidates(
    scene({
      channel: aChatChannel({ type: 'division', accessMode: 'divisions', divisionId: 'd1' }),
      people: new Map(Object.entries({ abel: ana, zoe: ana })),
      placesIn: () => division,
    }),
  );
  const [first, , third] = toldApart(division.map((place) => listedName(place)));
  // abel comes before zoe because equal names are sorted by user id, while the numbers follow the
  // places in the division. Hence the third label comes first.
  expect(candidates.map(({ mentionLabel }) => mentionLabel)).toEqual([third, first]);
  expect([first, third]).toEqual(['Ana Sá (1)', 'Ana Sá (3)']);
});

it('distinguishes namesakes by the names on their cards', () => {
  const place = (userId: string, displayName: string) =>
    aDivisionMember({ clubPlayerId: `card-${userId}`, userId, displayName, divisionId: 'd1' });
  const candidates = mentionCandidates(
    scene({
      channel: aChatChannel({ type: 'division', accessMode: 'divisions', divisionId: 'd1' }),
      people: new Map([['abel', person('Ana Sá', { divisionIds: ['d1'] })]]),
      // "local" makes the name ambiguous without being a candidate. abel's place is found by user
      // id, and its card name supplies the "(Nita)" that the account's name lacks.
      placesIn: () => [place('local', 'Ana Sá'), place('abel', 'Ana Sá (Nita)')],
    }),
  );
  expect(candidates.map(({ mentionLabel }) => mentionLabel)).toEqual(['Ana Sá (Nita)']);
});

it('searches all people of a large club before it limits the list', () => {
  // Vera is last both in the map and by name, so a limit applied before the search would lose her.
  const crowd = Array.from(
    { length: 300 },
    (_, index) => [`p${index}`, person(index === 299 ? 'Vera Soares' : `Ana ${index}`)] as const,
  );
  const large = scene({ channel: aChatChannel({ type: 'global' }), people: new Map(crowd) });
  expect(mentionCandidates(large)).toHaveLength(250);
  // The query matches without its "@" and despite the accent, since it is normalized like the
  // searched text.
  expect(mentionCandidates(large, '@véra').map(({ displayName }) => displayName)).toEqual(['Vera Soares']);
});
