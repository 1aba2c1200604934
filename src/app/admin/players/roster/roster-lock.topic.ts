import { computed, inject } from '@angular/core';

import { failureOf, isKnown } from '../../../core/data/live-records';
import { whereabouts } from '../../../core/tools/whereabouts';
import { takesPlace } from '../../../core/data/competition/taken-places.rules';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../../domain/matches/match.service';
import { evenMoves } from '../../../domain/season-changes/even-divisions.rules';
import { adviseSize } from '../../../domain/season-changes/league-size.rules';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { capacityProblems } from '../../../domain/season-changes/roster-capacity.texts';
import { DialogsService } from '../../../shared/dialogs.service';
import { failureWords, type PlayersHost } from '../players-host';
import { formatTimestamp } from '../../shared/timestamps.rules';
import { leagueSizeTexts } from '../../shared/league-size.texts';
import { repeatedPartners } from '../../shared/repeated-partners.texts';
import { movesToEven } from '../../shared/uneven-divisions.texts';
import { rosterNotice } from './roster-lock.rules';
import { rosterLockTexts } from './roster-lock.texts';

export type RosterLockTopic = ReturnType<typeof rosterLockTopic>;

/** The rosters of the active season. They are locked by an admin, or at the latest when the first match starts. */
export function rosterLockTopic(host: PlayersHost, requestCalendarSetup: () => void) {
  const { selectedLeague, leagueName, activeSeason, seasonDivisions, substituteCount, rights, labels, language } = host;
  const { isSaving, setError, allows, save } = host;
  const memberships = inject(DivisionMembershipService);
  const matches = inject(MatchService);
  const rosters = inject(SeasonRosterService);
  const leagueData = inject(LeagueDataSyncService);
  const dialogs = inject(DialogsService);
  const texts = computed(() => rosterLockTexts[language()]);

  const rosterLockState = computed(() => rosters.getRosterLockState(activeSeason()));
  const capacity = computed(() => rosters.getRosterCapacityState(activeSeason()));
  const playersIn = (divisionId: string): number =>
    memberships.getMembersForDivision(divisionId).filter(takesPlace).length;
  /** Whether all players are loaded. Until then, the divisions seem to be incomplete. */
  const isRead = computed(() => seasonDivisions().every(({ id }) => isKnown(memberships.answerForDivision(id))));
  const isSeasonCalendarStarted = computed(() =>
    seasonDivisions().some(({ id }) => matches.getMatchesForDivision(id).length > 0),
  );
  /** Whether the season has no calendar yet. False if the matches failed to load, because there may be one. */
  const awaitsCalendar = computed(
    () => !isSeasonCalendarStarted() && seasonDivisions().every(({ id }) => !failureOf(matches.answerForDivision(id))),
  );

  /** Whether the admin may start the calendar, in the section with the matches. */
  const opensCalendar = (): boolean => rights.canAccessAdminSection('matches');

  /** Whether the matches are loaded. Until then, the season seems to have none. */
  const isCounted = computed(() => isKnown(leagueData.answerForActiveSeason(selectedLeague()?.id ?? '')));

  /** Whether the rosters are loaded and can still change. */
  const isBeingFilled = computed(
    () => !!activeSeason() && isRead() && isCounted() && awaitsCalendar() && !rosterLockState().locked,
  );

  /** Suggests a league size that fits the number of players, as long as the size can change. */
  const sizeAdvice = computed(() => {
    const size = selectedLeague()?.structureSettings;
    if (!size || !isBeingFilled()) return undefined;
    return adviseSize(
      size,
      seasonDivisions().map(({ id }) => playersIn(id)),
      substituteCount(),
    );
  });

  /** Which players to move if the league has as many as it needs, but not in the right divisions. */
  const unevenAdvice = computed((): string => {
    if (!isBeingFilled() || sizeAdvice()) return '';
    const filled = seasonDivisions().map(({ id, name, maxPlayers }) => ({
      name,
      players: playersIn(id),
      places: maxPlayers,
    }));
    return movesToEven(evenMoves(filled), language());
  });

  const readiness = computed((): string => {
    const { divisionCount, missingSlots, excessPlayers } = capacity();
    if (divisionCount === 0) return texts().noDivisions;
    return capacityProblems(language(), missingSlots, excessPlayers).join(' · ');
  });

  const body = computed((): string => {
    const { locked, source } = rosterLockState();
    const notice = rosterNotice({
      locked,
      lockedByPlay: source === 'automatic',
      complete: !isRead() || capacity().complete,
      hasMatches: !awaitsCalendar() || (isCounted() ? false : undefined),
    });
    if (notice === 'fixed' && !opensCalendar()) return texts().withoutCalendar.fixed;
    const text = texts()[notice];
    return typeof text === 'string' ? text : text(readiness());
  });

  /** The button of the notice: confirms the rosters, or opens the calendar. "" if the admin may do neither. */
  const action = computed((): string => {
    if (!awaitsCalendar() || !rights.canMovePlayers()) return '';
    const { confirmAndContinue, continue: goOn, withoutCalendar } = texts();
    if (rosterLockState().locked) return opensCalendar() ? goOn : '';
    return opensCalendar() ? confirmAndContinue : withoutCalendar.confirm;
  });

  async function lockSeasonRoster(): Promise<void> {
    const season = activeSeason();
    if (!season || isSaving() || !allows(rights.canMovePlayers())) return;
    if (!capacity().complete || sizeAdvice()) return setError(texts().incomplete);
    if (rosterLockState().locked) return requestCalendarSetup();
    const { question, noNewPlayers, noSubstitutes } = texts();
    const { consequences, confirm, confirmed } = opensCalendar() ? texts() : texts().withoutCalendar;
    const settings = selectedLeague()?.structureSettings;
    const repeated = settings && repeatedPartners(settings, language(), 'elsewhere');
    const rounds = settings && leagueSizeTexts[language()].plannedRounds(settings.roundsPerSeason);
    const warning = substituteCount() === 0 ? noSubstitutes : '';
    const message = [leagueName(), consequences, noNewPlayers, warning, rounds, repeated].filter(Boolean).join('\n');
    const cancel = labels().getPlayerDirectoryCancelLabel;
    if (!(await dialogs.confirm({ heading: question, message, boldLines: [warning], confirm, cancel }))) return;
    const isHere = whereabouts();
    const isLocked = await save(
      async () => {
        await rosters.lockRoster(season);
        return confirmed;
      },
      failureWords(() => texts().notConfirmed),
    );
    // The calendar is the one of the selected league.
    if (isLocked && opensCalendar() && isHere() && activeSeason()?.id === season.id) requestCalendarSetup();
  }

  return {
    sizeAdvice,
    unevenAdvice,
    isSeasonRosterLocked: computed(() => rosterLockState().locked),
    getRosterLockedPlayerPlacementErrorMessage: (): string => texts().placementRefused,
    lockSeasonRoster,
    card: computed(() => {
      const { locked, lockedAt } = rosterLockState();
      const { titleStarted, titleConfirmed, titleOpen } = texts();
      return {
        locked,
        title: !locked ? titleOpen : awaitsCalendar() ? titleConfirmed : titleStarted,
        body: body(),
        lockedSince: formatTimestamp(lockedAt, language()),
        action: action(),
        // Confirmed rosters accept no new players, so a calendar must be possible with the current ones.
        isReady: capacity().complete && !sizeAdvice(),
      };
    }),
  };
}
