import type { Injector } from '@angular/core';

import { mapChatMessage } from '../app/core/data/chat/chat-message.record';
import { DocumentStore } from '../app/core/data/document-store';
import { FirebaseReadService } from '../app/core/data/firebase-read.service';
import type { Match } from '../app/core/data/matches/match.record';
import { LeagueContextService } from '../app/core/selection/league-context.service';
import { CurrentUserService } from '../app/core/session/current-user.service';
import { inTurn } from '../app/core/tools/in-turn';
import { pause } from '../app/core/tools/time';
import { beginMatchChannel, matchParticipants } from '../app/domain/match-workflow/match-channel';
import { ChatService } from '../app/domain/chat/chat.service';
import {
  asStep,
  matchFinalizedMessage,
  playersLabel,
  resultRejectedMessage,
} from '../app/domain/match-workflow/messages/match-workflow';
import { DivisionMembershipService } from '../app/domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../app/domain/league-sync/league-data-sync.service';
import { MatchStepsService } from '../app/domain/match-workflow/match-steps.service';
import {
  withoutScheduleRequest,
  withoutSubstitute,
  withoutSubstituteRequest,
  withSubstituteRequest,
} from '../app/domain/matches/match-changes.rules';
import { MatchService } from '../app/domain/matches/match.service';
import { hook } from './backend-hooks';
import { openPlayer } from './player';

export const leagueId = 'liga-de-verao';
export const divisionId = `${leagueId}-season-1-division-1`;
export const roundId = `${divisionId}-round-2`;

export type Device = Awaited<ReturnType<typeof openDevice>>;

/** Delays the answers of live queries, but keeps their order. */
function delayNews(documents: DocumentStore, pauseBeforeNews: () => number): void {
  const { listen } = documents;
  documents.listen = (query, found, failed) => {
    const takeTurn = inTurn();
    const later: typeof found = (records) =>
      void takeTurn('news', () => pause(pauseBeforeNews()).then(() => found(records)));
    return listen.call(documents, query, later, failed);
  };
}

/** A device on which a user of the seeded club has the league open, with the steps that the user can take in a match. */
export async function openDevice(userId: string, pauseBeforeNews?: () => number) {
  const device: Injector = await openPlayer(userId);
  if (pauseBeforeNews) delayNews(device.get(DocumentStore), pauseBeforeNews);
  const [matches, steps, chat] = [device.get(MatchService), device.get(MatchStepsService), device.get(ChatService)];
  const leagues = device.get(LeagueContextService);
  const members = device.get(DivisionMembershipService);
  const user = device.get(CurrentUserService).currentUser()!;
  leagues.setAvailableLeagues(await device.get(FirebaseReadService).getAccessibleLeagues(userId));
  leagues.selectLeague(leagues.getLeagueById(leagueId)!);
  await device.get(LeagueDataSyncService).ensureLeagueFresh(leagueId);
  await matches.refreshDivisionMatches(divisionId);
  chat.startRealtimeChatForLeague(leagueId);

  const step = (match: Match) => ({
    match,
    about: steps.messageAbout(match, asStep.begun('')),
    channel: chat.ensureMatchChannel({
      leagueId,
      matchId: match.id,
      title: playersLabel(match),
      divisionId,
      ...matchParticipants(match, members.getMembersForDivision(divisionId)),
    }),
  });
  const referenceTo = ({ id: matchId }: Match) => ({ divisionId, matchId });

  return {
    userId,
    /** The match as this device shows it, possibly stale. */
    see: (matchId: string) => matches.getMatchById(divisionId, matchId)!,
    begin: (match: Match) => {
      const { channel, about } = step(match);
      return beginMatchChannel(chat, channel, about);
    },
    submit: (match: Match, games: number) =>
      steps.submitResult({
        ...step(match),
        score: [
          { teamA: 6, teamB: games },
          { teamA: 6, teamB: games },
        ],
        telling: { page: 'match' },
      }),
    accept: (match: Match) =>
      steps.acceptResult({
        ...step(match),
        all: 3,
      }),
    /** Accepts the result in a league where one approval is enough to make it final. */
    settle: (match: Match) =>
      steps.acceptResult({
        ...step(match),
        enough: 1,
      }),
    closeLeftOpen: (match: Match) => steps.closeLeftOpen(match, step(match).channel, { page: 'match' }),
    reject: (match: Match) =>
      steps.decideResult({
        ...step(match),
        decision: 'reject',
        note: 'Errado',
        tells: (changed) => [resultRejectedMessage('pt-PT', 'match', changed)],
      }),
    validate: (match: Match) =>
      steps.decideResult({
        match,
        decision: 'validate',
        tells: (changed) => [matchFinalizedMessage('pt-PT', changed)],
      }),
    setDoorCode: (match: Match) => matches.change(referenceTo(match), () => ({ entryCode: '4711' })),
    move: (match: Match) =>
      matches.change(referenceTo(match), () => ({ scheduledDate: '2030-01-01', courtName: 'Campo 9' })),
    nameSubstitute: (match: Match, replacedPlayerUserId: string) =>
      matches.assignSubstitute({
        ...referenceTo(match),
        replacedPlayerId: match.teamA.player1Id!,
        replacedPlayerName: match.teamA.player1Name,
        replacedPlayerUserId,
        substitutePlayerId: cardIdOf('eva'),
        substitutePlayerName: 'Eva Couto',
        substitutePlayerUserId: 'eva',
        substituteDivisionMemberId: `${leagueId}-season-1-division-2-eva`,
        assignedByUserId: userId,
      }),
    withdrawRequest: (match: Match) =>
      matches.change(referenceTo(match), (stored) => withoutSubstituteRequest(stored, match.substitutions![0]!)),
    releaseSubstitute: (match: Match) =>
      matches.change(referenceTo(match), (stored) => withoutSubstitute(stored, match.substitutions![0]!)),
    askForDate: (match: Match) =>
      matches.requestScheduleChangeFromChat({
        ...referenceTo(match),
        ...{ scheduledDate: '2031-01-01', scheduledStartTime: '20:00' },
        ...{ requestedByName: user.name, requestedByUserId: userId },
      }),
    keepDate: (match: Match) =>
      matches.change(referenceTo(match), (stored, now) =>
        withoutScheduleRequest(stored, match.rescheduleMeta!, { name: user.name, userId }, now),
      ),
    askForSubstitute: (match: Match) =>
      steps.changeAndTell(
        step(match),
        (stored, now) =>
          withSubstituteRequest(
            stored,
            { replacedPlayerId: cardIdOf(userId), replacedPlayerName: user.name, replacedPlayerUserId: userId },
            now,
          ),
        ({ substitutions = [] }, channelId) =>
          substitutions.map((substitution) => asStep.substituteRequested(channelId, substitution)),
      ),
  };
}

