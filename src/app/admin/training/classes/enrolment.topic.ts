import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { known, liveAnswer, LoadFailure } from '../../../core/data/live-records';
import type { ClubPlayer } from '../../../core/data/people/club-player.record';
import { isFoundIn, searchKey } from '../../../core/names/text-keys';
import { cardOfClassPlayer } from '../../../core/data/training/class-player.rules';
import type { TrainingGroup, TrainingGroupParticipant } from '../../../core/data/training/training-group.record';
import { TrainingService } from '../../../domain/training/training.service';
import { disabledPeople } from '../../shared/disabled-people.rules';
import type { TrainingSectionTopic } from '../training-section.topic';

export const isFull = ({ acceptedCount, capacity, status }: TrainingGroup): boolean =>
  acceptedCount >= capacity || status === 'archived';

interface EnrolledPlayer extends TrainingGroupParticipant {
  /** Set only if another player in the class has the same name. */
  readonly email?: string;
  readonly isDisabled?: boolean;
}

const whoIs = ({ displayName, email }: Pick<EnrolledPlayer, 'displayName' | 'email'>): string =>
  email ? `${displayName} (${email})` : displayName;

export type EnrolmentTopic = ReturnType<typeof enrolmentTopic>;

/** The players of one class: adds and removes them, and archives the class. */
export function enrolmentTopic(section: TrainingSectionTopic) {
  const training = inject(TrainingService);
  const read = inject(FirebaseReadService);
  const selectedGroupDetailId = signal('');
  const pickerOpen = signal(false);
  const query = signal('');
  const playerError = signal<string | null>(null);
  const adding = oneAtATime(playerError);
  /** Incremented to repeat a failed query. */
  const tries = signal(0);
  const players = liveAnswer<readonly ClubPlayer[]>(() => {
    tries();
    const clubId = section.clubId();
    return clubId ? (...callbacks) => read.followClubPlayers([clubId], ...callbacks) : undefined;
  });
  const clubPlayers = computed(() => known(players()) ?? []);

  const selectedGroupDetail = computed(() => section.getGroup(selectedGroupDetailId()));

  const selectedGroupParticipants = computed((): EnrolledPlayer[] => {
    const group = selectedGroupDetail();
    if (!group) return [];
    const names = new Map(clubPlayers().map(({ userId, displayName }) => [userId?.trim(), displayName.trim()]));
    const ids =
      group.participantUserIds.length > 0 ? group.participantUserIds : group.participants.map((p) => p.userId);
    const disabled = disabledPeople(clubPlayers());
    const enrolled = [...new Set(ids.map((id) => id.trim()).filter(Boolean))].flatMap((userId) => {
      const named = group.participants.filter((player) => player.userId.trim() === userId && player.displayName.trim());
      const players = named.length > 0 ? named : [{ displayName: names.get(userId) || 'Jogador' }];
      return players.map((player) => ({ ...player, userId, isDisabled: disabled.has(userId) }));
    });
    const emailOf = (id: string) => clubPlayers().find(({ userId }) => userId?.trim() === id)?.email;
    return enrolled.map((player) => {
      const isNamesake = enrolled.some((other) => other !== player && other.displayName === player.displayName);
      return { ...player, email: isNamesake ? emailOf(player.userId) : undefined };
    });
  });

  const manualPlayerCandidates = computed(() => {
    const joined = selectedGroupParticipants().map((player) => {
      const ofAccount = ({ userId, accountStatus }: ClubPlayer) =>
        userId?.trim() === player.userId && accountStatus !== 'merged';
      return cardOfClassPlayer(player, clubPlayers().filter(ofAccount));
    });
    const wanted = searchKey(query());
    return clubPlayers().filter((card) => {
      const { userId, accountStatus, displayName, email } = card;
      if (!userId?.trim() || accountStatus !== 'active' || joined.includes(card)) return false;
      return isFoundIn(searchKey(`${displayName} ${email ?? ''}`), wanted);
    });
  });

  function closeManualPlayerPicker(): void {
    if (adding.busy()) return;
    pickerOpen.set(false);
    query.set('');
    playerError.set(null);
  }

  function openManualPlayerPicker(group: TrainingGroup): void {
    if (isFull(group)) return;
    query.set('');
    playerError.set(null);
    pickerOpen.set(true);
    if (players() instanceof LoadFailure) tries.update((count) => count + 1);
  }

  function closeGroupDetails(): void {
    closeManualPlayerPicker();
    if (!pickerOpen()) selectedGroupDetailId.set('');
  }

  async function addManualPlayer(group: TrainingGroup, player: ClubPlayer): Promise<void> {
    const { clubId, id: groupId } = group;
    const userId = player.userId?.trim();
    if (!userId || adding.busy()) return;
    const texts = section.texts();
    const question = `${whoIs(player)}\n${section.nameOf(group)}`;
    if (!(await section.isSure(texts.addPlayerTitle, question, texts.addPlayer))) return;
    const add = () => training.addGroupParticipant({ clubId, groupId, userId, playerId: player.id });
    if (!(await adding.run(add, texts.playerNotAdded, player.id))) return;
    closeManualPlayerPicker();
    section.showResult({ message: section.texts().playerAdded(player.displayName) });
  }

  async function removePlayer(group: TrainingGroup, player: EnrolledPlayer): Promise<void> {
    const { userId, playerId = '', displayName } = player;
    const texts = section.texts();
    await section.confirmed(
      [texts.removePlayerTitle, texts.removePlayerBody(whoIs(player), section.nameOf(group)), texts.remove],
      () => training.removeGroupParticipant({ clubId: group.clubId, groupId: group.id, userId, playerId }),
      { done: texts.playerRemoved(displayName), failed: texts.playerNotRemoved },
    );
  }

  async function archiveGroup(group: TrainingGroup): Promise<void> {
    const { clubId, id } = group;
    const texts = section.texts();
    const enrolled = selectedGroupParticipants().map(whoIs);
    const question = [texts.archiveClassBody(section.nameOf(group))];
    if (enrolled.length > 0) question.push(texts.losePlace(enrolled));
    await section.confirmed(
      [texts.archiveClassTitle, question.join('\n')],
      async (isHere) => {
        await training.archiveGroup(clubId, id);
        if (isHere()) closeGroupDetails();
      },
      { done: texts.classArchived, failed: texts.classNotArchived },
    );
  }

  return {
    selectedGroupDetail,
    selectedGroupParticipants,
    manualPlayerPickerOpen: pickerOpen.asReadonly(),
    manualPlayerQuery: query,
    manualPlayerLoading: computed(() => players() === undefined),
    manualPlayerError: computed(
      () => playerError() || (players() instanceof LoadFailure ? section.texts().playersNotLoaded : ''),
    ),
    addingPlayerId: adding.busyWith,
    manualPlayerCandidates,
    havePlayersFailed: computed(() => players() instanceof LoadFailure),
    openGroupDetails: ({ id }: TrainingGroup): void => selectedGroupDetailId.set(id),
    closeGroupDetails,
    archiveGroup,
    openManualPlayerPicker,
    closeManualPlayerPicker,
    addManualPlayer,
    removePlayer,
  };
}
