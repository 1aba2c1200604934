import { uniqueById } from '../../tools/lists';
import type { DocumentQuery, StoredDocument, Unsubscribe } from '../document';
import type { DocumentStore } from '../document-store';
import { instant, number } from '../stored-values';
import { keptConversations } from './kept-conversations';

type Page = readonly StoredDocument[];

/** A message may become visible some moments after others that were written later. */
const overlap = 60_000;

/**
 * Follows the latest messages of a channel. The device keeps the last page that the server has confirmed: whoever comes
 * back sees that at once, and asks only for what has been written, or changed, since. `earlier` are messages from before
 * the page: they may have been read, and taken back since.
 */
export function followConversation(
  store: DocumentStore,
  { channelId, numbering, count }: { readonly channelId: string; readonly numbering: string; readonly count: number },
  latest: DocumentQuery & { readonly limit: number },
  found: (page: Page, earlier?: Page) => void,
  failed: (error: Error) => void,
): Unsubscribe {
  let stop: Unsubscribe = () => undefined;

  const tell = (page: Page, isConfirmed: boolean, earlier?: Page) => {
    if (isConfirmed) keptConversations.keep(channelId, numbering, page);
    found(page, earlier);
  };

  const followAll = () => {
    stop();
    const take = (page: Page, isConfirmed: boolean) => {
      tell(page, isConfirmed);
      if (isConfirmed && lastChangeOf(page) > 0) followChanges(page);
    };
    stop = store.listen({ ...latest, confirmed: true }, take, failed);
  };

  const followChanges = (known: Page) => {
    stop();
    let page = known;
    let until = lastChangeOf(page);
    const changed: DocumentQuery = {
      ...latest,
      where: [...(latest.where ?? []), ['updatedAt', '>', new Date(until - overlap)]],
      orderBy: [['updatedAt', 'desc']],
      confirmed: true,
    };
    const take = (news: Page, isConfirmed: boolean) => {
      const times = news.map(changedAt);
      // More has changed than one answer holds: there may be gaps.
      if (news.length === latest.limit && Math.min(...times) > until) return followAll();
      const all = uniqueById([...page, ...news]).sort((a, b) => sequenceOf(a) - sequenceOf(b));
      page = all.slice(-latest.limit);
      if (isConfirmed) until = Math.max(until, ...times);
      tell(page, isConfirmed, all.slice(0, -latest.limit));
    };
    stop = store.listen(changed, take, failed);
  };

  const kept = keptConversations.read(channelId, numbering) ?? [];
  // A channel that was made anew still had the old messages when they were kept: they were being cleared away.
  const isOfEarlierChannel = kept.some((message) => sequenceOf(message) > count);
  if (isOfEarlierChannel || lastChangeOf(kept) === 0) followAll();
  else {
    found(kept);
    followChanges(kept);
  }
  return () => stop();
}

const changedAt = ({ fields }: StoredDocument): number => Date.parse(instant(fields['updatedAt']) ?? '') || 0;
const lastChangeOf = (page: Page): number => Math.max(0, ...page.map(changedAt));
const sequenceOf = ({ fields }: StoredDocument): number => number(fields['sequence']);
