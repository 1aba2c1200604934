import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './prepare.mjs';

const { headers } = JSON.parse(readFileSync(join(root, 'firebase.json'), 'utf8')).hosting;
const ofAllFiles = headers.find(({ source }) => source === '**').headers;

/** The headers that Firebase Hosting sends with every file. */
export const hostedHeaders = Object.fromEntries(ofAllFiles.map(({ key, value }) => [key, value]));

/** The same headers for the local build: in the content policy, the local backend replaces Google's services. */
export const localHeaders = {
  ...hostedHeaders,
  'Content-Security-Policy': hostedHeaders['Content-Security-Policy'].replace(
    /https:\/\/[\w.-]+\.(googleapis\.com|cloudfunctions\.net)[^ ;]*/g,
    'http://127.0.0.1:*',
  ),
};
