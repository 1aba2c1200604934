import { clock } from '../../../core/tools/clock';
import { computed, inject, signal } from '@angular/core';

import { keptInput } from '../../../core/session/kept-input';
import { ChatService } from '../../../domain/chat/chat.service';
import { getCustomChannelId } from '../../../domain/chat/channels/channel.rules';
import { allowedListsOf } from '../channels/allowed-players.rules';
import type { LeagueRostersTopic } from '../channels/league-rosters.topic';
import { buildAdminChatSharedGroupId, canAdminChatChannelBeShared } from '../channels/target-leagues.rules';
import type { ChatSectionTopic } from '../chat-section.topic';
import { channelFormTopic } from './channel-form.topic';

export function channelCreationTopic(section: ChatSectionTopic, rosters: LeagueRostersTopic) {
  const chat = inject(ChatService);
  const { texts, permissions } = section;
  const open = signal(false);
  const form = channelFormTopic(section, rosters, signal(undefined));

  /** The last attempt until the server confirms it. Only a retry with the same content uses the same id. */
  const unanswered = keptInput<{ readonly id: string; readonly content: string }>(
    () => `channel-attempt ${section.selectedLeague()?.id}`,
    ({ id }) => typeof id === 'string',
  );

  function discard(): void {
    unanswered().set(undefined);
    form.discard();
  }

  const mayCreate = () => permissions().canCreateChannels;

  async function createChannel(): Promise<string> {
    const finished = form.finished();
    const { title, subtitle, clubWideAccess, allowedPeople, ...draft } = finished;
    const targets = form.targetLeagueIds();
    const isShared = targets.length > 1;
    const selectedId = section.selectedLeague()?.id ?? '';
    if (isShared && !canAdminChatChannelBeShared(draft.accessMode)) throw new Error(texts().outcome.restricted);
    // Store the channel in one of its target leagues. The selected league may not be among them.
    const leagueId = targets.find((id) => id === selectedId) ?? targets[0] ?? selectedId;
    const content = JSON.stringify([leagueId, targets, finished]);
    const attempt = unanswered();
    const last = attempt();
    const id = last?.content === content ? last.id : getCustomChannelId(leagueId, title, clock.now().getTime());
    attempt.set({ id, content });
    await chat.createCustomChannel({
      ...draft,
      id,
      leagueId,
      clubAccountId: section.clubId(),
      title,
      subtitle,
      ...allowedListsOf(allowedPeople),
      clubWideAccess,
      ...(isShared && {
        sharedGroupId: buildAdminChatSharedGroupId(title, clock.now().getTime()),
        sharedLeagueIds: targets,
      }),
    });
    attempt.set(undefined);
    return isShared ? texts().outcome.createdShared : texts().outcome.created;
  }

  return {
    form: { ...form, discard },
    isOpen: open.asReadonly(),
    canCreateAdminChatChannel: computed(() => mayCreate() && !section.saving() && form.isComplete()),

    /** Closes the form, but keeps its content for the next time. */
    close: () => open.set(false),

    toggleAdminChatCreateForm(): void {
      if (!section.allows(mayCreate())) return;
      // Only the response to the last attempt was lost.
      if (!open() && section.findChannel(unanswered()()?.id ?? null)) discard();
      open.update((isOpen) => !isOpen);
      section.clearAdminChatFeedback();
    },

    async createAdminChatChannel(): Promise<void> {
      if (!section.allows(mayCreate()) || !section.selectedLeague() || !form.isComplete()) return;
      if (!(await section.save(() => form.save(createChannel), texts().outcome.createFailed))) return;
      form.search('');
      open.set(false);
    },
  };
}
