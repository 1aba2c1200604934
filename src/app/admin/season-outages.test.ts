import { TestBed } from '@angular/core/testing';

import { hook } from '../../testing/backend-hooks';
import { allTroubles, numberOf, outagesOfThisDevice, type Submission } from '../../testing/outages';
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
import { queueTopic } from './matches/queue/validation-queue.topic';
import { accountAccessTopic } from './players/detail/account-access.topic';
import { openPlayersSection } from './players/players-section.fixture';
import { joinRequestsTopic } from './players/requests/join-requests.topic';
import { seasonExitTopic } from './players/roster/season-exit.topic';
import { leagueRowsTopic } from './setup/leagues/league-rows.topic';
import { seasonCloseTopic } from './setup/season/season-close.topic';
import { ActionMessagesService } from './shared/action-messages.service';

openWorld();

interface Stored {
  readonly id: string;
  readonly data: Readonly<Record<string, unknown>>;
}
const collection = (path: string) => hook<Stored[]>('GET', `collections/${path}`);
/** Counts the records that have all of these values. */
const count = async (path: string, fields: Readonly<Record<string, unknown>>) =>
  (await collection(path)).filter(({ data }) => Object.entries(fields).every(([name, value]) => data[name] === value))
    .length;
async function change(path: string, fields: Readonly<Record<string, unknown>>): Promise<void> {
  const { data } = await hook<Stored>('GET', `documents/${path}`);
  await hook('PUT', `documents/${path}`, { ...data, ...fields });
}

const [open, running] = ['liga-noturna-season-1', 'liga-de-verao-season-1'];
/** Returns a different player for each outage. */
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
    showsSuccess: () => message() !== null,
    edit(name: string) {
      detail.openPlayerDetails(section.person(name));
      detail.editPlayerFromDetails();
    },
  };
}

/** The matches section and the list of leagues, with their messages. */
async function readSeason(leagueId = 'liga-de-verao') {
  await openPlayersSection(leagueId);
  const clubs = await TestBed.inject(FirebaseReadService).getAccessibleClubAccounts('olga');
  TestBed.inject(ClubContextService).setAvailableClubs(clubs);
  await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId, { force: true });
  const { message, showResult } = TestBed.inject(ActionMessagesService);
  return TestBed.runInInjectionContext(() => {
    const season = matchesSeasonTopic();
    const lists = matchListsTopic(season);
    const leagues = leagueRowsTopic(() => undefined);
    return {
      calendar: calendarTopic(season),
      decisions: decisionsTopic(season, queueTopic(season, lists)),
      reschedules: rescheduleTopic(season),
      leagues,
      closing: seasonCloseTopic(leagues),
      clear: showResult,
      showsSuccess: () => message() !== null,
      waiting: (id: string) => lists.matchValidationQueueMatches().find(({ matchId }) => matchId === id)!,
    };
  });
}

const score = [6, 6].map((teamA) => ({ teamA, teamB: 2 }));
/** Gives the four unplayed matches a state in which they need an admin. */
async function prepareMatches(fields: Readonly<Record<string, unknown>>) {
  await hook('POST', 'reset', { seed: 'clube' });
  const ids = [1, 2].flatMap((division) =>
    [2, 3].map((round) => `${running}-division-${division}-round-${round}-match-1`),
  );
  for (const id of ids) await change(`matches/${id}`, fields);
  return (name: string) => ids[numberOf(name)]!;
}

