import { inject, signal } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { injectFileStorage } from '../../../core/files/lazy-file-storage';
import { readAsDataUrl } from '../../../core/files/read-as-data-url';
import { inParts } from '../../../core/tools/lists';
import { ChatService } from '../../../domain/chat/chat.service';
import { canEditAdminChatChannel } from '../channels/channel-rights.rules';
import type { ChatSectionTopic } from '../chat-section.topic';
import {
  channelAvatarProblem,
  normalizeAdminChatDefaultAvatarTemplateKey,
  type AdminChatDefaultAvatarOption,
} from './channel-avatar.rules';

/** Limits parallel writes: a league may have hundreds of match channels. */
const writtenAtOnce = 10;

export type StoredAvatar = Pick<ChatChannel, 'avatarUrl' | 'avatarStoragePath'>;

/** The picture selected in the form. Without a file, saving removes the channel's picture. */
interface StagedAvatar {
  readonly file?: File;
  readonly preview: string;
}

export type ChannelAvatarTopic = ReturnType<typeof channelAvatarTopic>;

/** Changes the picture of a channel, immediately or when its form is saved. */
export function channelAvatarTopic(section: ChatSectionTopic, shown: () => ChatChannel | undefined) {
  const chat = inject(ChatService);
  const fileStorage = injectFileStorage();
  const { texts } = section;
  const staged = signal<StagedAvatar | undefined>(undefined);
  const stagedError = signal<string | null>(null);

  const mayEdit = (channel: ChatChannel | undefined): channel is ChatChannel =>
    !!channel && canEditAdminChatChannel(channel, section.permissions());

  /** Uploads a picture. Without a backend, the channel record contains the picture itself. */
  async function storeAvatar(channel: ChatChannel, file: File): Promise<StoredAvatar> {
    if (!section.isConfigured) return { avatarUrl: await readAsDataUrl(file), avatarStoragePath: undefined };
    const { leagueId, id, type } = channel;
    const channelId = type === 'match' ? `${leagueId}__match-avatar` : id;
    const { url, storagePath } = await (await fileStorage()).uploadChatChannelAvatar({ leagueId, channelId, file });
    return { avatarUrl: url, avatarStoragePath: storagePath };
  }

  /** Saves a channel's picture. All match channels of a league share one picture, including archived channels. */
  async function saveAvatar(channel: ChatChannel, avatar: Partial<ChatChannel>): Promise<void> {
    const { type, leagueId } = channel;
    if (type === 'match') await chat.loadWholeArchive(leagueId);
    const isAlike = (other: ChatChannel) => other.type === 'match' && other.leagueId === leagueId;
    const alike = type === 'match' ? section.channels().filter(isAlike) : [channel];
    for (const some of inParts(alike, writtenAtOnce)) {
      await Promise.all(some.map(({ id }) => chat.changeChannel(id, () => avatar)));
    }
  }

  function stage(avatar: StagedAvatar | undefined): void {
    staged.set(avatar);
    stagedError.set(null);
  }

  return {
    staged: staged.asReadonly(),
    stagedError: stagedError.asReadonly(),

    async onAdminChatEditAvatarFileSelected(event: Event): Promise<void> {
      const file = takeFile(event);
      if (!file) return;
      const problem = channelAvatarProblem(file, texts());
      if (problem) return stagedError.set(problem);
      try {
        stage({ file, preview: await readAsDataUrl(file) });
        section.clearAdminChatFeedback();
      } catch {
        stagedError.set(texts().avatar.wrongType);
      }
    },

    removeAdminChatEditAvatar(): void {
      stage({ preview: '' });
      section.clearAdminChatFeedback();
    },

    forgetStaged: () => stage(undefined),

    /** The picture fields to save. Empty if the picture is unchanged. */
    async resolveAdminChatEditedChannelAvatar(channel: ChatChannel): Promise<StoredAvatar> {
      const chosen = staged();
      if (!chosen) return {};
      return chosen.file ? storeAvatar(channel, chosen.file) : { avatarUrl: undefined, avatarStoragePath: undefined };
    },

    async onAdminChatDetailAvatarFileSelected(event: Event): Promise<void> {
      const file = takeFile(event);
      const channel = shown();
      if (!file || !mayEdit(channel)) return;
      await section.save(async () => {
        const problem = channelAvatarProblem(file, texts());
        if (problem) throw new Error(problem);
        await saveAvatar(channel, await storeAvatar(channel, file));
        return texts().avatar.updated;
      }, texts().avatar.wrongType);
    },

    async selectAdminChatDetailDefaultAvatar(key: AdminChatDefaultAvatarOption['key']): Promise<void> {
      const channel = shown();
      if (!mayEdit(channel)) return;
      await section.save(async () => {
        const avatarTemplateKey = normalizeAdminChatDefaultAvatarTemplateKey(channel, key);
        await saveAvatar(channel, { avatarUrl: undefined, avatarStoragePath: undefined, avatarTemplateKey });
        // Ignore a failure to delete the old file, because the channel no longer uses it.
        const path = section.isConfigured && channel.avatarStoragePath;
        if (path) await (await fileStorage()).deleteChatChannelAvatar(path).catch(() => undefined);
        return texts().avatar.styled;
      }, texts().outcome.editFailed);
    },
  };
}

/** Resets the input, so that the user can select the same file again. */
function takeFile({ target }: Event): File | undefined {
  if (!(target instanceof HTMLInputElement)) return undefined;
  const file = target.files?.[0];
  target.value = '';
  return file;
}
