import type { MatchScene } from './match-scene.rules';
import { resultRequest, type ResultRequest } from './result-request.rules';
import { scheduleRequests, type ScheduleRequest } from './schedule-requests.rules';
import { substituteRequests, type SubstituteRequest } from './substitute-requests.rules';

/** What a match waits for, and from whom. */
export interface MatchRequests {
  /** What the answers go by. */
  readonly scene: MatchScene;
  readonly result?: ResultRequest;
  /** All that the channel tells, oldest first. */
  readonly schedule: readonly ScheduleRequest[];
  readonly substitutes: readonly SubstituteRequest[];
}

export const matchRequests = (scene: MatchScene): MatchRequests => ({
  scene,
  result: resultRequest(scene),
  schedule: scheduleRequests(scene),
  substitutes: substituteRequests(scene),
});
