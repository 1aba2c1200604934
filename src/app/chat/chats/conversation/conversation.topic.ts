import { computed, EnvironmentInjector, inject, linkedSignal } from '@angular/core';

import { ChatService } from '../../../domain/chat/chat.service';
import { searchKey } from '../../../core/names/text-keys';
import { pause } from '../../../core/tools/time';
import { whenTrue } from '../../../core/tools/when-true';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { getMessageSearchBlob, messageRows } from '../messages/message-rows.rules';

const mostPagesForFocus = 6;
const focusShownForMs = 2600;
/** The number of older pages that a search loads before it asks the user to continue. */
const mostPagesForSearch = 10;
const typingPauseMs = 400;

export type ConversationTopic = ReturnType<typeof conversationTopic>;

/** The messages of the open channel, with paging and search. */
export function conversationTopic(scene: ChatSceneTopic, selection: ChannelSelectionTopic) {
  const chat = inject(ChatService);
  const injector = inject(EnvironmentInjector);
  const channelId = selection.activeChannelId;

  const visibleMessages = computed(() => chat.getConversation(channelId()));
  const isVisible = (messageId: string): boolean => visibleMessages().some(({ id }) => id === messageId);

  const focusedActionMessageId = linkedSignal({ source: channelId, computation: () => '' });
  /** The message to scroll to. It is an object, so that the same message can be set again. */
  const wantedMessage = linkedSignal<string, { readonly id: string } | undefined>({
    source: channelId,
    computation: () => undefined,
  });

  const messageSearchOpen = linkedSignal({ source: channelId, computation: () => false });
  const messageSearchTerm = linkedSignal({ source: messageSearchOpen, computation: () => '' });
  const selectedMessageSearchIndex = linkedSignal({ source: messageSearchTerm, computation: () => 0 });
  const messageSearchMatches = computed(() => {
    const wanted = searchKey(messageSearchTerm());
    return wanted ? visibleMessages().filter((message) => getMessageSearchBlob(message).includes(wanted)) : [];
  });
  const matchIds = computed(() => new Set(messageSearchMatches().map(({ id }) => id)));
  const currentMessageSearchMatch = computed(() => {
    const matches = messageSearchMatches();
    return matches[Math.min(selectedMessageSearchIndex(), matches.length - 1)];
  });

  function showCurrentMatch(): void {
    const match = currentMessageSearchMatch();
    if (match) wantedMessage.set({ id: match.id });
  }

  function goToMessageSearchMatch(step: 1 | -1): void {
    const count = messageSearchMatches().length;
    if (count === 0) return;
    selectedMessageSearchIndex.update((index) => (Math.min(index, count - 1) + step + count) % count);
    showCurrentMatch();
  }

  /** Whether there are older messages that are not loaded and may match the search. */
  const mayBeFurtherBack = computed(() => messageSearchTerm().trim() !== '' && !chat.isConversationWhole(channelId()));
  const isSearchingBack = linkedSignal({ source: messageSearchTerm, computation: () => false });

  /** Loads the next older page, or waits for it if scrolling is already loading it. Returns 0 if there is none. */
  async function nextOlderPage(id: string): Promise<number | void> {
    const isLoading = () => chat.isLoadingOlderMessagesForChannel(id);
    return isLoading() ? whenTrue(() => !isLoading(), injector) : chat.loadOlderMessagesForChannel(id);
  }

  /** Loads older pages until one has a match, up to the limit. */
  async function searchFurtherBack(): Promise<void> {
    const [id, term, oldest] = [channelId(), messageSearchTerm(), messageSearchMatches()[0]?.id];
    const isWanted = () => channelId() === id && messageSearchTerm() === term;
    const found = () => {
      const index = messageSearchMatches().findIndex((match) => match.id === oldest);
      return index < 0 ? messageSearchMatches().length : index;
    };
    if (isSearchingBack()) return;
    isSearchingBack.set(true);
    await chat.ensureLatestMessagesForChannel(id);
    for (let page = 0; page < mostPagesForSearch && isWanted() && found() === 0; page++) {
      if (!chat.hasMoreMessagesForChannel(id) || (await nextOlderPage(id)) === 0) break;
    }
    if (!isWanted()) return;
    isSearchingBack.set(false);
    if (found() === 0) return;
    selectedMessageSearchIndex.set(found() - 1);
    showCurrentMatch();
  }

  async function searchOnceTyped(term: string): Promise<void> {
    await pause(typingPauseMs);
    const isMissing = term.trim() !== '' && messageSearchMatches().length === 0;
    if (messageSearchTerm() === term && isMissing) await searchFurtherBack();
  }

  async function loadOlderMessages(): Promise<void> {
    const id = channelId();
    if (chat.hasMoreMessagesForChannel(id) && !chat.isLoadingOlderMessagesForChannel(id)) {
      await chat.loadOlderMessagesForChannel(id);
    }
  }

  /** Loads older pages until one has the message, up to the limit. */
  async function ensureMessageDisplayed(messageId: string): Promise<void> {
    const id = channelId();
    if (!id || isVisible(messageId)) return;
    await chat.ensureLatestMessagesForChannel(id);
    for (let page = 0; page < mostPagesForFocus; page++) {
      if (channelId() !== id || isVisible(messageId) || !chat.hasMoreMessagesForChannel(id)) return;
      await nextOlderPage(id);
    }
  }

  async function focusChatActionMessage(messageId: string): Promise<void> {
    const id = channelId();
    await ensureMessageDisplayed(messageId);
    if (channelId() !== id) return;
    focusedActionMessageId.set(messageId);
    wantedMessage.set({ id: messageId });
    setTimeout(() => focusedActionMessageId.update((held) => (held === messageId ? '' : held)), focusShownForMs);
  }

  return {
    channelId,
    visibleMessages,
    displayedMessages: computed(() => messageRows(visibleMessages())),
    isUnknown: computed(() => chat.isConversationUnknown(channelId())),
    hasOlderMessages: computed(() => chat.hasMoreMessagesForChannel(channelId())),
    loadingOlderMessages: computed(() => chat.isLoadingOlderMessagesForChannel(channelId())),
    loadOlderMessages,
    focusedActionMessageId: focusedActionMessageId.asReadonly(),
    wantedMessage: wantedMessage.asReadonly(),
    focusChatActionMessage: (messageId: string): void => void focusChatActionMessage(messageId),

    messageSearchOpen: messageSearchOpen.asReadonly(),
    messageSearchTerm: messageSearchTerm.asReadonly(),
    messageSearchMatches,
    currentMessageSearchMatch,
    isMessageSearchMatch: (messageId: string): boolean => matchIds().has(messageId),
    isCurrentMessageSearchMatch: (messageId: string): boolean => currentMessageSearchMatch()?.id === messageId,
    getMessageSearchResultsLabel: computed(() => {
      const count = messageSearchMatches().length;
      if (messageSearchTerm().trim() === '') return scene.texts().typeToSearch;
      if (count === 0) return scene.texts().noSearchResult;
      return `${Math.min(selectedMessageSearchIndex(), count - 1) + 1}/${count}`;
    }),
    /** The oldest searched message. Undefined if there are no older ones. */
    searchedBackTo: computed(() => (mayBeFurtherBack() ? visibleMessages()[0] : undefined)),
    mayBeFurtherBack,
    isSearchingBack: isSearchingBack.asReadonly(),
    searchFurtherBack: (): void => void searchFurtherBack(),
    openMessageSearch: (): void => messageSearchOpen.set(true),
    closeMessageSearch: (): void => messageSearchOpen.set(false),
    onMessageSearchInput(term: string): void {
      messageSearchTerm.set(term);
      showCurrentMatch();
      void searchOnceTyped(term);
    },
    goToNextMessageSearchMatch: (): void => goToMessageSearchMatch(1),
    goToPreviousMessageSearchMatch: (): void => goToMessageSearchMatch(-1),
  };
}