/** The id of the user's card. */
export const cardIdOf = (userId: string): string => `clube-marlume__player__${userId}`;

export interface StoredMessage {
  readonly id: string;
  readonly data: Readonly<Record<string, unknown>>;
}

/** Replays the system messages of a match and checks that each one was possible after those before it. */
export function storyOf(messages: readonly StoredMessage[]) {
  const story = { status: 'scheduled', submitter: '', games: 0, approvers: [] as string[], happened: [] as string[] };
  for (const { id, data } of messages) {
    const { step, senderUserId } = mapChatMessage(id, data);
    const description = `${step?.happened} after ${story.status}`;
    switch (step?.happened) {
      case 'result_submitted':
        expect(['scheduled', 'conflict'], description).toContain(story.status);
        Object.assign(story, { status: 'submitted', submitter: step.playerUserId, approvers: [] });
        story.games = step.score![0]!.teamB;
        story.happened.push(step.playerUserId === 'ana' ? 'result' : 'otherResult');
        break;
      case 'result_approved':
        expect(story.status, description).toBe('submitted');
        story.approvers.push(senderUserId!);
        story.happened.push('acceptance');
        break;
      case 'result_rejected':
        expect(story.status, description).toBe('submitted');
        Object.assign(story, { status: 'conflict', approvers: [] });
        story.happened.push('rejection');
        break;
      case 'result_final':
        expect(story.status, description).toBe('submitted');
        story.status = 'final';
        story.happened.push('validation');
        break;
      case 'substitute_requested':
        story.happened.push('substitute');
        break;
      default:
        expect(description).toBe('chat_begun after scheduled');
    }
  }
  return story;
}

/** All messages of the project, sorted by their sequence number in the channel. */
export const storedMessages = async (): Promise<StoredMessage[]> =>
  (await hook<StoredMessage[]>('GET', 'collections/messages')).sort(
    (a, b) => Number(a.data['sequence']) - Number(b.data['sequence']),
  );

export const storedFields = async (path: string): Promise<Record<string, unknown>> =>
  (await hook<{ data: Record<string, unknown> }>('GET', `documents/${path}`)).data;
