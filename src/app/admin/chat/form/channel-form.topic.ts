import { computed, effect, signal, untracked, type Signal } from '@angular/core';

import type {
  ChatChannel,
  ChatChannelAccessMode,
  ChatChannelWriteMode,
} from '../../../core/data/chat/chat-channel.record';
import { LoadFailure } from '../../../core/data/live-records';
import { listedName, toldApart } from '../../../core/names/alike-names.rules';
import { initialsOf } from '../../../core/names/initials';
import { writeModeWithin } from '../../../domain/chat/channels/channel.rules';
import { keptForm } from '../../../shared/kept-form';
import { allowedPersonOf, buildAdminChatPlayerPickerItems } from '../channels/allowed-players.rules';
import {
  canConfigureChannelPosts,
  canEditAdminChatChannelMetadata,
  getAdminChatAccessModeOptions,
  getAdminChatWriteModeOptions,
} from '../channels/channel-rights.rules';
import type { LeagueRostersTopic } from '../channels/league-rosters.topic';
import {
  getAdminChatChannelLeagueNames,
  getAdminChatCreateTargetLeagueIds,
  getAdminChatEditTargetLeagueIds,
  toggledLeagues,
} from '../channels/target-leagues.rules';
import type { ChatSectionTopic } from '../chat-section.topic';
import {
  asksForDivisions,
  asksForPlayers,
  draftOf,
  emptyDraft,
  isDraftComplete,
  type ChannelDraft,
} from './channel-draft.rules';

/** The option for all leagues of the club. */
const allClubUsers = '__all_club_users__';

export type ChannelFormTopic = ReturnType<typeof channelFormTopic>;

