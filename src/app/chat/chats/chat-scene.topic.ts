import { computed, inject, linkedSignal } from '@angular/core';

import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import { calledNames } from '../../core/names/called-names.rules';
import { getMatchPlayerDisplayNames } from '../../core/names/match-player-name.rules';
import { foldText } from '../../core/names/text-keys';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { chatRights, matchRights } from '../../core/rights/own-rights';
import { ChatService } from '../../domain/chat/chat.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { MatchPeopleService } from '../../domain/matches/match-people.service';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { LeagueUiTextService } from '../../i18n/league-ui-text.service';
import { pageLanguage } from '../../i18n/page-language';
import { getChannelSubtitle, getChannelTitle } from './channels/channel-labels.rules';
import { chatTexts } from './texts/chat.texts';

export type ChatSceneTopic = ReturnType<typeof chatSceneTopic>;

/** The user, the league or club, and the language of the page. */
export function chatSceneTopic() {
  const { selectedLeague } = inject(LeagueContextService);
  const { selectedClub } = inject(ClubContextService);
  const { currentUser } = inject(CurrentUserService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const isAdminUser = inject(GlobalAdminAccessService).isLeagueAdmin;
  const rights = matchRights();
  const inChats = chatRights();
  const uiTexts = inject(LeagueUiTextService);
  const matches = inject(MatchService);
  const people = inject(MatchPeopleService);

  // Separate signals, because the ids don't change when a profile, league or club is updated.
  const userId = computed(inject(ChatService).userId);
  const leagueId = computed(() => selectedLeague()?.id ?? '');
  const clubId = computed(() => selectedClub()?.id ?? '');
  const chatContextId = computed(() => {
    if (leagueId()) return `league:${leagueId()}`;
    return clubId() ? `club:${clubId()}` : '';
  });
  /** Changes when another league or club opens, but not when a member of the club gets their first league. */
  const resetKey = linkedSignal<{ readonly league: string; readonly club: string }, string>({
    source: () => ({ league: leagueId(), club: clubId() }),
    computation: ({ league, club }, previous) =>
      previous && !previous.source.league && previous.source.club === club ? previous.value : `${club} ${league}`,
  });

  const language = computed(() => pageLanguage(currentUser()?.language, selectedLeague()?.defaultLanguage));
  const uiText = computed(() => uiTexts.getTexts(language()));

  const activeSeason = computed(() => (leagueId() ? seasons.getActiveSeasonForLeague(leagueId()) : undefined));
  const activeSeasonDivisions = computed(() => {
    const season = activeSeason();
    return season ? divisions.getDivisionsForSeason(season.id) : [];
  });
  const userName = computed(() => currentUser()?.name ?? '');

  const matchOf = ({ type, divisionId = '', matchId = '' }: ChatChannel) =>
    type === 'match' ? matches.getMatchById(divisionId, matchId) : undefined;

  /**
   * Returns the title of a channel. For some matches it is built from the current players, because the stored title
   * doesn't follow their substitutes and doesn't tell players with the same name apart.
   */
  function titleOf(channel: ChatChannel): string {
    const match = matchOf(channel);
    const isChanging = match?.substitutions?.some(({ status }) => status !== 'cancelled');
    const hasNamesakes = !!match && new Set(getMatchPlayerDisplayNames(match).map(foldText)).size < 4;
    if (!match || !(isChanging || hasNamesakes)) return getChannelTitle(channel, language());
    const [a1, a2, b1, b2] = calledNames(people.of(match).map(({ name }) => name));
    return `${a1} / ${a2} vs ${b1} / ${b2}`;
  }

  /** Returns the subtitle of a channel. The stored one still asks for a substitute after one was chosen. */
  function subtitleOf(channel: ChatChannel): string {
    const match = matchOf(channel);
    const isAsking = !match || match.substitutions?.some(({ status }) => status === 'requested');
    const subtitle = isAsking ? channel.subtitle : channel.subtitle?.replace(' · Substituto necessário', '');
    return getChannelSubtitle({ ...channel, subtitle }, language(), chatTexts[language()]);
  }

  return {
    titleOf,
    subtitleOf,
    selectedLeague,
    currentUser,
    userId,
    leagueId,
    clubId,
    chatContextId,
    resetKey,
    language,
    texts: computed(() => chatTexts[language()]),
    uiText,
    activeSeason,
    activeSeasonDivisions,
    isAdminUser,
    /** The user's rights in the matches of the league. A club can restrict the rights of its admins. */
    matchRights: rights,
    chatRights: inChats,
    getCurrentUserDisplayName: computed(() => userName() || uiText().defaultUserLabel),
  };
}
