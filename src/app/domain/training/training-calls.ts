import { finiteNumber, text } from '../../core/data/stored-values';
import { clock } from '../../core/tools/clock';
import { uniqueId } from '../../core/tools/unique-id';
import {
  answerField,
  callServerFunction,
  longPatience,
  type SentTo,
  type ServerFunctionName,
} from '../../core/connection/server-functions';

/** Calls a function whose answer the app doesn't need. */
const call = async <Name extends ServerFunctionName>(
  ...[name, ...given]: Parameters<typeof callServerFunction<Name>>
): Promise<void> => void (await callServerFunction(name, ...given));

/** Server functions write all training records. Listeners then receive the changes. */
export const trainingCalls = {
  async saveCoach(coach: SentTo<'saveTrainingCoach'>): Promise<{ coachId: string }> {
    return { coachId: text(answerField(await callServerFunction('saveTrainingCoach', coach), 'coachId')) };
  },
  archiveCoach: (clubId: string, coachId: string) => call('archiveTrainingCoach', { clubId, coachId }),
  saveCoachUnavailability: (daysOff: SentTo<'saveTrainingCoachUnavailability'>) =>
    call('saveTrainingCoachUnavailability', daysOff),

  saveGroup: (group: SentTo<'saveTrainingGroup'>) => call('saveTrainingGroup', group),
  /** Fills the coach's free time with classes of this plan. */
  async generateGroups(plan: SentTo<'generateTrainingGroups'>): Promise<{ createdCount: number }> {
    const answer = await callServerFunction('generateTrainingGroups', { ...plan, today: clock.today() }, longPatience);
    return { createdCount: finiteNumber(answerField(answer, 'createdCount')) };
  },
  archiveGroup: (clubId: string, groupId: string) => call('archiveTrainingGroup', { clubId, groupId }),
  addGroupParticipant: (place: SentTo<'addTrainingGroupParticipant'>) => call('addTrainingGroupParticipant', place),
  removeGroupParticipant: (place: SentTo<'removeTrainingGroupParticipant'>) =>
    call('removeTrainingGroupParticipant', place),

  /** `playerId` is the card, if several players share the account. */
  requestJoin: (clubId: string, groupId: string, playerId = '') =>
    call('requestTrainingGroupJoin', { clubId, groupId, playerId, requestId: uniqueId() }),
  withdrawRequest: (clubId: string, requestId: string) => call('withdrawTrainingJoinRequest', { clubId, requestId }),
  resolveRequest: (clubId: string, requestId: string, decision: 'accepted' | 'rejected') =>
    call('resolveTrainingJoinRequest', { clubId, requestId, decision }),
};
