import { inject, untracked } from '@angular/core';

import { failureText } from '../core/connection/failure-text';
import { saveFile } from '../core/files/share-file';
import { AppLanguageService } from '../core/language/app-language.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { inTurn } from '../core/tools/in-turn';
import { truncate } from '../core/tools/truncate';
import { chatOpening } from '../domain/chat/chat-opening';
import { ChatService } from '../domain/chat/chat.service';
import { DialogsService } from './dialogs.service';
import { refusedMessageTexts } from './refused-message.texts';

const longestQuote = 80;

interface RefusedMessage {
  readonly leagueId: string;
  readonly channelId: string;
  readonly text: string;
  /** The file of the message, if it has one. */
  readonly file?: () => Promise<File | undefined>;
}

/** Returns a function that tells the user that a message was not sent, and opens its conversation on request. */
export function refusedMessageQuestion() {
  const openChat = chatOpening();
  const dialogs = inject(DialogsService);
  const chat = inject(ChatService);
  const leagues = inject(LeagueContextService);
  const { language } = inject(AppLanguageService);

  async function ask({ leagueId, channelId, text }: RefusedMessage, why: string): Promise<void> {
    const texts = refusedMessageTexts[untracked(language)];
    const quote = text.length > longestQuote ? `${truncate(text, longestQuote)}…` : text;
    const isWanted = await dialogs.confirm({
      heading: texts.notSent,
      message: texts.refused(why, quote),
      confirm: texts.openChat,
      cancel: texts.later,
    });
    if (!isWanted) return;
    leagues.selectLeagueById(leagueId);
    const isHistory = chat.getChannelById(channelId)?.status === 'archived';
    await openChat({ channelId, isHistory });
  }

  /**
   * The user can't read the message in a conversation that is closed to them, so this shows the whole text, and offers to
   * save the file.
   */
  async function showText({ text, file }: RefusedMessage, why: string): Promise<void> {
    const texts = refusedMessageTexts[untracked(language)];
    const told = { heading: texts.notSent, message: texts.refused(why, text) };
    const found = await file?.();
    if (!found) return void (await dialogs.confirm({ ...told, confirm: texts.close }));
    while (await dialogs.confirm({ ...told, confirm: texts.saveFile, cancel: texts.close })) {
      const isSaved = await saveFile(found).catch((error: unknown) => dialogs.toast(failureText(error)));
      if (isSaved) return;
    }
  }

  const inOrder = inTurn();
  /** The open questions by conversation. Each also stands for the messages that are refused until it is answered. */
  const open = new Map<string, Promise<void>>();
  return async (message: RefusedMessage, why: string): Promise<void> => {
    const { channelId } = message;
    await chat.ensureChannel(channelId).catch(() => undefined);
    const canOpen = chat.getChannelById(channelId) && chat.getChannelMembership(channelId)?.canRead;
    if (!canOpen) return inOrder(channelId, () => showText(message, why));
    const question = open.get(channelId) ?? ask(message, why).finally(() => open.delete(channelId));
    open.set(channelId, question);
    return question;
  };
}
