import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { openPlayer } from '../../../testing/player';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { DialogsService } from '../../shared/dialogs.service';
import { somebodyNew } from '../../core/names/people-meant.rules';
import { PlayerInviteAcceptanceService } from '../../auth/player-invite-acceptance.service';
import { parseImportPlayers } from '../setup/wizard/import-players.rules';
import { leagueToSend } from '../setup/wizard/new-league.rules';
import { defaultWizardFields } from '../setup/wizard/wizard-fields';
import { openPlayersSection } from './players-section.fixture';

openWorld();

type Section = Awaited<ReturnType<typeof openPlayersSection>>;
type Stored = Readonly<Record<string, unknown>>;

const name = 'João Silva';
const addresses = ['nuno@clube.test', 'NUNO@clube.test', 'casa@fora.test', 'casa@fora.test'];
const lines = addresses.map((email) => `${name};;${email};;Divisão 1`).join('\n');
const stored = async (path: string) =>
  (await hook<{ data: Stored }[]>('GET', `collections/${path}`))
    .map(({ data }) => data)
    .filter(({ displayName }) => displayName === name);

/** All ways to add players. Each returns the section that shows them. */
const ways: Readonly<Record<string, () => Promise<Section>>> = {
  'the wizard': async () => {
    await openPlayersSection();
    const fields = { ...defaultWizardFields, leagueName: 'Liga Nova', divisionsCount: 1 };
    const club = { id: 'clube-marlume', name: 'Clube Marlume' };
    const league = leagueToSend(fields, parseImportPlayers(lines, 1), club);
    const { id } = await TestBed.inject(FirebaseDataService).createLeague(league);
    return openPlayersSection(id);
  },
  'a pasted list': async () => {
    const section = await openPlayersSection();
    const { bulkImport, message } = section;
    for (const imported of ['4 jogadores importados.', null]) {
      bulkImport.openPlayerBulkImportModal();
      bulkImport.changeText(lines);
      expect(bulkImport.warningCount()).toBe(4);
      const repeated = bulkImport.items().filter(({ meant }) => meant.isOpen);
      for (const { meant } of repeated) bulkImport.choosePerson(meant.key, somebodyNew);
      await bulkImport.importPlayerBulkItems();
      expect(message()).toBe(imported);
    }
    return section;
  },
  'the form': async () => {
    const section = await openPlayersSection();
    const { creation, error } = section;
    for (const [index, email] of addresses.entries()) {
      creation.openPlayerCreateModal();
      const divisionId = 'liga-noturna-season-1-division-1';
      creation.changeForm({ name, accountMode: 'invite', email, divisionId });
      expect([creation.emailConflict() !== undefined, creation.canCreatePlayer()]).toEqual([index % 2 === 1, true]);
      await creation.createPlayerInDivision();
      expect(error()).toBeNull();
    }
    return section;
  },
};

