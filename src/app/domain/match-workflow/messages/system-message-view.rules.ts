import { appLanguages, type AppLanguage } from '../../../core/language/app-language';
import type { ChatSystemMessageKind } from '../../../core/data/chat/chat-message-kind';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { dayOfStart } from '../../matches/match-night.rules';
import { dayLabelOf } from '../../matches/match-words.rules';
import { workflowTexts } from './workflow.texts';

export type SystemMessageTone = 'result' | 'archive' | 'schedule' | 'warning' | 'neutral';

export interface SystemMessageView {
  readonly icon: string;
  readonly tone: SystemMessageTone;
  /** Without the emoji that is shown as the icon. */
  readonly text: string;
}

const leadingEmojis = ['📅', '❌', '✅', '🏁', 'ℹ️', '💬', '🙋', '🚫'];

const looks: Record<ChatSystemMessageKind, readonly [icon: string, tone: SystemMessageTone]> = {
  match_result_submitted: ['✅', 'result'],
  match_result_confirmed: ['✅', 'result'],
  match_finalized: ['🏁', 'archive'],
  match_scheduled: ['📅', 'schedule'],
  match_rescheduled: ['📅', 'schedule'],
  reschedule_requested: ['📅', 'schedule'],
  reschedule_rejected: ['❌', 'warning'],
  substitute_requested: ['🙋', 'neutral'],
  substitute_request_broadcast: ['🙋', 'neutral'],
  substitute_assigned: ['✅', 'result'],
  substitute_assigned_broadcast: ['✅', 'result'],
  substitute_accepted: ['✅', 'result'],
  absence_reported: ['🚫', 'warning'],
  channel_archived: ['🏁', 'archive'],
  open_match_created: ['ℹ️', 'neutral'],
  announcement: ['ℹ️', 'neutral'],
};

/** Messages contain slots such as "2030-05-04 · 19:00" and sets such as "6-4 / 6-3". Both are shown in another format. */
// Not `(?=…)?`: an optional lookahead never captures.
const storedDay = /\b(\d{4}-\d{2}-\d{2})\b(?:(?= · (\d{2}:\d{2}))|)/g;
const slashSeparatedSets = /\b(\d+-\d+) \/ (?=\d+-\d+\b)/g;

export function systemMessageView(
  language: AppLanguage,
  message: Pick<ChatMessage, 'systemKind' | 'text' | 'step'>,
): SystemMessageView {
  const [icon, tone] = looks[message.systemKind ?? 'announcement'];
  const emoji = leadingEmojis.find((candidate) => message.text.trimStart().startsWith(candidate));
  const text = emoji ? message.text.replace(emoji, '').trimStart() : message.text;
  const shown =
    message.systemKind === 'substitute_requested' ? substituteRequestText(language, text) : forPeople(message, text);
  return {
    icon: emoji ?? icon,
    tone,
    text: shown
      .replace(storedDay, (_, date: string, start?: string) => {
        const written = languageOf(text, language);
        return dayOfStart(dayLabelOf(date, written), start, written);
      })
      .replace(slashSeparatedSets, '$1 · '),
  };
}

/** The language of a message, found by its first line, which is one of the app's titles. */
function languageOf(text: string, reader: AppLanguage): AppLanguage {
  const [title = ''] = text.split('\n');
  const isIn = (language: AppLanguage) => Object.values(workflowTexts[language]).some((own) => own === title.trim());
  return [reader, ...appLanguages].find(isIn) ?? reader;
}

/** Hides the line of a reschedule request that repeats the date as stored: it is only for programs. */
function forPeople({ systemKind, step }: Pick<ChatMessage, 'systemKind' | 'step'>, text: string): string {
  const { date } = step ?? {};
  if (systemKind !== 'reschedule_requested' || !date) return text;
  return text
    .split('\n')
    .filter((line) => !line.includes(date))
    .join('\n');
}

/** Keeps the title and the request as posted, and adds the rules in the reader's language. */
function substituteRequestText(language: AppLanguage, text: string): string {
  const texts = workflowTexts[language];
  const [title = texts.substituteRequestTitle, request] = text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  return [title, request, texts.partnerChooses, texts.substituteScoring].filter(Boolean).join('\n\n');
}
