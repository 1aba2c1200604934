import type { DocumentReader, Draft, StoredDocument } from '../../documents/documents';
import { text, type Fields } from '../../documents/values';
import { refuse } from '../../errors';
import type { Call, Callable } from '../call';
import { createdId } from '../created-ids';
import {
  invalid,
  isDate,
  onlyEdited,
  optionalId,
  requireId,
  requireInteger,
  requireOneOf,
  textOf,
  type Payload,
} from '../payload';
import { requirePermission } from '../permissions';
import { changedBy, requireCoach } from './training-coaches';
import { playersIn } from './training-enrollments';
import {
  fitsIn,
  freeSlots,
  nameOfSlot,
  readWeeklySlots,
  storedSlots,
  todayInClub,
  type Period,
} from './training-times';

interface ClassPlan {
  readonly clubId: string;
  readonly coachId: string;
  readonly level: 'all' | 'beginner' | 'intermediate' | 'advanced';
  readonly durationMinutes: number;
  readonly capacity: number;
  readonly requestId?: string;
}

/** A class without its name, which the server sets. */
interface ClassInput extends ClassPlan {
  /** Absent for a new class. */
  readonly groupId?: string;
  readonly weeklySlots: readonly { readonly id?: string; readonly weekday: number; readonly startTime: string }[];
  readonly startDate: string;
  readonly endDate?: string;
  readonly description: string;
  readonly status: 'open' | 'closed';
  /** The fields that this change affects. The others stay as stored. */
  readonly edited?: readonly string[];
}

export const trainingClasses = {
  saveTrainingGroup(call: Call<ClassInput>) {
    const { data } = call;
    const clubId = requireId(data, 'clubId');
    const groupId = optionalId(data, 'groupId');
    const coachId = optionalId(data, 'coachId');
    if (!coachId) throw invalid('coachMissing');
    const plan = readPlan(data);
    const dates = readDates(data);
    const weeklySlots = readWeeklySlots(data);
    const description = textOf(data, 'description');
    if (description.length > 800) throw invalid('classDescription');
    const status = requireOneOf(['open', 'closed'], data['status'], 'classStatus');

    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const id = groupId || createdId(call, draft);
      const stored = groupId || draft.get(`trainingGroups/${id}`) ? requireGroup(draft, clubId, id) : undefined;
      const sent = { ...plan, endDate: '', ...dates, coachId, description, weeklySlots, status };
      const before = stored?.fields ?? newClass(draft, uid);
      const { endDate, ...group }: Fields = { ...sent, endDate: '', ...before, ...onlyEdited(data, sent) };
      // A class can keep an archived coach until it gets another one.
      const archivedToo = before['coachId'] === group['coachId'];
      const coach = requireCoach(draft, clubId, text(group['coachId']), { archivedToo });
      const availability = storedSlots<Period>(coach.fields['availability']);
      const slots = storedSlots(group['weeklySlots']);
      // After a change of the coach's hours, admins must still be able to close the class.
      const isSameTime = archivedToo && before['durationMinutes'] === group['durationMinutes'];
      const ownSlots = new Set(isSameTime ? storedSlots(before['weeklySlots']).map(nameOfSlot) : []);
      for (const slot of slots) {
        if (ownSlots.has(nameOfSlot(slot)) || fitsIn(availability, slot, Number(group['durationMinutes']))) continue;
        throw invalid('slotOutside', nameOfSlot(slot));
      }
      const players = playersIn(group).length;
      const capacity = Number(group['capacity']);
      if (players > capacity) throw invalid('capacityBelow', String(players));
      draft.set(`trainingGroups/${id}`, {
        ...group,
        ...(endDate && { endDate }),
        ...ofCoach(coach),
        id,
        name: nameOfSlot(slots[0]!),
        status: group['status'] === 'closed' ? 'closed' : players === capacity ? 'full' : 'open',
        ...changedBy(draft, uid),
      });
    });
  },

  /** Fills the coach's free time with classes. */
  generateTrainingGroups(call: Call<ClassPlan & { readonly today?: string }>) {
    const { data } = call;
    const clubId = requireId(data, 'clubId');
    const coachId = optionalId(data, 'coachId');
    if (!coachId) throw invalid('coachMissing');
    const plan = readPlan(data);
    return call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const coach = requireCoach(draft, clubId, coachId);
      const startDate = todayInClub(draft.now, textOf(data, 'today'));
      const requestId = createdId(call, draft);
      const classes = draft.find('trainingGroups', { coachId });
      const createdBefore = classes.filter(({ id }) => id.startsWith(`${requestId}-`)).length;
      if (createdBefore > 0) return { createdCount: createdBefore };
      const running = classes.map(({ fields }) => fields).filter((group) => isRunning(group, startDate));
      const slots = freeSlots(storedSlots<Period>(coach.fields['availability']), running, plan.durationMinutes);
      if (slots.length === 0) {
        throw refuse('failed-precondition', 'noFreePeriod');
      }
      for (const [index, slot] of slots.entries()) {
        const id = `${requestId}-${index + 1}`;
        draft.set(`trainingGroups/${id}`, {
          ...newClass(draft, uid),
          ...plan,
          ...ofCoach(coach),
          id,
          name: nameOfSlot(slot),
          description: '',
          weeklySlots: [slot],
          startDate,
          status: 'open',
          ...changedBy(draft, uid),
        });
      }
      return { createdCount: slots.length };
    });
  },

  archiveTrainingGroup(call: Call<{ clubId: string; groupId: string }>) {
    const clubId = requireId(call.data, 'clubId');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const { path, id, fields } = requireGroup(draft, clubId, requireId(call.data, 'groupId'), { archivedToo: true });
      if (fields['status'] === 'archived') return;
      draft.update(path, { status: 'archived', ...changedBy(draft, uid) });
      const now = draft.now.toISOString();
      for (const place of draft.find('trainingEnrollments', { groupId: id })) {
        draft.update(place.path, { status: 'cancelled', updatedAt: now });
      }
      // The class is gone: reject its pending join requests.
      const waiting = { groupId: id, status: 'pending' };
      for (const { path } of draft.find(`clubAccounts/${clubId}/trainingJoinRequests`, waiting)) {
        draft.update(path, { status: 'rejected', resolvedAt: now, resolvedByUserId: uid, updatedAt: now });
      }
    });
  },
} satisfies Readonly<Record<string, Callable>>;

