// How many documents functions and triggers read and write in the hosted project, for the large club.
// Run `npm run bench`, or only this: `node scripts/run.mjs tsx backend/hosted/costs.ts`.
import type { Caller } from '../accounts/account-world';
import { Draft, type StoredDocument } from '../documents/documents';
import type { Fields } from '../documents/values';
import { callables } from '../functions/callables';
import { peopleNear, stepsFor } from '../records/rights';
import type { Surroundings } from '../removals/removals';
import { seeds } from '../seeds/seeds';
import { World } from '../world';
import { Bill } from './bill';
import { measure, measureCall, measureFollowing } from './meter';

const clubId = 'clube-marlume';
const leagueId = 'liga-de-verao';
const world = new World('costs');
seeds.grande(world, new Date());

/** What an operation costs. `mark` is the maximum number of reads. */
interface Cost {
  readonly what: string;
  readonly mark?: number;
  readonly bill: Bill;
}

async function call(uid: string, name: string, data: object = {}): Promise<Bill> {
  const account = world.accounts.get(uid);
  const caller: Caller | undefined = account && { ...account, claims: account.claims };
  return measureCall(world, callables.get(name)!, { caller, data: { ...data }, origin: '', from: '' });
}

/** Measures the background work after a club has changed. */
const followingClub = (near: Surroundings): Promise<Bill> =>
  measure(world, (_, draft) => {
    const people = new Set(peopleNear(draft, near));
    for (const step of stepsFor(near)) if (draft.isSettled) step(draft, people);
  });

/** Writes something as the app does, measures the triggers, and restores the documents. */
async function following(write: (draft: Draft) => void): Promise<Bill> {
  const draft = new Draft(world.documents);
  write(draft);
  const changes = world.documents.apply(draft);
  const bills = [];
  for (const change of changes) bills.push(await measureFollowing(world, change));
  const back = new Draft(world.documents);
  for (const { path, before } of changes) {
    if (before) back.set(path, before.fields);
    else back.remove(path);
  }
  world.documents.apply(back);
  return sum(bills);
}

function sum(bills: readonly Bill[]): Bill {
  const total = new Bill();
  for (const { read, written, deleted } of bills) {
    total.read += read;
    total.written += written;
    total.deleted += deleted;
  }
  return total;
}

const channelId = `${clubId}__global`;
const own = (fields: Fields, ...ids: readonly string[]): StoredDocument | undefined =>
  world.documents
    .list(ids[0]!)
    .find((one) => Object.entries(fields).every(([name, value]) => one.fields[name] === value));
const match = own({ status: 'scheduled' }, 'matches')!;
const matchChannel = own({ type: 'match', status: 'active' }, 'chats')!;
const place = world.documents.find('divisionMembers', {
  userId: 'ana',
  divisionId: `${leagueId}-season-4-division-1`,
})[0]!;
const message = { leagueId, channelId, senderUserId: 'ana', text: 'Olá', schemaVersion: 2, sequence: 11 };
const nextWeek = new Date(Date.now() + 7 * 86_400_000).toISOString();
const friendly = { leagueId, channelIds: [channelId], capacity: 4, level: 'm3', startsAt: nextWeek };

const costs: readonly Cost[] = [
  { what: 'a message', mark: 5, bill: await following((draft) => draft.set('messages/new', message)) },
  {
    what: 'a match is created',
    mark: 12,
    bill: await following((draft) => draft.set('matches/new', { ...match.fields, playerUserIds: [] })),
  },
  {
    what: "a sign-in's two calls",
    mark: 60,
    bill: sum([await call('ana', 'refreshMyClubAccess'), await call('ana', 'claimExistingClubProfiles')]),
  },
  { what: 'createFriendlyMatch, for 300 people', mark: 700, bill: await call('ana', 'createFriendlyMatch', friendly) },
  {
    what: 'a player changes name, nickname and picture',
    mark: 60,
    bill: await following((draft) => draft.merge('users/ana', { name: 'Ana Sol', nickname: 'Nita', avatarUrl: 'x' })),
  },
  {
    what: 'a player changes division',
    mark: 1500,
    bill: await following((draft) => draft.merge(place.path, { divisionId: `${leagueId}-season-4-division-2` })),
  },
  {
    what: 'a newcomer joins a league of three years',
    mark: 300,
    bill: await following((draft) =>
      draft.set(`leagueMembers/${leagueId}__nuno`, { leagueId, userId: 'nuno', role: 'player', status: 'active' }),
    ),
  },
  {
    what: 'a new admin of the club',
    mark: 1500,
    bill: await following((draft) =>
      draft.set(`clubAccounts/${clubId}/members/ana`, { userId: 'ana', role: 'club_admin', status: 'active' }),
    ),
  },
  { what: 'the channel of a match', bill: await following((draft) => draft.set('chats/new', matchChannel.fields)) },
  {
    what: 'a card is disabled',
    bill: await following((draft) => draft.merge(`clubPlayers/${clubId}__player__ana`, { accountStatus: 'disabled' })),
  },
  {
    what: 'what an admin of the club may do',
    mark: 50,
    bill: await following((draft) => draft.merge(`clubAccounts/${clubId}/settings/adminDashboard`, { sections: {} })),
  },
  {
    what: 'a season starts, besides its matches',
    mark: 50,
    bill: await following((draft) => draft.merge(`leagues/${leagueId}`, { setupStatus: 'calendar_ready' })),
  },
  {
    what: 'a club is suspended, for 300 people',
    mark: 3000,
    bill: sum([
      await call('plataforma', 'platformSetClubStatus', { clubId, status: 'suspended' }),
      await followingClub({ clubIds: [clubId], leagueIds: [] }),
    ]),
  },
  {
    what: 'a season is reset',
    bill: await call('olga', 'resetLeagueSeason', { leagueId, seasonId: `${leagueId}-season-4` }),
  },
  { what: 'a league is deleted', bill: await call('olga', 'deleteLeagueCascade', { leagueId }) },
];
for (const { what, mark, bill } of costs) {
  if (bill.read === 0) throw new Error(`Nothing was read, so the call was probably rejected: ${what}`);
  const marked = mark ? ` (mark ${mark})` : '';
  console.log(`${what}: ${bill.read} documents read${marked}, ${bill.written + bill.deleted} written`);
}
