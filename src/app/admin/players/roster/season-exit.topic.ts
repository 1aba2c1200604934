import { computed, inject, signal } from '@angular/core';

import type { DivisionMember, RosterExitDestination } from '../../../core/data/competition/division-member.record';
import { judgeFailure } from '../../../core/connection/failure.rules';
import { listedName, toldApart } from '../../../core/names/alike-names.rules';
import {
  buildPlayerPoolId,
  getLeagueIdFromDivisionId,
  getSeasonIdFromDivisionId,
} from '../../../core/names/competition-id.rules';
import { uniqueById } from '../../../core/tools/lists';
import { whereabouts } from '../../../core/tools/whereabouts';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { failureWords, type PlayersHost } from '../players-host';
import { missingResultsWarning } from './missing-results';
import { rosterTexts } from './roster.texts';
import { seasonExitTexts } from './season-exit.texts';

interface SeasonExit {
  readonly member: DivisionMember;
  /** Whether the player becomes a substitute or inactive. Chosen before the dialog opens. */
  readonly destination: RosterExitDestination;
}

export type SeasonExitTopic = ReturnType<typeof seasonExitTopic>;

/** Removes a player from a locked roster. Another player takes the place, or a "Sub" keeps it. */
export function seasonExitTopic({ labels, rights, language, isSaving, setError, allows, save }: PlayersHost) {
  const rosters = inject(SeasonRosterService);
  const memberships = inject(DivisionMembershipService);
  const leagueData = inject(LeagueDataSyncService);
  const texts = computed(() => seasonExitTexts[language()]);
  const words = failureWords(() => rosterTexts[language()].moveFailed);

  /** The open exit, followed by those in other leagues. */
  const exits = signal<readonly SeasonExit[]>([]);
  const exit = computed(() => exits()[0]);
  const reason = signal('');
  const replacement = signal<DivisionMember | undefined>(undefined);
  const annulsPoints = signal(false);
  const analysis = computed(() => {
    const member = exit()?.member;
    return member && rosters.analyzeMember(member);
  });
  const withoutResult = computed(() => {
    const [member, found] = [exit()?.member, analysis()];
    return member && found && missingResultsWarning(language(), member, found);
  });
  const eligible = computed(() => {
    const member = exit()?.member;
    return member && analysis()?.canDirectReplace ? rosters.getEligibleDirectReplacements(member) : [];
  });
  /**
   * The players who can take the place. The chosen one stays in the list even if another admin has moved them. Saving
   * then shows an error that explains the move.
   */
  const candidates = computed(() => {
    const chosen = replacement();
    return chosen ? uniqueById([...eligible(), chosen]) : eligible();
  });

  const candidateNames = computed(() =>
    toldApart(candidates().map((member) => ({ ...listedName(member), email: member.email }))),
  );

  function show(wanted: readonly SeasonExit[]): void {
    exits.set(wanted);
    reason.set('');
    replacement.set(undefined);
    annulsPoints.set(false);
  }

  async function confirmSeasonExit(): Promise<void> {
    const leaving = exit();
    if (!leaving || isSaving() || !allows(rights.canMovePlayers())) return;
    const { member, destination } = leaving;
    const chosen = replacement();
    const hasLeft = await save(async () => {
      if (chosen) {
        await rosters.directReplacePlayer(member, chosen, destination, reason()).catch((failure) => {
          // Another admin has changed the player. For other errors, the choice stays for a retry.
          if (judgeFailure(failure).sentence) replacement.set(undefined);
          throw failure;
        });
        return texts().replaced(member.displayName, chosen.displayName);
      }
      const done = await rosters.withdrawPlayer(member, destination, reason(), annulsPoints());
      return texts().withdrawn(member.displayName, done.requestsCreated, done.requestFailures);
    }, words);
    if (hasLeft) show(exits().slice(1));
  }

  /** Opens an exit for each of these places, one after the other. Loads the leagues that aren't selected. */
  async function openSeasonExits(members: readonly DivisionMember[], destination: RosterExitDestination) {
    const isHere = whereabouts();
    try {
      for (const { divisionId } of members) {
        await leagueData.ensureActiveSeasonOverviewFresh(getLeagueIdFromDivisionId(divisionId));
        await memberships.refreshDivisionMembers(buildPlayerPoolId(getSeasonIdFromDivisionId(divisionId)));
      }
    } catch (failure) {
      return setError(words(failure));
    }
    if (isHere()) show(members.map((member) => ({ member, destination })));
  }

  return {
    texts,
    isSaving,
    exit,
    analysis,
    withoutResult,
    candidates,
    candidateNames,
    reason,
    replacement: replacement.asReadonly(),
    chooseReplacement: (memberId: string): void => replacement.set(candidates().find(({ id }) => id === memberId)),
    annulsPoints,
    cancelLabel: computed(() => labels().getPlayerDirectoryCancelLabel),
    openSeasonExitModal: (member: DivisionMember, destination: RosterExitDestination): void => {
      if (!member.seasonPlaceholder) show([{ member, destination }]);
    },
    openSeasonExits,
    closeSeasonExitModal: (): void => {
      if (!isSaving()) show(exits().slice(1));
    },
    confirmSeasonExit,
  };
}
