import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../testing/backend-hooks';
import { allTroubles, numberOf, outagesOfThisDevice, type Errand } from '../../testing/outages';
import { openWorld } from '../../testing/open-world';
import { aDivisionMember } from '../core/data/competition/division-member.fixture';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { slugOf } from '../core/names/text-keys';
import { ClubContextService } from '../core/selection/club-context.service';
import { DivisionMembershipService } from '../domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../domain/league-sync/league-data-sync.service';
import { DialogsService } from '../shared/dialogs.service';
import { rescheduleTopic } from './matches/attention/reschedule.topic';
import { calendarTopic } from './matches/calendar/calendar.topic';
import { decisionsTopic } from './matches/decisions/decisions.topic';
import type { PendingRescheduleItem, ResultItem } from './matches/lists/match-items';
import { matchListsTopic } from './matches/lists/match-lists.topic';
import { matchesSeasonTopic } from './matches/matches-season.topic';
import { queueTopic } from './matches/queue/queue.topic';
import { accountAccessTopic } from './players/detail/account-access.topic';
import { openPlayersSection } from './players/players-section.fixture';
import { joinRequestsTopic } from './players/requests/join-requests.topic';
import { seasonExitTopic } from './players/roster/season-exit.topic';
import { leagueRowsTopic } from './setup/leagues/league-rows.topic';
import { seasonCloseTopic } from './setup/season/season-close.topic';

openWorld();

interface Stored {
  readonly id: string;
  readonly data: Readonly<Record<string, unknown>>;
}
const collection = (path: string) => hook<Stored[]>('GET', `collections/${path}`);
/** How many records of this kind say all of it. */
const count = async (path: string, fields: Readonly<Record<string, unknown>>) =>
  (await collection(path)).filter(({ data }) => Object.entries(fields).every(([name, value]) => data[name] === value))
    .length;
async function change(path: string, fields: Readonly<Record<string, unknown>>): Promise<void> {
  const { data } = await hook<Stored>('GET', `documents/${path}`);
  await hook('PUT', `documents/${path}`, { ...data, ...fields });
}

const [open, running] = ['liga-noturna-season-1', 'liga-de-verao-season-1'];
/** Somebody else for each outage. */
const first = (name: string) => ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'][numberOf(name)]!;

async function openPlayers(leagueId = 'liga-noturna') {
  await hook('POST', 'reset', { seed: 'clube' });
  return readPlayers(leagueId);
}
async function readPlayers(leagueId = 'liga-noturna') {
  const section = await openPlayersSection(leagueId);
  const { host, club, directory, detail, message } = section;
  return {
    ...section,
    ...TestBed.runInInjectionContext(() => ({
      exit: seasonExitTopic(host),
      access: accountAccessTopic({ host, club, directory, closeDetails: detail.closePlayerDetails }),
      requests: joinRequestsTopic(host, club, directory),
    })),
    isTold: () => message() !== null,
    edit(name: string) {
      detail.openPlayerDetails(section.person(name));
      detail.editPlayerFromDetails();
    },
  };
}

/** The matches section and the list of leagues, with what they tell. */
async function readSeason(leagueId = 'liga-de-verao') {
  await openPlayersSection(leagueId);
  const clubs = await TestBed.inject(FirebaseReadService).getAccessibleClubAccounts('olga');
  TestBed.inject(ClubContextService).setAvailableClubs(clubs);
  await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId, { force: true });
  const message = signal<string | null>(null);
  const feedback = {
    tell: (told: { readonly message?: string } = {}) => message.set(told.message ?? null),
    clearMatchFeedback: () => message.set(null),
    setMatchMessage: (text: string) => message.set(text),
    setMatchError: () => message.set(null),
  };
  return TestBed.runInInjectionContext(() => {
    const season = matchesSeasonTopic();
    const lists = matchListsTopic(season);
    const leagues = leagueRowsTopic(() => undefined);
    return {
      calendar: calendarTopic(season, feedback),
      decisions: decisionsTopic(season, feedback, queueTopic(season, lists)),
      reschedules: rescheduleTopic(season, feedback),
      leagues,
      closing: seasonCloseTopic(leagues),
      clear: feedback.clearMatchFeedback,
      isTold: () => message() !== null,
      waiting: (id: string) => lists.matchValidationQueueMatches().find(({ matchId }) => matchId === id)!,
    };
  });
}

const score = [6, 6].map((teamA) => ({ teamA, teamB: 2 }));
/** The four that have not been played, with what makes them wait for an admin. */
async function layMatches(fields: Readonly<Record<string, unknown>>) {
  await hook('POST', 'reset', { seed: 'clube' });
  const ids = [1, 2].flatMap((division) =>
    [2, 3].map((round) => `${running}-division-${division}-round-${round}-match-1`),
  );
  for (const id of ids) await change(`matches/${id}`, fields);
  return (name: string) => ids[numberOf(name)]!;
}

