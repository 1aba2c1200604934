import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { SeasonRosterService } from '../../domain/season-changes/season-roster.service';
import { openPlayersSection } from './players-section.fixture';

openWorld();

type Section = Awaited<ReturnType<typeof openPlayersSection>>;
interface Stored {
  readonly id: string;
  readonly data: Record<string, unknown>;
}

const season = 'liga-noturna-season-1';
const card = 'clubPlayers/clube-marlume__player__gil';
const placeId = `${season}-division-2-gil`;
const read = async (path: string) => (await hook<Stored>('GET', `documents/${path}`)).data;
const change = async (path: string, fields: object) =>
  hook('PUT', `documents/${path}`, { ...(await read(path)), ...fields });
const people = () =>
  Promise.all(['clubPlayers', 'divisionMembers', 'clubInvites'].map((name) => hook('GET', `collections/${name}`)));

/** Moves Gil to the player pool before the section opens. */
const toPlayerPool = (leagueStatus: string) => () =>
  change(`divisionMembers/${placeId}`, { divisionId: `${season}-player-pool`, leagueStatus });
/** Removes the account of Gil, so that he can be invited. */
const withoutAccount = () =>
  change(card, { userId: '', accountStatus: 'local', email: 'gil@fora.test', normalizedEmail: 'gil@fora.test' });

/** Actions that a disabled player must not benefit from, each with the preparation that it needs. */
const actions: Readonly<Record<string, readonly [(section: Section) => Promise<unknown>, (() => Promise<unknown>)?]>> =
  {
    'a place in another division': [
      ({ moves, place }) => moves.movePlayerToDivision(place('Gil Nunes'), `${season}-division-1`),
    ],
    'a place in a division from the player pool': [
      ({ moves, place }) => moves.movePlayerToDivision(place('Gil Nunes'), `${season}-division-1`),
      toPlayerPool('active'),
    ],
    'a place among the substitutes': [
      ({ moves, place }) => moves.moveDivisionPlayerToPlayerPoolStatus(place('Gil Nunes'), 'substitute'),
      toPlayerPool('inactive'),
    ],
    'the place of another player': [
      ({ place, host }) =>
        TestBed.inject(SeasonRosterService)
          .directReplacePlayer(place('Ana Reis'), place('Gil Nunes'), 'inactive')
          .catch((failure: Error) => host.setError(failure.message)),
      toPlayerPool('substitute'),
    ],
    'a league of the club': [
      async ({ detail, person }) => {
        detail.openPlayerDetails(person('Gil Nunes'));
        detail.editPlayerFromDetails();
        detail.changeLeagueParticipation('liga-noturna', 'division');
        await detail.savePlayerDetailsFromModal();
      },
      toPlayerPool('substitute'),
    ],
    'an invite': [
      async ({ invites }) => {
        const gil = invites.items().find(({ displayName }) => displayName === 'Gil Nunes')!;
        invites.toggleClubAccountInviteSelection(gil, true);
        await invites.createInvitesForSelectedClubPlayers();
      },
      withoutAccount,
    ],
    'a second card': [
      async ({ creation }) => {
        creation.openPlayerCreateModal();
        creation.changeForm({
          name: 'Gil N.',
          accountMode: 'invite',
          email: 'gil@clube.test',
          leagueStatus: 'inactive',
        });
        await creation.createPlayerInDivision();
      },
    ],
  };

it.each(Object.entries(actions))(
  'does not give %s to a player whom another admin has just disabled',
  async (_, [give, prepare]) => {
    await hook('POST', 'reset', { seed: 'clube' });
    await prepare?.();
    const section = await openPlayersSection();
    await change(card, { accountStatus: 'disabled' });
    const before = await people();
    await give(section);
    expect(section.error()).toMatch(/desativad|já está associado a Gil Nunes|jogador elegível/);
    expect(await people()).toEqual(before);
  },
);
