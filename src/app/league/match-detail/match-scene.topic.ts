import { computed, inject } from '@angular/core';

import { CurrentUserService } from '../../core/session/current-user.service';
import type { MatchStatus } from '../../core/data/matches/match.record';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { matchRights } from '../../core/rights/own-rights';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LeagueMembershipService } from '../../core/rights/league-membership.service';
import { MatchRequestsService } from '../../domain/match-workflow/requests/match-requests.service';
import { isReplaced, nameInMatch, plays } from '../../domain/match-workflow/requests/match-scene.rules';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { isOpenToResult } from '../../domain/matches/match-list.rules';
import { MatchService } from '../../domain/matches/match.service';
import { RoundService } from '../../domain/matches/round.service';
import { pageLanguage } from '../../i18n/page-language';
import { matchDetailTexts } from './match-detail.texts';
import { matchSentences } from './match-sentences.texts';
import { isMatchResultManager } from './match-status.rules';

export type MatchSceneTopic = ReturnType<typeof matchSceneTopic>;

/** The shown match, its viewer, and what the viewer may do. */
export function matchSceneTopic(divisionId: string, matchId: string) {
  const matches = inject(MatchService);
  const divisions = inject(DivisionService);
  const rounds = inject(RoundService);
  const memberships = inject(DivisionMembershipService);
  const leagueMemberships = inject(LeagueMembershipService);
  const matchRequests = inject(MatchRequestsService);
  const selectedLeague = inject(LeagueContextService).selectedLeague;
  const currentUser = inject(CurrentUserService).currentUser;
  const canAccessAdmin = inject(GlobalAdminAccessService).canAccessAdmin;

  const division = computed(() => divisions.getDivisionById(divisionId) ?? null);
  const match = computed(() => matches.getMatchById(divisionId, matchId) ?? null);
  const round = computed(() => rounds.getRoundById(match()?.roundId ?? '') ?? null);
  const members = computed(() => memberships.getMembersForDivision(divisionId));

  const language = computed(() => pageLanguage(currentUser()?.language, selectedLeague()?.defaultLanguage));

  const currentDivisionMembership = computed(() => {
    const [user, league] = [currentUser(), selectedLeague()];
    return (user && league && memberships.getMembershipForUserInLeague(user.id, league.id)) ?? null;
  });
  const isLeagueAdmin = computed(() => {
    const [user, league] = [currentUser(), selectedLeague()];
    if (!user || !league) return false;
    const membership = leagueMemberships.getMembershipForLeague(league.id, user.id);
    return isMatchResultManager(canAccessAdmin(), membership?.role);
  });
  const rights = matchRights();
  const canManageResults = computed(() => isLeagueAdmin() && rights().decidesResults);
  const canManageMatch = computed(() => isLeagueAdmin() && rights().runsMatches);

  /** The open requests of the match, from its fields and the messages in its channel. */
  const requests = computed(() => matchRequests.of({ id: matchId, divisionId }));

  const userName = computed(() => {
    const { id = '', name = '' } = currentUser() ?? {};
    return nameInMatch(requests().scene, id, name.trim()) || currentDivisionMembership()?.displayName;
  });

  /** Whether the user plays in the match: true for a substitute, false for a replaced player. */
  const isCurrentUserInMatch = computed(() => plays(requests().scene));

  const isWithoutResult = computed(() => isOpenToResult(match() ?? { status: 'final' }));
  const isSeasonOver = computed(() => requests().scene.isSeasonOver === true);
  const isOpen = computed(() => isWithoutResult() && !isSeasonOver());
  const hasStatus = (...statuses: readonly MatchStatus[]) => statuses.some((status) => status === match()?.status);
  const canEditMatch = computed(() => canManageResults() || isCurrentUserInMatch());
  const isNear = computed(() => isLeagueAdmin() || isCurrentUserInMatch());
  /** Whether the user has a substitute, or will get one after leaving the season. Always false for managers. */
  const isOut = computed(() => !canManageResults() && isReplaced(requests().scene));
  const canPlayerWorkOnDraft = computed(() => isCurrentUserInMatch() && isOpen());
  const canShowManualSave = computed(() => canManageResults() || canPlayerWorkOnDraft());
  /** The season was closed without a result for this match. */
  const isUnplayed = computed(() => isWithoutResult() && isSeasonOver());
  const canConfirmResult = computed(() => canManageResults() && hasStatus('submitted', 'conflict') && !isUnplayed());
  const canFinalizeResult = computed(() => canManageResults() && hasStatus('confirmed'));

  return {
    divisionId,
    matchId,
    firebaseConfigured: inject(FirebaseAuthService).isConfigured(),
    selectedLeague,
    currentUser,
    division,
    match,
    round,
    members,
    language,
    uiText: computed(() => matchDetailTexts[language()]),
    sentences: computed(() => matchSentences[language()]),
    userName,
    requests,

    canManageResults,
    /** Whether the user may change the day, the court and the door code. */
    canManageMatch,
    isCurrentUserInMatch,
    /** Only players of the match and admins see the door code. */
    canSeeEntryCode: isNear,
    canOpenChat: isNear,
    canEditMatch,
    canShowManualSave,
    canEditScoreInputs: canShowManualSave,
    /** Whether a result can be entered. False once one is submitted: it can be confirmed, but not overwritten. */
    isOpen,
    isUnplayed,
    isOut,
    canSubmitResult: computed(() => canShowManualSave() && isOpen()),
    canConfirmResult,
    canFinalizeResult,
    canShowValidateResultAction: computed(() => canConfirmResult() || canFinalizeResult()),
  };
}
