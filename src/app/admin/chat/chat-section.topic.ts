import { computed, inject, signal, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { uniqueById } from '../../core/tools/lists';
import { ClubContextService } from '../../core/selection/club-context.service';
import { filterLeaguesByClub, getLeagueClubId } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { ChatService } from '../../domain/chat/chat.service';
import type { AdminChatPermissions } from '../shared/admin-dashboard-context';
import { injectSectionLanguage } from '../shared/section-language';
import { noChatPermissions } from './channels/channel-rights.rules';
import { channelsTexts } from './channels/channels.texts';

export type ChatSectionTopic = ReturnType<typeof chatSectionTopic>;

/** What every part of the section works with: the club's leagues and channels, and one place for how things went. */
export function chatSectionTopic(given: Signal<AdminChatPermissions | null | undefined>) {
  const chat = inject(ChatService);
  const { selectedClub } = inject(ClubContextService);
  const { availableLeagues, selectedLeague } = inject(LeagueContextService);
  const language = injectSectionLanguage();

  const permissions = computed(() => given() ?? noChatPermissions);
  const texts = computed(() => channelsTexts[language()]);
  const leagues = computed(() => filterLeaguesByClub(availableLeagues(), selectedClub()?.id ?? ''));
  /** Older channels may still be known from leagues that are gone. */
  const channels = computed(() => {
    const leagueIds = leagues().map(({ id }) => id);
    const found = uniqueById(leagueIds.flatMap((id) => chat.getChannelsForLeague(id)));
    return found.filter(({ leagueId }) => leagueIds.includes(leagueId));
  });

  const saving = signal(false);
  const message = signal<string | null>(null);
  const error = signal<string | null>(null);

  function tell(good: string | null, bad: string | null): void {
    message.set(good);
    error.set(bad);
  }

  /** Runs one operation at a time and tells its answer, or why it failed. Answers whether it succeeded. */
  async function save(work: () => Promise<string>, fallback: string): Promise<boolean> {
    if (saving()) return false;
    saving.set(true);
    tell(null, null);
    try {
      tell(await work(), null);
      return true;
    } catch (failure) {
      tell(null, failureText(failure, fallback));
      return false;
    } finally {
      saving.set(false);
    }
  }

  return {
    isConfigured: inject(FirebaseAuthService).isConfigured(),
    permissions,
    language,
    texts,
    leagues,
    selectedLeague,
    clubId: computed(() => getLeagueClubId(selectedLeague())),
    channels,
    findChannel: (channelId: string | null) => channels().find(({ id }) => id === channelId),
    saving: saving.asReadonly(),
    message: message.asReadonly(),
    error: error.asReadonly(),
    clearAdminChatFeedback: () => tell(null, null),
    setMessage: (text: string) => tell(text, null),
    setError: (text: string) => tell(null, text),
    save,
    /** Answers whether the user may go on; if not, says so. */
    allows(isAllowed: boolean): boolean {
      if (!isAllowed) tell(null, texts().outcome.noAccess);
      return isAllowed;
    },
  };
}
