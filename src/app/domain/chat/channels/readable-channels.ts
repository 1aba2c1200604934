import { inject } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { expectRefusals } from '../../../core/connection/late-rows';
import { isConnectionLost } from '../../../core/connection/retries';
import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { mergeAndSortChatChannels } from '../../../core/data/chat/chat-order';
import type { Unsubscribe } from '../../../core/data/document';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { followEach } from '../../../core/data/follow-each';
import type { LiveSource } from '../../../core/data/live-records';
import { OpenContextService } from '../../../core/selection/open-context.service';
import type { ChatSessionTopic } from '../chat-session.topic';
import { buildAdminMemberships, buildPlatformSupportMemberships } from './channel-access.rules';

/** The active channels that the user may read, and the user's access rows. */
export interface ReadableChannels {
  readonly rows: readonly ChatChannelMembership[];
  /** The loaded channels. Some may be missing if their access rows have just arrived. */
  readonly found: readonly ChatChannel[];
}

export type ReadableChannelsSource = (
  emit: (readable: ReadableChannels) => void,
  failed: (reason: string, part?: 'memberships') => void,
) => Unsubscribe;

const fewChannels = 10;

/** Whether to query channels by league: admins have dozens of active ones, which would take many queries by id. */
const managesAll = (rows: readonly ChatChannelMembership[]): boolean =>
  rows.length > fewChannels && rows.every((row) => row.canManage);

/** Live queries for the channels of a league or of the user's clubs. They depend on the user's role. */
export function injectReadableChannels(session: ChatSessionTopic) {
  const reader = inject(FirebaseReadService);
  const context = inject(OpenContextService);

  /** Follows channels of all clubs of the user. Leaves out those of a closed club, which can't be read. */
  function followInClubs(
    rows: readonly ChatChannelMembership[],
    found: (channels: readonly ChatChannel[]) => void,
    failed: (reason: string) => void,
  ): Unsubscribe {
    const isClosed = ({ leagueIds }: ChatChannelMembership) => leagueIds.every((id) => context.isLeagueClosed(id));
    expectRefusals(rows.filter(isClosed).map(({ channelId }) => `chats/${channelId}`));
    const ids = rows.map(({ channelId }) => channelId);
    const update = () => {
      const channels = each.of(ids);
      if (channels) found(mergeAndSortChatChannels(channels));
    };
    const each = followEach(reader.followChatChannel, update, (error) => failed(failureText(error)));
    update();
    return each.stop;
  }

  /**
   * Returns a source that follows access rows and the channels that they name. It emits changed rights at once, and
   * restarts the query for channels only when other channels become readable.
   */
  const byRows =
    (listenToRows: LiveSource<ChatChannelMembership[]>, leagueId = ''): ReadableChannelsSource =>
    (emit, failed) => {
      let rows: readonly ChatChannelMembership[] = [];
      let found: readonly ChatChannel[] | undefined;
      let followed: string | undefined;
      let stopChannels: Unsubscribe = () => undefined;

      const update = () => {
        if (!found) return;
        const readable = new Set(rows.map((row) => row.channelId));
        const open = found.filter(({ id }) => readable.has(id));
        const isOpen = ({ channelId }: ChatChannelMembership) => open.some(({ id }) => id === channelId);
        emit({ rows: leagueId ? rows : rows.filter(isOpen), found: open });
      };
      const followChannels = (channelIds: readonly string[]): Unsubscribe => {
        const take = (channels: readonly ChatChannel[]) => {
          found = channels;
          update();
        };
        const fail = (reason: string) => {
          followed = undefined;
          failed(reason);
        };
        if (!leagueId) return followInClubs(rows, take, fail);
        return managesAll(rows)
          ? reader.listenChatChannelsForLeagueAdmin(leagueId, take, fail)
          : reader.listenChatChannelsByIds(channelIds, take, fail);
      };

      const stopRows = listenToRows(
        (arriving) => {
          rows = arriving;
          update();
          const channelIds = rows.map((row) => row.channelId);
          if (channelIds.join('|') === followed) return;
          followed = channelIds.join('|');
          stopChannels();
          stopChannels = followChannels(channelIds);
        },
        (reason) => failed(reason, 'memberships'),
      );
      return () => {
        stopRows();
        stopChannels();
      };
    };

  const ofMember = (leagueId: string): ReadableChannelsSource =>
    byRows(
      (...callbacks) => reader.listenChatChannelMembershipsForLeague(session.userId(), leagueId, ...callbacks),
      leagueId,
    );

  /** Returns a source without a query for access rows, because club admins have all rights in all channels. */
  const ofClubAdmin =
    (leagueId: string): ReadableChannelsSource =>
    (emit, failed) => {
      let stop: Unsubscribe = () => undefined;
      stop = reader.followManagedChatChannels(leagueId)(
        (found) => emit({ rows: buildAdminMemberships(session.userId(), leagueId, found), found }),
        (error) => {
          if (isConnectionLost(error)) failed(failureText(error));
          // A former admin has the access rows of a member.
          else stop = ofMember(leagueId)(emit, failed);
        },
      );
      return () => stop();
    };

  const ofSupport =
    (leagueId: string): ReadableChannelsSource =>
    (emit, failed) =>
      reader.listenChatChannelsForLeagueAdmin(
        leagueId,
        (found) => emit({ rows: buildPlatformSupportMemberships(session.userId(), leagueId, found), found }),
        failed,
      );

  return {
    ofLeague: (leagueId: string): ReadableChannelsSource =>
      session.isSupport() ? ofSupport(leagueId) : session.runsClub() ? ofClubAdmin(leagueId) : ofMember(leagueId),
    ofClubs: (): ReadableChannelsSource =>
      byRows((...callbacks) => reader.listenChatChannelMembershipsForUser(session.userId(), ...callbacks)),
  };
}
