/** A piece of a message: plain text, or a link to `url`. */
export interface ChatTextSegment {
  readonly id: string;
  readonly text: string;
  readonly url?: string;
}

const domain = String.raw`(?:[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?\.)+[a-z]{2,}`;
const rest = String.raw`[^\s<>{}\[\]"']`;
/** A longer word doesn't begin with a domain, as in "jogo.Até". */
const domainEnd = String.raw`(?![\p{L}\p{M}\p{N}_-])`;
const noEmailAddress = String.raw`(?![^\s/?#]*@)`;
const candidate = new RegExp(
  String.raw`(^|[\s(])${noEmailAddress}((?:https?://|www\.)${rest}+|${domain}${domainEnd}(?:[/?#]${rest}*)?)`,
  'giu',
);
const bareDomain = new RegExp(String.raw`^${domain}(?:[/?#]\S*)?$`, 'i');

/** Separates a link from the punctuation after it, such as a full stop or a closing bracket. */
function splitTrailingChatLinkPunctuation(found: string): readonly [linkText: string, trailingText: string] {
  let end = found.length;
  while (/[.,!?;:]/.test(found.charAt(end - 1))) end--;
  if (!found.includes('(')) while (found.charAt(end - 1) === ')') end--;
  return [found.slice(0, end), found.slice(end)];
}

/** Returns the URL of a link, or "" if the text is not a link. */
function normalizeChatLinkUrl(found: string): string {
  const text = found.trim();
  if (/^https?:\/\//i.test(text)) return text;
  return /^www\./i.test(text) || bareDomain.test(text) ? `https://${text}` : '';
}

export function parseChatTextSegments(text: string): readonly ChatTextSegment[] {
  const segments: ChatTextSegment[] = [];
  const push = (piece: string, url?: string): void => {
    if (!piece) return;
    const id = url ? `link:${piece}` : `text:${piece.slice(0, 24)}`;
    segments.push({ id: `${segments.length}:${id}`, text: piece, ...(url && { url }) });
  };
  let end = 0;
  for (const { 0: whole, 1: before = '', 2: found = '', index } of text.matchAll(candidate)) {
    push(text.slice(end, index));
    push(before);
    const [linkText, trailingText] = splitTrailingChatLinkPunctuation(found);
    push(linkText, normalizeChatLinkUrl(linkText));
    push(trailingText);
    end = index + whole.length;
  }
  push(text.slice(end));
  return segments.length > 0 ? segments : [{ id: '0:empty', text }];
}

const mostCached = 600;
const cache = new Map<string, readonly ChatTextSegment[]>();

/** Splits a text into plain text and links. Caches the result, because a message can be rendered many times. */
export function getLinkifiedTextSegments(text: string): readonly ChatTextSegment[] {
  const known = cache.get(text);
  if (known) return known;
  const segments = parseChatTextSegments(text);
  if (cache.size > mostCached) cache.clear();
  cache.set(text, segments);
  return segments;
}
