// Joins what a build's first pages need: some fifty small scripts become four. A phone spends more time on asking for
// each of them, and on finding out which one comes next, than on what stands in them. Angular's own joining of scripts
// (`NG_BUILD_OPTIMIZE_CHUNKS`, in every build) can't do this: it takes no wishes about which belong together, and only
// names ahead what the main one imports.
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { rolldown } from 'rolldown';
import { root } from './prepare.mjs';

const folder = join(root, 'dist/tovalo/browser');

const league = ['tabs.routes', 'league-data-sync.service'];

/** The pages that people open the app with, and the modules that each begins with. */
const openings = {
  '/auth/login': ['login.page'],
  '/app/home': [...league, 'home.page'],
  '/app/league': [...league, 'league.page'],
  '/app/chats': [...league, 'chats.page'],
  '/app/aulas': [...league, 'training.page'],
  '/app/transmissoes': [...league, 'broadcasts.page'],
  '/app/admin': [...league, 'admin-dashboard.page', 'admin-overview-section.component'],
};

/** Browsers then read a script whole while it arrives, beside the page, and not function by function within it. */
const calledAtOnce = '//# allFunctionsCalledOnLoad\n';

/** Every script that these texts name, as the build names its own: with eight characters of their content. */
const namesIn = (texts) =>
  new Set(
    texts.flatMap((text) =>
      [...text.matchAll(/["'`(](?:\.?\/)?([\w.-]+-[\w-]{8}\.js)["'`)]/g)].map(([, name]) => name),
    ),
  );

/** Fails a build in which a page or a script names a script that isn't there. */
function checkNames() {
  const files = readdirSync(folder).filter((name) => /\.(js|html)$/.test(name));
  const named = namesIn(files.map((name) => readFileSync(join(folder, name), 'utf8')));
  const missing = [...named].filter((name) => !files.includes(name));
  if (missing.length > 0) throw new Error(`The build names scripts that aren't there: ${missing.join(', ')}`);
}

export async function joinScripts() {
  const scripts = readdirSync(folder).filter((name) => name.endsWith('.js'));
  // A build for developers keeps the scripts as they are written.
  if (scripts.includes('main.js')) return;
  const code = Object.fromEntries(scripts.map((name) => [name, readFileSync(join(folder, name), 'utf8')]));
  const scriptOf = (module) => {
    const found = scripts.find((name) => name.startsWith(`${module}-`));
    if (!found) throw new Error(`The build has no script for ${module}.`);
    return found;
  };
  const main = scriptOf('main');
  const opened = Object.entries(openings).map(([opening, modules]) => [opening, modules.map(scriptOf)]);

  // A script that nothing loads any more may still name others that are gone.
  const importsOf = (name) =>
    [...code[name].matchAll(/\b(?:from|import)\s*["'`]\.\/([^"'`]+)["'`]/g)]
      .map(([, next]) => next)
      .filter((next) => next in code);
  // The kit fetches small scripts of its own wherever the app opens: what these stand on must not bring a page along.
  const kit = scripts.filter((name) => /^p-[\w-]{8}-/.test(name)).flatMap(importsOf);

  const openingsOf = new Map();
  // Every page asks for the accounts once it stands. They are fetched with it: a release or a broken line may come between.
  const accounts = [scriptOf('accounts')];
  for (const [opening, first] of [...opened, ['kit', kit], ['accounts', accounts]]) {
    for (const name of reachedFrom(first, importsOf)) {
      if (name !== main) openingsOf.set(name, [...(openingsOf.get(name) ?? []), opening]);
    }
  }
  /** A page waits for as many scripts as it has kinds of these: what all need, what the league's pages share, its own. */
  const groupOf = (id) => {
    const users = openingsOf.get(id) ?? [];
    if (users.length === 0) return null;
    if (users.length === 1) return users[0].split('/').at(-1);
    return users.includes('/auth/login') || users.includes('kit') ? 'all' : 'shared';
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

  // A worker starts by its own name, from a script and not by an import.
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
  const firstScripts = Object.fromEntries(
    opened.map(([path, modules]) => [path, scriptsFor([...modules, ...accounts])]),
  );

  const index = join(folder, 'index.html');
  const page = readFileSync(index, 'utf8')
    .replaceAll(main, entry)
    .replace(
      '<base href="/">',
      (base) =>
        `${base}\n<script>(${fetchFirst})('${entry}', ${JSON.stringify(firstScripts)}, ${JSON.stringify(scriptsFor(accounts))})</script>`,
    );
  if (!page.includes(`${fetchFirst}`)) throw new Error('index.html has no place for the scripts that come first.');
  writeFileSync(index, page);
  checkNames();
}

/**
 * Runs in index.html: what the page begins with comes while the main script starts, and not only once that has asked for
 * it. If they shared the line, the main script would come as late as the last of them.
 */
function fetchFirst(main, scriptsOf, scriptsOfOthers) {
  let comesBack = false;
  try {
    comesBack = localStorage.getItem('tovalo-signed-in') !== null;
  } catch {
    // A browser may keep its storage shut.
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
