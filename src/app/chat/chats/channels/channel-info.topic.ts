import { computed, inject, linkedSignal } from '@angular/core';

import { buildInitials } from '../../../core/names/initials';
import { withoutSubstituteMark } from '../../../core/names/match-player-name.rules';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { MatchService } from '../../../domain/matches/match.service';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { getChannelInfoParticipants } from './channel-labels.rules';
import type { ChannelSelectionTopic } from './channel-selection.topic';

export function channelInfoTopic(scene: ChatSceneTopic, selection: ChannelSelectionTopic) {
  const matches = inject(MatchService);
  const people = inject(MatchPeopleService);
  const channelInfoPanelOpen = linkedSignal({ source: selection.activeChannelId, computation: () => false });

  const participants = computed(() => {
    const channel = selection.activeChannel();
    if (!channel || !channelInfoPanelOpen()) return [];
    const { type, divisionId = '', matchId = '' } = channel;
    const match = type === 'match' ? matches.getMatchById(divisionId, matchId) : undefined;
    if (match) return people.of(match);
    // A name alone doesn't identify a person, so there is no picture.
    return getChannelInfoParticipants(channel, scene.texts()).map((name) => ({ name, userId: '', avatarUrl: '' }));
  });

  return {
    channelInfoPanelOpen: channelInfoPanelOpen.asReadonly(),
    openChannelInfoPanel: (): void => channelInfoPanelOpen.set(true),
    closeChannelInfoPanel: (): void => channelInfoPanelOpen.set(false),
    participants: computed(() =>
      participants().map((person) => ({ ...person, initials: buildInitials(withoutSubstituteMark(person.name)) })),
    ),
  };
}
