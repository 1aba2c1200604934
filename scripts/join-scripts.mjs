// Merges the chunks that the first pages need: some fifty small scripts become four. On a phone, the requests and the
// import waterfall cost more than the code itself. Angular's own chunk optimisation (`NG_BUILD_OPTIMIZE_CHUNKS`, in every
// build) is not enough: it can't group chunks by page, and preloads only the imports of the main script.
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { rolldown } from 'rolldown';
import { hostedHeaders } from './hosted-headers.mjs';
import { root } from './prepare.mjs';

const folder = join(root, 'dist/tovalo/browser');

const league = ['tabs.routes', 'league-data-sync.service'];
const dashboard = ['admin-dashboard.page', 'admin-overview-section.component'];

/** The pages on which the app can start, and the modules that each one loads first. */
const openings = {
  '/auth/login': ['login.page'],
  '/app/home': [...league, 'home.page'],
  '/app/league': [...league, 'league.page'],
  '/app/chats': [...league, 'chats.page'],
  '/app/aulas': [...league, 'training.page'],
  '/app/transmissoes': [...league, 'broadcasts.page'],
  '/app/admin': [...league, ...dashboard],
};

/** Makes the browser compile the whole script in the background while it downloads, instead of lazily on the main thread. */
const calledAtOnce = '//# allFunctionsCalledOnLoad\n';

