import { collectionNames } from '../../core/data/collections';
import { mapDivisionMember } from '../../core/data/competition/division-member.record';
import { fieldDeletion, type DocumentWrite } from '../../core/data/document';
import { leaguePath } from '../../core/data/leagues/league.writes';
import type { MemoryDocuments } from '../../core/data/memory-documents';
import { text } from '../../core/data/stored-values';
import { merge, remove } from '../../core/data/write-values';

type Payload = Readonly<Record<string, unknown>>;

/** The server functions that the dashboard can't do without. All others need a backend. */
export const demoFunctions = (documents: MemoryDocuments) => ({
  /** A demo league is as it was at the start when it comes back. */
  async deleteLeagueCascade({ leagueId }: Payload): Promise<object> {
    const ofLeague = `${text(leagueId)}-season-`;
    documents.forget(
      (path, fields) =>
        path === leaguePath(text(leagueId)) || path.includes(ofLeague) || fields?.['leagueId'] === leagueId,
    );
    return {};
  },

  async resetLeagueSeason({ leagueId, seasonId, setupStatus, setupUpdatedAt }: Payload): Promise<object> {
    const { rounds, matches, penalties, divisions, divisionMembers, seasons } = collectionNames;
    const removed = async (collection: string, field: string, values: readonly unknown[]): Promise<DocumentWrite[]> =>
      (await documents.find({ collection, where: [[field, 'in', values]] })).map(({ id }) =>
        remove(`${collection}/${id}`),
      );
    const divisionIds = (await documents.find({ collection: divisions, where: [['seasonId', '==', seasonId]] })).map(
      ({ id }) => id,
    );
    const played = await Promise.all(
      [rounds, matches, penalties].map((one) => removed(one, 'divisionId', divisionIds)),
    );
    const places = await documents.find({ collection: divisionMembers, where: [['divisionId', 'in', divisionIds]] });
    const roster = places.flatMap(({ id, fields }) => {
      const { seasonPlaceholder, seasonRosterExit } = mapDivisionMember(id, fields);
      const path = `${divisionMembers}/${id}`;
      if (seasonPlaceholder) return remove(path);
      return seasonRosterExit ? merge(path, { seasonRosterExit: fieldDeletion, leagueStatus: 'active' }) : [];
    });
    const lock = ['endDate', 'rosterLockedAt', 'rosterLockedByUserId', 'rosterLockedByName'];
    await documents.commit([
      ...played.flat(),
      ...roster,
      merge(`${seasons}/${text(seasonId)}`, {
        status: 'active',
        ...Object.fromEntries(lock.map((name) => [name, fieldDeletion])),
      }),
      merge(leaguePath(text(leagueId)), { setupStatus, setupUpdatedAt }),
    ]);
    return {};
  },
});
