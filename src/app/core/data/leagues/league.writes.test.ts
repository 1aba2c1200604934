import { FakeDocuments } from '../../../../testing/fake-documents';
import { fieldDeletion } from '../document';
import { aLeague } from './league.fixture';
import { leagueFunctions } from './league-functions';
import { buildLeagueStructureSettingsPayload, leagueWrites } from './league.writes';

describe('league writes', () => {
  it('clears missing images, and deletes missing plans for the next season', async () => {
    const store = new FakeDocuments();
    await leagueWrites(store).upsertLeague(aLeague({ active: false, setupStatus: undefined }));
    expect(store.written('leagues/liga')).toMatchObject({
      setupStatus: 'setup_required',
      clubAccountId: 'clube',
      clubId: 'clube',
      accountId: 'clube',
      bannerUrl: '',
      logoStoragePath: '',
      nextSeasonStructureSettings: fieldDeletion,
      nextSeasonDivisionSchedulingPreferences: fieldDeletion,
      nextSeasonStructureSettingsUpdatedAt: fieldDeletion,
    });
  });

  it('stores only the known settings of a league', () => {
    const { structureSettings } = aLeague();
    const { tableRankingSettings: _, ...bare } = structureSettings;
    const marked = { ...bare, courts: structureSettings.courts.map((court) => ({ ...court, selected: true })) };
    expect(buildLeagueStructureSettingsPayload(marked)).toEqual(structureSettings);
  });

  it('calls no server function without a league or a season', async () => {
    const { deleteLeagueCascade, resetSeasonCompetitionData } = leagueFunctions;
    await expect(deleteLeagueCascade(' ')).rejects.toThrow('Liga inválida.');
    expect(await resetSeasonCompetitionData({ leagueId: 'liga', seasonId: ' ' })).toEqual({
      roundsDeleted: 0,
      matchesDeleted: 0,
      penaltiesDeleted: 0,
      playerAvailabilitiesDeleted: 0,
      chatChannelsDeleted: 0,
      chatMessagesDeleted: 0,
    });
  });
});
