import { computed, inject, linkedSignal, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { beforeWrite } from '../../../core/connection/patience';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { allOf, failureOf, isKnown, known, LoadFailure } from '../../../core/data/live-records';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import { calledTeams } from '../../../core/names/called-names.rules';
import { substitutionOf, withoutSubstituteMark } from '../../../core/names/match-player-name.rules';
import type { MatchPlayer } from '../../../core/names/match-seats.rules';
import { personIdOf } from '../../../core/names/person-id.rules';
import { isFoundIn, searchKey } from '../../../core/names/text-keys';
import { uniqueId } from '../../../core/tools/unique-id';
import { buildDivisionChannelSubtitle } from '../../../domain/chat/channels/division-subtitle.rules';
import { ChatService } from '../../../domain/chat/chat.service';
import { asStep, messageInDivision, type StepIdentity } from '../../../domain/match-workflow/messages/match-workflow';
import type { SubstituteRequest } from '../../../domain/match-workflow/requests/substitute-requests.rules';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { injectClubEngagements } from '../../../domain/matches/club-engagements';
import { playedAtOnce, type MatchEngagement } from '../../../domain/matches/engagements.rules';
import {
  hasSubstitute,
  refuseOvertaken,
  withAssignedSubstitute,
  withoutSubstitute,
  withoutSubstituteRequest,
  withSubstituteRequest,
} from '../../../domain/matches/match-changes.rules';
import { isOpenToResult } from '../../../domain/matches/match-list.rules';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { partnerOf } from '../../../domain/matches/match-players.rules';
import { MatchStepsService, type Telling } from '../../../domain/match-workflow/match-steps.service';
import { injectMatchQuestions } from '../../../shared/match-questions';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ChannelMatchTopic } from './channel-match.topic';
import {
  buildEligibleSubstituteCandidates,
  eligibleDivisions,
  type SubstituteCandidate,
} from './substitute-candidates.rules';

interface AbsentPlayer extends MatchPlayer {
  readonly userId?: string;
}

export type SubstitutesTopic = ReturnType<typeof substitutesTopic>;

