import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { openPlayersSection } from './players-section.fixture';
import { joinRequestsTopic } from './requests/join-requests.topic';

openWorld();

interface Stored {
  readonly id: string;
  readonly data: Readonly<Record<string, unknown>>;
}
const collection = (path: string) => hook<Stored[]>('GET', `collections/${path}`);
const put = (path: string, fields: object) => hook('PUT', `documents/${path}`, fields);

// Clubs of an earlier release have other ids than slugs. Their cards and invites have ids with the slug.
it.each(['clube-novo', 'Club_01', 'xY7bQ2mKd9LpT4vRzW1c'])(
  'adds, imports, invites and lets in players of the club "%s"',
  async (clubId) => {
    await hook('POST', 'reset', { seed: 'clube' });
    const slug = clubId.toLowerCase().replace('_', '-');
    const leagueId = 'liga-noturna';
    const club = { id: clubId, name: 'Clube Antigo', slug, ownerUserId: 'olga', status: 'active', active: true };
    await put(`clubAccounts/${clubId}`, club);
    const league = await hook<Stored>('GET', `documents/leagues/${leagueId}`);
    await put(`leagues/${leagueId}`, { ...league.data, clubAccountId: clubId, clubName: club.name });
    const request = { clubId, userId: 'nuno', displayName: 'Nuno Lima', email: 'nuno@clube.test', requestCount: 1 };
    await put(`clubJoinRequests/${clubId}__nuno`, { ...request, status: 'pending' });
    const known = `${slug}-player-antiga`;
    await put(`clubPlayers/${known}`, { clubId, displayName: 'Ana Antiga', accountStatus: 'local' });

    const section = await openPlayersSection(leagueId, { club });
    const { host, directory, creation, bulkImport, invites, detail, person, error } = section;
    const requests = TestBed.runInInjectionContext(() => joinRequestsTopic(host, section.club, directory));

    for (const divisionId of ['', `${leagueId}-season-1-division-1`]) {
      creation.openPlayerCreateModal();
      if (divisionId) creation.changeForm({ accountMode: 'invite', name: 'Rui Sá', email: 'rui@a.pt', divisionId });
      else creation.changeForm({ name: 'Eva Sá', leagueStatus: 'inactive' });
      await creation.createPlayerInDivision();
      expect(error()).toBeNull();
    }
    bulkImport.openPlayerBulkImportModal();
    bulkImport.changeText('Zé Luz;;ze@a.pt;suplente');
    await bulkImport.importPlayerBulkItems();
    expect(error()).toBeNull();

    detail.openPlayerDetails(person('Ana Antiga'));
    detail.editPlayerFromDetails();
    detail.changeForm({ email: 'ana@a.pt' });
    detail.changeLeagueParticipation(leagueId, 'substitute');
    await detail.savePlayerDetailsFromModal();
    expect(error()).toBeNull();

    for (const one of invites.candidates()) invites.toggleClubAccountInviteSelection(one, true);
    await invites.createInvitesForSelectedClubPlayers();
    expect(error()).toBeNull();
    const invited = (await collection('clubInvites')).filter(({ data }) => data['clubId'] === clubId);
    expect(invited.map(({ data }) => data['email']).sort()).toEqual(['ana@a.pt', 'rui@a.pt', 'ze@a.pt']);
    expect(invited.filter(({ id }) => !id.startsWith(`${slug}-`))).toEqual([]);

    await requests.loadClubJoinRequests();
    await requests.openClubJoinResolutionModal(requests.pendingClubJoinRequests()[0]!);
    requests.selectClubJoinResolutionMode('create');
    await requests.confirmClubJoinResolution();
    await vi.waitFor(() => expect(person('Nuno Lima')).toMatchObject({ accountUserId: 'nuno' }));

    detail.openPlayerDetails(person('Nuno Lima'));
    detail.editPlayerFromDetails();
    detail.changeLeagueParticipation(leagueId, 'substitute');
    await detail.savePlayerDetailsFromModal();
    expect(error()).toBeNull();
  },
);