/** The content of a channel's form: for the channel in `edited`, or for a new one. */
export function channelFormTopic(
  section: ChatSectionTopic,
  rosters: LeagueRostersTopic,
  edited: Signal<ChatChannel | undefined>,
) {
  const { texts, leagues, selectedLeague, clearAdminChatFeedback } = section;
  const form = keptForm(
    () => {
      const channel = edited();
      return channel ? draftOf(channel) : { ...emptyDraft, leagueIds: [selectedLeague()?.id ?? ''] };
    },
    () => `channel ${edited()?.id ?? `in ${selectedLeague()?.id}`}`,
  );
  const draft = form.value;
  const playerSearch = signal('');

  function change(changes: Partial<ChannelDraft>): void {
    form.edit(changes);
    clearAdminChatFeedback();
  }

  const targetLeagueIds = computed(() => {
    const channel = edited();
    return channel
      ? getAdminChatEditTargetLeagueIds(draft(), leagues(), channel.leagueId)
      : getAdminChatCreateTargetLeagueIds(draft(), leagues(), selectedLeague()?.id ?? '');
  });
  /** The league whose divisions and players the form offers. */
  const rosterLeagueId = computed(() => {
    const [first = '', ...others] = targetLeagueIds();
    return edited()?.leagueId ?? (others.length > 0 ? (selectedLeague()?.id ?? '') : first);
  });
  const divisions = computed(() => rosters.divisionsOf(rosterLeagueId()));
  const players = computed(() => rosters.playersOf(rosterLeagueId()));
  const allPlayers = computed(() => rosters.answerPlayers(rosterLeagueId()));
  /** Unambiguous names of the league's players, by the id that a channel stores. */
  const calledOf = computed(() => {
    const names = toldApart(players().map((player) => listedName(player, player.divisionName)));
    return new Map(players().map((player, index) => [allowedPersonOf(player).id, names[index]!]));
  });
  const pickerItems = computed(() => buildAdminChatPlayerPickerItems(players(), playerSearch(), draft().allowedPeople));
  /**
   * The draft to save. A new channel loses divisions of other leagues. An edited channel keeps all its divisions,
   * because some may belong to earlier seasons.
   */
  const finished = computed((): ChannelDraft => {
    const held = draft();
    if (edited()) return held;
    const offered = new Set(divisions().map(({ id }) => id));
    return { ...held, allowedDivisionIds: held.allowedDivisionIds.filter((id) => offered.has(id)) };
  });

  function loadPlayers(): void {
    const leagueId = asksForPlayers(draft()) ? rosterLeagueId() : '';
    if (leagueId) void untracked(() => rosters.loadPlayers(leagueId));
  }
  effect(loadPlayers);

  const leagueOptions = computed(() => {
    const { clubWideAccess } = draft();
    const targets = targetLeagueIds();
    const own = edited()?.leagueId;
    return [
      { id: allClubUsers, name: texts().form.everybody, selected: clubWideAccess, disabled: false },
      ...leagues().map(({ id, name }) => ({
        id,
        name,
        selected: targets.includes(id),
        disabled: clubWideAccess || id === own,
      })),
    ];
  });

  return {
    finished,
    targetLeagueIds,
    playerSearch: playerSearch.asReadonly(),
    isComplete: computed(() => isDraftComplete(finished())),

    view: computed(() => {
      const channel = edited();
      const held = finished();
      const leagueNames = channel ? getAdminChatChannelLeagueNames(channel, leagues()) : [];
      return {
        ...held,
        allowedPeople: held.allowedPeople.map((person) => ({
          ...person,
          name: calledOf().get(person.id) ?? person.name,
        })),
        metadataEditable: !channel || canEditAdminChatChannelMetadata(channel),
        postsEditable: !channel || canConfigureChannelPosts(channel),
        accessModeOptions: getAdminChatAccessModeOptions(texts()),
        writeModeOptions: getAdminChatWriteModeOptions(held.accessMode, texts()),
        writeModeDisabled: !section.permissions().canManageWritePermissions,
        leagueNames,
        leagueOptions: leagueOptions(),
        divisionOptions: asksForDivisions(held)
          ? divisions().map(({ id, name }) => ({ id, name, selected: held.allowedDivisionIds.includes(id) }))
          : undefined,
        asksForPlayers: asksForPlayers(held),
        results: pickerItems().map((player) => ({
          id: player.id,
          displayName: player.displayName,
          called: calledOf().get(allowedPersonOf(player).id),
          subtitle: [player.nickname, player.divisionName].filter(Boolean).join(' · '),
          initials: initialsOf(player.displayName, 'P'),
          userId: player.userId,
        })),
      };
    }),

    hasEdits: form.hasEdits,
    save: form.save,
    discard(): void {
      form.discard();
      playerSearch.set('');
    },

    arePlayersComing: computed(() => allPlayers() === undefined),
    whyPlayersNotLoaded: computed(() => {
      const answer = allPlayers();
      return answer instanceof LoadFailure ? answer.reason : undefined;
    }),
    loadPlayers,

    change,
    search: (text: string) => playerSearch.set(text),

    changeAccessMode: (accessMode: ChatChannelAccessMode) =>
      change({ accessMode, writeMode: writeModeWithin(accessMode, draft().writeMode) }),
    changeWriteMode: (writeMode: ChatChannelWriteMode) => change({ writeMode }),

    toggleLeague(id: string): void {
      if (id === allClubUsers) return change({ clubWideAccess: !draft().clubWideAccess });
      change({ leagueIds: toggledLeagues(targetLeagueIds(), id) });
    },

    toggleDivision(id: string): void {
      const { allowedDivisionIds: ids } = finished();
      change({ allowedDivisionIds: ids.includes(id) ? ids.filter((known) => known !== id) : [...ids, id] });
    },

    addPlayer(id: string): void {
      const player = pickerItems().find((item) => item.id === id);
      if (!player) return;
      change({ allowedPeople: [...draft().allowedPeople, allowedPersonOf(player)] });
      playerSearch.set('');
    },

    removePlayer: (id: string) => change({ allowedPeople: draft().allowedPeople.filter((person) => person.id !== id) }),
  };
}
