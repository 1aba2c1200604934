import { computed } from '@angular/core';

import { injectDataService } from '../../../core/data/lazy-data-service';
import { keptInput } from '../../../core/session/kept-input';
import { keptForm } from '../../../shared/kept-form';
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
  const form = keptForm(
    () => normalizeLeagueChatSettings(selectedLeague()?.chatSettings),
    () => `chat-settings ${leagueId()}`,
  );
  const settings = form.value;
  const emojis = keptInput<string>(
    () => `emojis ${leagueId()}`,
    (text) => typeof text === 'string',
  );
  const emojiText = computed(() => emojis()() ?? '');

  /** Applies the edits to the latest stored settings, which keeps changes of other admins. */
  async function save(emojis = (known: readonly string[]): readonly string[] => known): Promise<boolean> {
    const league = selectedLeague();
    if (!league) return false;
    const store = async (edits: Partial<LeagueChatSettings>): Promise<string> => {
      const changed = ({ chatSettings }: League): LeagueChatSettings => {
        const present = normalizeLeagueChatSettings(chatSettings);
        return { ...present, ...edits, customEmojis: emojis(present.customEmojis) };
      };
      await (
        await data()
      ).changeRecords(async (records) => {
        const found = (await records.league(league.id)) ?? league;
        return records.changeLeague(found, { chatSettings: changed(found) });
      });
      return texts().saved;
    };
    return section.save(() => form.save(store), texts().saveFailed);
  }

  function change(changes: Partial<LeagueChatSettings>): void {
    form.edit(changes);
    section.clearAdminChatFeedback();
  }

  return {
    texts,
    settings,
    emojiText,
    hasChanges: form.hasEdits,
    hasRoom: computed(() => settings().customEmojis.length < mostCustomEmojis),
    change,
    discard(): void {
      form.discard();
      section.clearAdminChatFeedback();
    },
    saveAdminChatFileSettings: (): Promise<boolean> => save(),

    typeEmoji(text: string): void {
      emojis().set(text || undefined);
      section.clearAdminChatFeedback();
    },

    async addAdminChatCustomEmoji(): Promise<void> {
      const { customEmojis } = settings();
      const typed = normalizeAdminChatCustomEmojiBatch(emojiText());
      if (typed.length === 0) return section.showError(texts().emojis.invalid);
      if (customEmojis.length >= mostCustomEmojis) return section.showError(texts().emojis.full);
      const withTyped = (known: readonly string[]) => withMoreEmojis(known, typed);
      if (withTyped(customEmojis).length > customEmojis.length && !(await save(withTyped))) return;
      emojis().set(undefined);
    },

    async removeAdminChatCustomEmoji(emoji: string): Promise<void> {
      await save((emojis) => emojis.filter((known) => known !== emoji));
    },
  };
}
