import type { Callable } from './call';
import { clubInvites } from './clubs/club-invites';
import { clubJoining } from './clubs/club-joining';
import { clubMedia } from './clubs/club-media';
import { ownClubs } from './clubs/own-clubs';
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
    ...clubInvites,
    ...clubJoining,
    ...clubMedia,
    ...friendlyMatches,
    ...joinRequestReview,
    ...leagues,
    ...mails,
    ...ownClubs,
    ...platformClubs,
    ...platformSupport,
    ...playerGender,
    ...trainingClasses,
    ...trainingCoaches,
    ...trainingRequests,
  }),
);
