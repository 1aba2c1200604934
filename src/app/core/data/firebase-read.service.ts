import { inject, InjectionToken } from '@angular/core';

import { isBackendConfigured } from '../connection/backend-connection';
import { chatChannelReads } from './chat/chat-channel.reads';
import { chatMessageReads } from './chat/chat-message.reads';
import { competitionReads } from './competition/competition.reads';
import { DocumentStore } from './document-store';
import { leagueReads } from './leagues/league.reads';
import { followDemoAccess, followSupportedClub, followUserAccess } from './leagues/user-access';
import { clubReads } from './clubs/club.reads';
import { firstAnswer } from './live-records';
import { mailReads } from './mails/mail.reads';
import { knownPeople, type ClubPersonKnown } from './people/known-people.rules';
import type { UserProfile } from './people/user-profile.record';
import { playerReads } from './people/player.reads';
import { userReads } from './people/user.reads';
import { forId, recordReader } from './record-reader';

function firebaseReads() {
  const reader = recordReader(inject(DocumentStore));
  const clubs = clubReads(reader);
  const players = playerReads(reader);
  const accessOf = (userId: string) => firstAnswer(followUserAccess(reader)(userId));
  return {
    /** False in demo mode: reads and writes then use a database in memory, without accounts, files and emails. */
    isConfigured: isBackendConfigured,
    ...clubs,
    ...players,
    /** The people of a club, to match names in lists and forms. `own` is the signed-in user's profile. */
    async getKnownPeople(clubId: string, own?: UserProfile): Promise<ClubPersonKnown[]> {
      const [cards, accounts] = await Promise.all([players.getClubPlayersForClub(clubId), clubs.getClubPeople(clubId)]);
      const others = [...accounts].map(([id, account]) => ({ id, ...account }));
      return knownPeople({ cards, accounts: own ? [...others, own] : others });
    },
    ...userReads(reader),
    ...mailReads(reader),
    ...leagueReads(reader),
    followUserAccess: followUserAccess(reader),
    // No page calls the next two: pages follow `followUserAccess`.
    getAccessibleClubAccounts: forId(async (userId) => [...(await accessOf(userId)).clubs]),
    getAccessibleLeagues: forId(async (userId) => [...(await accessOf(userId)).leagues]),
    followDemoAccess: followDemoAccess(reader),
    followSupportedClub: followSupportedClub(reader),
    ...competitionReads(reader),
    ...chatChannelReads(reader),
    ...chatMessageReads(reader),
  };
}

/**
 * All database reads of the app. `listen…` methods take two callbacks: one for the complete list at every change, and
 * one for the error text.
 */
export const FirebaseReadService = new InjectionToken('FirebaseReadService', {
  providedIn: 'root',
  factory: firebaseReads,
});
export type FirebaseReadService = ReturnType<typeof firebaseReads>;
