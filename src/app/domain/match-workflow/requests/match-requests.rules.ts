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

export function matchRequests(scene: MatchScene): MatchRequests {
  const [schedule, substitutes] = [scheduleRequests(scene), substituteRequests(scene)];
  if (!scene.isSeasonOver) return { scene, result: resultRequest(scene), schedule, substitutes };
  return {
    scene,
    schedule: schedule.map((request) => ({
      ...request,
      isOver: request.isOver || request.isOpen,
      ...{ isOpen: false, canApprove: false, canWithdraw: false },
    })),
    substitutes: substitutes.map((request) => ({
      ...request,
      isOver: request.isOver || !request.isAssigned,
      ...{ canAssign: false, isAsked: false, canWithdraw: false, canRelease: false },
    })),
  };
}