/** Opens a section once, and returns a function that prepares a submission for each failure. */
const submissions: Readonly<Record<string, () => Promise<(name: string) => Promise<Submission> | Submission>>> = {
  async 'a move to another division'() {
    const { moves, place, showsSuccess } = await openPlayers();
    return (name) => ({
      send: () => moves.movePlayerToDivision(place(first(name)), `${open}-division-2`),
      showsSuccess,
      isShown: () => place(first(name)).divisionId === `${open}-division-2`,
      stored: () => count('divisionMembers', { displayName: first(name), divisionId: `${open}-division-2` }),
    });
  },
  async 'a move to the player pool'() {
    const { moves, place, showsSuccess } = await openPlayers();
    return (name) => ({
      send: () => moves.moveDivisionPlayerToPlayerPoolStatus(place(first(name)), 'substitute'),
      showsSuccess,
      stored: () => count('divisionMembers', { displayName: first(name), leagueStatus: 'substitute' }),
    });
  },
  async 'a division for a player without a place'() {
    await hook('POST', 'reset', { seed: 'clube' });
    const waiting = [0, 1, 2, 3].map((number) => `Zita Vale ${number}`);
    for (const displayName of waiting) {
      const card = { clubId: 'clube-marlume', displayName, accountStatus: 'local' };
      await hook('PUT', `documents/clubPlayers/${slugOf(`clube-marlume__player__${displayName}`)}`, card);
    }
    const { moves, person, place, showsSuccess } = await readPlayers();
    return (name) => {
      const displayName = waiting[numberOf(name)]!;
      const division = moves.placesForPlayer(person(displayName))!.find(({ id }) => id === `${open}-division-2`)!;
      return {
        send: async () => division.run(),
        showsSuccess,
        isShown: () => place(displayName)?.divisionId === division.id,
        stored: () => count('divisionMembers', { displayName }),
      };
    };
  },
  'confirmed rosters': async () => async () => {
    const { lock, showsSuccess } = await openPlayers();
    return {
      send: lock.lockSeasonRoster,
      showsSuccess,
      isShown: lock.isSeasonRosterLocked,
      stored: () => count('seasons', { id: open, rosterLockedByName: 'Olga Dias' }),
    };
  },
  async 'a player who leaves a running season'() {
    const { exit, place, showsSuccess } = await openPlayers('liga-de-verao');
    return (name) => {
      const { id } = place(first(name));
      exit.openSeasonExitModal(place(first(name)), 'inactive');
      exit.reason.set('Lesão');
      return {
        send: exit.confirmSeasonExit,
        showsSuccess,
        stored: async () =>
          (await collection('divisionMembers')).filter((member) => member.id === `${id}__season-sub`).length,
      };
    };
  },
  async 'a player who returns to a running season'() {
    const { exit, moves, place, showsSuccess, host } = await openPlayers('liga-de-verao');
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
        showsSuccess,
        stored: async () =>
          (await collection('divisionMembers')).some(({ id }) => id === `${leaving.id}__season-sub`) ? 0 : 1,
      };
    };
  },
  async 'replacing a player'() {
    await hook('POST', 'reset', { seed: 'clube' });
    const free = [0, 1, 2, 3].map((number) => `Zita Vale ${number}`);
    for (const displayName of free) {
      const place = aDivisionMember({ divisionId: `${open}-player-pool`, displayName, leagueStatus: 'substitute' });
      await hook('PUT', `documents/divisionMembers/${displayName.at(-1)}`, { ...place, userId: displayName });
    }
    const { exit, place, showsSuccess } = await readPlayers();
    return (name) => {
      exit.openSeasonExitModal(place(first(name)), 'substitute');
      exit.chooseReplacement(`${numberOf(name)}`);
      const displayName = free[numberOf(name)];
      return {
        send: exit.confirmSeasonExit,
        showsSuccess,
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
        showsSuccess: () => message() === '3 jogadores importados.',
        stored: async () =>
          (await collection('divisionMembers')).filter(({ data }) => names.includes(String(data['displayName'])))
            .length / 3,
      };
    };
  },
  async 'renaming a player'() {
    const { detail, edit, showsSuccess } = await openPlayers();
    return (name) => {
      const displayName = `${first(name)} Prata`;
      edit(first(name));
      detail.changeForm({ name: displayName });
      return {
        send: detail.savePlayerDetailsFromModal,
        showsSuccess,
        stored: () => count('clubPlayers', { displayName }),
      };
    };
  },
  async 'a new league status, from the details of a player'() {
    const { detail, edit, showsSuccess } = await openPlayers();
    return (name) => {
      edit(first(name));
      detail.changeLeagueParticipation('liga-noturna', 'substitute');
      return {
        send: detail.savePlayerDetailsFromModal,
        showsSuccess,
        stored: () => count('divisionMembers', { displayName: first(name), leagueStatus: 'substitute' }),
      };
    };
  },
  async 'removing a player from a league'() {
    const { detail, edit, showsSuccess } = await openPlayers();
    return (name) => {
      edit(first(name));
      detail.changeLeagueParticipation('liga-noturna', 'removed');
      return {
        send: detail.savePlayerDetailsFromModal,
        showsSuccess,
        stored: async () => 2 - (await count('divisionMembers', { displayName: first(name) })),
      };
    };
  },
  async 'reactivating a disabled player'() {
    const { access, person, showsSuccess, host } = await openPlayers();
    return async (name) => {
      await access.removeDirectoryPlayer(person(first(name)));
      host.clearMessages();
      return {
        send: () => access.reactivateDisabledPlayer(person(first(name))),
        showsSuccess,
        stored: () => count('clubPlayers', { displayName: first(name), accountStatus: 'active' }),
      };
    };
  },
  async 'separating an account from a card'() {
    const { access, person, showsSuccess, host } = await openPlayers();
    return (name) => {
      const item = person(first(name));
      host.clearMessages();
      return {
        send: () => access.separateAccount(item),
        showsSuccess,
        isShown: () => !access.canSeparateAccount(item),
        stored: async () => 1 - (await count('clubPlayers', { displayName: first(name), accountStatus: 'active' })),
      };
    };
  },
  async 'deleting a disabled player'() {
    const { access, person, showsSuccess, host } = await openPlayers();
    return async (name) => {
      await access.removeDirectoryPlayer(person(first(name)));
      host.clearMessages();
      const disabled = person(first(name));
      return {
        send: () => access.deleteDisabledPlayerPermanently(disabled),
        showsSuccess,
        stored: async () => 2 - (await count('divisionMembers', { displayName: first(name) })),
      };
    };
  },
  async 'deleting a disabled player from a locked roster'() {
    const { access, person, showsSuccess, host } = await openPlayers('liga-de-verao');
    return async (name) => {
      await access.removeDirectoryPlayer(person(first(name)));
      host.clearMessages();
      const disabled = person(first(name));
      return {
        send: () => access.deleteDisabledPlayerPermanently(disabled),
        showsSuccess,
        stored: () => count('divisionMembers', { userId: `season-sub:${disabled.userId}` }),
      };
    };
  },
  'accepting a join request': async () => async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const asked = { id: 'asks', clubId: 'clube-marlume', userId: 'nuno', displayName: 'Nuno Lima', status: 'pending' };
    await hook('PUT', 'documents/clubJoinRequests/asks', { ...asked, requestCount: 1 });
    const { requests } = await readPlayers();
    await requests.loadClubJoinRequests();
    await requests.openClubJoinResolutionModal(requests.pendingClubJoinRequests()[0]!);
    requests.selectClubJoinResolutionMode('create');
    return {
      send: requests.confirmClubJoinResolution,
      showsSuccess: () => requests.resolved() === undefined,
      stored: () => count('clubPlayers', { userId: 'nuno' }),
    };
  },
  'a calendar': async () => async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const { calendar, showsSuccess } = await readSeason('liga-noturna');
    calendar.openCalendarInitializationModal();
    return {
      send: calendar.startLeagueCalendar,
      showsSuccess,
      stored: async () => (await count('matches', { seasonId: open })) / 6,
    };
  },
  'closing a season': async () => async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    for (const { id } of await collection('matches')) await change(`matches/${id}`, { status: 'final', score });
    const { closing, leagues } = await readSeason();
    closing.requestCloseSeasonForLeague(leagues.itemOfLeague('liga-de-verao')!);
    const stored = () => count('seasons', { leagueId: 'liga-de-verao', status: 'active', name: 'Época 2' });
    return {
      send: closing.confirmCloseSeason,
      showsSuccess: () => leagues.message() !== null,
      stored,
    };
  },
  async 'a confirmed result'() {
    const matchOf = await prepareMatches({ status: 'submitted', score });
    const { decisions, waiting, clear, showsSuccess } = await readSeason();
    vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);
    return (name) => {
      const item = waiting(matchOf(name)) as ResultItem;
      clear();
      return {
        send: () => decisions.runMatchQueuePrimaryAction(item),
        showsSuccess,
        isShown: () => waiting(matchOf(name)) === undefined,
        stored: () => count('matches', { id: matchOf(name), status: 'final' }),
      };
    };
  },
  async 'a rejected result'() {
    const matchOf = await prepareMatches({ status: 'submitted', score });
    const { decisions, waiting, clear, showsSuccess } = await readSeason();
    vi.spyOn(TestBed.inject(DialogsService), 'prompt').mockResolvedValue('Faltou um set');
    return (name) => {
      const item = waiting(matchOf(name)) as ResultItem;
      clear();
      return {
        send: () => decisions.rejectSubmittedMatchResult(item),
        showsSuccess,
        stored: () => count('matches', { id: matchOf(name), status: 'conflict' }),
        // The match's chat is created first if it doesn't exist.
        isLong: true,
      };
    };
  },
  async 'rejecting a reschedule request'() {
    const matchOf = await prepareMatches({ rescheduleMeta: { status: 'requested', requestedByName: 'Eva Couto' } });
    const { reschedules, waiting, clear, showsSuccess } = await readSeason();
    return (name) => {
      const item = waiting(matchOf(name)) as PendingRescheduleItem;
      clear();
      return {
        send: () => reschedules.rejectPendingMatchReschedule(item),
        showsSuccess,
        async stored() {
          const { data } = await hook<Stored>('GET', `documents/matches/${matchOf(name)}`);
          return (data['rescheduleMeta'] as { status: string }).status === 'rejected' ? 1 : 0;
        },
      };
    };
  },
};

afterEach(() => vi.restoreAllMocks());

describe.each(allTroubles)('after %s, a retry stores once', (trouble) => {
  it.each(Object.entries(submissions))('%s', async (what, openSubmission) => {
    const enter = await openSubmission();
    await outagesOfThisDevice(trouble)(what, async (name) => enter(name));
  });
});
