import { computed, inject, linkedSignal, type Signal } from '@angular/core';
import { Router } from '@angular/router';
import { failureText } from '../../core/connection/failure-text';
import { oneAtATime } from '../../core/connection/one-at-a-time';
import { leagueRefusals } from '../../core/data/leagues/league-refusals.texts';
import { Refusal } from '../../core/connection/refusal';

import { whereabouts } from '../../core/tools/whereabouts';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { Match } from '../../core/data/matches/match.record';
import { chatAfterAction } from '../../domain/chat/chat-opening';
import { ChatService } from '../../domain/chat/chat.service';
import { beginMatchChannel, matchChannelRequest } from '../../domain/match-workflow/match-channel';
import { FriendlyMatchService } from '../../domain/friendly-matches/friendly-match.service';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { withNamesOfNow } from '../../domain/matches/match-players.rules';
import { MatchService } from '../../domain/matches/match.service';
import type { PlayerTopic } from '../../shared/player/player.topic';
import { toHomeFriendlyMatchCardItem, type HomeMatchCardItem } from './home-cards.rules';
import type { HomeWords } from './home-cards.texts';

const listed = (separator: string, ...parts: readonly string[]): string => parts.filter(Boolean).join(separator);

export type MatchDetailsTopic = ReturnType<typeof matchDetailsTopic>;

/**
 * Load this before the dialog opens. Browsers don't load a script again that has failed, so without a connection a tap on
 * "Criar chat" would break this button until the next start.
 */
const loadMessages = () => import('../../domain/match-workflow/messages/match-workflow');

/** Opens a lesson on the lessons page, a friendly match in its channel, and other matches in a dialog. */
export function matchDetailsTopic(
  player: PlayerTopic,
  words: Signal<HomeWords>,
  cardOf: (match: Match) => HomeMatchCardItem,
) {
  const router = inject(Router);
  const chat = inject(ChatService);
  const beginOpening = chatAfterAction();
  const friendlyMatches = inject(FriendlyMatchService);
  const matches = inject(MatchService);
  const memberships = inject(DivisionMembershipService);
  /** The dialog closes when another league opens, because its actions use the open league. */
  const tapped = linkedSignal<string, HomeMatchCardItem | null>({ source: player.leagueId, computation: () => null });
  const chatError = linkedSignal<unknown, string | null>({ source: tapped, computation: () => null });
  const { busy: openingMatchChat, run } = oneAtATime(chatError, tapped);

  const friendlyMatch = computed(() => friendlyMatches.getMatch(tapped()?.friendlyMatchId ?? ''));
  const leagueMatch = computed(() => matches.getMatchById(tapped()?.divisionId ?? '', tapped()?.matchId ?? ''));
  /** The match in the dialog. It is updated while the dialog is open. */
  const selectedUpcomingMatch = computed(() => {
    const [friendly, match] = [friendlyMatch(), leagueMatch()];
    if (friendly) return toHomeFriendlyMatchCardItem(friendly, words());
    return match ? cardOf(match) : tapped();
  });

  /** Returns a channel that announces a friendly match and is in the list of chats. */
  async function findOpenChannel(card: HomeMatchCardItem): Promise<string | undefined> {
    const match = friendlyMatches.getMatch(card.friendlyMatchId ?? '');
    const ids = match?.publications.map(({ channelId }) => channelId) ?? [card.friendlySourceChannelId ?? ''];
    await chat.ensureChannels(ids).catch(() => undefined);
    const listed = new Set(player.accessibleChannels().map(({ id }) => id));
    return ids.find((id) => listed.has(id));
  }

  async function openUpcomingMatchDetails(card: HomeMatchCardItem): Promise<void> {
    const { trainingGroupId: groupId, friendlySourceChannelId } = card;
    if (groupId) return void (await router.navigate(['/app/aulas'], { queryParams: { groupId } }));
    const leagueId = player.leagueId();
    const isHere = whereabouts();
    const channelId = friendlySourceChannelId && (await findOpenChannel(card));
    if (player.leagueId() !== leagueId || !isHere()) return;
    if (channelId) await router.navigate(['/app/chats'], { queryParams: { channelId } });
    else tapped.set(card);
  }

  const closeUpcomingMatchDetails = (): void => tapped.set(null);

  function getExistingMatchChatChannel({ matchId }: HomeMatchCardItem): ChatChannel | undefined {
    const leagueId = player.leagueId();
    return leagueId && matchId ? chat.getChannelById(chat.getMatchChannelId(leagueId, matchId)) : undefined;
  }

  async function ensureMatchChatChannel(card: HomeMatchCardItem): Promise<ChatChannel> {
    if (!player.leagueId()) throw new Refusal(leagueRefusals, 'leagueNotChosen');
    const match = matches.getMatchById(card.divisionId, card.matchId);
    if (!match) throw new Refusal(leagueRefusals, 'matchMissing');
    const members = memberships.getMembersForDivision(card.divisionId);
    const { messageInMatch } = await loadMessages();
    const place = listed(' · ', card.divisionName, card.roundName);
    const channel = chat.ensureMatchChannel(matchChannelRequest(match, members, place));
    const step = { happened: 'chat_begun', language: words().language } as const;
    const slot = listed(' · ', card.slotPrimary, card.courtName);
    const about = messageInMatch(step, { match: withNamesOfNow(match, members), isNew: true, slot })!;
    await beginMatchChannel(chat, channel, { ...about, step });
    return channel;
  }

  async function openOrCreateChatFromMatchDetails(card: HomeMatchCardItem): Promise<void> {
    await run(async (isHere) => {
      const openChat = beginOpening();
      const { id: channelId } = getExistingMatchChatChannel(card) ?? (await ensureMatchChatChannel(card));
      // The dialog closes with its page.
      await openChat({ channelId }, isHere);
    }, failureText);
  }

  return {
    loadMessages,
    userId: player.userId,
    friendlyMatch,
    leagueMatch,
    selectedUpcomingMatch,
    openingMatchChat,
    chatError: chatError.asReadonly(),
    getExistingMatchChatChannel,
    openUpcomingMatchDetails,
    closeUpcomingMatchDetails,
    openOrCreateChatFromMatchDetails,
  };
}
