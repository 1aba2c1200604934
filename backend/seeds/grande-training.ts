/*
 * Gives a large club its training school: five coaches, six weekly classes for each, and 40
 * requests to join. Weekdays, levels, capacities and players all follow from a running class
 * number. The requests come last, because they cycle through the finished list of classes. The
 * caller has to pass at least 180 players, since the requests start at index 140.
 */
import type { Draft } from '../documents/documents';
import { daysFrom } from './calendar';
import type { Club, Person } from './seeded-people';
import { addClass, addCoach, addJoinRequest, ruiLobo, type Coach, type TrainingClass } from './training';

const evenings = { startTime: '17:00', endTime: '22:00' };

/**
 * Each coach needs three weekdays, because the classes pick theirs with `turn % 3`.
 */
const coaches: readonly Coach[] = [
  { ...ruiLobo, weekdays: [1, 2, 3], ...evenings },
  { id: 'marta-vidal', name: 'Marta Vidal', description: 'Do básico à bandeja.', weekdays: [1, 3, 5], ...evenings },
  { id: 'ze-pedro', name: 'Zé Pedro', description: 'Treino físico e jogo de pés.', weekdays: [2, 4, 6], ...evenings },
  { id: 'ines-moura', name: 'Inês Moura', description: 'Turmas femininas e mistas.', weekdays: [1, 4, 5], ...evenings },
  { id: 'alvaro', name: 'Álvaro Quintas', description: 'Competição, níveis 1 e 2.', weekdays: [3, 5, 6], ...evenings },
];

const levels = ['all', 'beginner', 'intermediate', 'advanced'];
/**
 * "pending" stands here twice, so half of the requests are still open.
 */
const answers = ['pending', 'accepted', 'pending', 'rejected'] as const;

/** Six weekly classes for each coach, most of them nearly full, and requests to join them. */
export function addSchool(draft: Draft, club: Club, players: readonly Person[], started: Date): void {
  const classes = coaches.flatMap((coach, index) => {
    addCoach(draft, club, coach, started);
    return Array.from({ length: 6 }, (_, turn): [Coach, TrainingClass] => {
      const number = index * 6 + turn;
      // Turns 0 to 2 fill the coach's three days at 18:00 and turns 3 to 5 the same days at 20:00,
      // so no two classes of a coach start together. Only class number 2 has an end.
      const training = {
        weekday: coach.weekdays[turn % 3]!,
        startTime: turn < 3 ? '18:00' : '20:00',
        level: levels[number % levels.length]!,
        capacity: 4 + (number % 3) * 2,
        players: players.slice(number * 4, number * 4 + 2 + (number % 4)),
        ...(number === 2 && { ends: draft.now }),
      };
      addClass(draft, club, coach, training, started);
      return [coach, training];
    });
  });
  // With 30 classes, requests 30 to 39 are second ones for the first ten classes.
  for (let request = 0; request < 40; request += 1) {
    const [coach, training] = classes[request % classes.length]!;
    // Goes back half a day per request, from 1 day ago to 20.5 days ago.
    const asked = daysFrom(draft.now, -1 - request / 2);
    // Takes players 140 to 179. The classes end well before that index, so nobody asks to join
    // while already in a class.
    const player = players[140 + request]!;
    addJoinRequest(draft, club, coach, training, player, { status: answers[request % answers.length]!, asked });
  }
}
