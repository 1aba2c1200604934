import type { Draft } from '../documents/documents';
import { dateOf, daysFrom } from './calendar';
import { emailOf, type Club, type Person } from './seeded-people';

const weekdays = ['Segunda-feira', 'Terça-feira', 'Quarta-feira', 'Quinta-feira', 'Sexta-feira', 'Sábado', 'Domingo'];

export interface Coach {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  /** Numbers of the days on which the coach gives classes. Monday is 1. */
  readonly weekdays: readonly number[];
  readonly startTime: string;
  readonly endTime: string;
}

export interface TrainingClass {
  readonly weekday: number;
  readonly startTime: string;
  readonly level: string;
  readonly capacity: number;
  readonly players: readonly Person[];
  /** The day of the last lesson, if the class ends. */
  readonly ends?: Date;
}

export const ruiLobo: Coach = {
  id: 'rui-lobo',
  name: 'Rui Lobo',
  description: 'Treinador de padel, do primeiro contacto à competição.',
  weekdays: [1],
  startTime: '18:00',
  endTime: '21:00',
};

const slug = (weekday: number): string =>
  weekdays[weekday - 1]!.split('-')[0]!.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '');

const keptOf = (club: Club, started: Date) => ({
  clubId: club.id,
  createdAt: started.toISOString(),
  createdByUserId: club.owner.uid,
  updatedAt: daysFrom(started, 1).toISOString(),
  updatedByUserId: club.owner.uid,
});

const coachIdOf = (club: Club, coach: Coach): string => `${club.id}-${coach.id}`;

export const classIdOf = (club: Club, coach: Coach, { weekday, startTime }: TrainingClass): string =>
  `${coachIdOf(club, coach)}-${slug(weekday)}-${startTime.replace(':', '')}`;

export function addCoach(draft: Draft, club: Club, coach: Coach, started: Date): void {
  const { name, description, startTime, endTime } = coach;
  const id = coachIdOf(club, coach);
  draft.set(`trainingCoaches/${id}`, {
    ...keptOf(club, started),
    id,
    name,
    description,
    availability: coach.weekdays.map((weekday) => ({ id: slug(weekday), weekday, startTime, endTime })),
    unavailability: [],
    status: 'active',
  });
}

/** A weekly class of one hour, with the enrollments of its players. */
export function addClass(draft: Draft, club: Club, coach: Coach, training: TrainingClass, started: Date): void {
  const { weekday, startTime, level, capacity, players, ends } = training;
  const coachId = coachIdOf(club, coach);
  const groupId = classIdOf(club, coach, training);
  draft.set(`trainingGroups/${groupId}`, {
    ...keptOf(club, started),
    id: groupId,
    coachId,
    coachName: coach.name,
    name: `${weekdays[weekday - 1]} · ${startTime}`,
    description: '',
    level,
    courtName: '',
    durationMinutes: 60,
    capacity,
    acceptedCount: players.length,
    participantUserIds: players.map(({ uid }) => uid),
    participants: players.map(({ uid, name }) => ({ userId: uid, displayName: name })),
    weeklySlots: [{ id: groupId.slice(coachId.length + 1), weekday, startTime }],
    startDate: dateOf(started),
    ...(ends && { endDate: dateOf(ends) }),
    status: players.length < capacity ? 'open' : 'full',
  });
  for (const { uid } of players) {
    draft.set(`trainingEnrollments/${groupId}__${uid}`, {
      id: `${groupId}__${uid}`,
      clubId: club.id,
      coachId,
      groupId,
      userId: uid,
      status: 'active',
      joinedAt: started.toISOString(),
      updatedAt: started.toISOString(),
    });
  }
}

export function addJoinRequest(
  draft: Draft,
  club: Club,
  coach: Coach,
  training: TrainingClass,
  player: Person,
  { status, asked }: { readonly status: 'pending' | 'accepted' | 'rejected'; readonly asked: Date },
): void {
  const groupId = classIdOf(club, coach, training);
  const id = `${groupId}__${player.uid}`;
  draft.set(`clubAccounts/${club.id}/trainingJoinRequests/${id}`, {
    id,
    clubId: club.id,
    groupId,
    coachId: coachIdOf(club, coach),
    userId: player.uid,
    displayName: player.name,
    email: emailOf(player),
    status,
    requestedAt: asked.toISOString(),
    requestCount: 1,
    ...(status !== 'pending' && { resolvedAt: asked.toISOString(), resolvedByUserId: club.owner.uid }),
    updatedAt: asked.toISOString(),
  });
}
