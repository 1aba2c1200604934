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

/** Moves Gil to where a test needs him, before the page is opened. */
const outside = (leagueStatus: string) => () =>
  change(`divisionMembers/${placeId}`, { divisionId: `${season}-player-pool`, leagueStatus });
/** Without an account, so that he can be invited. */
const offline = () =>
  change(card, { userId: '', accountStatus: 'local', email: 'gil@fora.test', normalizedEmail: 'gil@fora.test' });

/** Every way by which the page gives a player something, while the list still shows him as he was. */
const ways: Readonly<Record<string, readonly [(section: Section) => Promise<unknown>, (() => Promise<unknown>)?]>> = {
  'a place in another division': [
    ({ moves, place }) => moves.movePlayerToDivision(place('Gil Nunes'), `${season}-division-1`),
  ],
  'a place in a division, from outside': [
    ({ moves, place }) => moves.movePlayerToDivision(place('Gil Nunes'), `${season}-division-1`),
    outside('active'),
  ],
  'a place among the substitutes': [
    ({ moves, place }) => moves.moveDivisionPlayerToPlayerPoolStatus(place('Gil Nunes'), 'substitute'),
    outside('inactive'),
  ],
  'the place of somebody else': [
    ({ place, error }) =>
      TestBed.inject(SeasonRosterService)
        .directReplacePlayer(place('Ana Reis'), place('Gil Nunes'), 'inactive')
        .catch((failure: Error) => error.set(failure.message)),
    outside('substitute'),
  ],
  'a league of the club': [
    async ({ detail, person }) => {
      detail.openPlayerDetails(person('Gil Nunes'));
      detail.editPlayerFromDetails();
      detail.changeLeagueParticipation('liga-noturna', 'division');
      await detail.savePlayerDetailsFromModal();
    },
    outside('substitute'),
  ],
  'an invite': [
    async ({ invites }) => {
      const gil = invites.items().find(({ displayName }) => displayName === 'Gil Nunes')!;
      invites.toggleClubAccountInviteSelection(gil, true);
      await invites.createInvitesForSelectedClubPlayers();
    },
    offline,
  ],
  'a second card': [
    async ({ creation }) => {
      creation.openPlayerCreateModal();
      creation.changeForm({ name: 'Gil N.', accountMode: 'invite', email: 'gil@clube.test', leagueStatus: 'inactive' });
      await creation.createPlayerInDivision();
    },
  ],
};

it.each(Object.entries(ways))(
  'gives %s to nobody whom another admin has disabled meanwhile',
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
