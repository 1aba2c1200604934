import { finiteNumber, text } from '../../core/data/stored-values';
import type { CoachAvailability, CoachUnavailability } from '../../core/data/training/training-coach.record';
import type { TrainingGroup } from '../../core/data/training/training-group.record';
import { uniqueId } from '../../core/tools/unique-id';
import { answerField, callServerFunction, longPatience } from '../../core/connection/server-functions';

/** `requestId` identifies a request that creates records: a retry with the same id creates no duplicates. */
interface Created {
  readonly requestId?: string;
}

interface TrainingCoachInput extends Created {
  /** Absent for a new coach. */
  readonly coachId?: string;
  readonly clubId: string;
  readonly name: string;
  readonly description: string;
  readonly availability: readonly CoachAvailability[];
  readonly photoUrl?: string;
  readonly photoStoragePath?: string;
  readonly status: 'draft' | 'active';
}

interface CoachUnavailabilityInput {
  readonly clubId: string;
  readonly coachId: string;
  /** All days off of the coach. */
  readonly unavailability: readonly CoachUnavailability[];
  /** The days that this change affects. The others stay as stored. */
  readonly dates?: readonly string[];
}

type ClassPlan = Pick<TrainingGroup, 'clubId' | 'coachId' | 'level' | 'durationMinutes' | 'capacity'>;

/** A class without its name, which the server sets. */
interface TrainingGroupInput extends Created, ClassPlan, Pick<TrainingGroup, 'weeklySlots' | 'startDate' | 'endDate'> {
  /** Absent for a new class. */
  readonly groupId?: string;
  readonly description: string;
  readonly status: 'open' | 'closed';
}

interface GroupParticipantInput {
  readonly clubId: string;
  readonly groupId: string;
  readonly userId: string;
}

const call = async (name: string, payload: object): Promise<void> => void (await callServerFunction(name, payload));

/** Server functions write all training records. Listeners then receive the changes. */
export const trainingCalls = {
  async saveCoach(coach: TrainingCoachInput): Promise<{ coachId: string }> {
    return { coachId: text(answerField(await callServerFunction('saveTrainingCoach', coach), 'coachId')) };
  },
  archiveCoach: (clubId: string, coachId: string) => call('archiveTrainingCoach', { clubId, coachId }),
  saveCoachUnavailability: (daysOff: CoachUnavailabilityInput) => call('saveTrainingCoachUnavailability', daysOff),

  saveGroup: (group: TrainingGroupInput) => call('saveTrainingGroup', group),
  /** Fills the coach's free time with classes of this plan. */
  async generateGroups(plan: ClassPlan & Created): Promise<{ createdCount: number }> {
    const answer = await callServerFunction('generateTrainingGroups', plan, longPatience);
    return { createdCount: finiteNumber(answerField(answer, 'createdCount')) };
  },
  archiveGroup: (clubId: string, groupId: string) => call('archiveTrainingGroup', { clubId, groupId }),
  addGroupParticipant: (place: GroupParticipantInput) => call('addTrainingGroupParticipant', place),
  removeGroupParticipant: (place: GroupParticipantInput) => call('removeTrainingGroupParticipant', place),

  requestJoin: (clubId: string, groupId: string) =>
    call('requestTrainingGroupJoin', { clubId, groupId, requestId: uniqueId() }),
  withdrawRequest: (clubId: string, requestId: string) => call('withdrawTrainingJoinRequest', { clubId, requestId }),
  resolveRequest: (clubId: string, requestId: string, decision: 'accepted' | 'rejected') =>
    call('resolveTrainingJoinRequest', { clubId, requestId, decision }),
};
