import type { Draft } from '../documents/documents';
import { dateOf } from './calendar';
import type { Club, Person } from './people';

const monday = 1;

/** A coach with one open class, in which `player` has a place. */
export function addTraining(draft: Draft, club: Club, player: Person, started: Date): void {
  const since = started.toISOString();
  const kept = {
    clubId: club.id,
    createdAt: since,
    createdByUserId: club.owner.uid,
    updatedAt: since,
    updatedByUserId: club.owner.uid,
  };
  const coachId = `${club.id}-rui-lobo`;
  const groupId = `${coachId}-segunda-1800`;

  draft.set(`trainingCoaches/${coachId}`, {
    ...kept,
    id: coachId,
    name: 'Rui Lobo',
    description: 'Treinador de padel, do primeiro contacto à competição.',
    availability: [{ id: 'segunda', weekday: monday, startTime: '18:00', endTime: '21:00' }],
    unavailability: [],
    status: 'active',
  });
  draft.set(`trainingGroups/${groupId}`, {
    ...kept,
    id: groupId,
    coachId,
    coachName: 'Rui Lobo',
    name: 'Segunda-feira · 18:00',
    description: '',
    level: 'all',
    courtName: '',
    durationMinutes: 60,
    capacity: 4,
    acceptedCount: 1,
    participantUserIds: [player.uid],
    participants: [{ userId: player.uid, displayName: player.name }],
    weeklySlots: [{ id: 'segunda-1800', weekday: monday, startTime: '18:00' }],
    startDate: dateOf(started),
    status: 'open',
  });
  draft.set(`trainingEnrollments/${groupId}__${player.uid}`, {
    id: `${groupId}__${player.uid}`,
    clubId: club.id,
    coachId,
    groupId,
    userId: player.uid,
    status: 'active',
    joinedAt: since,
    updatedAt: since,
  });
}
