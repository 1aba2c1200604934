// `npm run build` builds the app for the web and the phone apps. It takes the options of `ng build`.
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { hostedHeaders } from './hosted-headers.mjs';
import { root } from './prepare.mjs';
import { finish } from './processes.mjs';

/** Fails if the content policy would block a script in this page. It allows them by the hashes of their text. */
function checkInlineScripts(path) {
  const page = readFileSync(join(root, 'dist/tovalo/browser', path), 'utf8');
  for (const [, text] of page.matchAll(/<script>(.*?)<\/script>/gs)) {
    const hash = `'sha256-${createHash('sha256').update(text).digest('base64')}'`;
    if (hostedHeaders(path)['Content-Security-Policy'].includes(hash)) continue;
    throw new Error(
      `In firebase.json, add ${hash} to "script-src" in place of the old hash. It allows this script of ${path}:\n${text}`,
    );
  }
}

const code = await finish('ng', ['build', ...process.argv.slice(2)]);
if (code) process.exit(code);
checkInlineScripts('/index.html');
checkInlineScripts('/video.html');
process.exit(0);