/** A player asks for a substitute. The partner or an admin chooses one. */
export function substitutesTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  match: ChannelMatchTopic,
  notices: ChatNoticesTopic,
) {
  const chat = inject(ChatService);
  const steps = inject(MatchStepsService);
  const memberships = inject(DivisionMembershipService);
  const people = inject(MatchPeopleService);
  const divisions = inject(DivisionService);
  const questions = injectMatchQuestions();
  const readEngagements = injectClubEngagements();
  const { activeMatch, matchChannel } = match;
  const { language, texts } = scene;
  const requests = computed(() => match.requests()?.substitutes ?? []);
  const hasOwnRequest = (): boolean => requests().some(({ isOwn, isOver }) => isOwn && !isOver);

  const requestingSubstitute = oneAtATime(notices.showError, selection.activeChannelId);
  const reportingAbsence = oneAtATime(notices.showError, selection.activeChannelId);
  /** The message about an absence in each chat, until it is stored: a second try must not post another one. */
  const reportIds = new Map<string, string>();
  /** The request that the open picker answers. */
  const substitutePickerRequest = linkedSignal<string, SubstituteRequest | null>({
    source: selection.activeChannelId,
    computation: () => null,
  });
  const substitutePickerSearchTerm = linkedSignal({ source: substitutePickerRequest, computation: () => '' });
  const substitutePickerSelectedMemberId = linkedSignal({ source: substitutePickerRequest, computation: () => '' });
  const substitutePickerError = linkedSignal<unknown, string | null>({
    source: () => [substitutePickerRequest(), substitutePickerSelectedMemberId()],
    computation: () => null,
  });
  const choosing = oneAtATime(substitutePickerError, selection.activeChannelId);
  const substitutePickerLoading = signal(false);

  /** The club's matches at the same time as the match of this chat. */
  const simultaneousMatches = linkedSignal<SubstituteRequest | null, readonly MatchEngagement[]>({
    source: substitutePickerRequest,
    computation: () => [],
  });

  const eligible = computed(() => {
    const division = divisions.getDivisionById(matchChannel()?.divisionId ?? '');
    return eligibleDivisions(scene.activeSeasonDivisions(), division, texts().generalSubstitutes);
  });
  const rosters = computed(() => allOf(eligible().map(({ id }) => memberships.answerForDivision(id))));
  /** The players who can be chosen as a substitute, from the divisions that are already loaded. */
  const substituteCandidates = computed(() => {
    const shown = activeMatch();
    if (!shown || !substitutePickerRequest()) return [];
    const membersOf = (divisionId: string) => known(memberships.answerForDivision(divisionId)) ?? [];
    return buildEligibleSubstituteCandidates(eligible(), membersOf, shown, simultaneousMatches());
  });
  const filteredSubstituteCandidates = computed(() => {
    // The simultaneous matches change the order: a tap could hit another player.
    if (substitutePickerLoading()) return [];
    const wanted = searchKey(substitutePickerSearchTerm());
    return substituteCandidates().filter(({ searchBlob }) => isFoundIn(searchBlob, wanted));
  });
  const selectedSubstituteCandidate = computed(() =>
    substituteCandidates().find(({ member }) => member.id === substitutePickerSelectedMemberId()),
  );
  const ownPlayer = (): AbsentPlayer | undefined => {
    const own = match.ownPlayer();
    return own && { ...own, userId: scene.userId() };
  };
  const canShowAvailabilityActions = computed(() => match.isParticipant() && match.isFree());
  const canRequestSubstitute = computed(() => canShowAvailabilityActions() && !hasOwnRequest());
  /** The players for whom an admin can ask, because they may never open the app. */
  const replaceablePlayers = computed((): readonly (AbsentPlayer & { readonly called: string })[] => {
    const shown = activeMatch();
    if (!shown || !scene.matchRights().choosesPlayers || !match.isInUse() || !match.isOpenToResult()) return [];
    const ownId = canRequestSubstitute() ? match.ownPlayer()?.id : '';
    return calledTeams([people.of(shown)])
      .flat()
      .filter(({ id }) => id && id !== ownId && !substitutionOf(shown, id));
  });

  const accountOf = (playerId: string | undefined): string | undefined =>
    match.members().find((member) => personIdOf(member) === playerId)?.userId;

  /** Whether the user plays as a substitute from outside the division, and so can't write in its channel. */
  const isGuestIn = (divisionId: string): boolean =>
    match.isParticipant() &&
    !scene.matchRights().runsMatches &&
    !memberships.getMembersForDivision(divisionId).some(({ userId }) => userId === scene.userId());

  /** Also reports the step in the channel of the division. A failure is ignored. */
  async function reportToDivision(
    { leagueId, divisionId = '' }: ChatChannel,
    changed: Match,
    step: StepIdentity | undefined,
    telling: Telling,
  ) {
    if (!step || isGuestIn(divisionId)) return;
    const name = divisions.getDivisionById(divisionId)?.name.trim() || texts().genericDivision;
    const subtitle = buildDivisionChannelSubtitle(name, language());
    const channel = chat.ensureDivisionChannel(leagueId, divisionId, name, subtitle);
    const { kind, text } = steps.messageAbout(changed, step, telling, messageInDivision);
    await chat.tellOnce(channel, { kind, text, id: `${channel.id}__${step.id}` }).catch(() => undefined);
  }

  async function createSubstituteRequestForMatchChannel(
    channel: ChatChannel,
    shown: Match,
    absent: AbsentPlayer,
  ): Promise<MatchSubstitution | undefined> {
    const [telling, name, userId] = [{ language: language() }, match.userName(), scene.userId()];
    const partner = partnerOf(shown, absent.id);
    const request = {
      replacedPlayerId: absent.id,
      replacedPlayerName: withoutSubstituteMark(absent.name),
      replacedPlayerUserId: absent.userId,
      partnerPlayerName: partner?.name,
      partnerPlayerUserId: accountOf(partner?.id),
      requestedByName: name,
      requestedByUserId: userId,
      sourceChannelId: channel.id,
    };
    const stepIn = (changed: Match) => {
      const substitution = substitutionOf(changed, absent.id);
      return substitution && asStep.substituteRequested(channel.id, substitution);
    };
    const changed = await steps.changeAndTell(
      { match: shown, telling },
      (stored, now) => withSubstituteRequest(stored, request, now),
      (stored) => [stepIn(stored) ?? []].flat(),
    );
    await reportToDivision(channel, changed, stepIn(changed), telling);
    return substitutionOf(changed, absent.id);
  }

  async function handleMatchQuickRequestSubstitute(): Promise<void> {
    const own = ownPlayer();
    if (!canShowAvailabilityActions()) return;
    if (!own) return notices.say(texts().noLinkedMatch);
    if (hasOwnRequest()) return notices.say(texts().hasOwnRequest);
    await requestSubstituteFor(own);
  }

  async function requestSubstituteFor(absent: AbsentPlayer): Promise<void> {
    const [channel, shown] = [matchChannel(), activeMatch()];
    if (!channel || !shown || requestingSubstitute.busy()) return;
    await requestingSubstitute.run(async () => {
      await createSubstituteRequestForMatchChannel(channel, shown, absent);
    }, texts().requestFailed);
  }

  async function handleMatchQuickReportAbsence(): Promise<void> {
    const [channel, shown, own] = [matchChannel(), activeMatch(), ownPlayer()];
    if (!channel || !canShowAvailabilityActions() || reportingAbsence.busy()) return;
    if (!shown || !own) return notices.say(texts().noLinkedMatch);
    await reportingAbsence.run(() => tellAbsence(channel, shown, own), texts().absenceFailed);
  }

  async function tellAbsence(channel: ChatChannel, shown: Match, own: AbsentPlayer): Promise<void> {
    const [isRequestNew, telling] = [!hasOwnRequest(), { language: language() }];
    // The report says that the request exists, so it comes second.
    const request = isRequestNew && (await createSubstituteRequestForMatchChannel(channel, shown, own));
    const absence = asStep.absent(channel.id, request || undefined);
    const { text, kind, step } = steps.messageAbout(shown, absence, telling);
    const id = isRequestNew ? absence.id : (reportIds.get(channel.id) ?? uniqueId());
    reportIds.set(channel.id, id);
    await chat.sendSystemMessage(channel.id, text, kind, step, id);
    reportIds.delete(channel.id);
  }

  const undoing = oneAtATime(notices.showError, selection.activeChannelId);
  async function undoStep(
    { substitution: seen }: SubstituteRequest,
    failed: string,
    act: (channel: ChatChannel, shown: Match, seen: MatchSubstitution) => Promise<void>,
  ): Promise<void> {
    const [channel, shown] = [matchChannel(), activeMatch()];
    if (!channel || !shown || !seen) return;
    await undoing.run(() => act(channel, shown, seen), failed);
  }

  const withdrawRequest = (request: SubstituteRequest): Promise<void> =>
    undoStep(request, texts().withdrawFailed, async (channel, shown, seen) => {
      const [telling, step] = [{ language: language() }, asStep.substituteWithdrawn(channel.id, seen)];
      const change = (stored: Match) => withoutSubstituteRequest(stored, seen);
      const changed = await steps.changeAndTell({ match: shown, telling }, change, () => [step]);
      await reportToDivision(channel, changed, step, telling);
    });

  const releaseSubstitute = (request: SubstituteRequest): Promise<void> =>
    undoStep(request, texts().releaseFailed, async (channel, shown, seen) => {
      const [telling, step] = [{ language: language() }, asStep.substituteReleased(channel.id, seen)];
      const change = (stored: Match) => withoutSubstitute(stored, seen);
      const changed = await steps.changeAndTell({ match: shown, telling }, change, () => [step]);
      await reportToDivision(channel, changed, step, telling);
    });

  const canAddSubstituteToRequest = (request: SubstituteRequest): boolean =>
    match.canWrite() &&
    match.isOpenToResult() &&
    requests().some(({ messageId, canAssign }) => messageId === request.messageId && canAssign);

  async function readSimultaneousMatches(): Promise<readonly MatchEngagement[]> {
    const [league, shown] = [scene.selectedLeague(), activeMatch()];
    if (!league || !shown?.scheduledDate) return [];
    const played = await readEngagements(league, { day: shown.scheduledDate });
    return playedAtOnce(shown, played, league.structureSettings.scheduling.matchDurationMinutes);
  }

  async function openSubstitutePicker(request: SubstituteRequest): Promise<void> {
    if (!canAddSubstituteToRequest(request)) return;
    notices.clear();
    substitutePickerRequest.set(request);
    substitutePickerLoading.set(true);
    try {
      const [played] = await Promise.all([
        // Ignore a failure: the simultaneous matches are read again when the user confirms the choice.
        readSimultaneousMatches().catch(() => []),
        ...eligible().map(({ id }) => memberships.refreshDivisionMembers(id)),
      ]);
      if (substitutePickerRequest() === request) simultaneousMatches.set(played);
    } finally {
      substitutePickerLoading.set(false);
    }
  }

  /** Throws if the request was withdrawn or answered in the meantime. */
  async function refuseLateChoice(shown: Match, { requesterId }: SubstituteRequest, substitutePlayerId: string) {
    const stored = (await match.readMatch({ divisionId: shown.divisionId, matchId: shown.id })) ?? shown;
    const hasPlace = hasSubstitute(stored, { replacedPlayerId: requesterId, substitutePlayerId });
    if (!hasPlace && !isOpenToResult(stored)) refuseOvertaken(stored);
  }

  async function confirmSubstituteSelection(): Promise<void> {
    const [channel, shown, request, chosen] = [
      matchChannel(),
      activeMatch(),
      substitutePickerRequest(),
      selectedSubstituteCandidate(),
    ];
    const [league, name] = [scene.selectedLeague(), match.userName()];
    if (choosing.busy()) return;
    if (!channel || !shown || !request || !chosen) return substitutePickerError.set(texts().selectFirst);
    const mayAdd = canAddSubstituteToRequest(request);
    const isChosen = await choosing.run(async () => {
      const person = { id: personIdOf(chosen.member), name: chosen.member.displayName.trim() };
      await refuseLateChoice(shown, request, person.id);
      if (!mayAdd) throw new Error(texts().onlyPartnerMayAdd);
      // The club may have disabled the player, or the roster may have changed, since the list was loaded.
      await beforeWrite(memberships.refreshDivisionMembers(chosen.division.id));
      const roster = memberships.answerForDivision(chosen.division.id);
      if (roster instanceof LoadFailure) throw new Error(roster.reason);
      const eligible = buildEligibleSubstituteCandidates([chosen.division], () => known(roster) ?? [], shown);
      if (!eligible.some(({ member }) => member.id === chosen.member.id))
        throw new Error(texts().notEligible(chosen.member.displayName));
      if (league && !(await questions.mayStandIn(league, shown, person, language()))) return false;
      // Check again after the question: the match may have got a result.
      await refuseLateChoice(shown, request, person.id);
      await assign(channel, shown, request, chosen, name);
      return true;
    }, texts().assignFailed);
    if (isChosen) substitutePickerRequest.set(null);
  }

  async function assign(
    channel: ChatChannel,
    shown: Match,
    { requester, requesterId, requesterUserId, partner, isPartner }: SubstituteRequest,
    { member, division }: SubstituteCandidate,
    name: string,
  ): Promise<void> {
    const telling = { language: language() };
    const replaced = requester || texts().genericPlayer;
    const substitute = member.displayName.trim();
    const assignment = {
      replacedPlayerId: requesterId,
      replacedPlayerName: replaced,
      replacedPlayerUserId: requesterUserId,
      partnerPlayerName: partner || name,
      partnerPlayerUserId: isPartner ? scene.userId() : undefined,
      substitutePlayerId: personIdOf(member),
      substitutePlayerName: substitute,
      substitutePlayerUserId: member.userId,
      substituteDivisionMemberId: member.id,
      substituteDivisionId: division.id,
      substituteDivisionName: division.name,
      assignedByName: name,
      assignedByUserId: scene.userId(),
      sourceChannelId: channel.id,
    };
    const stepIn = ({ substitutions = [] }: Match) => {
      const substitution = substitutions.filter((known) => known.substituteDivisionMemberId === member.id).at(-1);
      return substitution && asStep.substituteAssigned(channel.id, substitution);
    };
    const changed = await steps.changeAndTell(
      { match: shown, telling },
      (stored, now) => withAssignedSubstitute(stored, assignment, now),
      (stored) => [stepIn(stored) ?? []].flat(),
    );
    await reportToDivision(channel, changed, stepIn(changed), telling);
  }

  return {
    requestingSubstitute: requestingSubstitute.busy,
    reportingAbsence: reportingAbsence.busy,
    canShowAvailabilityActions,
    canRequestSubstitute,
    handleMatchQuickRequestSubstitute,
    replaceablePlayers,
    requestSubstituteFor,
    handleMatchQuickReportAbsence,

    substitutePickerRequest: substitutePickerRequest.asReadonly(),
    /** An older name of `substitutePickerRequest`, which completes the interface. No page calls this. */
    substitutePickerMessage: substitutePickerRequest.asReadonly(),
    substitutePickerSearchTerm: substitutePickerSearchTerm.asReadonly(),
    substitutePickerSelectedMemberId: substitutePickerSelectedMemberId.asReadonly(),
    substitutePickerError: substitutePickerError.asReadonly(),
    substitutePickerSubmitting: choosing.busy,
    substitutePickerLoading: substitutePickerLoading.asReadonly(),
    selectedSubstituteCandidate,
    filteredSubstituteCandidates,
    hasNoCandidates: computed(() => isKnown(rosters()) && filteredSubstituteCandidates().length === 0),
    rostersError: computed(() => failureOf(rosters())),
    getSubstitutePickerBody: computed(() => {
      const requester = substitutePickerRequest()?.requester;
      return requester ? texts().pickerBody(requester) : texts().pickerBodyUnknown;
    }),
    isUndoing: undoing.busy,
    withdrawRequest,
    releaseSubstitute,
    canAddSubstituteToRequest,
    openSubstitutePicker,
    closeSubstitutePicker(): void {
      if (!choosing.busy()) substitutePickerRequest.set(null);
    },
    onSubstitutePickerSearchInput: (term: string): void => substitutePickerSearchTerm.set(term),
    selectSubstituteCandidate({ member }: SubstituteCandidate): void {
      if (!choosing.busy()) substitutePickerSelectedMemberId.set(member.id);
    },
    confirmSubstituteSelection,
  };
}
