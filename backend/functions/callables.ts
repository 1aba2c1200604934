import type { Callable } from './call';
import { clubAccess } from './clubs/club-access';
import { clubInvites } from './clubs/club-invites';
import { clubJoining } from './clubs/club-joining';
import { clubMedia } from './clubs/club-media';
import { friendlyMatches } from './friendly-matches';
import { joinRequestReview } from './clubs/join-requests';
import { leagues } from './leagues';
import { mails } from './mails';
import { platformClubs } from './platform/platform-clubs';
import { platformSupport } from './platform/platform-support';
import { playerGender } from './player-gender';
import { trainingClasses } from './training/training-classes';
import { trainingCoaches } from './training/training-coaches';
import { trainingRequests } from './training/training-requests';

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