/** The names of all built scripts in these texts. Such a name ends with an eight-character content hash. */
const namesIn = (texts) =>
  new Set(
    texts.flatMap((text) =>
      [...text.matchAll(/["'`(](?:\.?\/)?([\w.-]+-[\w-]{8}\.js)["'`)]/g)].map(([, name]) => name),
    ),
  );

/** Fails the build if a page or a script refers to a missing script. */
function checkNames() {
  const files = readdirSync(folder).filter((name) => /\.(js|html)$/.test(name));
  const named = namesIn(files.map((name) => readFileSync(join(folder, name), 'utf8')));
  const missing = [...named].filter((name) => !files.includes(name));
  if (missing.length > 0) throw new Error(`The build refers to missing scripts: ${missing.join(', ')}`);
}

export async function joinScripts() {
  const scripts = readdirSync(folder).filter((name) => name.endsWith('.js'));
  // A development build has no hashed names and stays as it is.
  if (scripts.includes('main.js')) return;
  const code = Object.fromEntries(scripts.map((name) => [name, readFileSync(join(folder, name), 'utf8')]));
  const scriptOf = (module) => {
    const found = scripts.find((name) => name.startsWith(`${module}-`));
    if (!found) throw new Error(`The build has no script for ${module}.`);
    return found;
  };
  const main = scriptOf('main');
  const opened = Object.entries(openings).map(([opening, modules]) => [opening, modules.map(scriptOf)]);

  // An unused script may still import scripts that no longer exist.
  const namedBy = (pattern) => (name) =>
    [...code[name].matchAll(pattern)].map(([, next]) => next).filter((next) => next in code);
  const importsOf = namedBy(/\b(?:from|import)\s*["'`]\.\/([^"'`]+)["'`]/g);
  const loadedLaterBy = namedBy(/\bimport\(\s*["'`]\.\/([^"'`]+)["'`]/g);
  /** All scripts that the app can load while these modules stay closed. */
  const reachedWithout = (modules) => {
    const closed = modules.map(scriptOf);
    const nextOf = (name) => [...importsOf(name), ...loadedLaterBy(name)].filter((next) => !closed.includes(next));
    return new Set(reachedFrom([main], nextOf));
  };
  // Ionic loads small scripts of its own on every page. Their imports must not pull in the code of a page.
  const kit = scripts.filter((name) => /^p-[\w-]{8}-/.test(name)).flatMap(importsOf);

  const openingsOf = new Map();
  // Every page imports the accounts module after it is shown. It is loaded with the page, because a release or a lost
  // connection could make a later import fail.
  const accounts = [scriptOf('accounts')];
  for (const [opening, first] of [...opened, ['kit', kit], ['accounts', accounts]]) {
    for (const name of reachedFrom(first, importsOf)) {
      if (name !== main) openingsOf.set(name, [...(openingsOf.get(name) ?? []), opening]);
    }
  }
  // All pages load the services later, also the sign-in page.
  const isPage = (name) => /\.(page|routes|providers)-/.test(name) || league.map(scriptOf).includes(name);
  const ofServices = new Set(
    reachedFrom(
      loadedLaterBy(main).filter((name) => !isPage(name)),
      importsOf,
    ),
  );
  const withoutPage = Object.fromEntries(
    Object.entries(openings).map(([opening, modules]) => [
      opening,
      reachedWithout(modules.filter((module) => !league.includes(module))),
    ]),
  );
  /**
   * Groups scripts by all their users: every page, the pages of a league, services, or one page. The parts of a page that
   * others load later have a group of their own, because the whole page would come with them. Only the sign-in page stays
   * in one piece: it is the first that people see.
   */
  const groupOf = (id) => {
    const users = openingsOf.get(id) ?? [];
    const [first = ''] = users;
    if (users.length === 0) return null;
    if (users.length === 1) {
      const hasOtherUsers = first.startsWith('/app/') && withoutPage[first].has(id);
      return first.split('/').at(-1) + (hasOtherUsers ? '-parts' : '');
    }
    if (users.includes('/auth/login') || users.includes('kit')) return 'all';
    return ofServices.has(id) ? 'services' : 'shared';
  };

  const bundle = await rolldown({
    input: main,
    preserveEntrySignatures: 'allow-extension',
    checks: { pluginTimings: false },
    plugins: [{ name: 'build', resolveId: (path) => path.replace('./', ''), load: (name) => code[name] }],
  });
  const { output } = await bundle.generate({
    minify: { mangle: true, compress: true },
    entryFileNames: 'main-[hash].js',
    chunkFileNames: ({ name }) => `${name.startsWith('first-') ? name : name.replace(/-[\w-]{8}$/, '')}-[hash].js`,
    codeSplitting: {
      includeDependenciesRecursively: false,
      groups: [{ name: (id) => groupOf(id) && `first-${groupOf(id)}` }],
    },
  });
  await bundle.close();

  // Workers are started by file name and not imported, so the bundler does not see them.
  const joined = new Set(output.flatMap(({ moduleIds }) => moduleIds));
  const named = namesIn(scripts.filter((name) => joined.has(name)).map((name) => code[name]));
  const kept = scripts.filter((name) => !joined.has(name) && named.has(name));
  for (const name of scripts) if (!kept.includes(name)) rmSync(join(folder, name));
  for (const { fileName, isEntry, code: text } of output) {
    const isFirst = isEntry || fileName.startsWith('first-');
    writeFileSync(join(folder, fileName), isFirst ? calledAtOnce + text : text);
  }
  const entry = output.find(({ isEntry }) => isEntry).fileName;
  const chunkOf = (module) => output.find(({ moduleIds }) => moduleIds.includes(module)).fileName;
  const importsOfChunk = (name) => output.find(({ fileName }) => fileName === name).imports;
  const scriptsFor = (modules) => reachedFrom(modules.map(chunkOf), importsOfChunk).filter((name) => name !== entry);
  checkDashboard(reachedWithout(dashboard), output, chunkOf(scriptOf(dashboard[0])));
  const firstScripts = Object.fromEntries(
    opened.map(([path, modules]) => [path, scriptsFor([...modules, ...accounts])]),
  );

  const index = join(folder, 'index.html');
  const page = readFileSync(index, 'utf8')
    .replaceAll(main, entry)
    .replace(
      '<base href="/">',
      (base) =>
        `${base}\n<script type="application/json" id="first-scripts">${JSON.stringify([entry, firstScripts, scriptsFor(accounts)])}</script>\n<script>(${fetchFirst})()</script>`,
    );
  if (!page.includes(`${fetchFirst}`))
    throw new Error('index.html has no <base href="/"> to insert the preloads after.');
  checkInlineScripts('/index.html', page);
  checkInlineScripts('/video.html', readFileSync(join(folder, 'video.html'), 'utf8'));
  writeFileSync(index, page);
  checkNames();
}

/** Fails the build if a page for players loads the script of the dashboard. `used` has the scripts of their pages. */
function checkDashboard(used, output, script) {
  const loaded = output.filter(({ moduleIds }) => moduleIds.some((id) => used.has(id)));
  const users = loaded.filter(({ fileName, imports }) => fileName === script || imports.includes(script));
  if (users.length === 0) return;
  const names = users.map(({ fileName }) => fileName).join(', ');
  throw new Error(
    `Players would load the dashboard's script ${script} with ${names}. See groupOf in join-scripts.mjs.`,
  );
}

/** Fails the build if the content policy would block a script in this page. It allows them by the hashes of their text. */
function checkInlineScripts(path, page) {
  for (const [, text] of page.matchAll(/<script>(.*?)<\/script>/gs)) {
    const hash = `'sha256-${createHash('sha256').update(text).digest('base64')}'`;
    if (hostedHeaders(path)['Content-Security-Policy'].includes(hash)) continue;
    throw new Error(
      `In firebase.json, add ${hash} to "script-src" in place of the old hash. It allows this script of ${path}:\n${text}`,
    );
  }
}

/**
 * Runs in index.html: preloads the scripts of the first page while the main script starts. They wait until the main script
 * is downloaded, because they would compete with it for bandwidth. Takes the names from another element, so that its own
 * text and hash stay the same in each build.
 */
function fetchFirst() {
  const [main, scriptsOf, scriptsOfOthers] = JSON.parse(document.getElementById('first-scripts').textContent);
  let comesBack = false;
  try {
    comesBack = localStorage.getItem('tovalo-signed-in') !== null;
  } catch {
    // Browser settings can block storage.
  }
  const path = location.pathname === '/' ? '/app/home' : location.pathname;
  const first = comesBack || !(path in scriptsOf) ? path : '/auth/login';
  const fetch = (link) => document.head.appendChild(Object.assign(document.createElement('link'), link));
  fetch({ rel: 'preload', as: 'script', crossOrigin: '', href: main }).onload = () => {
    for (const href of scriptsOf[first] ?? scriptsOfOthers) fetch({ rel: 'modulepreload', href });
  };
}

function reachedFrom(first, importsOf) {
  const reached = new Set(first);
  for (const name of reached) for (const next of importsOf(name)) reached.add(next);
  return [...reached];
}
