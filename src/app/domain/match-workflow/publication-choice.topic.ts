import { computed, inject, linkedSignal, signal, type Signal } from '@angular/core';

import { isKnown } from '../../core/data/live-records';
import { uniqueId } from '../../core/tools/unique-id';
import { ChatService } from '../chat/chat.service';
import { MatchChatPublicationService, type PublicationChannelOption } from './match-chat-publication.service';

export const noEligibleChannel = 'Ativa “Publicar jogos e resultados” nos Detalhes de pelo menos um canal.';

type Options = readonly PublicationChannelOption[];
type Preselection = (options: Options, divisionId?: string) => Options;

/** Selects one channel: the general one, or else that of the match's division, or else the first. */
const mostGeneral: Preselection = (options, divisionId) =>
  [
    options.find(({ type }) => type === 'global') ??
      options.find((option) => divisionId && option.divisionId === divisionId) ??
      options[0],
  ].filter((option) => option !== undefined);

/** Selects the general channel and those of all divisions, or else the first. */
export const wholeLeague: Preselection = (options) => {
  const ofLeague = options.filter(({ type }) => type !== 'custom');
  return ofLeague.length > 0 ? ofLeague : options.slice(0, 1);
};

interface Choice {
  readonly id: string;
  readonly options: Options | undefined;
}

/**
 * Selects channels in which to publish a match. `preselected` are selected until the user chooses. Until the league's
 * channels are loaded, the options are undefined.
 */
export function publicationChoiceTopic(leagueId: Signal<string>, preselected = mostGeneral) {
  const chat = inject(ChatService);
  const publications = inject(MatchChatPublicationService);
  const id = signal('');
  const division = signal<string | undefined>(undefined);

  const options = computed((): Options | undefined => {
    const league = leagueId();
    if (!league) return [];
    return isKnown(chat.answerChannelsForLeague(league)) ? publications.getEligibleChannels(league) : undefined;
  });
  const chosen = linkedSignal<Choice, ReadonlySet<string>>({
    source: () => ({ id: id(), options: options() }),
    computation: (now, previous) => {
      const found = now.options ?? [];
      if (previous?.source.id !== now.id || !previous.source.options?.length) {
        return new Set(preselected(found, division()).map(({ id }) => id));
      }
      return new Set([...previous.value].filter((chosenId) => found.some(({ id }) => id === chosenId)));
    },
  });

  return {
    /** Identifies the publication. A second try has the same id, so that it posts nothing twice. */
    id: id.asReadonly(),
    options,
    /** The error, if the channels could not be loaded. */
    failure: computed(() => (options() ? null : chat.getReasonForLeague(leagueId()))),
    chosen: chosen.asReadonly(),
    /** Starts a new choice. Returns false if no channel allows publications. */
    begin(divisionId?: string): boolean {
      division.set(divisionId);
      id.set(uniqueId());
      const known = options();
      if (!known) void chat.refreshLeagueMessages(leagueId());
      return known?.length !== 0;
    },
    toggle(channelId: string): void {
      chosen.update((selected) => {
        const others = [...selected].filter((id) => id !== channelId);
        return new Set(selected.has(channelId) ? others : [...others, channelId]);
      });
    },
  };
}
