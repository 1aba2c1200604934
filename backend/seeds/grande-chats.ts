/*
 * Fills the general channel and the division channels of a large club with generated talk, and
 * gives each reader a number of unread messages. Each `markRead` follows the call that creates its
 * channel, because it needs the chat's message count.
 */
import type { Draft } from '../documents/documents';
import {
  addDivisionChannel,
  addGeneralChannel,
  divisionChannelIdOf,
  generalChannelIdOf,
  markRead,
  type Line,
} from './chats';
import type { League } from './seeded-leagues';
import type { Club, Person } from './seeded-people';

const said = [
  'Alguém para um treino no sábado de manhã?',
  'Eu alinho!',
  'Falta um para as 19:30 de hoje.',
  'Parabéns pelo jogo de ontem 👏',
  'O Campo 3 está com a rede baixa, já avisei a receção.',
  'Obrigado!',
  'Quem ficou com a minha garrafa azul?',
  'Está no balcão.',
  'Amanhã dão chuva, mas os campos são cobertos 😅',
  'Grande jornada!',
  'Alguém tem um grip a mais?',
  'Tenho eu, levo logo à noite.',
] as const;

/**
 * Repeats exactly on each run. Steps of 5 through 12 texts use every text once per dozen, and the
 * added `index / 12` starts each dozen one text later: index 0 gives text 0, index 12 gives text
 * 1.
 */
const talkAmong = (people: readonly Person[], count: number): Line[] =>
  Array.from({ length: count }, (_, index) => [
    people[(index * 7) % people.length]!,
    said[(index * 5 + Math.floor(index / 12)) % said.length]!,
  ]);

/** The general channel, and one for each division. */
export function addBaseChannels(draft: Draft, club: Club, leagues: readonly League[], admin: Person): void {
  const allPlayers = leagues.flatMap(({ divisions }) => divisions.flat());
  addGeneralChannel(draft, club, leagues, [
    ...talkAmong(allPlayers, 4999),
    [admin, 'A próxima jornada começa depois de amanhã. Bons jogos!'],
  ]);
  // The set drops players who are in several leagues. The admin, at place 0, has read everything;
  // place 4 has 52 % 40 = 12 unread.
  markRead(draft, generalChannelIdOf(club), [...new Set([admin, ...allPlayers])], (place) => (place * 13) % 40);
  for (const league of leagues) {
    league.divisions.forEach((players, index) => {
      addDivisionChannel(draft, league, index + 1, talkAmong(players, 240 + ((index * 37) % 160)));
      markRead(draft, divisionChannelIdOf(league, index + 1), [admin, ...players], (place) => place % 5);
    });
  }
}
