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

/** The match that the page shows, who looks at it, and what they may do. */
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

  /** What the match waits for, and what its channel has told of it. */
  const requests = computed(() => matchRequests.of({ id: matchId, divisionId }));

  const userName = computed(() => {
    const { id = '', name = '' } = currentUser() ?? {};
    return nameInMatch(requests().scene, id, name.trim()) || currentDivisionMembership()?.displayName;
  });

  /** Also as a substitute, and no more once somebody else plays for the user. */
  const isCurrentUserInMatch = computed(() => plays(requests().scene));

  const isOpen = computed(() => isOpenToResult(match() ?? { status: 'final' }));
  const hasStatus = (...statuses: readonly MatchStatus[]) => statuses.some((status) => status === match()?.status);
  const canEditMatch = computed(() => canManageResults() || isCurrentUserInMatch());
  const isNear = computed(() => isLeagueAdmin() || isCurrentUserInMatch());
  /** Somebody else plays for the user, or will. */
  const isOut = computed(() => !canManageResults() && isReplaced(requests().scene));
  const canPlayerWorkOnDraft = computed(() => isCurrentUserInMatch() && isOpen());
  const canShowManualSave = computed(() => canManageResults() || canPlayerWorkOnDraft());
  const canConfirmMock = computed(() => canManageResults() && hasStatus('submitted', 'conflict'));
  const canFinalizeMock = computed(() => canManageResults() && hasStatus('confirmed'));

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
    /** Its day, its court and its door code. */
    canManageMatch,
    isCurrentUserInMatch,
    /** The door opens for those who play, and for those who let them in. */
    canSeeEntryCode: isNear,
    canOpenChat: isNear,
    canEditMatch,
    canShowManualSave,
    canEditScoreInputs: canShowManualSave,
    /** A result that somebody has sent is settled, not typed over. */
    isOpen,
    isOut,
    canSubmitMock: computed(() => canShowManualSave() && isOpen()),
    canConfirmMock,
    canFinalizeMock,
    canShowValidateResultAction: computed(() => canConfirmMock() || canFinalizeMock()),
  };
}
