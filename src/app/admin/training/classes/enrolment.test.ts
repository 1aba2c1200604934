import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { aClubPlayer } from '../../../core/data/people/club-player.fixture';
import type { ClubPlayer } from '../../../core/data/people/club-player.record';
import { aTrainingGroup } from '../../../core/data/training/training-group.fixture';
import type { TrainingSectionTopic } from '../training-section.topic';
import { enrolmentTopic } from './enrolment.topic';

it('marks a disabled player in a class, and offers a player who has just joined the club', () => {
  let answer: (cards: readonly ClubPlayer[]) => void = () => undefined;
  const followClubPlayers = (_: unknown, found: typeof answer) => {
    answer = found;
    return () => undefined;
  };
  TestBed.overrideProvider(FirebaseReadService, { useValue: { followClubPlayers } });
  const group = aTrainingGroup({ participantUserIds: ['ana', 'bruno'] });
  const section = { clubId: () => 'clube', getGroup: () => group } as unknown as TrainingSectionTopic;
  const enrolment = TestBed.runInInjectionContext(() => enrolmentTopic(section));
  enrolment.openGroupDetails(group);
  TestBed.tick();
  const card = (userId: string, accountStatus: ClubPlayer['accountStatus'] = 'active') =>
    aClubPlayer({ id: userId, userId, accountStatus });
  const shown = () => ({
    disabled: enrolment.selectedGroupParticipants().flatMap((player) => (player.isDisabled ? player.userId : [])),
    offered: enrolment.manualPlayerCandidates().map(({ userId }) => userId),
  });
  answer([card('ana'), card('bruno')]);
  expect(shown()).toEqual({ disabled: [], offered: [] });
  answer([card('ana'), card('bruno', 'disabled'), card('nuno')]);
  expect(shown()).toEqual({ disabled: ['bruno'], offered: ['nuno'] });
});

it('offers the second child of an account, and lists both', () => {
  const [tom, ines] = ['Tomás', 'Inês'].map((displayName) =>
    aClubPlayer({ id: displayName, userId: 'ana', displayName, accountStatus: 'active' }),
  ) as [ClubPlayer, ClubPlayer];
  const followClubPlayers = (_: unknown, found: (cards: readonly ClubPlayer[]) => void) => {
    found([tom, ines]);
    return () => undefined;
  };
  TestBed.overrideProvider(FirebaseReadService, { useValue: { followClubPlayers } });
  const enrolled = signal([{ userId: 'ana', playerId: tom.id, displayName: 'Tomás' }]);
  const group = () => aTrainingGroup({ participantUserIds: ['ana'], participants: enrolled() });
  const section = { clubId: () => 'clube', getGroup: group } as unknown as TrainingSectionTopic;
  const enrolment = TestBed.runInInjectionContext(() => enrolmentTopic(section));
  TestBed.tick();
  expect(enrolment.manualPlayerCandidates()).toEqual([ines]);
  enrolled.update((one) => [...one, { userId: 'ana', playerId: ines.id, displayName: 'Inês' }]);
  expect(enrolment.manualPlayerCandidates()).toEqual([]);
  expect(enrolment.selectedGroupParticipants().map(({ displayName }) => displayName)).toEqual(['Tomás', 'Inês']);
});
