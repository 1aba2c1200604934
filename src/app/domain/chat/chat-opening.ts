import { inject, untracked } from '@angular/core';
import { Router } from '@angular/router';

import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { openOrOffer } from '../../core/start/ready-page';
import { pathOf, sameUser } from '../../core/tools/whereabouts';

interface AskedChat {
  readonly channelId: string;
  readonly messageId?: string;
  /** Opens the archived chat of a finished match. */
  readonly isHistory?: boolean;
  /** The filter of the list of chats. */
  readonly filter?: string;
}

/** Returns a function that opens a chat from any page. */
export function chatOpening() {
  const router = inject(Router);
  return async ({ channelId, messageId, isHistory, filter }: AskedChat): Promise<void> => {
    // The chats page reads its URL only when it opens.
    if (pathOf(router.url) === '/app/chats') {
      const detail = { channelId, messageId, isHistory };
      dispatchEvent(new CustomEvent('tovalo-open-chat-notification', { detail }));
      return;
    }
    const history = isHistory ? 'archived' : undefined;
    await router.navigate(['/app/chats'], { queryParams: { channelId, filter, messageId, history } });
  };
}

/**
 * For actions that end with a chat. Call the returned function when the action begins, and its result at the end. If the
 * user has gone on meanwhile, also to another league or club, the app offers the chat instead, and returns to its league.
 */
export function chatAfterAction() {
  const openChat = chatOpening();
  const leagues = inject(LeagueContextService);
  const clubs = inject(ClubContextService);
  const openLeagueId = () => untracked(leagues.selectedLeague)?.id ?? '';
  /** The open league, or the club if the user has no league there. */
  const openId = () => openLeagueId() || untracked(clubs.selectedClub)?.id;

  return () => {
    const [leagueId, id] = [openLeagueId(), openId()];
    const isSameUser = sameUser();
    return async (chat: AskedChat, isHere: () => boolean): Promise<void> => {
      const open = () => {
        if (openId() !== id && leagueId) leagues.selectLeagueById(leagueId);
        else if (openId() !== id && id) clubs.selectClubById(id);
        return openChat(chat);
      };
      if (isSameUser()) await openOrOffer(() => isHere() && openId() === id, open);
    };
  };
}
