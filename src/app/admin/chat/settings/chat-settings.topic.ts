import { computed, inject, linkedSignal } from '@angular/core';

import { injectDataService } from '../../../core/data/lazy-data-service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { sameFields } from '../../../core/tools/lists';
import type { ChatSectionTopic } from '../chat-section.topic';
import {
  mostCustomEmojis,
  normalizeAdminChatCustomEmojiBatch,
  normalizeLeagueChatSettings,
} from './chat-settings.rules';
import type { LeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { chatSettingsTexts } from './chat-settings.texts';

export type ChatSettingsTopic = ReturnType<typeof chatSettingsTopic>;

/** What people may send in the selected league's conversations. Emojis are stored at once, with all that was changed. */
export function chatSettingsTopic(section: ChatSectionTopic) {
  const data = injectDataService();
  const leagueContext = inject(LeagueContextService);
  const { selectedLeague } = section;
  const texts = computed(() => chatSettingsTexts[section.language()]);

  /** Another league, or other settings: a league that comes again with the same leaves alone what is being changed. */
  const stored = computed(
    () => ({ leagueId: selectedLeague()?.id, ...normalizeLeagueChatSettings(selectedLeague()?.chatSettings) }),
    { equal: sameFields },
  );
  const settings = linkedSignal((): LeagueChatSettings => {
    const { leagueId: _, ...present } = stored();
    return present;
  });
  const emojiText = linkedSignal({ source: stored, computation: () => '' });

  async function save(chatSettings: LeagueChatSettings): Promise<boolean> {
    const league = selectedLeague();
    if (!league) return false;
    return section.save(async () => {
      if (section.isConfigured) await (await data()).changeLeague(league.id, { chatSettings });
      leagueContext.updateLeague({ ...(leagueContext.getLeagueById(league.id) ?? league), chatSettings });
      return texts().saved;
    }, texts().saveFailed);
  }

  function change(changes: Partial<LeagueChatSettings>): void {
    settings.update((held) => ({ ...held, ...changes }));
    section.clearAdminChatFeedback();
  }

  /** They show once they are stored, with all else that was changed. */
  const saveEmojis = (customEmojis: readonly string[]): Promise<boolean> => save({ ...settings(), customEmojis });

  return {
    texts,
    settings: settings.asReadonly(),
    emojiText: emojiText.asReadonly(),
    hasRoom: computed(() => settings().customEmojis.length < mostCustomEmojis),
    change,
    saveAdminChatFileSettings: (): Promise<boolean> => save(settings()),

    typeEmoji(text: string): void {
      emojiText.set(text);
      section.clearAdminChatFeedback();
    },

    async addAdminChatCustomEmoji(): Promise<void> {
      const { customEmojis } = settings();
      const added = normalizeAdminChatCustomEmojiBatch(emojiText());
      if (added.length === 0) return section.setError(texts().emojis.invalid);
      const room = mostCustomEmojis - customEmojis.length;
      if (room <= 0) return section.setError(texts().emojis.full);
      const emojis = [...new Set([...customEmojis, ...added])].slice(0, mostCustomEmojis);
      if (emojis.length > customEmojis.length && !(await saveEmojis(emojis))) return;
      emojiText.set('');
    },

    async removeAdminChatCustomEmoji(emoji: string): Promise<void> {
      await saveEmojis(settings().customEmojis.filter((known) => known !== emoji));
    },
  };
}
