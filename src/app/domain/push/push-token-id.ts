/** The document id of a device's token. It does not reveal the token. */
export async function hashPushToken(token: string): Promise<string> {
  const text = token.trim();
  // Browsers only offer digests on secure pages.
  if (!globalThis.crypto?.subtle) return fallbackHash(text);
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return [...new Uint8Array(digest)].map((byte) => byte.toString(16).padStart(2, '0')).join('');
}

function fallbackHash(text: string): string {
  let first = 2166136261;
  let second = 2654435769;
  for (let index = 0; index < text.length; index++) {
    const unit = text.charCodeAt(index);
    first = Math.imul(first ^ unit, 16777619);
    second = Math.imul(second ^ unit, 2246822507);
  }
  return `fallback-${(first >>> 0).toString(16)}-${(second >>> 0).toString(16)}`;
}
