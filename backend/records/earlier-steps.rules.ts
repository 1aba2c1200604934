import { foldText } from '../../src/app/core/names/text-keys';
import type { MatchSetScore } from '../../src/app/core/data/matches/match.record';
import type { ChatSystemMessageKind } from '../../src/app/core/data/chat/chat-message-kind';
import type { ToldStep } from '../../src/app/core/data/chat/told-step.record';

/** Finds the step of a match in the text of an older message. New messages store the step, so need no phrases here. */
export function stepInText(kind: ChatSystemMessageKind | undefined, text: string): ToldStep | undefined {
  switch (kind) {
    case 'match_result_submitted':
      return { happened: 'result_submitted', playerName: nameBefore(submits, linesOf(text)), score: scoreIn(text) };
    case 'match_finalized':
      return { happened: 'result_final' };
    case 'match_result_confirmed':
    case 'announcement':
    case 'match_rescheduled':
      return stepIn(kind, text);
    case 'reschedule_requested':
      return { happened: 'schedule_requested', playerName: nameBefore(asksForDay, linesOf(text)), ...slotIn(text) };
    case 'reschedule_rejected':
      return { happened: 'schedule_rejected' };
    case 'substitute_requested':
      return { happened: 'substitute_requested', playerName: absentPlayerIn(text) };
    case 'substitute_assigned':
      return { happened: 'substitute_assigned', ...assignmentIn(text) };
    default:
      return undefined;
  }
}

type Phrases = readonly [ToldStep['happened'], ...phrases: string[]];

/** The first match counts: the English text for "all players accepted" also contains the phrase for one player. */
const phrases: Partial<Record<ChatSystemMessageKind, readonly Phrases[]>> = {
  match_result_confirmed: [
    [
      'result_approved_by_all',
      'todos os jogadores aceitaram o resultado',
      'todos los jugadores aceptaron el resultado',
      'all players accepted the result',
    ],
    [
      'result_approved',
      'aceitou o resultado submetido',
      'concordou com o resultado submetido',
      'acepto el resultado enviado',
      'accepted the submitted result',
      'agreed with the submitted result',
    ],
    ['result_final', 'resultado final validado', 'resultado oficial validado', 'final result validated'],
    ['result_rejected', 'resultado recusado', 'resultado rejeitado', 'resultado rechazado', 'result rejected'],
  ],
  announcement: [
    ['result_rejected', 'resultado recusado', 'resultado rejeitado', 'resultado rechazado', 'result rejected'],
    ['result_final', 'resultado final oficial', 'jogo finalizado', 'match finalized'],
  ],
  match_rescheduled: [
    [
      'schedule_approved_by_all',
      'todos os jogadores aceitaram a alteracao',
      'todos los jugadores aceptaron el cambio',
      'all players accepted the schedule change',
    ],
    [
      'schedule_approved',
      'aceitou a alteracao de calendario',
      'acepto el cambio de calendario',
      'accepted the schedule change',
    ],
    [
      'schedule_set',
      'administrador da liga confirmou a alteracao de calendario',
      'administrador de la liga confirmo el cambio de calendario',
      'league administrator confirmed the schedule change',
    ],
  ],
};

function stepIn(kind: ChatSystemMessageKind, text: string): ToldStep | undefined {
  const read = foldText(text);
  for (const [happened, ...said] of phrases[kind] ?? []) {
    const start = said.map((phrase) => read.indexOf(phrase)).find((found) => found >= 0);
    if (start === undefined) continue;
    // The name of the player comes before the phrase, after an emoji.
    const before = read.slice(0, start).replace(/^[^\p{L}\p{N}]+/u, '');
    return { happened, playerName: happened.endsWith('_approved') ? before.trim() || undefined : undefined };
  }
  return undefined;
}

const linesOf = (text: string): string[] =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);

// `\b` takes "ó" for the end of a word.
const wholeWords = (...words: readonly string[]): RegExp =>
  new RegExp(`(?:^|[^\\p{L}\\p{N}])(?:${words.join('|')})(?=$|[^\\p{L}\\p{N}])`, 'iu');

const submits = wholeWords('submeteu o resultado', 'envió el resultado', 'submitted the result');
const asksForDay = wholeWords('pediu alteração', 'pidió cambiar', 'requested a schedule change');
const asksForSubstitute = wholeWords('pediu', 'pidio', 'pidió', 'requested');

function nameBefore(words: RegExp, lines: readonly string[]): string | undefined {
  const line = lines.find((candidate) => words.test(candidate));
  return line?.slice(0, line.search(words)).trim() || undefined;
}

/** The name of the absent player. Skips the title: "Substitute requested" has the phrase, but no name. */
function absentPlayerIn(text: string): string | undefined {
  const lines = linesOf(text.replace(/^\s*🙋\s*/u, ''));
  return nameBefore(asksForSubstitute, lines.length > 1 ? lines.slice(1) : lines);
}

const assignments = [
  /adicionou (.+?) como substituto de (.+?)\.?$/imu,
  /añadió (.+?) como suplente de (.+?)\.?$/imu,
  /added (.+?) as substitute for (.+?)\.?$/imu,
];

function assignmentIn(text: string): Pick<ToldStep, 'substituteName' | 'playerName'> {
  const [, substituteName, playerName] = assignments.map((said) => said.exec(text)).find(Boolean) ?? [];
  return { substituteName: substituteName?.trim(), playerName: playerName?.trim() };
}

/** The sets in the result line; undefined if the line or its sets are missing. */
function scoreIn(text: string): MatchSetScore[] | undefined {
  const result = linesOf(text).find((line) => /^result(?:ado)?:/i.test(line)) ?? '';
  const sets = [...result.matchAll(/(\d+)\s*[-–]\s*(\d+)/g)];
  return sets.length > 0 ? sets.map(([, a, b]) => ({ teamA: Number(a), teamB: Number(b) })) : undefined;
}

const technicalSlot =
  /(?:dados técnicos|datos técnicos|technical slot):\s*(\d{4}-\d{2}-\d{2})\s*(?:·|-|às|a las|at)?\s*(\d{2}:\d{2})(?:\s*[-–]\s*(\d{2}:\d{2}))?/iu;

function slotIn(text: string): Pick<ToldStep, 'date' | 'startTime' | 'endTime'> {
  const [, date, startTime, endTime] = technicalSlot.exec(text) ?? [];
  return { date, startTime, endTime };
}
