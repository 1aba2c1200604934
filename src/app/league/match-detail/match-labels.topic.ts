import { computed, inject } from '@angular/core';

import {
  translateCourtLabel,
  translateDivisionLabel,
  translateRoundLabel,
} from '../../core/language/competition-label.rules';
import type { Match, MatchSubstitution, MatchWorkflowMeta } from '../../core/data/matches/match.record';
import { calledPair, calledTeams } from '../../core/names/called-names.rules';
import type { MatchPlayer } from '../../core/names/match-seats.rules';
import { initialsOf } from '../../core/names/initials';
import { withoutSubstituteMark } from '../../core/names/match-player-name.rules';
import { anAdmin } from '../../domain/match-workflow/messages/substitute-messages.rules';
import { isChosenByAdmins } from '../../domain/match-workflow/requests/substitute-requests.rules';
import { isOpenToResult } from '../../domain/matches/match-list.rules';
import { MatchPeopleService, type ShownPerson } from '../../domain/matches/match-people.service';
import { partnerOf } from '../../domain/matches/match-players.rules';
import { slotLabelOf } from '../../domain/matches/match-words.rules';
import type { MatchSceneTopic } from './match-scene.topic';
import { compactScoreLabel, setIndexesFor } from './result/set-scores.rules';
import { getOverdueMatchStatus } from './match-status.rules';

export interface ShownPlayer extends ShownPerson {
  readonly initials: string;
}

const nobody: ShownPerson = { id: '', name: '', avatarUrl: '', isCurrentUser: false };

export type MatchLabelsTopic = ReturnType<typeof matchLabelsTopic>;

