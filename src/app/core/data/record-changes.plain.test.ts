import { FakeDocuments } from '../../../testing/fake-documents';
import { aDivisionMember } from './competition/division-member.fixture';
import { fieldDeletion } from './document';
import { recordChangeWrites } from './record-changes';

const path = 'divisionMembers/ana-member';
const division = 'liga-season-1-division-1';

describe('a place in a season', () => {
  it('updates its season once when players are added or moved', async () => {
    const store = new FakeDocuments({ [path]: { displayName: 'Ana', divisionId: division } });
    await recordChangeWrites(store).changeRecords(async (records) => {
      const [ana] = await records.placesIn([division]);
      records.changePlace(ana!, { divisionId: 'liga-season-1-player-pool', seasonRosterExit: undefined });
      records.addPlace(aDivisionMember({ id: 'eva-member', divisionId: division }));
    });
    expect(store.log).toEqual([`merge ${path}`, 'update seasons/liga-season-1', 'merge divisionMembers/eva-member']);
    expect(store.written(path)).toMatchObject({ seasonRosterExit: fieldDeletion });
  });
});
