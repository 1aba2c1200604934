import { expect, it } from 'vitest';

import { randomFrom } from '../../src/testing/random';
import { Draft, type StoredDocument } from '../documents/documents';
import { isFields, text, texts, withField, withoutFields, type Fields } from '../documents/values';
import { BackendError } from '../errors';
import { callables } from '../functions/callables';
import { follow, type Follower, type News } from '../hosted/following';
import { seeds } from '../seeds/seeds';
import { World } from '../world';
import { collectionNameOf } from './changes';
import { writeClubPeople } from './club-people';
import { rebuildAllRows } from './rebuild-rows';
import { isSource } from './records';

const clubId = 'clube-marlume';
const leagueIds = ['liga-de-verao', 'liga-noturna'];
const accounts = ['ana', 'bruno', 'carla', 'eva', 'olga', 'nuno', 'rita'];
const names = ['Ana Reis', 'Ana Lopes', 'Bruno Sá', 'Zé', 'Tomás Pinto', 'Carla', 'Olga Dias', 'Nuno'];
const nicknames = ['', 'Nita', 'Mano', 'Zé'];
const pictures = ['', 'a.png', 'b.png'];

type Write = (draft: Draft) => void;

/** A club with random writes. With `areRowsLate`, the triggers run later and in random order. */
function openClub(seed: number, areRowsLate: boolean) {
  const random = randomFrom(seed);
  const below = (count: number) => Math.floor(random() * count);
  const one = <T>(among: readonly T[]): T => among[below(among.length)]!;
  const world = new World('order');
  seeds.clube(world, new Date());
  const { documents } = world;
  const waiting: News[] = [];
  let count = 0;
  const newId = () => `new-${count++}`;

  function write(work: Write): void {
    if (!areRowsLate) return void world.serve(work);
    const draft = new Draft(documents);
    work(draft);
    for (const change of documents.apply(draft).filter(isSource)) waiting.push({ id: newId(), change });
  }
  const merge = (path: string, fields: Fields) => write((draft) => draft.merge(path, fields));
  const serve: Follower['serve'] = async (work) => {
    const draft = new Draft(documents);
    const answer = work(world, draft);
    documents.apply(draft);
    return answer;
  };
  const writePeople: Follower['writePeople'] = async (people) => {
    for (const [path, userIds] of people) await serve((_, draft) => writeClubPeople(draft, path, userIds));
  };
  function call(name: string, data: Fields): void {
    const caller = { ...world.accounts.get('olga')!, claims: {} };
    try {
      callables.get(name)!({ world, caller, data, origin: '', from: '' });
    } catch (refusal) {
      if (!(refusal instanceof BackendError)) throw refusal;
    }
  }

  const cards = () => documents.list('clubPlayers').filter(({ fields }) => fields['accountStatus'] !== 'merged');
  // An earlier release could merge two cards of a person. Places still refer to the merged card.
  world.serve((draft) => {
    for (const { id, path, fields } of cards().filter(() => below(4) === 0)) {
      draft.set(`${path}-merged`, { ...fields, id: `${id}-merged`, accountStatus: 'merged', mergedIntoPlayerId: id });
      for (const place of draft.find('divisionMembers', { clubPlayerId: id })) {
        draft.update(place.path, { clubPlayerId: `${id}-merged`, playerId: `${id}-merged` });
      }
    }
  });
  rebuildAllRows(world);
  const ofPlace = (act: (place: StoredDocument) => void) => () => {
    const places = documents.list('divisionMembers');
    if (places.length > 0) act(one(places));
  };
  const acts: readonly (() => void)[] = [
    // Writes that change cards.
    () => merge(one(cards()).path, { displayName: one(names) }),
    () => {
      const { path, fields } = one(cards());
      write((draft) => draft.set(path, withField(fields, ['nickname'], one(nicknames) || undefined)));
    },
    () => {
      const id = `${clubId}__player__${newId()}`;
      merge(`clubPlayers/${id}`, { id, clubId, displayName: one(names), accountStatus: 'local', activeLeagueIds: [] });
    },
    () => {
      const free = cards().filter(({ fields }) => !fields['userId']);
      if (free.length > 0) merge(one(free).path, { userId: one(accounts), accountStatus: 'active' });
    },
    () => {
      const { id, fields } = one(cards());
      call('separateClubPlayerAccount', { playerId: id, userId: text(fields['userId']) || 'ana' });
    },
    () => {
      const { path, fields } = one(cards());
      const enabled = text(fields['userId']) ? 'active' : 'local';
      merge(path, { accountStatus: fields['accountStatus'] === 'disabled' ? enabled : 'disabled' });
    },
    // Writes that change profiles.
    () => {
      const profile = { name: one(names), nickname: one(nicknames), avatarUrl: one(pictures) };
      merge(`users/${one(accounts)}`, one<Fields>([profile, withoutFields(profile, 'name'), { name: profile.name }]));
    },
    // Writes that change places, also in the form that older apps write.
    () => {
      const [{ id: clubPlayerId, fields }, leagueId] = [one(cards()), one(leagueIds)];
      if (!documents.get(`leagues/${leagueId}`)) return;
      const id = `${leagueId}-season-1-place-${below(12)}`;
      merge(`divisionMembers/${id}`, {
        id,
        divisionId: `${leagueId}-season-1-${one(['division-1', 'division-2', 'player-pool'])}`,
        leagueStatus: one(['active', 'substitute', 'inactive']),
        clubPlayerId,
        playerId: clubPlayerId,
        userId: text(fields['userId']) || `local-player-${id}`,
        displayName: text(fields['displayName']),
      });
    },
    ofPlace(({ path }) => merge(path, { leagueStatus: one(['active', 'substitute', 'inactive']) })),
    ofPlace(({ path }) => write((draft) => draft.remove(path))),
    ofPlace(({ path }) => merge(path, { displayName: one(names), nickname: one(nicknames), avatarUrl: one(pictures) })),
    ofPlace(({ id: divisionMemberId, path, fields }) => {
      // The access rules refuse the places of active and of disabled players.
      if (['active', 'inactive'].includes(text(fields['accountStatus']))) return;
      const [acceptedInviteId, userId] = [newId(), one(accounts)];
      merge(`playerInvites/${acceptedInviteId}`, { divisionMemberId, status: 'accepted', acceptedByUserId: userId });
      merge(path, { userId, accountStatus: 'active', acceptedInviteId });
    }),
    // Writes that change groups.
    () => {
      const [leagueId, accessMode] = [one(leagueIds), one(['players', 'custom'])];
      if (!documents.get(`leagues/${leagueId}`)) return;
      const allowedUserIds = accounts.filter(() => below(3) === 0);
      merge(`chats/${leagueId}__custom__group`, {
        ...{ leagueId, type: 'custom', status: one(['active', 'archived']), accessMode, allowedUserIds },
        allowedPlayerIds: [one(cards()).id],
      });
    },
    // Writes that change matches and leagues.
    () => {
      const divisionId = `${one(leagueIds)}-season-1-division-1`;
      const places = documents.find('divisionMembers', { divisionId });
      const [a, b, c, d] = places.map(({ fields }) => text(fields['displayName']));
      const known = places.flatMap(({ fields }) => [text(fields['displayName']), ...texts(fields['formerNames'])]);
      // Skip ambiguous names: they can't identify the players of a match that stores only names.
      if (!d || waiting.length > 0 || new Set(known).size < known.length) return;
      const teams = { teamA: { player1Name: a, player2Name: b }, teamB: { player1Name: c, player2Name: d } };
      const match = { divisionId, status: 'scheduled', ...teams } as Fields;
      world.serve((draft) => draft.set(`matches/${divisionId}-${newId()}`, match));
    },
    () => {
      const leagueId = one(leagueIds);
      if (documents.get(`leagues/${leagueId}`))
        return void (below(3) === 0 && call('deleteLeagueCascade', { leagueId }));
      write((draft) => {
        draft.set(`leagues/${leagueId}`, { clubAccountId: clubId, setupStatus: 'active', createdBy: 'olga' });
        const seasonId = `${leagueId}-season-1`;
        draft.set(`seasons/${seasonId}`, { leagueId, status: 'active' });
        for (const number of [1, 2]) draft.set(`divisions/${seasonId}-division-${number}`, { seasonId });
      });
    },
  ];

  return {
    world,
    act: () => one(acts)(),
    async runTriggers(isAll: boolean) {
      while (waiting.length > 0 && (isAll || below(3) > 0)) {
        await follow(waiting.splice(below(waiting.length), 1)[0]!, { serve, writePeople });
      }
    },
  };
}

