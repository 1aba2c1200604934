import { inject } from '@angular/core';

import { codeOf } from '../core/connection/failure.rules';
import { beforeWrite, withPatience } from '../core/connection/patience';
import { getChatMessagePreview } from '../core/data/chat/chat-payloads';
import { speakerOf, type ChatMessage } from '../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import type { League } from '../core/data/leagues/league.record';
import type { Match } from '../core/data/matches/match.record';
import type { AppLanguage } from '../core/language/app-language';
import { translateCourtLabel } from '../core/language/competition-label.rules';
import { timeOf } from '../core/language/text-order';
import { calledNames } from '../core/names/called-names.rules';
import { getLeagueIdFromDivisionId } from '../core/names/competition-id.rules';
import {
  getMatchPlayerDisplayNames,
  peopleOnCourt,
  substitutionOf,
  withoutSubstituteMark,
} from '../core/names/match-player-name.rules';
import { playersOf, type MatchPlayer } from '../core/names/match-seats.rules';
import { LeagueContextService } from '../core/selection/league-context.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { clock } from '../core/tools/clock';
import { isCalendarDate } from '../core/tools/calendar.rules';
import { getMatchChannelId } from '../domain/chat/channels/channel.rules';
import { nextStepTexts } from '../domain/match-workflow/requests/next-step.rules';
import { submissionAmong } from '../domain/match-workflow/requests/result-request.rules';
import { injectClubEngagements } from '../domain/matches/club-engagements';
import { clashesOf, playedAtOnce } from '../domain/matches/engagements.rules';
import { isOpenToResult } from '../domain/matches/match-list.rules';
import { isPlaceTaken } from '../domain/matches/match-players.rules';
import { slotLabelOf } from '../domain/matches/match-words.rules';
import { DialogsService, type Question } from './dialogs.service';
import { matchQuestionTexts } from './match-questions.texts';

const open = { date: '', time: '' };
/**
 * How long `takeCourt` waits for its second check. The match is already stored, so the user can continue. If the check
 * ends later, its result is still shown.
 */
const secondCheckTimeoutMs = 3000;
/** How many of the latest messages are searched for an objection to a result. */
const objectionSearchLimit = 40;
/** How many messages a question quotes, because other talk can follow an objection. */
const quotedMessages = 3;

interface Clashes {
  readonly ofCourt: readonly Match[];
  readonly ofPeople: readonly Match[];
  /** The players of the match who also play in `ofPeople`. */
  readonly busy: readonly string[];
}

/**
 * Returns functions that ask for a confirmation before unusual changes of a match. A confirmed question isn't asked
 * again.
 */
