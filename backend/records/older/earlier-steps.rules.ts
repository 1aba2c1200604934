import type { MatchSetScore } from '../../../src/app/core/data/matches/match.record';
import type { ChatSystemMessageKind } from '../../../src/app/core/data/chat/chat-message-kind';
import type { ToldStep } from '../../../src/app/core/data/chat/told-step.record';

/** A line with the name of a player, which can follow an emoji, and then one of these phrases. */
const player = (...phrases: readonly string[]): RegExp =>
  new RegExp(
    `^[^\\p{L}\\p{N}\\n]*(?:(?<playerName>[\\p{L}\\p{N}].*?) )?(?:${phrases.join('|')})(?![\\p{L}\\p{N}])`,
    'imu',
  );

const resultRejected = /resultado recusado|resultado rejeitado|resultado rechazado|result rejected/i;

/**
 * What older messages say about each step. The groups are fields of the step. The first match counts: the English text
 * for "all players accepted" also contains the phrase for one player. Some messages have no accents.
 */
const steps: Partial<Record<ChatSystemMessageKind, Partial<Record<ToldStep['happened'], RegExp>>>> = {
  match_result_submitted: {
    result_submitted: player('submeteu o resultado', 'envió el resultado', 'submitted the result'),
  },
  match_result_confirmed: {
    result_approved_by_all:
      /todos os jogadores aceitaram o resultado|todos los jugadores aceptaron el resultado|all players accepted the result/i,
    result_approved: player(
      'aceitou o resultado submetido',
      'concordou com o resultado submetido',
      'acept[oó] el resultado enviado',
      'accepted the submitted result',
      'agreed with the submitted result',
    ),
    result_final: /resultado final validado|resultado oficial validado|final result validated/i,
    result_rejected: resultRejected,
  },
  match_finalized: { result_final: /^/ },
  announcement: {
    result_rejected: resultRejected,
    result_final: /resultado final oficial|jogo finalizado|match finalized/i,
  },
  reschedule_requested: {
    schedule_requested: player('pediu alteração', 'pidió cambiar', 'requested a schedule change'),
  },
  match_rescheduled: {
    schedule_approved_by_all:
      /todos os jogadores aceitaram a altera[cç][aã]o|todos los jugadores aceptaron el cambio|all players accepted the schedule change/i,
    schedule_approved: player(
      'aceitou a altera[cç][aã]o de calend[aá]rio',
      'acept[oó] el cambio de calendario',
      'accepted the schedule change',
    ),
    schedule_set:
      /administrador da liga confirmou a altera[cç][aã]o|administrador de la liga confirm[oó] el cambio|league administrator confirmed the schedule change/i,
  },
  reschedule_rejected: { schedule_rejected: /^/ },
  // The title "Substitute requested" has no name.
  substitute_requested: { substitute_requested: player('pediu', 'pidi[oó]', 'requested(?= )') },
  substitute_assigned: {
    substitute_assigned:
      /(?:adicionou|añadió|added) (?<substituteName>.+?) (?:como substituto de|como suplente de|as substitute for) (?<playerName>.+?)\.?$/imu,
  },
};

const technicalSlot =
  /(?:dados técnicos|datos técnicos|technical slot):\s*(?<date>\d{4}-\d{2}-\d{2})\s*(?:·|-|às|a las|at)?\s*(?<startTime>\d{2}:\d{2})(?:\s*[-–]\s*(?<endTime>\d{2}:\d{2}))?/iu;

/** Finds the step of a match in the text of an older message. New messages store the step, so need no phrases here. */
export function stepInText(kind: ChatSystemMessageKind | undefined, text: string): ToldStep | undefined {
  const known = Object.entries((kind && steps[kind]) ?? {}) as [ToldStep['happened'], RegExp][];
  // A message of a kind with a single step counts even if its text doesn't match.
  const found = known.find(([, said]) => said.test(text)) ?? (known.length === 1 ? known[0] : undefined);
  if (!found) return undefined;
  const [happened, said] = found;
  return {
    happened,
    ...said.exec(text)?.groups,
    ...(happened === 'result_submitted' && { score: scoreIn(text) }),
    ...(happened === 'schedule_requested' && technicalSlot.exec(text)?.groups),
  };
}

/** The sets in the result line; undefined if the line or its sets are missing. */
function scoreIn(text: string): MatchSetScore[] | undefined {
  const result = /^ *result(?:ado)?:.*/im.exec(text)?.[0] ?? '';
  const sets = [...result.matchAll(/(\d+)\s*[-–]\s*(\d+)/g)];
  return sets.length > 0 ? sets.map(([, a, b]) => ({ teamA: Number(a), teamB: Number(b) })) : undefined;
}