function readPlan(data: Payload) {
  const levels = ['all', 'beginner', 'intermediate', 'advanced'];
  return {
    level: requireOneOf(levels, data['level'], 'classLevel'),
    durationMinutes: requireInteger(data['durationMinutes'], 30, 240, 'classDuration'),
    capacity: requireInteger(data['capacity'], 1, 30, 'classCapacity'),
  };
}

function readDates(data: Payload): Fields {
  const startDate = textOf(data, 'startDate');
  const endDate = textOf(data, 'endDate');
  if (!isDate(startDate)) throw invalid('classStart');
  if (!endDate) return { startDate };
  if (!isDate(endDate)) throw invalid('classEnd');
  if (endDate < startDate) throw invalid('classEndsFirst');
  return { startDate, endDate };
}

const newClass = ({ now }: Draft, uid: string): Fields => ({
  courtName: '',
  acceptedCount: 0,
  participantUserIds: [],
  participants: [],
  createdAt: now.toISOString(),
  createdByUserId: uid,
});

const ofCoach = ({ id, fields }: StoredDocument) => ({
  clubId: text(fields['clubId']),
  coachId: id,
  coachName: text(fields['name']),
});

const isRunning = ({ status, endDate }: Fields, today: string): boolean =>
  status !== 'closed' && status !== 'archived' && (text(endDate) === '' || text(endDate) >= today);

export function requireGroup(
  reader: DocumentReader,
  clubId: string,
  groupId: string,
  { archivedToo = false } = {},
): StoredDocument {
  const group = reader.get(`trainingGroups/${groupId}`);
  if (group?.fields['clubId'] !== clubId || (group.fields['status'] === 'archived' && !archivedToo)) {
    throw refuse('not-found', 'classGone');
  }
  return group;
}
