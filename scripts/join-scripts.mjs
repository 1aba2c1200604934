// Joins what a build's first pages need: some fifty small scripts become four. A phone spends more time on asking for
// each of them, and on finding out which one comes next, than on what stands in them.
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { rolldown } from 'rolldown';
import { root } from './prepare.mjs';

const folder = join(root, 'dist/tovalo/browser');

/** The pages that people open the app with, and the modules that each begins with. */
const openings = {
  'sign-in': ['login.page'],
  home: ['tabs.routes', 'league-data-sync.service', 'home.page'],
  league: ['tabs.routes', 'league-data-sync.service', 'league.page'],
  dashboard: ['tabs.routes', 'league-data-sync.service', 'admin-dashboard.page', 'admin-overview-section.component'],
};

/** Browsers then read a script whole while it arrives, beside the page, and not function by function within it. */
const calledAtOnce = '//# allFunctionsCalledOnLoad\n';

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
  for (const [opening, first] of [...opened, ['kit', kit]]) {
    const seen = new Set([main]);
    const follow = (name) => {
      if (seen.has(name)) return;
      seen.add(name);
      openingsOf.set(name, [...(openingsOf.get(name) ?? []), opening]);
      importsOf(name).forEach(follow);
    };
    first.forEach(follow);
  }

  const bundle = await rolldown({
    input: main,
    preserveEntrySignatures: 'allow-extension',
    plugins: [{ name: 'build', resolveId: (path) => path.replace('./', ''), load: (name) => code[name] }],
  });
  const { output } = await bundle.generate({
    minify: { mangle: true, compress: false },
    entryFileNames: 'main-[hash].js',
    chunkFileNames: ({ name }) => `${name.replace(/-[\w-]{8}$/, '')}-[hash].js`,
    codeSplitting: {
      includeDependenciesRecursively: false,
      groups: [{ name: (id) => (openingsOf.has(id) ? `first-${openingsOf.get(id).join('-')}` : null) }],
    },
  });
  await bundle.close();

  for (const name of scripts) rmSync(join(folder, name));
  for (const { fileName, isEntry, code: text } of output) {
    const isFirst = isEntry || fileName.startsWith('first-');
    writeFileSync(join(folder, fileName), isFirst ? calledAtOnce + text : text);
  }
  const index = join(folder, 'index.html');
  const entry = output.find(({ isEntry }) => isEntry).fileName;
  const page = readFileSync(index, 'utf8').replaceAll(main, entry);
  const named = [...page.matchAll(/(?:src|href)="([^":]+\.js)"/g)].map(([, name]) => name);
  const missing = named.filter((name) => !existsSync(join(folder, name)));
  if (missing.length > 0) throw new Error(`index.html names scripts that were joined: ${missing.join(', ')}`);
  writeFileSync(index, page);
}
