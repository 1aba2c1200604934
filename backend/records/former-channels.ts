import {
  buildDivisionId,
  divisionNumberOf,
  getSeasonIdFromDivisionId,
  seasonBefore,
  seasonNumberOf,
} from '../../src/app/core/names/competition-id.rules';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { storedRecord, text, type Fields } from '../documents/values';
import { changesOf, createdIn } from './changes';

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
 * When a season closes, archives the channels of its matches without a result. When the next one gets its division
 * channels, archives the earlier ones, and the match channels that were too many before.
 */
export function archiveFormerChannels(draft: Draft, changes: readonly DocumentChange[]): void {
  /** The last season of each league that is over. */
  const over = new Map<string, number>();
  const end = (leagueId: string, season: number) => over.set(leagueId, Math.max(over.get(leagueId) ?? 0, season));
  for (const { after } of changesOf(changes, 'seasons', 'status')) {
    if (after?.fields['status'] === 'closed') end(text(after.fields['leagueId']), seasonNumberOf(after.id));
  }
  const begun = createdIn(changes, 'chats').filter(({ fields }) => fields['type'] === 'division');
  for (const { fields } of begun) end(text(fields['leagueId']), seasonOf(fields) - 1);
  for (const [leagueId, season] of over) {
    if (season < 1) continue;
    const isFormer = ({ fields }: StoredDocument) => seasonOf(fields) > 0 && seasonOf(fields) <= season;
    const formerOf = (type: string) => draft.find('chats', { leagueId, type, status: 'active' }).filter(isFormer);
    const divisions = begun.some(({ fields }) => fields['leagueId'] === leagueId) ? formerOf('division') : [];
    for (const { path } of [...divisions, ...formerOf('match').slice(0, mostMatchesAtOnce)]) archive(draft, path);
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
