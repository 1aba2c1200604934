import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { openLeague } from '../../../testing/opened-league';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { DialogsService } from '../../shared/dialogs.service';
import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { contextLabels } from '../shared/context-labels';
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
export async function openPlayersSection(leagueId = 'liga-noturna', { isRead = true } = {}) {
  await openLeague(leagueId);
  const leagues = TestBed.inject(LeagueContextService);
  const [message, error, saving] = [signal<string | null>(null), signal<string | null>(null), signal(false)];
  const may = () => true;
  const activeSeason = () => TestBed.inject(SeasonContextService).getActiveSeasonForLeague(leagueId);
  const context = signal({
    labels: contextLabels(() => 'pt-PT'),
    selectedLeague: leagues.selectedLeague,
    availableLeagues: leagues.availableLeagues,
    activeSeason,
    activeSeasonMatches: () => [],
    getPlayerCreateDivisionOptions: () =>
      TestBed.inject(DivisionService).getDivisionsForSeason(activeSeason()?.id ?? ''),
    getAdminSectionAccessDeniedMessage: () => 'Não podes.',
    canAccessAdminSection: may,
    canCreatePlayers: may,
    canImportPlayers: may,
    canEditPlayers: may,
    canMovePlayers: may,
    canManageDisabledPlayers: may,
    canPermanentlyDeletePlayers: may,
    playerMoveSavingSignal: saving,
    playerMoveSaving: saving,
    playerMoveMessageSignal: message,
    playerMoveMessage: message,
    playerMoveErrorSignal: error,
    playerMoveError: error,
  } as unknown as AdminDashboardContext);
  vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);

  const calendarWanted = vi.fn();
  const section = TestBed.runInInjectionContext(() => {
    const host = playersHost(context);
    const club = clubDataTopic();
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
  return { ...section, person, place, message, error, calendarWanted };
}
