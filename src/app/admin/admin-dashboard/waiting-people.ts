import { computed, effect, inject, untracked, type Signal } from '@angular/core';

import { ClubJoinRequestService } from '../../core/joining/club-join-request.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { firstScreenStands } from '../../core/tools/first-screen';
import { TrainingService } from '../../domain/training/training.service';
import type { PeopleSection } from '../shared/admin-dashboard-context';
import { OpenReportsService } from '../shared/open-reports.service';

interface Surroundings {
  readonly clubId: Signal<string>;
  readonly leagueId: Signal<string>;
  readonly canAccess: (key: string) => boolean;
  readonly section: Signal<string>;
}

/**
 * How many people wait for an answer, by the section that gives it: who asks to come into the club or into a class, and
 * who has reported a message. Undefined until they have been counted; asked anew with each section.
 */
export function waitingPeople({ clubId, leagueId, canAccess, section }: Surroundings) {
  const joining = inject(ClubJoinRequestService);
  const training = inject(TrainingService);
  const reports = inject(OpenReportsService);
  const isConfigured = inject(FirebaseAuthService).isConfigured();
  const pageStands = firstScreenStands();

  // Each section says what went wrong, when somebody opens it.
  const follow = (key: PeopleSection, id: Signal<string>, ask: (id: string) => unknown): void => {
    effect(() => {
      section();
      const asked = id();
      if (asked && canAccess(key) && isConfigured && pageStands()) untracked(() => ask(asked));
    });
  };
  follow('players', clubId, (id) => joining.listClubJoinRequests(id).catch(() => undefined));
  follow('training', clubId, (id) => training.ensurePendingRequestSubscription(id));
  follow('chat', leagueId, (id) => reports.count(id).catch(() => undefined));

  return computed((): Readonly<Record<PeopleSection, number | undefined>> => {
    const askForClasses = training.getPendingRequestsForClub(clubId()).length;
    return {
      players: joining.waitingByClub().get(clubId()),
      training: training.knowsPendingRequests(clubId()) ? askForClasses : undefined,
      chat: reports.countByLeague().get(leagueId()),
    };
  });
}
