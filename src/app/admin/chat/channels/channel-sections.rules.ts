import type { ChatChannel, ChatChannelType } from '../../../core/data/chat/chat-channel.record';
import { naturalOrder, timeOf } from '../../../core/language/text-order';
import { divisionsToldApart } from '../../../core/names/alike-names.rules';
import { extractSeasonIdFromDivisionId, seasonNumberOf } from '../../../core/names/competition-id.rules';
import { foldText } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import { isSharedChannel } from '../../../domain/chat/channels/channel.rules';
import { channelTile, type ChannelTile } from '../../../shared/channel-tile.rules';
import { getAdminChatChannelAccessSummary, getAdminChatSharedSelectionLabel } from './channel-access-labels.rules';
import type { ChannelsTexts } from './channels.texts';

export const channelFilters = ['all', 'active', 'custom', 'archived'] as const;
export type ChannelFilter = (typeof channelFilters)[number];

export const passesFilter = ({ status, type }: ChatChannel, filter: ChannelFilter): boolean =>
  ({
    all: true,
    active: status !== 'archived',
    custom: type === 'custom',
    archived: status === 'archived',
  })[filter];

export interface AdminChatChannelListItem {
  readonly id: string;
  readonly title: string;
  readonly subtitle: string;
  readonly typeLabel: string;
  /** Empty unless the channel is archived. */
  readonly archivedLabel: string;
  readonly tile: ChannelTile;
}

export interface AdminChatChannelSection {
  readonly id: string;
  readonly label?: string;
  readonly body?: string;
  readonly items: readonly AdminChatChannelListItem[];
}

interface NamedLeague {
  readonly id: string;
  readonly name: string;
}

export interface ChannelSurroundings {
  readonly leagues: readonly NamedLeague[];
  readonly selectedLeagueId: string;
  /** The divisions of the league's active season. */
  readonly divisionsOf: (leagueId: string) => readonly { readonly id: string; readonly name: string }[];
  readonly getSeasonName: (seasonId: string) => string;
  readonly texts: ChannelsTexts;
}

/**
 * Groups the channels into lists: one list if the club has one league. Otherwise shared channels come first, then the
 * channels of each league.
 */
export function buildAdminChatChannelSections(
  channels: readonly ChatChannel[],
  around: ChannelSurroundings,
): AdminChatChannelSection[] {
  const { leagues, divisionsOf, texts } = around;
  const rowsOf = (listed: readonly ChatChannel[]) =>
    titledChannels([...listed].sort(byTypeAndTitle), around).map(({ channel, name }) => ({
      ...buildAdminChatChannelListItem(channel, around),
      title: name,
    }));
  if (channels.length === 0) return [];
  if (leagues.length < 2) return [{ id: 'default', items: rowsOf(channels) }];

  const shared = groupedBy(channels.filter(isShownAsShared), sharedKey);
  const sharedRows = [...shared.values()]
    .map((group) => sharedRow(group, around))
    .sort((a, b) => naturalOrder(a.title, b.title));
  const own = groupedBy(
    channels.filter((channel) => !isShownAsShared(channel)),
    ({ leagueId }) => leagueId,
  );
  const isArchive = channels.every(({ status }) => status === 'archived');
  const sections = leagues.map(({ id, name }) => ({
    id: `league:${id}`,
    label: name,
    body: texts.sections.leagueBody(name),
    items: rowsOf(isArchive ? (own.get(id) ?? []) : withoutOldDivisions(own.get(id) ?? [], divisionsOf(id))),
  }));
  const { shared: label, sharedBody: body } = texts.sections;
  return [{ id: 'shared', label, body, items: sharedRows }, ...sections].filter(({ items }) => items.length > 0);
}

const isShownAsShared = (channel: ChatChannel): boolean =>
  channel.type === 'global' || (channel.type === 'custom' && (!!channel.sharedGroupId || isSharedChannel(channel)));

