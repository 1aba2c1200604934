import { text } from '../documents/values';
import { leagueClubId } from './roles';
import type { Rule, Rules } from './rule';

const forMembers: Rule = { read: ({ isInClub }, { clubId }) => isInClub(text(clubId)) };

/** Friendly matches, lessons and broadcasts: server functions write all of it. */
export const activityRules: Rules = {
  friendlyMatches: { read: ({ reader, isInClub }, { leagueId }) => isInClub(leagueClubId(reader, text(leagueId))) },
  trainingCoaches: forMembers,
  trainingGroups: forMembers,
  trainingEnrollments: {
    read: ({ uid, isInClub }, { userId, clubId }) => userId === uid || isInClub(text(clubId)),
  },
  'clubAccounts/trainingJoinRequests': {
    place: ({ isInClub }, [clubId = '']) => isInClub(clubId),
    read: ({ uid, helpsRunClub }, { userId }, [clubId = '']) => userId === uid || helpsRunClub(clubId),
  },
  clubYouTubeChannels: { place: ({ isInClub }, [clubId = '']) => isInClub(clubId) },
  clubYouTubeVideos: {
    read: ({ isInClub, helpsRunClub }, { clubId, visibility }) =>
      visibility === 'published' ? isInClub(text(clubId)) : helpsRunClub(text(clubId)),
  },
};
