// Serves the built app like Firebase Hosting: compressed, and with index.html for every path of the app.
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import { createSecureServer } from 'node:http2';
import { extname, join, normalize } from 'node:path';
import { fileURLToPath } from 'node:url';
import { brotliCompressSync, constants } from 'node:zlib';
import { localHeaders } from './hosted-headers.mjs';
import { root } from './prepare.mjs';

const folder = join(root, 'dist/tovalo/browser');
const types = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};
/** Compression with Brotli, as on Firebase Hosting. The quality level there is unknown. */
const asHostsDo = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } };
const answers = new Map();

async function answerFor(path) {
  const file = extname(path) ? path : '/index.html';
  if (!answers.has(file)) {
    const body = await readFile(join(folder, normalize(file)));
    const type = types[extname(file)] ?? 'application/octet-stream';
    const compressed = /text|json|svg/.test(type);
    answers.set(file, {
      body: compressed ? brotliCompressSync(body, asHostsDo) : body,
      headers: {
        ...localHeaders(file),
        'Content-Type': type,
        'Cache-Control': file === '/index.html' ? 'no-cache' : 'max-age=31536000, immutable',
        ...(compressed && { 'Content-Encoding': 'br' }),
      },
    });
  }
  return answers.get(file);
}

function respond(request, response) {
  const answer = async () => answerFor(decodeURIComponent(new URL(request.url, 'http://localhost').pathname));
  answer().then(
    ({ body, headers }) => response.writeHead(200, headers).end(body),
    () => response.writeHead(404).end(),
  );
}

/** With a certificate (and its key, in one text), it serves over HTTP/2. */
export const serveBuild = (port, certificate) =>
  new Promise((resolve) => {
    const server = certificate
      ? createSecureServer({ key: certificate, cert: certificate }, respond)
      : createServer(respond);
    server.listen(port, '127.0.0.1', () => resolve(server));
  });

if (process.argv[1] === fileURLToPath(import.meta.url)) await serveBuild(Number(process.argv[2]));