export function injectMatchQuestions() {
  const dialogs = inject(DialogsService);
  const reader = inject(FirebaseReadService);
  const leagues = inject(LeagueContextService);
  const currentUser = inject(CurrentUserService).currentUser;
  const readEngagements = injectClubEngagements();
  const agreed = new Set<string>();

  async function isSure(
    { id }: Match,
    question: Question,
    key = `${id} ${question.heading} ${question.message}`,
  ): Promise<boolean> {
    if (!agreed.has(key) && (await dialogs.confirm(question))) agreed.add(key);
    return agreed.has(key);
  }

  /** Other matches at the same time that use the court or a player of `match`. */
  async function readClashes(league: League, match: Match): Promise<Clashes> {
    const { scheduledDate: day, scheduledStartTime } = match;
    if (!day || !scheduledStartTime) return { ofCourt: [], ofPeople: [], busy: [] };
    const { matchDurationMinutes } = league.structureSettings.scheduling;
    const others = (await readEngagements(league, { day })).filter((other) => other.match.id !== match.id);
    const found = clashesOf(match, others, matchDurationMinutes);
    const busy = found.ofPeople.flatMap(({ people }) => people);
    return {
      ofCourt: found.ofCourt.map((other) => other.match),
      ofPeople: found.ofPeople.map((other) => other.match),
      busy: peopleOnCourt(match).flatMap(({ id, name }) => (busy.includes(id) ? withoutSubstituteMark(name) : [])),
    };
  }

  /** The lines of the question: first the court, then the players. */
  function partsOf(league: League, { ofCourt, ofPeople, busy }: Clashes, language: AppLanguage): readonly string[] {
    const texts = matchQuestionTexts[language];
    const names = new Intl.ListFormat(language).format(busy);
    return [
      ...(ofCourt.length > 0 ? [texts.playsThere, ...linesOf(league, ofCourt, language)] : []),
      ...(ofCourt.length > 0 && ofPeople.length > 0 ? [''] : []),
      ...(ofPeople.length > 0 ? [texts.playsAlso(names, busy.length), ...linesOf(league, ofPeople, language)] : []),
    ];
  }

  /** The players and the time of each match, and its league if it is another one: the same four may play in both. */
  const linesOf = (league: League, matches: readonly Match[], language: AppLanguage): readonly string[] =>
    matches.map((match) => {
      const [a1, a2, b1, b2] = calledNames(getMatchPlayerDisplayNames(match));
      const leagueId = getLeagueIdFromDivisionId(match.divisionId);
      const other = leagueId === league.id ? undefined : leagues.availableLeagues().find(({ id }) => id === leagueId);
      const slot = [slotLabelOf(match, language, open), other?.name].filter(Boolean).join(' · ');
      return `${a1} / ${a2} vs ${b1} / ${b2}\n${slot}`;
    });

  /** Tells the user about matches that have come into conflict since the question. Returns true if there are any. */
  async function reportNewClashes(
    league: League,
    stored: Match,
    known: Clashes,
    language: AppLanguage,
  ): Promise<boolean> {
    const found = await readClashes(league, stored);
    const isNew = ({ id }: Match) => ![...known.ofCourt, ...known.ofPeople].some((match) => match.id === id);
    const newClashes = { ...found, ofCourt: found.ofCourt.filter(isNew), ofPeople: found.ofPeople.filter(isNew) };
    if (newClashes.ofCourt.length + newClashes.ofPeople.length === 0) return false;
    const texts = matchQuestionTexts[language];
    void dialogs.confirm({
      heading:
        newClashes.ofCourt.length > 0
          ? texts.savedButTaken(translateCourtLabel(stored.courtName, language))
          : texts.savedButBusy,
      message: [...partsOf(league, newClashes, language), texts.moveOne].join('\n'),
      confirm: texts.understood,
    });
    return true;
  }

  /** The last messages that other players have written in the match's chat since the result was entered. */
  async function readObjections(match: Match): Promise<ChatMessage[]> {
    const channelId = getMatchChannelId(getLeagueIdFromDivisionId(match.divisionId), match.id);
    const latest = reader.getLatestMessagesForChannel(channelId, objectionSearchLimit);
    const messages = await beforeWrite(latest).catch((error: unknown): ChatMessage[] => {
      // This admin may not read the chat.
      if (codeOf(error) === 'permission-denied') return [];
      throw error;
    });
    const submission = submissionAmong(messages, match);
    const place = messages.findIndex(({ id }) => id === submission?.id);
    const enteredAt = Date.parse(match.workflowMeta?.submittedAt ?? '');
    // The clocks of phones differ, so the order of the messages counts first.
    const later = place >= 0 ? messages.slice(place + 1) : messages.filter((one) => timeOf(one.createdAt) > enteredAt);
    const isByPlayer = ({ kind, deletedAt, senderUserId = '' }: ChatMessage) =>
      kind === 'user' &&
      !deletedAt &&
      senderUserId !== currentUser()?.id &&
      match.playerUserIds?.includes(senderUserId);
    return later.filter(isByPlayer).slice(-quotedMessages);
  }

  /** The players who get the points although a substitute was requested for them. Undefined if there are none. */
  function absenceIn(match: Match, language: AppLanguage) {
    const absent = playersOf(match).filter(({ id }) => {
      const request = substitutionOf(match, id);
      return request && !isPlaceTaken(request);
    });
    const names = new Intl.ListFormat(language).format(absent.map(({ name }) => name));
    return names ? { names, ids: absent.map(({ id }) => id), key: `${match.id} ${names}` } : undefined;
  }

  return {
    /**
     * Stores a moved match. If its court is taken or its players have another match, the user has to confirm first. Two
     * admins may move matches at the same moment, so it checks again afterwards: "shared" means that this second check
     * has found another match, and the user was told.
     */
    async takeCourt(
      league: League,
      moved: Match,
      language: AppLanguage,
      store: () => Promise<Match>,
    ): Promise<'declined' | 'stored' | 'shared'> {
      const known = await beforeWrite(readClashes(league, moved));
      const texts = matchQuestionTexts[language];
      const question = {
        heading:
          known.ofCourt.length > 0
            ? texts.courtIsTaken(translateCourtLabel(moved.courtName, language))
            : texts.playersAreBusy,
        message: partsOf(league, known, language).join('\n'),
        confirm: texts.scheduleAnyway,
        cancel: texts.cancel,
      };
      const isFree = known.ofCourt.length + known.ofPeople.length === 0;
      if (!isFree && !(await isSure(moved, question))) return 'declined';
      const stored = await store();
      const isShared = await withPatience(
        reportNewClashes(league, stored, known, language),
        secondCheckTimeoutMs,
      ).catch(() => false);
      return isShared ? 'shared' : 'stored';
    },

    /** If the substitute has another match at that time, the user has to confirm. Returns false if the user cancels. */
    async mayStandIn(league: League, match: Match, person: MatchPlayer, language: AppLanguage): Promise<boolean> {
      const { scheduledDate: day } = match;
      if (!day) return true;
      const { matchDurationMinutes } = league.structureSettings.scheduling;
      const others = playedAtOnce(match, await beforeWrite(readEngagements(league, { day })), matchDurationMinutes);
      const own = others.filter(({ people }) => people.includes(person.id)).map((other) => other.match);
      if (own.length === 0) return true;
      const texts = matchQuestionTexts[language];
      return isSure(match, {
        heading: texts.hasOwnMatch(person.name),
        message: linesOf(league, own, language).join('\n'),
        confirm: texts.chooseAnyway,
        cancel: texts.cancel,
      });
    },

    /**
     * If the match is planned for a later day, or a player still needs a substitute, the user has to confirm. `requests`
     * are those that the user can answer, with `choose`. Returns false if the user cancels or chooses.
     */
    async mayHaveResult<Request extends { readonly requesterId: string }>(
      match: Match,
      language: AppLanguage,
      requests: readonly Request[],
      choose: (request: Request) => unknown,
    ): Promise<boolean> {
      const { scheduledDate: day } = match;
      const texts = matchQuestionTexts[language];
      const absence = absenceIn(match, language);
      if (absence) {
        const { names, ids, key } = absence;
        const request = requests.find(({ requesterId }) => ids.includes(requesterId));
        const isUpToUser = ids.every((id) => requests.some(({ requesterId }) => requesterId === id));
        const question = {
          heading: texts.goOnWithout,
          message: `${texts.isNotReplaced(names, ids.length)}\n\n${isUpToUser ? texts.chooseFirst : texts.othersChoose}`,
          confirm: texts.goOn,
          cancel: request ? nextStepTexts[language].choose_substitute : texts.cancel,
          instead: request && (() => void choose(request)),
        };
        if (!(await isSure(match, question, key))) return false;
      }
      if (!day || !isCalendarDate(day) || day <= clock.today()) return true;
      return isSure(match, {
        heading: texts.isOfThisMatch,
        message: texts.playedOn(slotLabelOf(match, language, open)),
        confirm: texts.sendAnyway,
        cancel: texts.cancel,
      });
    },

    /**
     * Asks before a result becomes final: `question`, if there is one, and whether the admin has seen what a player has
     * written about the result, and who has no substitute. Returns false if the user cancels.
     */
    async mayBeFinal(match: Match, language: AppLanguage, question?: Question): Promise<boolean> {
      const texts = matchQuestionTexts[language];
      const [objections, absence] = [await readObjections(match), absenceIn(match, language)];
      const warnings = [
        ...objections.map((message) => texts.hasWritten(speakerOf(message), getChatMessagePreview(message))),
        absence &&
          !agreed.has(absence.key) &&
          `${texts.isNotReplaced(absence.names, absence.ids.length)} ${isOpenToResult(match) ? texts.chooseFirst : texts.rejectFirst}`,
      ].filter(Boolean);
      if (warnings.length === 0) return !question || isSure(match, question);
      return isSure(match, {
        heading: texts.isResultRight,
        confirm: texts.makeFinal,
        cancel: texts.cancel,
        ...question,
        message: [...warnings, question?.message ?? texts.finalStays].join('\n\n'),
      });
    },
  };
}