/** The texts that describe the match, in the page's language. */
export function matchLabelsTopic(scene: MatchSceneTopic) {
  const people = inject(MatchPeopleService);
  const { match, language, uiText, sentences } = scene;

  const displayedStatus = computed(() => {
    const shown = match();
    if (!shown) return { label: '', tone: 'scheduled' };
    const { status } = shown;
    if (scene.isUnplayed()) return { label: sentences().noResult, tone: status };
    return getOverdueMatchStatus(shown, language()) ?? { label: uiText().formatStatus(status), tone: status };
  });

  const workflowMessage = computed((): string | null => {
    const texts = uiText();
    const shown = match();
    switch (shown?.status) {
      case 'submitted':
        // Return no text, because the card that asks the player to accept the result already says this.
        if (scene.requests().result?.canApprove) return null;
        return scene.canManageResults() ? texts.workflowSubmittedAdmin : texts.workflowSubmittedPlayer;
      case 'confirmed':
        return scene.canManageResults() ? texts.workflowConfirmedAdmin : texts.workflowConfirmedPlayer;
      case 'conflict':
        // Remove the full stop of the reason, because the sentence around it has its own.
        return sentences().conflict(shown.workflowMeta?.conflictReason?.trim().replace(/\.$/, '') ?? '');
      default:
        return null;
    }
  });

  const roundName = computed(() => translateRoundLabel(scene.round()?.name ?? '', language()));
  const divisionName = computed(() => translateDivisionLabel(scene.division()?.name ?? '', language()));

  function getMatchCourtCornerLabel(shown: Match): string {
    const code = scene.canSeeEntryCode() ? shown.entryCode?.trim() : '';
    return compactScoreLabel(shown) || (code ? sentences().door(code) : '');
  }

  /** The sets of the stored result; empty without a result. */
  const storedSets = computed(() => {
    const { score = [] } = match() ?? {};
    const { setsPerMatch } = scene.selectedLeague()?.structureSettings ?? {};
    const places = score.length > 0 ? setIndexesFor(setsPerMatch, score) : [];
    return places.map((place) => ({ label: uiText().setLabel(place), ...(score[place] ?? { teamA: 0, teamB: 0 }) }));
  });

  const withInitials = (person: ShownPerson): ShownPlayer => ({
    ...person,
    initials: initialsOf(withoutSubstituteMark(person.name), 'P'),
  });

  /** Team A, then team B, with substitutes instead of replaced players. */
  const players = computed((): readonly [ShownPlayer, ShownPlayer, ShownPlayer, ShownPlayer] => {
    const shown = match();
    const [a1, a2, b1, b2] = shown ? people.of(shown) : [nobody, nobody, nobody, nobody];
    return [withInitials(a1), withInitials(a2), withInitials(b1), withInitials(b2)];
  });

  function formatTimestamp(time: string | undefined): string {
    const date = new Date(time ?? '');
    return Number.isNaN(date.getTime()) ? (time ?? '') : date.toLocaleString(language());
  }

  /** With a result, it is too late for a substitute. */
  const isPlayed = () => !isOpenToResult(match() ?? { status: 'scheduled' });

  const substitutionCards = computed(() =>
    (match()?.substitutions ?? [])
      .filter(
        ({ status, origin }) =>
          status === 'assigned' ||
          (status === 'requested' && !scene.isUnplayed() && !(isPlayed() && origin === 'season_withdrawal')),
      )
      .map((substitution) => ({
        id: substitution.id,
        isPending: substitution.status === 'requested',
        title: substitution.status === 'assigned' ? sentences().substituteAssigned : sentences().substituteRequested,
        summary: getSubstitutionCardSummary(substitution),
        scoringNote: getSubstitutionCardScoringNote(substitution),
      })),
  );

  function getSubstitutionCardSummary(substitution: MatchSubstitution): string {
    const { status, replacedPlayerName: replaced, partnerPlayerName: partner } = substitution;
    const { substitutePlayerName: substitute } = substitution;
    const { replaces, needsSubstitute, askedForSubstitute, partnerMustAdd } = sentences();
    if (status === 'assigned' && substitute) return replaces(substitute, replaced);
    const hasAsked =
      substitution.origin !== 'season_withdrawal' &&
      substitution.requestedByUserId === substitution.replacedPlayerUserId;
    const why = (hasAsked ? askedForSubstitute : needsSubstitute)(replaced);
    if (!partner || isPlayed()) return why;
    const { scene: known } = scene.requests();
    const isForAdmins = isChosenByAdmins(known, known.match && partnerOf(known.match, substitution.replacedPlayerId));
    return `${why} ${partnerMustAdd(isForAdmins ? anAdmin(language()) : partner)}`;
  }

  function getSubstitutionCardScoringNote(substitution: MatchSubstitution): string {
    const { replacedPlayerName: replaced, substitutePlayerName: substitute, origin } = substitution;
    if (substitute) return sentences().guestScoring(replaced, substitute);
    if (origin === 'season_withdrawal') return sentences().zeroWhenClosed(replaced);
    return isPlayed() ? sentences().pointsWithoutSubstitute(replaced) : sentences().pointsUnlessReplaced(replaced);
  }

  /** Who changed the status of the result, and when. Only managers see this. */
  const workflowHistory = computed(() => {
    const texts = uiText();
    const shown = (scene.canManageResults() && match()) || undefined;
    const meta: MatchWorkflowMeta = shown?.workflowMeta ?? {};
    const told = (name: string | undefined, time: string | undefined) =>
      name && [name, formatTimestamp(time)].filter(Boolean).join(' · ');
    return [
      { label: texts.submittedByLabel, text: told(meta.submittedByName, meta.submittedAt) },
      { label: texts.confirmedByLabel, text: told(meta.confirmedByName, meta.confirmedAt) },
      { label: texts.conflictMarkedByLabel, text: told(meta.conflictMarkedByName, meta.conflictMarkedAt) },
      { label: texts.conflictReasonLabel, text: meta.conflictReason },
      { label: texts.finalizedByLabel, text: told(meta.finalizedByName, meta.finalizedAt) },
    ].filter(({ text }) => text);
  });

  return {
    displayedStatus,
    workflowMessage,
    getMatchDetailHeaderTitle: computed(
      () => [roundName(), divisionName()].filter(Boolean).join(' · ') || uiText().pageTitle,
    ),
    getRoundDisplayName: computed(() => roundName() || '—'),
    /** Division and round, for messages about the match. */
    placeLabel: computed(
      () =>
        `${divisionName() || uiText().divisionLabel} · ${roundName() || translateRoundLabel(match()?.roundId ?? '', language())}`,
    ),
    getMatchDateTimeLabel: (shown: Match): string =>
      slotLabelOf(shown, language(), { date: sentences().dateOpen, time: sentences().timeOpen }),
    getMatchCourtLabel: ({ courtName }: Match): string =>
      translateCourtLabel(courtName, language()) || sentences().courtOpen,
    getMatchCourtCornerLabel,
    storedSets,
    shownPlayer: ({ id, name }: MatchPlayer): ShownPlayer =>
      withInitials({ ...people.person(id), name: people.callerIn(match()?.divisionId ?? '')(id, name) }),
    players,
    /** The short names of both teams, such as "Ana / Rui". */
    teams: computed(() => calledTeams([players().slice(0, 2), players().slice(2)]).map(calledPair)),
    substitutionCards,
    workflowHistory,
  };
}
