/*
 * Seeds a small club with two running leagues that share the same eight players, and an empty
 * second club. It writes everything through one draft in a single `world.serve` call: people and
 * clubs, then cards and leagues, rounds, channels and a training class. All dates are offsets from
 * `now`, so the season looks equally far advanced whenever it is seeded. The chat lines refer to
 * the state of the rounds and have to change with them.
 */
import type { World } from '../world';
import { daysFrom } from './calendar';
import { addDivisionChannel, addGeneralChannel } from './chats';
import { addCard, addLeague, addLeagueMember, type League } from './seeded-leagues';
import { addClub, addClubMember, addPeople, people, type Club } from './seeded-people';
import { addRound } from './rounds';
import { addClass, addCoach, ruiLobo } from './training';

const { olga, rita, ana, bruno, carla, duarte, eva, filipe, gil, helena, sofia } = people;
export const marlume: Club = { id: 'clube-marlume', name: 'Clube Marlume', owner: olga };
export const selvane: Club = { id: 'clube-selvane', name: 'Clube Selvane', owner: sofia };
const divisions = [
  [ana, bruno, carla, duarte],
  [eva, filipe, gil, helena],
];

/** A club in the middle of a season, and a second one without leagues. */
export function seedClub(world: World, now: Date): void {
  const founded = daysFrom(now, -90);
  const verao: League = {
    id: 'liga-de-verao',
    name: 'Liga de Verão',
    started: daysFrom(now, -21),
    rosterLocked: true,
    colour: '#3880ff',
    divisions,
  };
  const noturna: League = {
    id: 'liga-noturna',
    name: 'Liga Noturna',
    started: daysFrom(now, -7),
    rosterLocked: false,
    colour: '#111827',
    divisions,
  };

  world.serve((draft) => {
    addPeople(world, draft, Object.values(people), founded);
    addClub(draft, marlume, founded);
    addClub(draft, selvane, founded);

    // Each player gets one card that names both leagues, since the two leagues use the same
    // `divisions`.
    for (const player of divisions.flat()) addCard(draft, marlume, player, [verao, noturna], founded);
    addLeague(draft, marlume, verao);
    addLeague(draft, marlume, noturna);
    // A league admin needs both roles: the one in the club gives access to the dashboard.
    addClubMember(draft, marlume.id, rita, 'club_admin', founded);
    addLeagueMember(draft, verao, rita, 'league_admin');

    // The summer league started 21 days ago, so these days give it a past round, one that was due
    // yesterday and one still to come.
    const [twoWeeksAgo, yesterday, inThreeDays] = [daysFrom(now, -14), daysFrom(now, -1), daysFrom(now, 3)];
    for (const division of [1, 2]) {
      addRound(draft, verao, division, { number: 1, day: twoWeeksAgo, status: 'final', score: '6-4 6-3' }, olga);
      addRound(draft, verao, division, { number: 3, day: inThreeDays, status: 'scheduled' }, olga);
    }
    // Round 2 differs on purpose between the divisions: the first still lacks a result, the second
    // has one that was submitted but isn't final.
    addRound(draft, verao, 1, { number: 2, day: yesterday, status: 'scheduled' }, olga);
    addRound(draft, verao, 2, { number: 2, day: yesterday, status: 'submitted', score: '6-2 6-2' }, olga);

    addGeneralChannel(
      draft,
      marlume,
      [verao, noturna],
      [
        [olga, 'Bem-vindos à Liga de Verão e à Liga Noturna! Os resultados ficam no chat de cada jogo.'],
        [ana, 'Alguém quer treinar no sábado de manhã?'],
        [filipe, 'Eu quero! Falta só mais um par.'],
      ],
    );
    addDivisionChannel(draft, verao, 1, [
      [rita, 'A Jornada 2 é esta semana. Bons jogos!'],
      [bruno, 'Obrigado! Levo eu as bolas.'],
    ]);
    // Eva's line about entering yesterday's result fits the submitted round 2 of this division.
    addDivisionChannel(draft, verao, 2, [
      [rita, 'A Jornada 2 é esta semana. Bons jogos!'],
      [eva, 'Grande jogo ontem. Já pus o resultado.'],
    ]);
    // This league gets no rounds here, which is why Carla asks for the calendar.
    addDivisionChannel(draft, noturna, 1, [
      [olga, 'Esta é a vossa divisão na Liga Noturna.'],
      [carla, 'Quando sai o calendário?'],
    ]);
    addDivisionChannel(draft, noturna, 2, [
      [olga, 'Esta é a vossa divisão na Liga Noturna.'],
      [helena, 'Às quintas dava-me jeito.'],
    ]);
    addCoach(draft, marlume, ruiLobo, founded);
    // Bruno takes one of four places, which leaves room for others to join.
    const monday = { weekday: 1, startTime: '18:00', level: 'all', capacity: 4, players: [bruno] };
    addClass(draft, marlume, ruiLobo, monday, founded);
  });
}
