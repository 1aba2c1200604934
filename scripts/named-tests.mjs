// Finds the part of `npm test` that runs a named file or folder, and the options to run only that.
import { existsSync, globSync, readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { join, matchesGlob, relative, resolve } from 'node:path';
import inNode from '../vitest.fast.config.ts';
import { root } from './prepare.mjs';

const partOf = (file) => {
  if (inNode.test.include.some((pattern) => matchesGlob(file, pattern))) return 'fast';
  if (file === 'tests/webkit.test.ts') return 'webkit';
  if (file.startsWith('tests/')) return 'e2e';
  if (file.startsWith('backend/')) return file.startsWith('backend/rules/') ? 'rules' : 'backend';
  return 'app';
};

/** The argument with which the runner of a part runs a single file. */
const fileArgument = {
  app: (file) => `--include=${file}`,
  rules: (file) => file.slice('backend/'.length),
  backend: (file) => file.slice('backend/'.length),
};

/** Maps each part with matching tests to the options that select them. Exits if a name selects no test. */
export function namedTests(names, partNames) {
  const options = new Map();
  for (const name of names) {
    const path = relative(root, resolve(root, name));
    const pattern = path.endsWith('.test.ts') ? path : join(path, '**/*.test.ts');
    const files = globSync(pattern, { cwd: root, exclude: ['**/node_modules'] });
    if (files.length === 0) {
      console.error(
        `"${name}" selects no test. Name a test file, a folder with tests, or one of: ${partNames.join(', ')}.`,
      );
      process.exit(1);
    }
    for (const file of files) {
      const part = partOf(file);
      options.set(part, [...(options.get(part) ?? []), fileArgument[part]?.(file) ?? file]);
    }
  }
  return options;
}

/** This file marks a build for end-to-end tests. Any other build deletes it, because it empties the build folder. */
const mark = join(root, 'dist/tovalo/built-for-e2e');

/** Whether the build is up to date. If so, named end-to-end tests start without a new build. */
export function isBuiltForE2e() {
  if (!existsSync(mark)) return false;
  const built = statSync(mark).mtimeMs;
  const inFolders = ['src', 'public'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true }).map((path) => join(folder, path)),
  );
  return ['.browserslistrc', 'angular.json', 'package-lock.json', 'src', 'public', ...inFolders].every(
    (path) => path.endsWith('.test.ts') || statSync(join(root, path)).mtimeMs < built,
  );
}

export function markBuiltForE2e(begun) {
  writeFileSync(mark, '');
  utimesSync(mark, begun, begun);
}