const compared = ['clubPeople', 'clubPlayerLeagueMemberships', 'clubPlayers', 'divisionMembers', 'leagueMembers'];
const others = ['chatChannelMemberships', 'matches', 'userClubAccess/clubs'];

/** Returns the derived rows. Leaves out fields that depend on the order of writes when one account has two cards. */
function rowsIn({ documents }: World): Record<string, unknown> {
  const rows = documents.all().filter(({ path }) => [...compared, ...others].includes(collectionNameOf(path)));
  return Object.fromEntries(
    rows.map(({ path, fields }) => {
      const row = withoutFields(fields, 'updatedAt');
      if (collectionNameOf(path) === 'leagueMembers') return [path, withoutFields(row, 'clubPlayerId', 'playerId')];
      if (collectionNameOf(path) !== 'clubPeople') return [path, row];
      const people = Object.entries(row).filter(([, person]) => isFields(person));
      return [
        path,
        Object.fromEntries(people.map(([id, person]) => [id, withoutFields(person as Fields, 'nickname')])),
      ];
    }),
  );
}

const orders = Number(process.env['TOVALO_MATCH_ORDERS'] ?? 20);
const firstSeed = Number(process.env['TOVALO_RACE_SEED'] ?? 1);

it.each(Array.from({ length: orders }, (_, index) => firstSeed + index))(
  'derives the same rows from random writes as from a full rebuild (TOVALO_RACE_SEED=%i)',
  async (seed) => {
    for (const areRowsLate of [false, true]) {
      const { world, act, runTriggers } = openClub(seed, areRowsLate);
      for (let number = 0; number < 60; number += 1) {
        act();
        await runTriggers(false);
      }
      await runTriggers(true);
      const kept = rowsIn(world);
      rebuildAllRows(world);
      const draft = new Draft(world.documents);
      draft.set(`clubPeople/${clubId}`, {});
      writeClubPeople(draft, `clubPeople/${clubId}`, new Set(world.documents.list('users').map(({ id }) => id)));
      world.documents.apply(draft);
      expect(kept).toEqual(rowsIn(world));
    }
  },
);
