import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { cleanedTexts } from '../../../domain/chat/channels/channel.rules';
import type { ChannelsTexts } from './channels.texts';
import { getAdminChatLeagueNameById } from './target-leagues.rules';

export interface AdminChatAccessBadge {
  readonly label: string;
  readonly tone: 'league' | 'admins' | 'division' | 'player' | 'custom';
}

interface Named {
  readonly id: string;
  readonly name: string;
}

/** Shows the first names of a list, and the number of the others: "Ana, Rui, Eva +2". */
const shortList = (names: readonly string[], most: number): string =>
  names.slice(0, most).join(', ') + (names.length > most ? ` +${names.length - most}` : '');

/** Names of the divisions with access to a channel. Divisions of earlier seasons aren't loaded, so their ids appear. */
export const getAdminChatAllowedDivisionNames = (
  { allowedDivisionIds = [] }: ChatChannel,
  divisions: readonly Named[],
): string[] => allowedDivisionIds.map((id) => divisions.find((division) => division.id === id)?.name ?? id);

/** Who can see a channel, in one line. */
export function getAdminChatChannelAccessSummary(
  channel: ChatChannel,
  divisions: readonly Named[],
  { access, accessModes }: ChannelsTexts,
): string {
  const { type, title, participantNames = [], allowedPlayerNames = [], accessMode = 'custom' } = channel;
  if (type === 'global') return access.everybody;
  if (type === 'division') return access.divisionPlayers(title);
  if (type === 'match') return shortList(participantNames, 4) || access.matchPlayers;
  const divisionNames = getAdminChatAllowedDivisionNames(channel, divisions);
  switch (accessMode) {
    case 'league':
    case 'admins':
      return accessModes[accessMode];
    case 'divisions':
      return shortList(divisionNames, 3) || access.missing;
    case 'players':
      return shortList(allowedPlayerNames, 3) || access.missing;
    case 'custom':
      return (
        [divisionNames, allowedPlayerNames]
          .map((names) => shortList(names, 2))
          .filter(Boolean)
          .join(' · ') || access.missing
      );
  }
}

/** Who can see a channel, as a list of badges. */
export function getAdminChatChannelAccessBadges(
  channel: ChatChannel,
  divisions: readonly Named[],
  { access, accessModes }: ChannelsTexts,
): AdminChatAccessBadge[] {
  const { type, title, participantNames = [], allowedPlayerNames = [], accessMode = 'custom' } = channel;
  const badges = (tone: 'division' | 'player', names: readonly string[], most: number): AdminChatAccessBadge[] => {
    const more = tone === 'division' ? access.moreDivisions : access.morePlayers;
    const labels = [...names.slice(0, most), ...(names.length > most ? [more(names.length - most)] : [])];
    return labels.map((label) => ({ label, tone }));
  };
  const orElse = (found: AdminChatAccessBadge[], otherwise: AdminChatAccessBadge) =>
    found.length > 0 ? found : [otherwise];
  const missing: AdminChatAccessBadge = { label: access.missing, tone: 'custom' };

  if (type === 'global') return [{ label: access.everybody, tone: 'league' }];
  if (type === 'division') return [{ label: title, tone: 'division' }];
  if (type === 'match') {
    return orElse(badges('player', participantNames, 4), { label: access.matchPlayers, tone: 'player' });
  }
  const divisionNames = getAdminChatAllowedDivisionNames(channel, divisions);
  switch (accessMode) {
    case 'league':
    case 'admins':
      return [{ label: accessModes[accessMode], tone: accessMode }];
    case 'divisions':
      return orElse(badges('division', divisionNames, 4), missing);
    case 'players':
      return orElse(badges('player', allowedPlayerNames, 4), missing);
    case 'custom':
      return orElse([...badges('division', divisionNames, 3), ...badges('player', allowedPlayerNames, 3)], missing);
  }
}

export function getAdminChatSharedSelectionLabel(
  leagueIds: readonly string[],
  leagues: readonly Named[],
  texts: ChannelsTexts,
): string {
  const names = cleanedTexts(leagueIds.map((id) => getAdminChatLeagueNameById(id, leagues)));
  const isEverywhere = names.length === 0 || names.length >= leagues.length;
  return isEverywhere ? texts.inAllLeagues : texts.sharedIn(shortList(names, 3));
}
