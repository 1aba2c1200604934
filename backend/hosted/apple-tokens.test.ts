import { expect, it } from 'vitest';

import { readAppleTokens } from './apple-tokens';

it('converts tokens in batches of 100 and leaves out invalid ones', async () => {
  const parts: number[] = [];
  const ask = (_: unknown, request?: RequestInit) => {
    const { apns_tokens: tokens } = JSON.parse(String(request?.body)) as { apns_tokens: string[] };
    parts.push(tokens.length);
    const results = tokens.map((apple) => ({
      apns_token: apple,
      ...(apple === 'a7' ? { status: 'Invalid' } : { registration_token: `own-${apple}` }),
    }));
    return Promise.resolve(Response.json({ results }));
  };
  const tokens = Array.from({ length: 130 }, (_, index) => `a${index}`);
  const found = await readAppleTokens(tokens, 'access', ask);
  expect(parts).toEqual([100, 30]);
  expect(found.size).toBe(129);
  expect(found.get('a129')).toBe('own-a129');
});
