import { computed, inject, linkedSignal } from '@angular/core';

import { translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';
import {
  buildDivisionId,
  divisionNumberOf,
  getSeasonIdFromDivisionId,
  seasonBefore,
} from '../../../core/names/competition-id.rules';
import { buildInitials } from '../../../core/names/initials';
import { withoutSubstituteMark } from '../../../core/names/match-player-name.rules';
import { getDivisionChannelId } from '../../../domain/chat/channels/channel.rules';
import { ChatService } from '../../../domain/chat/chat.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { MatchService } from '../../../domain/matches/match.service';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { ChatPlayerAvatarService } from '../people/chat-player-avatar.service';
import { getChannelInfoParticipants } from './channel-labels.rules';
import type { ChannelSelectionTopic } from './channel-selection.topic';

/** More than a league has. One query finds those that the user can read. */
const mostDivisions = 30;

export function channelInfoTopic(scene: ChatSceneTopic, selection: ChannelSelectionTopic) {
  const chat = inject(ChatService);
  const matches = inject(MatchService);
  const people = inject(MatchPeopleService);
  const divisions = inject(DivisionService);
  const avatars = inject(ChatPlayerAvatarService);
  const channelInfoPanelOpen = linkedSignal({ source: selection.activeChannelId, computation: () => false });

  /** The divisions of other leagues may not be loaded. */
  const divisionNameOf = (id: string): string =>
    translateRoundAndDivisionLabels(
      divisions.getDivisionById(id)?.name ?? `Divisão ${divisionNumberOf(id) ?? ''}`.trim(),
      scene.language(),
    );

  const participants = computed(() => {
    const channel = selection.activeChannel();
    if (!channel || !channelInfoPanelOpen()) return [];
    const { type, divisionId = '', matchId = '' } = channel;
    const match = type === 'match' ? matches.getMatchById(divisionId, matchId) : undefined;
    if (match) return people.of(match);
    return getChannelInfoParticipants(channel, scene.texts(), divisionNameOf).map((person) => ({
      ...person,
      // A name alone doesn't identify a person, so it gets no picture.
      avatarUrl: person.userId && avatars.getAvatarUrl(person),
    }));
  });

  /** The ids of the last season's division channels. The user may have been in another division. */
  const lastSeasonIds = computed((): readonly string[] => {
    const { type, leagueId = '', divisionId = '' } = selection.activeChannel() ?? {};
    const season = type === 'division' ? seasonBefore(getSeasonIdFromDivisionId(divisionId)) : undefined;
    return season
      ? Array.from({ length: mostDivisions }, (_, index) =>
          getDivisionChannelId(leagueId, buildDivisionId(season, index + 1)),
        )
      : [];
  });

  return {
    channelInfoPanelOpen: channelInfoPanelOpen.asReadonly(),
    openChannelInfoPanel(): void {
      channelInfoPanelOpen.set(true);
      // Without a connection, the panel only lacks them.
      void chat.ensureChannels(lastSeasonIds()).catch(() => undefined);
    },
    lastSeasonsChannels: computed(() =>
      lastSeasonIds()
        .filter((channelId) => chat.getChannelMembership(channelId)?.canRead)
        .flatMap((channelId) => chat.getChannelById(channelId) ?? []),
    ),
    closeChannelInfoPanel: (): void => channelInfoPanelOpen.set(false),
    participants: computed(() =>
      participants().map((person) => ({ ...person, initials: buildInitials(withoutSubstituteMark(person.name)) })),
    ),
  };
}
