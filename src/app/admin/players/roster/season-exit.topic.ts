import { computed, inject, signal } from '@angular/core';

import type { DivisionMember, RosterExitDestination } from '../../../core/data/competition/division-member.record';
import { listedName, toldApart } from '../../../core/names/alike-names.rules';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import { failureWords, type PlayersHost } from '../players-host';
import { rosterTexts } from './roster.texts';
import { seasonExitTexts } from './season-exit.texts';

interface SeasonExit {
  readonly member: DivisionMember;
  /** Chosen on the card of the division, before the dialog opened. */
  readonly destination: RosterExitDestination;
}

export type SeasonExitTopic = ReturnType<typeof seasonExitTopic>;

/** A player leaves a roster that is locked: somebody takes the place, or a "Sub" keeps it open. */
export function seasonExitTopic({ context, language, isSaving, allows, save }: PlayersHost, club: ClubDataTopic) {
  const rosters = inject(SeasonRosterService);
  const texts = computed(() => seasonExitTexts[language()]);

  const exit = signal<SeasonExit | undefined>(undefined);
  const reason = signal('');
  const replacementId = signal('');
  const annulsPoints = signal(false);
  const analysis = computed(() => {
    const member = exit()?.member;
    return member && rosters.analyzeMember(member);
  });
  const candidates = computed(() => {
    const member = exit()?.member;
    return member && analysis()?.canDirectReplace ? rosters.getEligibleDirectReplacements(member) : [];
  });

  const candidateNames = computed(() =>
    toldApart(candidates().map((member) => ({ ...listedName(member), email: member.email }))),
  );

  function show(wanted: SeasonExit | undefined): void {
    exit.set(wanted);
    reason.set('');
    replacementId.set('');
    annulsPoints.set(false);
  }

  async function confirmSeasonExit(): Promise<void> {
    const leaving = exit();
    if (!leaving || isSaving() || !allows(context().canMovePlayers())) return;
    const { member, destination } = leaving;
    const replacement = candidates().find(({ id }) => id === replacementId());
    const hasLeft = await save(
      async () => {
        if (replacement) {
          const done = await rosters.directReplacePlayer(member, replacement, destination, reason());
          club.putPlaces([done.withdrawnMember, done.replacementMember]);
          return texts().replaced(member.displayName, replacement.displayName);
        }
        const done = await rosters.withdrawPlayer(member, destination, reason(), annulsPoints());
        club.putPlaces([done.withdrawnMember, done.placeholderMember]);
        return texts().withdrawn(member.displayName, done.requestsCreated, done.requestFailures);
      },
      failureWords(() => rosterTexts[language()].moveFailed),
    );
    if (hasLeft) show(undefined);
  }

  return {
    texts,
    isSaving,
    exit: exit.asReadonly(),
    analysis,
    candidates,
    candidateNames,
    reason,
    replacementId,
    annulsPoints,
    cancelLabel: computed(() => context().labels.getPlayerDirectoryCancelLabel()),
    openSeasonExitModal: (member: DivisionMember, destination: RosterExitDestination): void => {
      if (!member.seasonPlaceholder) show({ member, destination });
    },
    closeSeasonExitModal: (): void => {
      if (!isSaving()) show(undefined);
    },
    confirmSeasonExit,
  };
}
