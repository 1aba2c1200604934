import { computed, linkedSignal } from '@angular/core';

import { injectDataService } from '../../../core/data/lazy-data-service';
import { changedFields, sameFields } from '../../../core/tools/lists';
import type { ChatSectionTopic } from '../chat-section.topic';
import {
  mostCustomEmojis,
  normalizeAdminChatCustomEmojiBatch,
  normalizeLeagueChatSettings,
  withMoreEmojis,
} from './chat-settings.rules';
import type { LeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import type { League } from '../../../core/data/leagues/league.record';
import { chatSettingsTexts } from './chat-settings.texts';

export type ChatSettingsTopic = ReturnType<typeof chatSettingsTopic>;

/** Chat settings of the selected league. Changes of emojis are saved immediately, together with all other edits. */
export function chatSettingsTopic(section: ChatSectionTopic) {
  const data = injectDataService();
  const { selectedLeague } = section;
  const texts = computed(() => chatSettingsTexts[section.language()]);

  const leagueId = computed(() => selectedLeague()?.id);
  /** Compared by value: an update of the league with the same settings keeps unsaved edits. */
  const stored = computed(
    () => ({ leagueId: leagueId(), ...normalizeLeagueChatSettings(selectedLeague()?.chatSettings) }),
    { equal: sameFields },
  );
  /** Keeps unsaved changes when another admin saves other settings. */
  const settings = linkedSignal<ReturnType<typeof stored>, LeagueChatSettings>({
    source: stored,
    computation: ({ leagueId: of, ...present }, before) =>
      before && before.source.leagueId === of
        ? { ...present, ...changedFields<LeagueChatSettings>(before.source, before.value) }
        : present,
  });
  const emojiText = linkedSignal({ source: leagueId, computation: () => '' });

  /** Applies the edits to the latest stored settings, which keeps changes of other admins. */
  async function save(emojis = (known: readonly string[]): readonly string[] => known): Promise<boolean> {
    const league = selectedLeague();
    if (!league) return false;
    const edited = changedFields<LeagueChatSettings>(stored(), settings());
    const changed = ({ chatSettings }: League): LeagueChatSettings => {
      const present = normalizeLeagueChatSettings(chatSettings);
      return { ...present, ...edited, customEmojis: emojis(present.customEmojis) };
    };
    return section.save(async () => {
      await (
        await data()
      ).changeRecords(async (records) => {
        const found = (await records.league(league.id)) ?? league;
        return records.changeLeague(found, { chatSettings: changed(found) });
      });
      return texts().saved;
    }, texts().saveFailed);
  }

  function change(changes: Partial<LeagueChatSettings>): void {
    settings.update((held) => ({ ...held, ...changes }));
    section.clearAdminChatFeedback();
  }

  return {
    texts,
    settings: settings.asReadonly(),
    emojiText: emojiText.asReadonly(),
    hasChanges: computed(() => Object.keys(changedFields<LeagueChatSettings>(stored(), settings())).length > 0),
    hasRoom: computed(() => settings().customEmojis.length < mostCustomEmojis),
    change,
    discard(): void {
      settings.set(normalizeLeagueChatSettings(selectedLeague()?.chatSettings));
      section.clearAdminChatFeedback();
    },
    saveAdminChatFileSettings: (): Promise<boolean> => save(),

    typeEmoji(text: string): void {
      emojiText.set(text);
      section.clearAdminChatFeedback();
    },

    async addAdminChatCustomEmoji(): Promise<void> {
      const { customEmojis } = settings();
      const typed = normalizeAdminChatCustomEmojiBatch(emojiText());
      if (typed.length === 0) return section.setError(texts().emojis.invalid);
      if (customEmojis.length >= mostCustomEmojis) return section.setError(texts().emojis.full);
      const withTyped = (known: readonly string[]) => withMoreEmojis(known, typed);
      if (withTyped(customEmojis).length > customEmojis.length && !(await save(withTyped))) return;
      emojiText.set('');
    },

    async removeAdminChatCustomEmoji(emoji: string): Promise<void> {
      await save((emojis) => emojis.filter((known) => known !== emoji));
    },
  };
}
