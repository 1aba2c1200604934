/*
 * Composes the lines of a match chat in the order in which they were sent. Every match gets an
 * announcement and two replies, a score adds the submitted result, and the state may add a closing
 * line. The lines carry no times, because the channel code spaces them out, and the last one
 * becomes the chat's preview.
 */
import { dateOf } from './calendar';
import type { Line } from './chats';
import type { MatchState } from './grande-matches';
import type { Person } from './seeded-people';
import { setsOf, submittedOn, type PlannedMatch } from './rounds';

const greetings = [
  'Boa tarde a todos! Confirmado?',
  'Olá! Quem leva as bolas?',
  'Até logo, pessoal 🎾',
  'Chego 5 minutos antes.',
];
const answers = ['Confirmado 👍', 'Levo eu.', 'Combinado!', 'Estou a caminho, encontrei trânsito na ponte.'];

/** The messages in the channel of a match: system messages in the app's own words, and some by players. */
export function messagesOf(match: PlannedMatch, state: MatchState, admin: Person): readonly Line[] {
  // Matches without a result have no score. The empty default lets the code below build its texts
  // anyway and then skip the result.
  const { players, score = '', round, order } = match;
  const [a, b, c, d] = players as [Person, Person, Person, Person];
  const teams = `Jogo: ${a.name} / ${b.name} vs ${c.name} / ${d.name}`;
  // Separates the sets for reading: "6-4 6-3" becomes "6-4 / 6-3".
  const result = `${teams}\nResultado: ${score.replaceAll(' ', ' / ')}`;
  const slot = `${dateOf(match.day)} · ${match.startTime} - ${match.endTime} · Campo ${match.court}`;
  // All steps of a match carry this same time, even the final or refused result.
  const about = submittedOn(match.day).toISOString();
  // Round and order pick the replies, so neighbouring matches differ: round 3, order 2 takes
  // greeting 5 % 4 = 1 and answer 11 % 4 = 3.
  const lines: Line[] = [
    [
      a,
      paragraphs(
        '💬 Chat do jogo criado',
        `${teams}\nMarcação atual: ${slot}`,
        'Usa este espaço para combinar detalhes do jogo com os jogadores envolvidos e admins.',
      ),
      'announcement',
    ],
    [c, greetings[(round + order) % greetings.length]!],
    [b, answers[(round * 3 + order) % answers.length]!],
  ];
  if (score) {
    const submitted = `${a.name} submeteu o resultado deste jogo.`;
    const next = 'O resultado foi enviado para validação do admin.';
    lines.push([
      a,
      paragraphs('✅ Resultado submetido', submitted, result, next),
      'match_result_submitted',
      { happened: 'result_submitted', about, playerName: a.name, playerUserId: a.uid, score: setsOf(score) },
    ]);
  }
  // The text says that the chat is archived, which holds because `addTalk` archives the channel in
  // this same state.
  if (state === 'played') {
    const archived = 'Este chat foi arquivado. Podes consultar o histórico, mas já não é possível enviar mensagens.';
    const step = { happened: 'result_final', about, score: setsOf(score) };
    lines.push([admin, paragraphs('🏁 Jogo finalizado', result, archived), 'match_finalized', step]);
  }
  if (state === 'conflict') {
    const note = 'Nota: O segundo set não bate certo com o que a outra equipa contou.';
    const refused = `${admin.name} recusou o resultado submetido.`;
    const next = 'Corrijam o resultado e voltem a submeter.';
    lines.push([
      admin,
      paragraphs('❌ Resultado recusado', refused, `${result}\n${note}`, next),
      'match_result_confirmed',
      { happened: 'result_rejected', about },
    ]);
  }
  // The speaker `b` is `players[1]`, the same player whom `planned` records as asking for the new
  // date.
  if (state === 'asked') lines.push([b, 'Nesse dia estou fora em trabalho. Pode ser na semana seguinte?']);
  return lines;
}

const paragraphs = (...written: readonly string[]): string => written.join('\n\n');
