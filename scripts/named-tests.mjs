// `npm test -- src/app/domain/standings tests/profile.test.ts`: which part of the tests runs each of these files, and how.
import { existsSync, globSync, readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { join, matchesGlob } from 'node:path';
import inNode from '../vitest.rules.config.ts';
import { root } from './prepare.mjs';

const partOf = (file) => {
  if (file.startsWith('tests/')) return 'roads';
  if (file.startsWith('backend/')) return file.startsWith('backend/rules/') ? 'access' : 'backend';
  return inNode.test.include.some((pattern) => matchesGlob(file, pattern)) ? 'rules' : 'app';
};

/** How the program that runs a part is told to run one file alone. */
const asked = {
  app: (file) => `--include=${file}`,
  access: (file) => file.slice('backend/'.length),
  backend: (file) => file.slice('backend/'.length),
};

/** The options for each part that runs some of the named files, or of those in the named folders. */
export function namedTests(names) {
  const options = new Map();
  for (const name of names) {
    const folder = name.replace(/^\.?\/|\/$/g, '');
    const files = folder.endsWith('.ts')
      ? globSync(folder, { cwd: root })
      : globSync(`${folder}/**/*.test.ts`, { cwd: root });
    if (files.length === 0) throw new Error(`There is no test in ${name}.`);
    for (const file of files) {
      const part = partOf(file);
      options.set(part, [...(options.get(part) ?? []), asked[part]?.(file) ?? file]);
    }
  }
  return options;
}

/** Stands in the folder of the build, so that any other build takes it away. */
const mark = join(root, 'dist/tovalo/built-for-roads');

/** Whether the app stands as it would be built now: a road that is being written runs at once. */
export function isBuiltForRoads() {
  if (!existsSync(mark)) return false;
  const built = statSync(mark).mtimeMs;
  const inFolders = ['src', 'public'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true }).map((path) => join(folder, path)),
  );
  return ['angular.json', 'package-lock.json', 'src', 'public', ...inFolders].every(
    (path) => path.endsWith('.test.ts') || statSync(join(root, path)).mtimeMs < built,
  );
}

export function markBuiltForRoads(begun) {
  writeFileSync(mark, '');
  utimesSync(mark, begun, begun);
}
