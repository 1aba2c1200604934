import { inject } from '@angular/core';
import { chatRefusals } from '../../../core/data/chat/chat-refusals.texts';
import { beforeWrite } from '../../../core/connection/patience';
import { Refusal } from '../../../core/connection/refusal';
import { judgeFailure } from '../../../core/connection/failure.rules';

import type {
  ChatChannel,
  ChatChannelAccessMode,
  ChatChannelWriteMode,
} from '../../../core/data/chat/chat-channel.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { nowText } from '../../../core/tools/time';
import { uniqueId } from '../../../core/tools/unique-id';
import { globalChannelFor, type GlobalChannelRequest } from './channel-list.rules';
import {
  editedMetadata,
  getCustomChannelId,
  getDivisionChannelId,
  getMatchChannelId,
  hashSharedLeagueIds,
  hasSameChannelMetadata,
  isSharedChannel,
  mergeChannelRequest,
  normalizeChatChannel,
  normalizeSharedLeagueIds,
} from './channel.rules';
import type { ChatChannelsTopic } from './chat-channels.topic';

export interface LeagueBaseChannelsRequest {
  readonly leagueId: string;
  readonly leagueTitle: string;
  readonly ensureGlobal?: boolean;
  readonly globalChannel?: GlobalChannelRequest;
  readonly divisions: readonly { readonly divisionId: string; readonly title: string; readonly subtitle?: string }[];
}

export interface MatchChannelRequest {
  readonly leagueId: string;
  readonly matchId: string;
  readonly title: string;
  readonly subtitle?: string;
  readonly divisionId?: string;
  readonly participantUserIds?: readonly string[];
  readonly participantNames?: readonly string[];
}

interface CustomChatChannelInput {
  /** A fixed id makes retries idempotent. */
  readonly id?: string;
  readonly leagueId: string;
  readonly clubAccountId?: string;
  readonly title: string;
  readonly subtitle?: string;
  readonly accessMode: ChatChannelAccessMode;
  readonly writeMode?: ChatChannelWriteMode;
  readonly allowedDivisionIds?: readonly string[];
  readonly allowedUserIds?: readonly string[];
  readonly allowedPlayerIds?: readonly string[];
  readonly allowedPlayerNames?: readonly string[];
  readonly friendlyMatchesEnabled?: boolean;
  readonly matchPublicationsEnabled?: boolean;
  readonly sharedGroupId?: string;
  readonly sharedLeagueIds?: readonly string[];
  readonly clubWideAccess?: boolean;
}

const clubSubtitle = 'Canal geral do clube';
const formerSubtitle = 'Canal geral da liga';

const isFirestorePermissionDenied = (error: unknown): boolean => judgeFailure(error).kind === 'rights';

export type ChannelPreparationTopic = ReturnType<typeof channelPreparationTopic>;

/**
 * Creates, changes and deletes channels. `ensure…` returns a channel as it should be, with the settings of the stored one.
 * It works in memory only, and `persist…` stores the result.
 */
