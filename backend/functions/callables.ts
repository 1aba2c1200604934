import type { Caller, World } from '../world';
import { clubAccess } from './club-access';
import { clubInvites } from './club-invites';
import { clubJoining } from './club-joining';
import { clubMedia } from './club-media';
import { friendlyMatches } from './friendly-matches';
import { joinRequestReview } from './join-requests';
import { leagues } from './leagues';
import { mails } from './mails';
import { platformClubs } from './platform-clubs';
import { platformSupport } from './platform-support';
import { playerGender } from './player-gender';
import { trainingClasses } from './training-classes';
import { trainingCoaches } from './training-coaches';
import { trainingRequests } from './training-requests';

export interface Call {
  readonly world: World;
  readonly caller: Caller | undefined;
  /** The JSON payload, not yet checked. */
  readonly data: Readonly<Record<string, unknown>>;
  /** The origin of the page that calls, for links in mails. */
  readonly origin: string;
}

export type Callable = (call: Call) => unknown;

/** Every function by the name under which the app calls it. */
export const callables: ReadonlyMap<string, Callable> = new Map(
  Object.entries({
    ...clubAccess,
    ...clubInvites,
    ...clubJoining,
    ...clubMedia,
    ...friendlyMatches,
    ...joinRequestReview,
    ...leagues,
    ...mails,
    ...platformClubs,
    ...platformSupport,
    ...playerGender,
    ...trainingClasses,
    ...trainingCoaches,
    ...trainingRequests,
  }),
);
