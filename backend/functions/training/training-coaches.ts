import type { DocumentReader, Draft, StoredDocument } from '../../documents/documents';
import { maps, text, type Fields } from '../../documents/values';
import { refuse } from '../../errors';
import type { Call, Callable } from '../call';
import { createdId } from '../created-ids';
import {
  invalid,
  isDate,
  isPayload,
  isStoredIn,
  onlyEdited,
  optionalId,
  requireId,
  requireList,
  requireOneOf,
  requireText,
  textOf,
} from '../payload';
import { requireCaller, requirePermission } from '../permissions';
import { readAvailability } from './training-times';

interface CoachInput {
  readonly clubId: string;
  /** Absent for a new coach. */
  readonly coachId?: string;
  readonly name: string;
  readonly description: string;
  readonly availability: readonly {
    readonly id?: string;
    readonly weekday: number;
    readonly startTime: string;
    readonly endTime: string;
  }[];
  readonly photoUrl?: string;
  readonly photoStoragePath?: string;
  readonly status: 'draft' | 'active';
  readonly requestId?: string;
  /** The fields that this change affects. The others stay as stored. */
  readonly edited?: readonly string[];
}

interface DaysOff {
  readonly clubId: string;
  readonly coachId: string;
  /** All days off of the coach. */
  readonly unavailability: readonly { readonly date: string; readonly kind: 'unavailable' | 'vacation' }[];
  /** The days that this change affects. The others stay as stored. */
  readonly dates?: readonly string[];
}

export const trainingCoaches = {
  saveTrainingCoach(call: Call<CoachInput>) {
    const { data } = call;
    const clubId = requireId(data, 'clubId');
    const coachId = optionalId(data, 'coachId');
    const description = textOf(data, 'description');
    if (description.length > 1200) throw invalid('coachDescription');
    const photoStoragePath = textOf(data, 'photoStoragePath');
    const photoUrl = textOf(data, 'photoUrl');
    const isOwn = isStoredIn(`club-training/${clubId}`, photoStoragePath, photoUrl, requireCaller(call));
    if (photoUrl && !isOwn) throw invalid('photo');

    return call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const id = coachId || createdId(call, draft);
      const path = `trainingCoaches/${id}`;
      const stored = coachId || draft.get(path) ? requireCoach(draft, clubId, id).fields : undefined;
      const sent = {
        name: requireText(data, 'name', 'coachName', { longest: 120 }),
        description,
        availability: readAvailability(data),
        ...(photoUrl && { photoUrl, photoStoragePath }),
      };
      const coach: Fields = { ...sent, ...stored, ...onlyEdited(data, sent) };
      draft.set(path, {
        unavailability: [],
        createdAt: draft.now.toISOString(),
        createdByUserId: uid,
        ...coach,
        id,
        clubId,
        status: requireOneOf(['draft', 'active'], data['status'], 'coachStatus'),
        ...changedBy(draft, uid),
      });
      for (const group of draft.find('trainingGroups', { coachId: id })) {
        const coachName = text(coach['name']);
        if (group.fields['coachName'] !== coachName) draft.update(group.path, { coachName });
      }
      return { coachId: id };
    });
  },

  archiveTrainingCoach(call: Call<{ clubId: string; coachId: string }>) {
    const clubId = requireId(call.data, 'clubId');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const { path, fields } = requireCoach(draft, clubId, requireId(call.data, 'coachId'), { archivedToo: true });
      if (fields['status'] === 'archived') return;
      draft.update(path, { status: 'archived', ...changedBy(draft, uid) });
    });
  },

  saveTrainingCoachUnavailability(call: Call<DaysOff>) {
    const clubId = requireId(call.data, 'clubId');
    const days = requireList(call.data, 'unavailability').map((item) => {
      const date = isPayload(item) ? textOf(item, 'date') : '';
      if (!isPayload(item) || !isDate(date)) throw invalid('dayOff');
      return { date, kind: requireOneOf(['unavailable', 'vacation'], item['kind'], 'dayOffReason') };
    });
    const chosen = call.data['dates'] === undefined ? undefined : requireList(call.data, 'dates');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const { path, fields } = requireCoach(draft, clubId, requireId(call.data, 'coachId'));
      // With `dates`, change only these days: another admin may have edited others in the meantime.
      const others = chosen ? daysOffIn(fields).filter(({ date }) => !chosen.includes(date)) : [];
      const marked = chosen ? days.filter(({ date }) => chosen.includes(date)) : days;
      const unavailability = [...others, ...marked].sort((a, b) => a.date.localeCompare(b.date));
      draft.update(path, { unavailability, ...changedBy(draft, uid) });
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const daysOffIn = ({ unavailability }: Fields) =>
  maps(unavailability).map((day) => ({ ...day, date: text(day['date']) }));

export const changedBy = ({ now }: Draft, uid: string) => ({ updatedAt: now.toISOString(), updatedByUserId: uid });

export function requireCoach(
  reader: DocumentReader,
  clubId: string,
  coachId: string,
  { archivedToo = false } = {},
): StoredDocument {
  const coach = reader.get(`trainingCoaches/${coachId}`);
  if (coach?.fields['clubId'] !== clubId || (coach.fields['status'] === 'archived' && !archivedToo)) {
    throw refuse('not-found', 'coachGone');
  }
  return coach;
}
