import { inject } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { isConnectionLost } from '../../../core/connection/until-connected';
import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Unsubscribe } from '../../../core/data/document';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { LiveSource } from '../../../core/data/live-records';
import type { ChatSessionTopic } from '../chat-session.topic';
import { buildAdminMemberships, buildPlatformSupportMemberships } from './channel-access.rules';

/** The open channels that the user may read, with the rights in them. */
export interface ReadableChannels {
  readonly rows: readonly ChatChannelMembership[];
  /** A channel may come a moment after its row. */
  readonly found: readonly ChatChannel[];
}

export type ReadableChannelsSource = (
  told: (readable: ReadableChannels) => void,
  failed: (reason: string, part?: 'memberships') => void,
) => Unsubscribe;

/** As many as a few queries by their ids can follow. */
const fewChannels = 10;

/** Who runs a league has dozens of open channels: two queries find them all. */
const managesAll = (rows: readonly ChatChannelMembership[]): boolean =>
  rows.length > fewChannels && rows.every((row) => row.canManage);

/** Where a league's or a club's channels come from, for each kind of user. */
export function injectReadableChannels(session: ChatSessionTopic) {
  const reader = inject(FirebaseReadService);

  /** Reports changed rights at once. Restarts the query for channels only when the readable ones change. */
  const byRows =
    (listenToRows: LiveSource<ChatChannelMembership[]>, leagueId = ''): ReadableChannelsSource =>
    (told, failed) => {
      let rows: readonly ChatChannelMembership[] = [];
      let found: readonly ChatChannel[] | undefined;
      let followed: string | undefined;
      let stopChannels: Unsubscribe = () => undefined;

      const tell = () => {
        const readable = new Set(rows.map((row) => row.channelId));
        if (found) told({ rows, found: found.filter(({ id }) => readable.has(id)) });
      };
      const followChannels = (channelIds: readonly string[]): Unsubscribe => {
        const take = (channels: readonly ChatChannel[]) => {
          found = channels;
          tell();
        };
        const fail = (reason: string) => {
          followed = undefined;
          failed(reason);
        };
        return leagueId && managesAll(rows)
          ? reader.listenChatChannelsForLeagueAdmin(leagueId, take, fail)
          : reader.listenChatChannelsByIds(channelIds, take, fail);
      };

      const stopRows = listenToRows(
        (arriving) => {
          rows = arriving;
          tell();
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
    byRows((...heard) => reader.listenChatChannelMembershipsForLeague(session.userId(), leagueId, ...heard), leagueId);

  /** The channels tell who runs the club as much as a row for each of them. */
  const ofClubAdmin =
    (leagueId: string): ReadableChannelsSource =>
    (told, failed) => {
      let stop: Unsubscribe = () => undefined;
      stop = reader.followManagedChatChannels(leagueId)(
        (found) => told({ rows: buildAdminMemberships(session.userId(), leagueId, found), found }),
        (error) => {
          if (isConnectionLost(error)) failed(failureText(error));
          // A former admin has the access rows of a member.
          else stop = ofMember(leagueId)(told, failed);
        },
      );
      return () => stop();
    };

  const ofSupport =
    (leagueId: string): ReadableChannelsSource =>
    (told, failed) =>
      reader.listenChatChannelsForLeagueAdmin(
        leagueId,
        (found) => told({ rows: buildPlatformSupportMemberships(session.userId(), leagueId, found), found }),
        failed,
      );

  return {
    ofLeague: (leagueId: string): ReadableChannelsSource =>
      session.isSupport() ? ofSupport(leagueId) : session.runsClub() ? ofClubAdmin(leagueId) : ofMember(leagueId),
    ofClubs: (): ReadableChannelsSource =>
      byRows((...heard) => reader.listenChatChannelMembershipsForUser(session.userId(), ...heard)),
  };
}
