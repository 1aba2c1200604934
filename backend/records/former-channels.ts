import { getSeasonIdFromDivisionId, seasonNumberOf } from '../../src/app/core/names/competition-id.rules';
import type { DocumentChange, Draft } from '../documents/documents';
import { text, type Fields } from '../documents/values';
import { kindOf } from './changes';

const seasonOf = ({ divisionId }: Fields): number => seasonNumberOf(getSeasonIdFromDivisionId(text(divisionId)));

/** Archives the division channels of earlier seasons when a new season gets its own. */
export function archiveFormerChannels(draft: Draft, changes: readonly DocumentChange[]): void {
  const latest = new Map<string, number>();
  for (const { path, before, after } of changes) {
    if (before || after?.fields['type'] !== 'division' || kindOf(path) !== 'chats') continue;
    const leagueId = text(after.fields['leagueId']);
    latest.set(leagueId, Math.max(latest.get(leagueId) ?? 0, seasonOf(after.fields)));
  }
  for (const [leagueId, season] of latest) {
    if (season < 2) continue;
    for (const { path, fields } of draft.find('chats', { leagueId, type: 'division', status: 'active' })) {
      if (seasonOf(fields) < season) draft.update(path, { status: 'archived', archivedAt: draft.now.toISOString() });
    }
  }
}
