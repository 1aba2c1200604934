import { computed, inject } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { uniqueById } from '../../core/tools/lists';
import { injectClubLeagues } from '../../core/selection/club-leagues';
import { getLeagueClubId } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { ChatService } from '../../domain/chat/chat.service';
import { DashboardRightsService } from '../shared/dashboard-rights.service';
import { injectSectionLanguage } from '../shared/section-language';
import { sectionResult } from '../shared/section-result';
import { channelsTexts } from './channels/channels.texts';

export type ChatSectionTopic = ReturnType<typeof chatSectionTopic>;

/** Shared by all parts of the section: the club's leagues and channels, and the result of the last action. */
export function chatSectionTopic() {
  const chat = inject(ChatService);
  const { selectedLeague } = inject(LeagueContextService);
  const language = injectSectionLanguage();

  const texts = computed(() => channelsTexts[language()]);
  const leagues = injectClubLeagues();
  /** The club's channels, without older ones that belong to deleted leagues. */
  const channels = computed(() => {
    const leagueIds = leagues().map(({ id }) => id);
    const found = uniqueById(leagueIds.flatMap((id) => chat.getChannelsForLeague(id)));
    return found.filter(({ leagueId }) => leagueIds.includes(leagueId));
  });

  const result = sectionResult();
  const { busy: saving, run } = oneAtATime(result.showError);
  /** Runs one action at a time, and shows its result. Returns whether it succeeded. */
  const save = (work: () => Promise<string>, failed: string): Promise<boolean> =>
    run(async () => result.showResult({ message: await work() }), failed);

  return {
    isConfigured: inject(FirebaseAuthService).isConfigured(),
    permissions: inject(DashboardRightsService).adminChatPermissions,
    language,
    texts,
    leagues,
    selectedLeague,
    clubId: computed(() => getLeagueClubId(selectedLeague())),
    channels,
    findChannel: (channelId: string | null) => channels().find(({ id }) => id === channelId),
    saving,
    ...result,
    clearAdminChatFeedback: () => result.showResult(),
    save,
    /** Shows an error if the action isn't allowed. Returns `isAllowed`. */
    allows(isAllowed: boolean): boolean {
      if (!isAllowed) result.showError(texts().outcome.noAccess);
      return isAllowed;
    },
  };
}
