import {
  buildDivisionId,
  divisionNumberOf,
  getSeasonIdFromDivisionId,
  seasonBefore,
  seasonNumberOf,
} from '../../src/app/core/names/competition-id.rules';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { storedRecord, text, type Fields } from '../documents/values';
import { createdIn } from './changes';

const seasonOf = ({ divisionId }: Fields): number => seasonNumberOf(getSeasonIdFromDivisionId(text(divisionId)));

/** What admins can set for a division's channel, apart from its name. */
const settings = ['writeMode', 'friendlyMatchesEnabled', 'matchPublicationsEnabled', 'avatarTemplateKey', 'avatarUrl'];

/** The id of the same division's channel in the last season. Undefined for other channels. */
function lastSeasonsChannel(channelId: string): string | undefined {
  const [leagueId = '', divisionId = ''] = channelId.split('__division__');
  const lastSeason = seasonBefore(getSeasonIdFromDivisionId(divisionId));
  const number = divisionNumberOf(divisionId);
  return lastSeason && number !== undefined
    ? `${leagueId}__division__${buildDivisionId(lastSeason, number)}`
    : undefined;
}

/** When a new season gets its division channels, they take over the settings of the last ones. */
export function keepChannelSettings(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { id, path } of createdIn(changes, 'chats')) {
    const lastId = lastSeasonsChannel(id);
    const last = lastId && draft.get(`chats/${lastId}`)?.fields;
    if (last) draft.update(path, storedRecord(Object.fromEntries(settings.map((name) => [name, last[name]]))));
  }
}

/** The number of match channels to archive at once, so that the commit with all of their rows isn't too large. */
const mostMatchesAtOnce = 50;

/**
 * When a new season gets its division channels, archives those of earlier seasons. The channels of matches without a
 * final result follow a season later, because players may still enter it.
 */
export function archiveFormerChannels(draft: Draft, changes: readonly DocumentChange[]): void {
  const latest = new Map<string, number>();
  for (const { fields } of createdIn(changes, 'chats')) {
    if (fields['type'] !== 'division') continue;
    const leagueId = text(fields['leagueId']);
    latest.set(leagueId, Math.max(latest.get(leagueId) ?? 0, seasonOf(fields)));
  }
  for (const [leagueId, season] of latest) {
    if (season < 2) continue;
    for (const { path, fields } of draft.find('chats', { leagueId, type: 'division', status: 'active' })) {
      if (seasonOf(fields) < season) archive(draft, path);
    }
    const unfinished = season > 2 ? draft.find('chats', { leagueId, type: 'match', status: 'active' }) : [];
    const isFormer = ({ fields }: StoredDocument) => seasonOf(fields) > 0 && seasonOf(fields) < season - 1;
    for (const { path } of unfinished.filter(isFormer).slice(0, mostMatchesAtOnce)) archive(draft, path);
  }
}

const archive = (draft: Draft, path: string): void =>
  draft.update(path, { status: 'archived', archivedAt: draft.now.toISOString() });

/**
 * The notification level that a person had set in the last season, for the first row in a new division channel. Players
 * may be in another division now. Admins could read all channels, so they keep the level of each.
 */
export function preferenceOfLastSeason(
  draft: Draft,
  { channelId, userId, canManage }: Fields,
  preferences: readonly StoredDocument[],
): StoredDocument | undefined {
  const last = lastSeasonsChannel(text(channelId));
  const former = last ? preferences.filter(({ id }) => id.startsWith(last.replace(/\d+$/, ''))) : [];
  if (former.length === 0) return undefined;
  const wasInThisOne = canManage === true || draft.get(`chatChannelMemberships/${last}__${text(userId)}`) !== undefined;
  return former.find(({ id }) => id === last) ?? (wasInThisOne ? undefined : former[0]);
}
