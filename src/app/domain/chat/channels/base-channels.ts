import { inject, untracked } from '@angular/core';

import { beforeWrite } from '../../../core/connection/patience';
import type { Season } from '../../../core/data/competition/season.record';
import { known } from '../../../core/data/live-records';
import type { League } from '../../../core/data/leagues/league.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { naturalOrder } from '../../../core/language/text-order';
import { GlobalAdminAccessService } from '../../../core/rights/global-admin-access.service';
import { getLeagueClubId, leagueBelongsToClub } from '../../../core/selection/league-club.rules';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { DivisionService } from '../../divisions/division.service';
import { SeasonContextService } from '../../seasons/season-context.service';
import { ChatService } from '../chat.service';
import type { LeagueBaseChannelsRequest } from './channel-preparation.topic';
import { cleanedTexts, getClubChatContextKey } from './channel.rules';
import { buildDivisionChannelSubtitle } from './division-subtitle.rules';

/**
 * Returns a function that creates or updates the base channels: one general channel for all leagues of the club, and
 * one for each division of the given leagues, once their rosters are locked. Call it only for users who manage these
 * channels.
 */
export function injectBaseChannels() {
  const chat = inject(ChatService);
  const leagueContext = inject(LeagueContextService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const { mayWriteInChats } = inject(GlobalAdminAccessService);

  const requestFor = (league: League): Omit<LeagueBaseChannelsRequest, 'divisions'> => ({
    leagueId: league.id,
    leagueTitle: league.name,
  });

  async function prepareGeneralChannel(league: League, clubId: string): Promise<void> {
    const leagues = untracked(leagueContext.availableLeagues).filter((known) => leagueBelongsToClub(known, clubId));
    const globalChannel = {
      id: `${clubId}__global`,
      sharedGroupId: getClubChatContextKey(clubId),
      sharedLeagueIds: cleanedTexts([...leagues, league].map(({ id }) => id)).sort(naturalOrder),
    };
    await chat.persistLeagueBaseChannels({ ...requestFor(league), globalChannel, divisions: [] });
  }

  /**
   * Returns the stored divisions of a season, and loads them if needed. Returns none if that fails, because the
   * generated names of the app would overwrite the titles of the channels.
   */
  async function storedDivisions({ id }: Season) {
    const loaded = () => known(untracked(() => divisions.answerForSeason(id)));
    if (!loaded()) await beforeWrite(divisions.refreshSeasonDivisions(id));
    return loaded() ?? [];
  }

  async function prepareLeagueChannels(league: League, language: AppLanguage): Promise<void> {
    const season = untracked(() => seasons.getActiveSeasonForLeague(league.id));
    const found = season?.rosterLockedAt ? await storedDivisions(season) : [];
    await chat.persistLeagueBaseChannels({
      ...requestFor(league),
      ensureGlobal: getLeagueClubId(league) === '',
      divisions: found.map(({ id, name }) => ({
        divisionId: id,
        title: name,
        subtitle: buildDivisionChannelSubtitle(name, language),
      })),
    });
  }

  /** Returns false in a support session, which can't create channels. The next visit of a club admin creates them. */
  return async function prepareBaseChannels(leagues: readonly League[], language: AppLanguage): Promise<boolean> {
    if (!untracked(mayWriteInChats)) return false;
    const withClub = leagues.find((league) => getLeagueClubId(league) !== '');
    if (withClub) await prepareGeneralChannel(withClub, getLeagueClubId(withClub));
    for (const league of leagues) await prepareLeagueChannels(league, language);
    return true;
  };
}
