import { computed, inject, linkedSignal, type Signal } from '@angular/core';

import { translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';
import { ChatService } from '../../../domain/chat/chat.service';
import {
  findMentionQuery,
  insertMention,
  insertMentionAll,
  normalizeMentionQuery,
  type MentionQuery,
} from '../../../domain/chat/messages/mentions.rules';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { LayersTopic } from '../layers.topic';
import type { MessageDraft } from '../../../domain/chat/messages/draft.rules';
import { ChatMentionService } from '../people/chat-mention.service';
import type { ChatMentionCandidate } from '../people/mention-candidates.rules';

export const mentionMaxRecipients = 4;

/** Suggests people of the channel while the user types "@" and a name. */
export function mentionPickerTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  layers: LayersTopic,
  draft: Signal<MessageDraft>,
  changeDraft: (part: Partial<MessageDraft>) => void,
) {
  const chat = inject(ChatService);
  const people = inject(ChatMentionService);
  const { activeChannel, activeChannelId } = selection;

  // The picker closes when the user opens another conversation or a menu.
  const activeMentionQuery = linkedSignal<string, MentionQuery | null>({
    source: () => `${activeChannelId()} ${layers.layer()?.kind ?? ''}`,
    computation: () => null,
  });
  const mentionHighlightedIndex = linkedSignal({ source: () => activeMentionQuery()?.query, computation: () => 0 });
  const mentionPickerOpen = computed(() => activeMentionQuery() !== null && !!activeChannelId() && !draft().mentionAll);
  const query = computed(() => normalizeMentionQuery(activeMentionQuery()?.query ?? ''));

  const mentionPickerCandidates = computed(() => {
    const picked = new Set(draft().mentions.map(({ userId }) => userId));
    if (!mentionPickerOpen() || picked.size >= mentionMaxRecipients) return [];
    return people
      .getCandidatesForChannel(activeChannel(), scene.leagueId(), scene.clubId(), query())
      .filter(({ userId }) => !picked.has(userId));
  });
  const mentionAllCandidateVisible = computed(
    () =>
      mentionPickerOpen() &&
      draft().mentions.length === 0 &&
      'todos'.includes(query()) &&
      chat.getChannelMembership(activeChannelId())?.canManage === true,
  );

  const closeMentionPicker = (): void => activeMentionQuery.set(null);

  /** The last cursor in this draft. A `keyup` without a change must not reopen the picker. */
  const lastCaret = linkedSignal({ source: draft, computation: () => -1 });

  function updateActiveMentionQuery(text: string, caret: number): void {
    if (caret === lastCaret()) return;
    lastCaret.set(caret);
    const { mentionAll, mentions } = draft();
    const found = mentionAll ? null : findMentionQuery(text, caret, mentions, false);
    const held = activeMentionQuery();
    if (held?.start === found?.start && held?.end === found?.end && held?.query === found?.query) return;
    activeMentionQuery.set(found);
    const channel = found && activeChannel();
    if (channel) void people.ensureCandidatesForChannel(channel, scene.leagueId(), scene.clubId());
  }

  function moveMentionHighlight(step: 1 | -1): void {
    const count = mentionPickerCandidates().length + (mentionAllCandidateVisible() ? 1 : 0);
    mentionHighlightedIndex.update((index) => (count === 0 ? 0 : (index + step + count) % count));
  }

  /** Returns the new position of the cursor, or undefined if nothing was inserted. */
  function selectMentionCandidate({ userId, mentionLabel, leagueId }: ChatMentionCandidate): number | undefined {
    const range = activeMentionQuery();
    if (!range) return undefined;
    const member = {
      userId,
      displayName: translateRoundAndDivisionLabels(mentionLabel, scene.language()),
      leagueId,
    };
    const { text, mentions, cursor } = insertMention(draft().text, range, member, draft().mentions);
    changeDraft({ text, mentions });
    closeMentionPicker();
    return cursor;
  }

  function selectMentionAll(): number | undefined {
    const range = activeMentionQuery();
    if (!range || !mentionAllCandidateVisible()) return undefined;
    const { text, cursor } = insertMentionAll(draft().text, range);
    changeDraft({ text, mentionAll: true });
    closeMentionPicker();
    return cursor;
  }

  function selectHighlighted(): number | undefined {
    const index = mentionHighlightedIndex();
    if (mentionAllCandidateVisible() && index === 0) return selectMentionAll();
    const candidate = mentionPickerCandidates()[index - (mentionAllCandidateVisible() ? 1 : 0)];
    return candidate && selectMentionCandidate(candidate);
  }

  return {
    mentionPickerOpen,
    mentionPickerCandidates,
    mentionAllCandidateVisible,
    mentionHighlightedIndex: mentionHighlightedIndex.asReadonly(),
    mentionPickerLoading: computed(() => people.isLoadingForChannel(activeChannelId())),
    mentionPickerError: computed(() => people.getErrorForChannel(activeChannelId())),
    chosen: computed(() => draft().mentions.length),
    closeMentionPicker,
    updateActiveMentionQuery,
    moveMentionHighlight,
    selectMentionCandidate,
    selectMentionAll,
    selectHighlighted,
  };
}