const sharedKey = ({ type, sharedGroupId, title }: ChatChannel): string =>
  type === 'global' ? 'global' : `custom ${sharedGroupId || title.trim().toLowerCase()}`;

/** Older clubs have a copy of a shared channel in each league. One row represents all copies. */
function sharedRow(group: readonly ChatChannel[], around: ChannelSurroundings): AdminChatChannelListItem {
  const { leagues, selectedLeagueId, texts } = around;
  const [first] = [...group].sort(byTypeAndTitle);
  const shown =
    group.find(isSharedChannel) ??
    group.find(({ leagueId }) => leagueId === selectedLeagueId) ??
    (first as ChatChannel);
  const leagueIds = group.flatMap(({ sharedLeagueIds = [], leagueId }) => [...sharedLeagueIds, leagueId]);
  const subtitle =
    shown.type === 'global'
      ? texts.inAllLeagues
      : shown.subtitle || getAdminChatSharedSelectionLabel(leagueIds, leagues, texts);
  return buildAdminChatChannelListItem(shown, around, subtitle);
}

function buildAdminChatChannelListItem(
  channel: ChatChannel,
  { divisionsOf, texts }: ChannelSurroundings,
  subtitle?: string,
): AdminChatChannelListItem {
  const { id, title, type, status, leagueId } = channel;
  const isStandard = type === 'global' || type === 'division';
  return {
    id,
    title,
    subtitle:
      subtitle ??
      (isStandard
        ? texts.standardChannel
        : channel.subtitle || getAdminChatChannelAccessSummary(channel, divisionsOf(leagueId), texts)),
    typeLabel: texts.types[type],
    archivedLabel: status === 'archived' ? texts.detail.statuses.archived : '',
    tile: channelTile(channel),
  };
}

const rankOfType: Record<ChatChannelType, number> = { global: 0, division: 1, custom: 2, match: 3 };

const seasonIdOf = ({ type, divisionId = '' }: ChatChannel): string =>
  (type === 'division' && extractSeasonIdFromDivisionId(divisionId)) || '';

/** Of the channels of a division, that of the newest season comes first. */
const byTypeAndTitle = (a: ChatChannel, b: ChatChannel): number =>
  rankOfType[a.type] - rankOfType[b.type] ||
  naturalOrder(a.title, b.title) ||
  seasonNumberOf(seasonIdOf(b)) - seasonNumberOf(seasonIdOf(a));

/** The channels with the names that tell divisions of several seasons apart. */
export const titledChannels = (
  channels: readonly ChatChannel[],
  { getSeasonName }: Pick<ChannelSurroundings, 'getSeasonName'>,
) =>
  divisionsToldApart(
    channels.map((channel) => {
      const seasonId = seasonIdOf(channel);
      return { channel, name: channel.title, season: seasonId ? getSeasonName(seasonId) : undefined };
    }),
  );

/** The archive has the division channels of earlier seasons. Keeps one for each division of the active season. */
function withoutOldDivisions(channels: readonly ChatChannel[], divisions: readonly { readonly id: string }[]) {
  const known = new Set(divisions.map(({ id }) => id));
  const kept = new Map<string, ChatChannel>();
  for (const channel of channels) {
    if (channel.type !== 'division' || (known.size > 0 && !known.has(channel.divisionId ?? ''))) continue;
    const key = foldText(channel.title || channel.divisionId || channel.id);
    const other = kept.get(key);
    if (!other || takesPlaceOf(channel, other)) kept.set(key, channel);
  }
  return [...channels.filter(({ type }) => type !== 'division'), ...kept.values()];
}

const takesPlaceOf = (channel: ChatChannel, kept: ChatChannel): boolean =>
  channel.status === kept.status ? changedAt(channel) > changedAt(kept) : channel.status === 'active';

const changedAt = ({ updatedAt, createdAt }: ChatChannel): number => timeOf(updatedAt ?? createdAt);
