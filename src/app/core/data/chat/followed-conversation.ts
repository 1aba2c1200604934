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
  const kept = keptConversations.read(channelId, numbering);
  // A channel that was made anew still had the old messages when they were kept: they were being cleared away.
  const isOfEarlierChannel = kept?.some((message) => sequenceOf(message) > count);
  const known = Math.max(0, ...(kept ?? []).map(changedAt));

  const tell = (page: Page, isConfirmed: boolean, earlier?: Page) => {
    if (isConfirmed) keptConversations.keep(channelId, numbering, page);
    found(page, earlier);
  };
  const followAll = () => store.listen({ ...latest, confirmed: true }, tell, failed);
  if (!kept || isOfEarlierChannel || known === 0) return followAll();

  let page = kept;
  let until = known;
  const changed: DocumentQuery = {
    ...latest,
    where: [...(latest.where ?? []), ['updatedAt', '>', new Date(known - overlap)]],
    orderBy: [['updatedAt', 'desc']],
    confirmed: true,
  };
  found(page);
  let stop = store.listen(
    changed,
    (news, isConfirmed) => {
      const times = news.map(changedAt);
      // More has changed than one answer holds: there may be gaps.
      if (news.length === latest.limit && Math.min(...times) > until) {
        stop();
        stop = followAll();
        return;
      }
      const all = uniqueById([...page, ...news]).sort((a, b) => sequenceOf(a) - sequenceOf(b));
      page = all.slice(-latest.limit);
      if (isConfirmed) until = Math.max(until, ...times);
      tell(page, isConfirmed, all.slice(0, -latest.limit));
    },
    failed,
  );
  return () => stop();
}

const changedAt = ({ fields }: StoredDocument): number => Date.parse(instant(fields['updatedAt']) ?? '') || 0;
const sequenceOf = ({ fields }: StoredDocument): number => number(fields['sequence']);
