import { collectionNames } from '../../core/data/collections';
import { mapDivisionMember, type DivisionMember } from '../../core/data/competition/division-member.record';
import type { Season } from '../../core/data/competition/season.record';
import type { StoredFields } from '../../core/data/document';
import type { WrittenDocuments } from '../../core/data/memory-documents';
import { buildPlayerPoolId, getLeagueIdFromSeasonId, parentsOf } from '../../core/names/competition-id.rules';
import { distinctIds } from '../../core/data/record-reader';
import { safeLocalStorage } from '../../core/tools/storage';
import { newMemberSettings } from '../divisions/division-member.rules';

/** A demo season's players, as changed on this device. */
interface DemoRoster {
  readonly members: readonly DivisionMember[];
  /** Divisions with a stored roster, even if it is empty. */
  readonly managedDivisionIds: readonly string[];
}

export type DemoRosters = ReturnType<typeof demoRosters>;

/** Stores the players of each season on this device, from the first change on. */
export function demoRosters() {
  const known = new Map<string, { readonly text: string; readonly roster: DemoRoster }>();

  return {
    of({ id, leagueId }: Pick<Season, 'id' | 'leagueId'>): DemoRoster {
      const text = safeLocalStorage.read(demoRosterKey(leagueId, id)) ?? 'null';
      const last = known.get(id);
      const roster = last?.text === text ? last.roster : readDemoRoster(text);
      known.set(id, { text, roster });
      return roster;
    },

    /** Stores the players of the seasons that `changes` affect. `stored` has the documents from before the changes. */
    storeChanged(changes: WrittenDocuments, stored: ReadonlyMap<string, StoredFields>): void {
      const membersIn = (documents: WrittenDocuments): DivisionMember[] =>
        [...documents].flatMap(([path, fields]) =>
          fields && path.startsWith(memberPaths) ? [mapDivisionMember(path.slice(memberPaths.length), fields)] : [],
        );
      const seasonOf = ({ divisionId }: DivisionMember) => parentsOf(divisionId)?.seasonId ?? '';
      const before = new Map([...changes.keys()].map((path) => [path, stored.get(path)]));
      const changedSeasons = distinctIds([...membersIn(before), ...membersIn(changes)].map(seasonOf));
      if (changedSeasons.length === 0) return;

      const documents = new Map([...stored, ...changes]);
      const members = membersIn(documents);
      for (const seasonId of changedSeasons) {
        const divisionIds = [...documents].flatMap(([path, fields]) =>
          fields?.['seasonId'] === seasonId && path.startsWith(divisionPaths) ? [path.slice(divisionPaths.length)] : [],
        );
        const roster = {
          members: members.filter((member) => seasonOf(member) === seasonId),
          managedDivisionIds: [...divisionIds, buildPlayerPoolId(seasonId)],
        };
        safeLocalStorage.write(demoRosterKey(getLeagueIdFromSeasonId(seasonId), seasonId), JSON.stringify(roster));
      }
    },
  };
}

const memberPaths = `${collectionNames.divisionMembers}/`;
const divisionPaths = `${collectionNames.divisions}/`;

const demoRosterKey = (leagueId: string, seasonId: string): string => `tovalo-division-members:${leagueId}:${seasonId}`;

function readDemoRoster(text: string): DemoRoster {
  let stored: { members?: unknown; managedDivisionIds?: unknown } | null = null;
  try {
    stored = JSON.parse(text);
  } catch {
    // Ignore a stored text that is not valid JSON: this app did not write it.
  }
  const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
  return {
    members: listOf(stored?.members)
      .filter(isMember)
      .map((member) => ({ ...newMemberSettings, ...member })),
    managedDivisionIds: listOf(stored?.managedDivisionIds).filter((id) => typeof id === 'string'),
  };
}

const isMember = (value: unknown): value is DivisionMember => {
  const member = value as Partial<DivisionMember> | null;
  return [member?.id, member?.divisionId, member?.userId, member?.displayName].every(
    (text) => typeof text === 'string',
  );
};
