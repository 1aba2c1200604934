import type { MatchScene } from './match-scene.rules';
import { resultRequest, type ResultRequest } from './result-request.rules';
import { scheduleRequests, type ScheduleRequest } from './schedule-requests.rules';
import { substituteRequests, type SubstituteRequest } from './substitute-requests.rules';

/** The open requests of a match: to accept a result or another date, and to choose substitutes. */
export interface MatchRequests {
  /** The data from which the requests are derived. */
  readonly scene: MatchScene;
  readonly result?: ResultRequest;
  /** All requests in the channel, oldest first. */
  readonly schedule: readonly ScheduleRequest[];
  readonly substitutes: readonly SubstituteRequest[];
}

export const matchRequests = (scene: MatchScene): MatchRequests => ({
  scene,
  result: resultRequest(scene),
  schedule: scheduleRequests(scene),
  substitutes: substituteRequests(scene),
});