/** What is opened once, and what is entered before each outage. */
const errands: Readonly<Record<string, () => Promise<(name: string) => Promise<Errand> | Errand>>> = {
  async 'a move to another division'() {
    const { moves, place, isTold } = await openPlayers();
    return (name) => ({
      send: () => moves.movePlayerToDivision(place(first(name)), `${open}-division-2`),
      isTold,
      isShown: () => place(first(name)).divisionId === `${open}-division-2`,
      stored: () => count('divisionMembers', { displayName: first(name), divisionId: `${open}-division-2` }),
    });
  },
  async 'a move out of the divisions'() {
    const { moves, place, isTold } = await openPlayers();
    return (name) => ({
      send: () => moves.moveDivisionPlayerToPlayerPoolStatus(place(first(name)), 'substitute'),
      isTold,
      stored: () => count('divisionMembers', { displayName: first(name), leagueStatus: 'substitute' }),
    });
  },
  'confirmed rosters': async () => async () => {
    const { lock, isTold } = await openPlayers();
    return {
      send: lock.lockSeasonRoster,
      isTold,
      isShown: lock.isSeasonRosterLocked,
      stored: () => count('seasons', { id: open, rosterLockedByName: 'Olga Dias' }),
    };
  },
  async 'a player who leaves a running season'() {
    const { exit, place, isTold } = await openPlayers('liga-de-verao');
    return (name) => {
      const { id } = place(first(name));
      exit.openSeasonExitModal(place(first(name)), 'inactive');
      exit.reason.set('Lesão');
      return {
        send: exit.confirmSeasonExit,
        isTold,
        stored: async () =>
          (await collection('divisionMembers')).filter((member) => member.id === `${id}__season-sub`).length,
      };
    };
  },
  async 'a player who comes back into a running season'() {
    const { exit, moves, place, isTold, host } = await openPlayers('liga-de-verao');
    return async (name) => {
      const leaving = place(first(name));
      exit.openSeasonExitModal(leaving, 'inactive');
      await exit.confirmSeasonExit();
      host.clearMessages();
      const left = TestBed.inject(DivisionMembershipService)
        .members()
        .find(({ id }) => id === leaving.id)!;
      return {
        send: () => moves.returnPlayer(left),
        isTold,
        stored: async () =>
          (await collection('divisionMembers')).some(({ id }) => id === `${leaving.id}__season-sub`) ? 0 : 1,
      };
    };
  },
  async 'somebody else in the place of a player'() {
    await hook('POST', 'reset', { seed: 'clube' });
    const free = [0, 1, 2, 3].map((number) => `Zita Vale ${number}`);
    for (const displayName of free) {
      const place = aDivisionMember({ divisionId: `${open}-player-pool`, displayName, leagueStatus: 'substitute' });
      await hook('PUT', `documents/divisionMembers/${displayName.at(-1)}`, { ...place, userId: displayName });
    }
    const { exit, place, isTold } = await readPlayers();
    return (name) => {
      exit.openSeasonExitModal(place(first(name)), 'substitute');
      exit.chooseReplacement(`${numberOf(name)}`);
      const displayName = free[numberOf(name)];
      return {
        send: exit.confirmSeasonExit,
        isTold,
        stored: () => count('divisionMembers', { displayName, divisionId: `${open}-division-1` }),
      };
    };
  },
  async 'players from a list'() {
    const { bulkImport, message } = await openPlayers();
    return (name) => {
      const names = [0, 1, 2].map((line) => `Nova ${numberOf(name)} ${line}`);
      bulkImport.openPlayerBulkImportModal();
      bulkImport.changeText(
        names.map((one, line) => `${one};;${line ? `${slugOf(one)}@a.pt` : ''};suplente`).join('\n'),
      );
      return {
        send: bulkImport.importPlayerBulkItems,
        isTold: () => message() === '3 jogadores importados.',
        stored: async () =>
          (await collection('divisionMembers')).filter(({ data }) => names.includes(String(data['displayName'])))
            .length / 3,
      };
    };
  },
  async 'another name for a player'() {
    const { detail, edit, isTold } = await openPlayers();
    return (name) => {
      const displayName = `${first(name)} Prata`;
      edit(first(name));
      detail.changeForm({ name: displayName });
      return {
        send: detail.savePlayerDetailsFromModal,
        isTold,
        stored: () => count('clubPlayers', { displayName }),
      };
    };
  },
  async 'another place in a league, from the details of a player'() {
    const { detail, edit, isTold } = await openPlayers();
    return (name) => {
      edit(first(name));
      detail.changeLeagueParticipation('liga-noturna', 'substitute');
      return {
        send: detail.savePlayerDetailsFromModal,
        isTold,
        stored: () => count('divisionMembers', { displayName: first(name), leagueStatus: 'substitute' }),
      };
    };
  },
  async 'a league that a player leaves'() {
    const { detail, edit, isTold } = await openPlayers();
    return (name) => {
      edit(first(name));
      detail.changeLeagueParticipation('liga-noturna', 'removed');
      return {
        send: detail.savePlayerDetailsFromModal,
        isTold,
        stored: async () => 2 - (await count('divisionMembers', { displayName: first(name) })),
      };
    };
  },
  async 'a player who may come back'() {
    const { access, person, isTold, host } = await openPlayers();
    return async (name) => {
      await access.removeDirectoryPlayer(person(first(name)));
      host.clearMessages();
      return {
        send: () => access.reactivateDisabledPlayer(person(first(name))),
        isTold,
        stored: () => count('clubPlayers', { displayName: first(name), accountStatus: 'active' }),
      };
    };
  },
  async 'an account that is somebody else’s'() {
    const { access, person, isTold, host } = await openPlayers();
    return (name) => {
      const item = person(first(name));
      host.clearMessages();
      return {
        send: () => access.separateAccount(item),
        isTold,
        isShown: () => !access.canSeparateAccount(item),
        stored: async () => 1 - (await count('clubPlayers', { displayName: first(name), accountStatus: 'active' })),
      };
    };
  },
  async 'a disabled player who is deleted'() {
    const { access, person, isTold, host } = await openPlayers();
    return async (name) => {
      await access.removeDirectoryPlayer(person(first(name)));
      host.clearMessages();
      const disabled = person(first(name));
      return {
        send: () => access.deleteDisabledPlayerPermanently(disabled),
        isTold,
        stored: async () => 2 - (await count('divisionMembers', { displayName: first(name) })),
      };
    };
  },
  'somebody who joins the club': async () => async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const asked = { id: 'asks', clubId: 'clube-marlume', userId: 'nuno', displayName: 'Nuno Lima', status: 'pending' };
    await hook('PUT', 'documents/clubJoinRequests/asks', { ...asked, requestCount: 1 });
    const { requests } = await readPlayers();
    await requests.loadClubJoinRequests();
    await requests.openClubJoinResolutionModal(requests.pendingClubJoinRequests()[0]!);
    requests.selectClubJoinResolutionMode('create');
    return {
      send: requests.confirmClubJoinResolution,
      isTold: () => requests.resolved() === undefined,
      stored: () => count('clubPlayers', { userId: 'nuno' }),
    };
  },
  'a calendar': async () => async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const { calendar, isTold } = await readSeason('liga-noturna');
    calendar.openCalendarInitializationModal();
    return {
      send: calendar.startLeagueCalendar,
      isTold,
      stored: async () => (await count('matches', { seasonId: open })) / 6,
    };
  },
  'the close of a season': async () => async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    for (const { id } of await collection('matches')) await change(`matches/${id}`, { status: 'final', score });
    const { closing, leagues } = await readSeason();
    closing.requestCloseSeasonForLeague(leagues.itemOfLeague('liga-de-verao')!);
    const stored = () => count('seasons', { leagueId: 'liga-de-verao', status: 'active', name: 'Época 2' });
    return {
      async send() {
        // The dashboard reads the open league again while somebody thinks about a second try.
        if (await stored()) await leagues.refresh('liga-de-verao', 'Failed to read the league:');
        await closing.confirmCloseSeason();
      },
      isTold: () => leagues.message() !== null,
      stored,
    };
  },
  async 'a confirmed result'() {
    const matchOf = await layMatches({ status: 'submitted', score });
    const { decisions, waiting, clear, isTold } = await readSeason();
    return (name) => {
      const item = waiting(matchOf(name)) as ResultItem;
      clear();
      return {
        send: () => decisions.runMatchQueuePrimaryAction(item),
        isTold,
        isShown: () => waiting(matchOf(name)) === undefined,
        stored: () => count('matches', { id: matchOf(name), status: 'final' }),
      };
    };
  },
  async 'a rejected result'() {
    const matchOf = await layMatches({ status: 'submitted', score });
    const { decisions, waiting, clear, isTold } = await readSeason();
    vi.spyOn(TestBed.inject(DialogsService), 'prompt').mockResolvedValue('Faltou um set');
    return (name) => {
      const item = waiting(matchOf(name)) as ResultItem;
      clear();
      return {
        send: () => decisions.rejectSubmittedMatchResult(item),
        isTold,
        stored: () => count('matches', { id: matchOf(name), status: 'conflict' }),
        // Its channel comes first, where nobody has written yet.
        isLong: true,
      };
    };
  },
  async 'another day that is refused'() {
    const matchOf = await layMatches({ rescheduleMeta: { status: 'requested', requestedByName: 'Eva Couto' } });
    const { reschedules, waiting, clear, isTold } = await readSeason();
    return (name) => {
      const item = waiting(matchOf(name)) as PendingRescheduleItem;
      clear();
      return {
        send: () => reschedules.rejectPendingMatchReschedule(item),
        isTold,
        async stored() {
          const { data } = await hook<Stored>('GET', `documents/matches/${matchOf(name)}`);
          return (data['rescheduleMeta'] as { status: string }).status === 'rejected' ? 1 : 0;
        },
      };
    };
  },
};

afterEach(() => vi.restoreAllMocks());

describe.each(allTroubles)('%s is outlived by', (trouble) => {
  it.each(Object.entries(errands))('%s', async (what, openErrand) => {
    const enter = await openErrand();
    await outagesOfThisDevice(trouble)(what, async (name) => enter(name));
  });
});