export function channelPreparationTopic(channels: ChatChannelsTopic) {
  const reader = inject(FirebaseReadService);
  const data = injectDataService();

  /** Merges the request into the loaded channel, or returns a new one. */
  function wantedChannel(request: ChatChannel): ChatChannel {
    const held = channels.getChannelById(request.id);
    const wanted = held ? mergeChannelRequest(held, request) : newChannel(request);
    channels.addDraft(wanted);
    return wanted;
  }

  function ensureLeagueChannel(leagueId: string, title = 'Geral', request: GlobalChannelRequest = {}): ChatChannel {
    const preferred = channels.getPreferredGlobalChannelForLeague(leagueId);
    if (!request.sharedLeagueIds?.length && preferred && isSharedChannel(preferred)) return preferred;
    const leagueIds = normalizeSharedLeagueIds(leagueId, request.sharedLeagueIds);
    const existing =
      globalChannelFor(channels.allChannels(), leagueIds, request.sharedGroupId) ??
      channels.getChannelById(request.id ?? '');
    if (existing) {
      const { subtitle } = existing;
      return wantedChannel({
        ...existing,
        sharedGroupId: request.sharedGroupId ?? existing.sharedGroupId,
        sharedLeagueIds: [...(existing.sharedLeagueIds ?? []), ...leagueIds],
        subtitle: !subtitle || subtitle === formerSubtitle ? clubSubtitle : subtitle,
      });
    }
    const hash = leagueIds.length > 1 ? hashSharedLeagueIds(leagueIds) : undefined;
    return wantedChannel({
      id: request.id ?? (hash ? `shared-global__${hash}` : `${leagueId}__global`),
      leagueId: (hash && leagueIds[0]) || leagueId,
      type: 'global',
      status: 'active',
      accessMode: 'league',
      writeMode: 'all',
      title,
      subtitle: clubSubtitle,
      adminVisible: true,
      sharedGroupId: request.sharedGroupId ?? (hash && `global:${hash}`),
      sharedLeagueIds: leagueIds,
      clubWideAccess: true,
      createdAt: nowText(),
    });
  }

  const ensureDivisionChannel = (
    leagueId: string,
    divisionId: string,
    title: string,
    subtitle = 'Canal da divisão',
  ): ChatChannel =>
    wantedChannel({
      id: getDivisionChannelId(leagueId, divisionId),
      leagueId,
      type: 'division',
      status: 'active',
      accessMode: 'divisions',
      writeMode: 'members',
      title,
      subtitle,
      divisionId,
      allowedDivisionIds: [divisionId],
      adminVisible: true,
      clubWideAccess: false,
      matchPublicationsEnabled: true,
      createdAt: nowText(),
    });

  const ensureMatchChannel = (request: MatchChannelRequest): ChatChannel =>
    wantedChannel({
      id: getMatchChannelId(request.leagueId, request.matchId),
      leagueId: request.leagueId,
      type: 'match',
      status: 'active',
      accessMode: 'players',
      writeMode: 'members',
      title: request.title,
      subtitle: request.subtitle ?? 'Chat do jogo',
      divisionId: request.divisionId,
      matchId: request.matchId,
      participantUserIds: [...(request.participantUserIds ?? [])],
      participantNames: [...(request.participantNames ?? [])],
      adminVisible: true,
      createdAt: nowText(),
    });

  function ensureBaseChannels(request: LeagueBaseChannelsRequest): ChatChannel[] {
    const { leagueId, ensureGlobal = true, globalChannel, divisions } = request;
    return [
      ...(ensureGlobal ? [ensureLeagueChannel(leagueId, 'Geral', globalChannel)] : []),
      ...divisions.map(({ divisionId, title, subtitle }) =>
        ensureDivisionChannel(leagueId, divisionId, title, subtitle),
      ),
    ];
  }

  async function persistLeagueBaseChannels(request: LeagueBaseChannelsRequest): Promise<void> {
    await loadStoredChannels(ensureBaseChannels(request));
    await Promise.all(
      ensureBaseChannels(request).map((channel) =>
        persistChannel(channel).catch((error: unknown) => {
          // Skip channels that the user may not manage.
          if (!isFirestorePermissionDenied(error)) throw error;
        }),
      ),
    );
  }

  async function persistMatchChannel(channel: ChatChannel): Promise<void> {
    if (channel.type !== 'match') throw new Refusal(chatRefusals, 'channelNotOfMatch');
    await loadStoredChannels([channel]);
    await persistChannel(channel);
  }

  /** Loads the stored channels first, so that a request doesn't overwrite their settings. */
  async function loadStoredChannels(wanted: readonly ChatChannel[]): Promise<void> {
    // If they can't be stored, pages must not offer to open them.
    for (const { id } of wanted) channels.removeDraft(id);
    const unknown = wanted.map(({ id }) => id).filter((id) => !channels.getStoredChannel(id));
    if (unknown.length === 0) return;
    try {
      channels.keep(await beforeWrite(readByIds(unknown)));
    } catch (error) {
      // Ignore this error: one unreadable channel makes the whole query fail, but the others may still have to be
      // created.
      if (!isFirestorePermissionDenied(error)) throw error;
    }
  }

  /**
   * Reads a single channel by its path, not with a query: a new player of a match has no access row yet, and the access
   * rules then deny queries.
   */
  async function readByIds(channelIds: readonly string[]): Promise<ChatChannel[]> {
    if (channelIds.length > 1) return reader.getChatChannelsByIds(channelIds);
    const found = await Promise.all(channelIds.map((channelId) => reader.getChatChannelById(channelId)));
    return found.filter((channel) => !!channel);
  }

  async function persistChannel(wanted: ChatChannel): Promise<void> {
    channels.removeDraft(wanted.id);
    const stored = channels.getStoredChannel(wanted.id);
    if (stored && hasSameChannelMetadata(stored, mergeChannelRequest(stored, wanted))) return;
    // Write only the differences: other users may have changed the rest since, or have just created the channel.
    if (!stored && (await create(wanted))) return;
    await changeChannel(wanted.id, (now) => editedMetadata(now, mergeChannelRequest(now, wanted)));
  }

  /** Returns false if the channel exists already. */
  async function create(channel: ChatChannel): Promise<boolean> {
    const isNew = await (await data()).createMissingChatChannel(channel);
    if (isNew) channels.keep([channel]);
    return isNew;
  }

  async function createCustomChannel(input: CustomChatChannelInput): Promise<ChatChannel> {
    const createdAt = nowText();
    const channel = newChannel({
      id: input.id ?? getCustomChannelId(input.leagueId, input.title, Date.parse(createdAt)),
      leagueId: input.leagueId,
      clubAccountId: input.clubAccountId?.trim() || undefined,
      type: 'custom',
      status: 'active',
      accessMode: input.accessMode,
      writeMode: input.writeMode,
      title: input.title,
      subtitle: input.subtitle,
      allowedDivisionIds: [...(input.allowedDivisionIds ?? [])],
      allowedUserIds: [...(input.allowedUserIds ?? [])],
      allowedPlayerIds: [...(input.allowedPlayerIds ?? [])],
      allowedPlayerNames: [...(input.allowedPlayerNames ?? [])],
      adminVisible: true,
      friendlyMatchesEnabled: input.friendlyMatchesEnabled === true,
      matchPublicationsEnabled: input.matchPublicationsEnabled === true,
      sharedGroupId: input.sharedGroupId,
      sharedLeagueIds: [...(input.sharedLeagueIds ?? [])],
      clubWideAccess: input.clubWideAccess === true,
      createdAt,
      updatedAt: createdAt,
    });
    if (!(await create(channel))) await changeChannel(channel.id, (stored) => editedMetadata(stored, channel));
    return channel;
  }

  /** Writes only the fields that differ from the last read version, to keep the changes of other users. */
  async function updateChatChannel(channel: ChatChannel): Promise<void> {
    const updated = normalizeChatChannel({ ...channel, updatedAt: nowText() });
    const stored = channels.getStoredChannel(channel.id);
    if (stored) return changeChannel(channel.id, () => editedMetadata(stored, updated));
    await (await data()).upsertChatChannel(updated);
  }

  /** Changes a stored channel. `change` returns the fields to write. Pages show them only after they are stored. */
  async function changeChannel(
    channelId: string,
    change: (stored: ChatChannel) => Partial<ChatChannel>,
  ): Promise<void> {
    channels.keep([await (await data()).changeChatChannel(channelId, change)]);
  }

  /** Deletes the channel permanently. Its messages stay stored, but can't be read any more. */
  async function deleteChannel(channelId: string): Promise<void> {
    await (await data()).deleteChatChannelDocument(channelId);
    channels.forget((id) => id === channelId);
  }

  /** No page calls this. */
  async function updateChannelWriteMode(channelId: string, writeMode: ChatChannelWriteMode): Promise<void> {
    const channel = channels.getChannelById(channelId);
    if (!channel) throw new Refusal(chatRefusals, 'channelMissing');
    await updateChatChannel({ ...channel, writeMode });
  }

  async function archiveMatchChannel(leagueId: string, matchId: string, archivedByUserId?: string): Promise<void> {
    const channel = channels.getStoredChannel(getMatchChannelId(leagueId, matchId));
    if (!channel || channel.status === 'archived') return;
    await updateChatChannel({ ...channel, status: 'archived', archivedAt: nowText(), archivedByUserId });
  }

  return {
    ensureLeagueChannel,
    /** No page calls this. */
    ensureLeagueBaseChannels: (request: LeagueBaseChannelsRequest) => void ensureBaseChannels(request),
    persistLeagueBaseChannels,
    ensureDivisionChannel,
    ensureMatchChannel,
    persistMatchChannel,
    archiveMatchChannel,
    createCustomChannel,
    updateChatChannel,
    changeChannel,
    deleteChannel,
    updateChannelWriteMode,
  };
}

function newChannel(request: ChatChannel): ChatChannel {
  return {
    ...normalizeChatChannel(request),
    chatSchemaVersion: 2,
    counterEpoch: request.counterEpoch ?? uniqueId(),
    messageCount: Math.max(0, request.messageCount ?? 0),
    messageCountUpdatedAt: request.messageCountUpdatedAt ?? request.createdAt,
    updatedAt: request.updatedAt ?? request.createdAt,
  };
}