it.each(Object.entries(ways))(
  'four players with one name and two addresses remain separate when added with %s, each with their own account',
  async (_, bring) => {
    await hook('POST', 'reset', { seed: 'clube' });
    const { club, directory, lists, detail, invites, error, message } = await bring();
    const cards = await stored('clubPlayers');
    const ids = new Set(cards.map(({ id }) => id));
    expect(ids.size).toBe(4);
    const places = await stored('divisionMembers');
    expect(new Set(places.map(({ clubPlayerId }) => clubPlayerId))).toEqual(ids);
    expect(new Set(places.map(({ userId }) => userId)).size).toBe(4);
    const called = directory.items().flatMap((item) => (item.displayName === name ? item.called : []));
    expect(called.sort()).toEqual([1, 2, 3, 4].map((number) => `${name} (${number})`));
    const inDivision = directory.currentItems().filter(({ displayName }) => displayName === name);
    expect(inDivision.map(lists.calledInDivision)).toEqual(
      inDivision.map(({ clubPlayerId }) => directory.calledOf(clubPlayerId!)),
    );

    const candidates = () => invites.candidates().filter(({ displayName }) => displayName === name);
    const invite = async (email: string) => {
      const wanted = candidates().find((item) => item.email === email)!;
      invites.toggleClubAccountInviteSelection(wanted, true);
      await invites.createInvitesForSelectedClubPlayers();
      expect(error()).toBeNull();
      return club.invites().find(({ playerId }) => playerId === wanted.clubPlayerId)!;
    };
    const accept = async (userId: string, { token = '', id }: { token?: string; id: string }) =>
      (await openPlayer(userId)).get(PlayerInviteAcceptanceService).acceptInviteToken(token, id);
    const holders = async () =>
      [...(await stored('clubPlayers')), ...(await stored('divisionMembers'))]
        .filter(({ accountStatus }) => accountStatus === 'active')
        .map(({ userId, clubPlayerId, id }) => `${userId} ${clubPlayerId ?? id}`);

    // Only one of the players who share an address can be invited. This player gets their own card and place.
    expect(candidates().map(({ email }) => email)).toEqual(['casa@fora.test', 'nuno@clube.test']);
    const first = await invite('nuno@clube.test');
    await accept('nuno', first);
    expect(await holders()).toEqual([`nuno ${first.playerId}`, `nuno ${first.playerId}`]);

    // The other player can only be invited after getting their own address.
    const giveAddress = async (
      isMeant: (card: { clubPlayerId?: string; email?: string }) => boolean,
      email: string,
    ) => {
      const person = directory.items().find(isMeant)!;
      detail.openPlayerDetails(person);
      detail.editPlayerFromDetails();
      detail.changeForm({ email });
      await detail.savePlayerDetailsFromModal();
      return person;
    };
    expect(candidates().map(({ email }) => email)).toEqual(['casa@fora.test']);
    const second = await giveAddress(
      ({ email, clubPlayerId }) => email === 'nuno@clube.test' && clubPlayerId !== first.playerId,
      'sofia@clube.test',
    );
    await accept('sofia', await invite('sofia@clube.test'));

    // The third player was invited with another player's address. A new address invalidates the old link.
    const mistaken = await invite('casa@fora.test');
    await giveAddress(({ clubPlayerId }) => clubPlayerId === mistaken.playerId, 'joao@fora.test');
    expect(message()).toContain('já não funciona');
    const right = await invite('casa@fora.test');
    expect(right.playerId).not.toBe(mistaken.playerId);
    const open = (await hook<{ data: Stored }[]>('GET', 'collections/clubInvites')).map(({ data }) => data);
    expect(open.filter(({ status }) => status === 'pending').map(({ playerId }) => playerId)).toEqual([right.playerId]);
    expect((await holders()).sort()).toEqual(
      [first.playerId, first.playerId].map((id) => `nuno ${id}`).concat(Array(2).fill(`sofia ${second.clubPlayerId}`)),
    );
  },
);

it.each(['a pasted list', 'the form'])(
  'adds a person only once if two admins do it at the same time with %s, and both say that the person is new',
  async (way) => {
    await hook('POST', 'reset', { seed: 'clube' });
    const { bulkImport, creation, error } = await openPlayersSection();
    const division = 'liga-noturna-season-1-division-1';
    const cards = async () =>
      (await hook<{ data: Stored }[]>('GET', 'collections/clubPlayers')).filter(
        ({ data }) => data['displayName'] === 'Ana',
      );
    const byOther = { clubId: 'clube-marlume', displayName: 'Ana', accountStatus: 'local' };
    vi.mocked(TestBed.inject(DialogsService).confirm).mockImplementationOnce(async () => {
      await hook('PUT', 'documents/clubPlayers/clube-marlume__player__outra', byOther);
      const place = { divisionId: division, clubPlayerId: 'clube-marlume__player__outra', leagueStatus: 'active' };
      const placedBy = { name: 'Rita Lobo', userId: 'rita', at: '2026-09-16' };
      await hook('PUT', `documents/divisionMembers/${division}-outra`, { ...byOther, ...place, placedBy });
      return true;
    });
    if (way === 'the form') {
      creation.openPlayerCreateModal();
      creation.changeForm({ name: 'Ana', divisionId: division });
      await creation.createPlayerInDivision();
    } else {
      bulkImport.openPlayerBulkImportModal();
      bulkImport.changeText('Ana;;;;Divisão 1');
      bulkImport.choosePerson(bulkImport.items()[0]!.meant.key, somebodyNew);
      await bulkImport.importPlayerBulkItems();
      await expect.poll(() => bulkImport.items()[0]?.meant.person?.id).toBe('clube-marlume__player__outra');
    }
    expect(error()).toBe('Entretanto, Rita Lobo adicionou Ana. Vê a lista de novo antes de continuares.');
    expect(await cards()).toHaveLength(1);
  },
);
