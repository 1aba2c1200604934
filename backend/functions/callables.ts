import type { Call, Callable } from './call';
import { clubInvites } from './clubs/club-invites';
import { clubJoining } from './clubs/club-joining';
import { clubMedia } from './clubs/club-media';
import { ownClubs } from './clubs/own-clubs';
import { friendlyMatches } from './friendly-matches';
import { joinRequestReview } from './clubs/join-requests';
import { leagues } from './leagues';
import { limited, type CallLimit } from './limits';
import { mails } from './mails';
import { platformClubs } from './platform/platform-clubs';
import { platformSupport } from './platform/platform-support';
import { playerGender } from './player-gender';
import { playerLists } from './player-list';
import { trainingClasses } from './training/training-classes';
import { trainingCoaches } from './training/training-coaches';
import { trainingRequests } from './training/training-requests';

const all = {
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
  ...playerLists,
  ...trainingClasses,
  ...trainingCoaches,
  ...trainingRequests,
};

/** Limits per user for functions that notify other people or write many documents. They are far above normal use. */
export const callLimits: Readonly<Partial<Record<keyof typeof all, readonly CallLimit[]>>> = {
  // A new club may invite all of its players in one evening.
  sendClubInviteEmail: [
    { most: 1000, minutes: 60 },
    { most: 5, minutes: 60, each: 'inviteId' },
  ],
  requestClubJoin: [{ most: 30, minutes: 60 }],
  createFriendlyMatch: [
    { most: 6, minutes: 1 },
    { most: 40, minutes: 60 },
  ],
  toggleFriendlyMatchParticipation: [
    { most: 60, minutes: 60 },
    { most: 10, minutes: 60, each: 'friendlyMatchId' },
  ],
  requestTrainingGroupJoin: [
    { most: 60, minutes: 60 },
    { most: 6, minutes: 60, each: 'groupId' },
  ],
  saveTrainingCoach: [{ most: 300, minutes: 60 }],
  saveTrainingGroup: [{ most: 300, minutes: 60 }],
  generateTrainingGroups: [{ most: 30, minutes: 60 }],
  saveClubYouTubeChannel: [{ most: 30, minutes: 60 }],
  syncClubYouTubeChannel: [{ most: 30, minutes: 60 }],
  publishClubYouTubeVideos: [{ most: 100, minutes: 60 }],
  createLeague: [{ most: 30, minutes: 60 }],
  importPlayers: [{ most: 60, minutes: 60 }],
  deleteLeagueCascade: [{ most: 30, minutes: 60 }],
  resetLeagueSeason: [{ most: 30, minutes: 60 }],
};

export const callables: ReadonlyMap<string, Callable> = new Map(
  Object.entries(all).map(([name, call]: [string, Callable]) => {
    const own = callLimits[name as keyof typeof all];
    return [name, own ? limited(name, call, own) : call];
  }),
);

type Functions = typeof all;

/** The functions as the app sees them. The app imports only this type. */
export type ServerFunctions = {
  readonly [Name in keyof Functions]: Functions[Name] extends (call: Call<infer Sent>) => infer Answer
    ? { readonly sent: Sent; readonly answer: Awaited<Answer> }
    : never;
};
