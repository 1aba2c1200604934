import { TestBed } from '@angular/core/testing';

import { openLeague } from '../../../testing/opened-league';
import { aClubAccount } from '../../core/data/clubs/club-account.fixture';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { ClubContextService } from '../../core/selection/club-context.service';
import { DialogsService } from '../../shared/dialogs.service';
import { clubInvitesTopic } from './accounts/club-invites.topic';
import { clubDataTopic } from './club/club-data.topic';
import { bulkImportTopic } from './creation/bulk-import.topic';
import { playerCreationTopic } from './creation/player-creation.topic';
import { playerDetailTopic } from './detail/player-detail.topic';
import { directoryTopic } from './people/directory.topic';
import { playersHost } from './players-host';
import { rosterListsTopic } from './roster/roster-lists.topic';
import { rosterLockTopic } from './roster/roster-lock.topic';
import { rosterMovesTopic } from './roster/roster-moves.topic';

/** The topics of the section, for the owner of the club. The season of the default league hasn't started. */
export async function openPlayersSection(
  leagueId = 'liga-noturna',
  { isRead = true, club: opened = { id: 'clube-marlume', name: 'Clube Marlume' } } = {},
) {
  await openLeague(leagueId);
  TestBed.inject(ClubContextService).setAvailableClubs([{ ...aClubAccount(opened), currentUserRole: 'club_owner' }]);
  vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);

  const calendarWanted = vi.fn();
  const section = TestBed.runInInjectionContext(() => {
    const club = clubDataTopic();
    const host = playersHost(club);
    const directory = directoryTopic(host, club);
    const lists = rosterListsTopic(host, directory);
    const lock = rosterLockTopic(host, calendarWanted);
    const around = { host, club, directory, lists, lock };
    const moves = rosterMovesTopic({ ...around, leaveLockedRoster: () => undefined });
    return {
      ...around,
      moves,
      invites: clubInvitesTopic(host, club, directory),
      detail: playerDetailTopic({ ...around, moves }),
      creation: playerCreationTopic(around),
      bulkImport: bulkImportTopic(around),
    };
  });
  await vi.waitFor(() => expect(section.club.status()).toBe(isRead ? 'ready' : 'failed'));
  const person = (name: string) => section.directory.items().find(({ displayName }) => displayName === name)!;
  const place = (name: string): DivisionMember =>
    section.directory.currentItems().find(({ displayName }) => displayName === name)!;
  const { message, error } = section.host;
  return { ...section, person, place, message, error, calendarWanted };
}
