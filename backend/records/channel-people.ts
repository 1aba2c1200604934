import { mapChatChannelAccessMode, mapChatChannelType } from '../../src/app/core/data/chat/chat-channel.record';
import type { DocumentReader, StoredDocument } from '../documents/documents';
import { text, texts, type Fields } from '../documents/values';
import { isOfClub, leagueClubId, leaguesOfChannel } from '../rules/roles';
import { accountOf, readersOfMatch } from './match-players';
import type { Rosters } from './roster';

const clubOfChannel = (reader: DocumentReader, channel: Fields): string =>
  text(channel['clubAccountId']) ||
  /^club:(.+)/.exec(text(channel['sharedGroupId']))?.[1] ||
  leagueClubId(reader, text(channel['leagueId']));

const typeOf = ({ type }: Fields) => mapChatChannelType(type);

/** The types of channels that belong to no season. */
export const lastingTypes: readonly string[] = ['custom', 'global'];

/**
 * Decides who can read, write in and manage a channel. Admins have no rows in the archived channels of earlier seasons:
 * there are thousands after some years, and the access rules know the admins by the league in the channel's id.
 */
export class ChannelPeople {
  private readonly leagueIds: readonly string[];
  private readonly clubId: string;
  private readonly disabledPeople: ReadonlySet<string>;
  private readonly mode: string;
  private readonly isClubWide: boolean;
  private readonly divisionIds: readonly string[];
  /** The accounts that the channel lists. Loaded on first use, because admins have access without them. */
  private named: readonly string[] | undefined;

  constructor(
    private readonly reader: DocumentReader,
    private readonly channel: StoredDocument,
    private readonly rosters: Rosters,
  ) {
    const { fields } = channel;
    this.leagueIds = leaguesOfChannel(fields).sort();
    this.clubId = clubOfChannel(reader, fields);
    this.disabledPeople = rosters.disabledPeople.get(this.clubId);
    this.mode = mapChatChannelAccessMode(fields['accessMode'], typeOf(fields));
    this.isClubWide = fields['clubWideAccess'] === true || fields['type'] === 'global';
    this.divisionIds = [text(fields['divisionId']), ...texts(fields['allowedDivisionIds'])].filter(Boolean);
  }

  rows(): Fields[] {
    const { rosters, leagueIds } = this;
    const admins = leagueIds.flatMap((leagueId) => rosters.leagueAdmins.get(leagueId));
    return this.rowsOf(new Set([...rosters.clubAdmins.get(this.clubId), ...admins, ...this.candidates()]));
  }

  /**
   * Returns the channel rows of those `people` who have access. Checks only them, instead of loading the whole league.
   */
  rowsOf(people: ReadonlySet<string>): Fields[] {
    const rows: Fields[] = [];
    for (const userId of people) {
      const row = this.rosters.hasAccount(userId) ? this.rowOf(userId) : undefined;
      if (row) rows.push(row);
    }
    return rows;
  }

  private rowOf(userId: string): Fields | undefined {
    const { rosters, leagueIds, channel } = this;
    const isActive = channel.fields['status'] !== 'archived';
    const hasAdmins = isActive || lastingTypes.includes(typeOf(channel.fields));
    const runsClub = hasAdmins && rosters.runsClub(this.clubId, userId);
    if (!runsClub && this.disabledPeople.has(userId)) return undefined;
    const isAdmin = runsClub || (hasAdmins && leagueIds.some((leagueId) => rosters.runsLeague(leagueId, userId)));
    if (!isAdmin && !this.reads(userId)) return undefined;
    const reachesAll = runsClub || this.isClubWide;
    const own = reachesAll ? [] : leagueIds.filter((leagueId) => rosters.isInLeague(leagueId, userId));
    return {
      version: 1,
      channelId: channel.id,
      userId,
      leagueIds: own.length > 0 ? own : leagueIds,
      canRead: true,
      canWrite: isActive && (isAdmin || channel.fields['writeMode'] !== 'admins'),
      canManage: isAdmin,
      channelType: typeOf(channel.fields),
      channelStatus: isActive ? 'active' : 'archived',
    };
  }

  /** All people who may have access, apart from admins. */
  private candidates(): readonly string[] {
    const { rosters, leagueIds } = this;
    const players = () => this.divisionIds.flatMap((divisionId) => rosters.divisionPlayers.get(divisionId));
    if (this.mode === 'admins') return [];
    if (this.mode === 'divisions') return players();
    if (this.mode === 'players') return this.userIds;
    if (this.mode === 'custom' && !this.isForAll) return [...players(), ...this.userIds];
    const leaguePeople = leagueIds.flatMap((leagueId) => [...rosters.leaguePeople.get(leagueId)]);
    return this.isForClub ? [...leaguePeople, ...rosters.clubPlayers.get(this.clubId)] : leaguePeople;
  }

  private reads(userId: string): boolean {
    const { rosters, leagueIds } = this;
    const isInLeague = () => leagueIds.some((leagueId) => rosters.isInLeague(leagueId, userId));
    const plays = () => this.divisionIds.some((divisionId) => rosters.isInDivision(divisionId, userId));
    if (this.mode === 'admins') return false;
    if (this.mode === 'divisions') return plays();
    // Custom channels accept people from outside the league, but not from outside the club.
    const isNamed = () =>
      this.userIds.includes(userId) &&
      (isInLeague() || (typeOf(this.channel.fields) === 'custom' && isOfClub(this.reader, this.clubId, userId)));
    if (this.mode === 'players') return isNamed();
    if (this.mode === 'custom' && !this.isForAll) return plays() || isNamed();
    return isInLeague() || (this.isForClub && rosters.hasCard(this.clubId, userId));
  }

  private get userIds(): readonly string[] {
    this.named ??= this.findNamed();
    return this.named;
  }

  private findNamed(): string[] {
    const { reader, mode } = this;
    const { fields } = this.channel;
    // The players of a match channel come from the match, not from `participantUserIds`.
    const match = typeOf(fields) === 'match' ? reader.get(`matches/${text(fields['matchId'])}`) : undefined;
    return [
      ...(match ? readersOfMatch(match.fields) : mode === 'players' ? texts(fields['participantUserIds']) : []),
      ...texts(fields['allowedUserIds']),
      ...texts(fields['allowedPlayerIds']).map((id) => accountOf(reader, id, () => this.clubId)),
    ];
  }

  /** A custom channel that lists no divisions or people is open to the whole league. */
  private get isForAll(): boolean {
    const { allowedDivisionIds, allowedUserIds, allowedPlayerIds, allowedPlayerNames } = this.channel.fields;
    return [allowedDivisionIds, allowedUserIds, allowedPlayerIds, allowedPlayerNames].every(
      (list) => texts(list).length === 0,
    );
  }

  private get isForClub(): boolean {
    return this.isClubWide && this.mode === 'league';
  }
}
