import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { openWorld } from '../../../../testing/open-world';
import { calendarTopic } from '../../matches/calendar/calendar.topic';
import { matchesSeasonTopic } from '../../matches/matches-season.topic';
import { openPlayersSection } from '../players-section.fixture';
import { accountAccessTopic } from './account-access.topic';

openWorld();

const season = 'liga-noturna-season-1';
const division = `${season}-division-1`;
interface Stored {
  readonly id: string;
  readonly data: Record<string, unknown>;
}

/** The names in the division, as stored. Disabled players stand in brackets. */
async function storedDivision(): Promise<string> {
  const places = await hook<Stored[]>('GET', 'collections/divisionMembers');
  return places
    .filter(({ data }) => data['divisionId'] === division && data['leagueStatus'] === 'active')
    .map(({ data }) => (data['accountStatus'] === 'inactive' ? `(${data['displayName']})` : `${data['displayName']}`))
    .sort()
    .join(', ');
}

async function openStory(leagueId?: string) {
  const section = await openPlayersSection(leagueId);
  const { host, club, directory, detail, person, creation, lock } = section;
  const around = { host, club, directory, closeDetails: detail.closePlayerDetails };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  const steps = {
    disable: async (name: string) => {
      expect(await access.removeDirectoryPlayer(person(name))).toBe(true);
      await expect.poll(() => person(name).isGloballyDisabled).toBe(true);
      await expect.poll(storedDivision).not.toMatch(new RegExp(`(^|, )${name}`));
    },
    reactivate: (name: string) => access.reactivateDisabledPlayer(person(name)),
    delete: (name: string) => access.deleteDisabledPlayerPermanently(person(name)),
    add: async (name: string) => {
      creation.openPlayerCreateModal();
      creation.changeForm({ name, divisionId: division });
      await creation.createPlayerInDivision();
    },
    lock: () => lock.lockSeasonRoster(),
    start: async () => {
      const calendar = TestBed.runInInjectionContext(() => calendarTopic(matchesSeasonTopic()));
      calendar.openCalendarInitializationModal();
      await calendar.startLeagueCalendar();
      expect(calendar.calendarInitializationError()).toBeNull();
    },
  };
  const play = async (story: string) => {
    for (const step of story.split(', ')) {
      const [act, ...name] = step.split(' ') as [keyof typeof steps, ...string[]];
      await steps[act](name.join(' '));
      expect(host.error(), step).toBeFalsy();
    }
  };
  return { ...section, play };
}

beforeEach(() => hook('POST', 'reset', { seed: 'clube' }));

const full = 'Ana Reis, Carla Pinto, Duarte Luz, Novo';

// Bruno is disabled before the season, and "Novo" gets the place. Ana is disabled during the season.
it.each([
  ['lock, disable Ana Reis, reactivate Bruno Sá, reactivate Ana Reis', full],
  ['lock, disable Ana Reis, delete Bruno Sá, reactivate Ana Reis', full],
  ['lock, disable Ana Reis, reactivate Ana Reis, reactivate Bruno Sá', full],
  ['lock, reactivate Bruno Sá, disable Ana Reis, disable Bruno Sá, reactivate Bruno Sá, reactivate Ana Reis', full],
  ['start', full],
  ['start, disable Ana Reis, reactivate Bruno Sá, reactivate Ana Reis', full],
  ['disable Ana Reis, reactivate Bruno Sá, reactivate Ana Reis', `Ana Reis, Bruno Sá, ${full.slice(10)}`],
])('gives each player their own place only: %s', async (story, expected) => {
  const { play } = await openStory();
  await play(`disable Bruno Sá, add Novo, ${story}`);
  await expect.poll(storedDivision).toBe(expected);
});

it('tells the admin that a division has too many players again before the season', async () => {
  const { play, message } = await openStory();
  await play('disable Bruno Sá, add Novo, reactivate Bruno Sá');
  expect(message()).toBe(
    'Bruno Sá foi reativado e mantém o lugar em Divisão 1 (Liga de Verão) e Divisão 1 (Liga Noturna). Há agora jogadores a mais em Divisão 1 (Liga Noturna): muda um antes de confirmares os plantéis.',
  );
});

it('names the league in which the player lost the place when the rosters were locked', async () => {
  const { play, message } = await openStory();
  await play('disable Bruno Sá, add Novo, lock, reactivate Bruno Sá');
  expect(message()).toBe(
    'Bruno Sá foi reativado e mantém o lugar em Divisão 1 (Liga de Verão). Não tem lugar em Liga Noturna.',
  );
});

it('recognises a lost place in another league, whose season an earlier release has locked', async () => {
  await (await openStory()).play('disable Bruno Sá, add Novo');
  await hook('PUT', `documents/matches/${division}-round-1-match-1`, {
    divisionId: division,
    seasonId: season,
    status: 'final',
    teamA: { player1Name: 'Ana Reis', player2Name: 'Novo' },
    teamB: { player1Name: 'Carla Pinto', player2Name: 'Duarte Luz' },
  });
  const { play, message } = await openStory('liga-de-verao');
  await play('disable Ana Reis, reactivate Bruno Sá');
  expect(message()).toContain('Não tem lugar em Liga Noturna.');
  await play('reactivate Ana Reis');
  await expect.poll(storedDivision).toBe(full);
});
