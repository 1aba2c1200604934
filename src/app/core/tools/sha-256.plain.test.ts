import { sha256 } from './sha-256';

it.each(['', 'ana@clube.test', 'joão@clube.test', 'x'.repeat(55), 'x'.repeat(56), 'x'.repeat(200)])(
  'hashes "%s" like the browser',
  async (text) => {
    const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text)));
    expect(sha256(text)).toBe([...digest].map((byte) => byte.toString(16).padStart(2, '0')).join(''));
  },
);
