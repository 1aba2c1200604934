import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './prepare.mjs';

const rules = JSON.parse(readFileSync(join(root, 'firebase.json'), 'utf8')).hosting.headers;

/** The headers that Firebase Hosting sends with a page. Its own ones replace those of all files. */
export const hostedHeaders = (page = '/index.html') =>
  Object.fromEntries(
    rules
      .filter(({ source }) => source === '**' || source === page)
      .flatMap(({ headers }) => headers.map(({ key, value }) => [key, value])),
  );

/** The same headers for the local build: in the content policy, the local backend replaces Google's services. */
export const localHeaders = (page) => {
  const headers = hostedHeaders(page);
  const policy = headers['Content-Security-Policy'].replace(
    /https:\/\/[\w.-]+\.(googleapis\.com|cloudfunctions\.net)[^ ;]*/g,
    'http://127.0.0.1:*',
  );
  return { ...headers, 'Content-Security-Policy': policy };
};
