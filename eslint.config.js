import { existsSync, readFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';

import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import tseslint from 'typescript-eslint';

const ionicPaths = {
  name: '@ionic/angular',
  message: 'Import each part from its own path, such as @ionic/angular/ion-content.',
};
/** The floors of src/app, lowest first: a file imports from its own floor or a lower one, screens only from their own area. */
const floors = [
  ['core'],
  ['domain'],
  ['i18n'],
  ['shared'],
  ['auth', 'profile', 'league', 'chat', 'admin', 'activities', 'platform'],
  ['frame'],
  ['start'],
];
/** The rooms of src/app/domain, each with the rooms that it stands on: they come before it. */
const domainRooms = {
  divisions: ['seasons'],
  matches: ['divisions', 'seasons'],
  standings: ['divisions', 'matches'],
  chat: ['divisions', 'seasons'],
  'match-workflow': ['chat', 'divisions', 'matches'],
  'season-changes': ['chat', 'divisions', 'match-workflow', 'matches', 'seasons', 'standings'],
  'league-sync': ['chat', 'divisions', 'match-workflow', 'matches', 'season-changes', 'seasons', 'standings'],
  push: ['league-sync'],
  demo: ['chat', 'divisions', 'matches'],
};
const placeOf = (path) => path.split('/src/app/')[1]?.split('/') ?? [];
const floorOf = (area) => floors.findIndex((areas) => areas.includes(area));
const mayUse = ([from, fromRoom], [to, toRoom]) => {
  if (!to || floorOf(to) < floorOf(from)) return true;
  if (from !== 'domain' || to !== 'domain') return to === from;
  return toRoom === fromRoom || (domainRooms[fromRoom] ?? []).includes(toRoom);
};

const importsPointDown = {
  create(context) {
    const from = placeOf(context.filename);
    const check = ({ source }) => {
      if (source?.type !== 'Literal' || !String(source.value).startsWith('.')) return;
      const to = placeOf(resolve(dirname(context.filename), source.value));
      if (mayUse(from, to)) return;
      const [user, used] = [from, to].map((place) => place.slice(0, place[0] === 'domain' ? 2 : 1).join('/'));
      context.report({ node: source, message: `Imports point one way: "${user}" uses nothing of "${used}".` });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

const needs = new Map();
/** The files that this one needs while it runs, sooner or later: a type alone closes no circle. */
function neededBy(file) {
  if (needs.has(file)) return needs.get(file);
  const code = existsSync(file) ? readFileSync(file, 'utf8') : '';
  const found = code.matchAll(
    /^(?:import|export) (?!type )([^;]*?) ?from '(\.[^']+)'|(?<!typeof )import\('(\.[^']+)'\)/gm,
  );
  const files = [...found]
    .filter(([, names = '']) => !/^\{(\s*type \w+( as \w+)?,?)+\s*\}$/.test(names))
    .map(([, , atOnce, later]) => resolve(dirname(file), `${atOnce ?? later}.ts`));
  needs.set(file, files);
  return files;
}

const importsCloseNoCircle = {
  create: (context) => ({
    Program(node) {
      const way = new Map(neededBy(context.filename).map((file) => [file, [file]]));
      for (const [file, steps] of way) {
        for (const next of neededBy(file)) if (!way.has(next)) way.set(next, [...steps, next]);
      }
      const circle = way.get(context.filename)?.map((file) => file.split('/').at(-1));
      if (circle) context.report({ node, message: `These files need each other in a circle: ${circle.join(', ')}.` });
    },
  }),
};

export default defineConfig([
  globalIgnores(['dist/', '.angular/', 'android/', 'ios/', 'playwright-report/', 'test-results/']),
  {
    files: ['**/*.ts'],
    extends: [tseslint.configs.recommended, tseslint.configs.stylistic],
    languageOptions: {
      parserOptions: {
        projectService: { allowDefaultProject: ['*.ts', 'scripts/*.ts'] },
        tsconfigRootDir: import.meta.dirname,
      },
    },
    rules: {
      // A promise that nobody waits for hides its failure, and a check on one is always true.
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      'no-restricted-imports': ['error', { paths: [ionicPaths] }],
      '@angular-eslint/component-class-suffix': ['error', { suffixes: ['Component', 'Page'] }],
      '@angular-eslint/component-selector': ['error', { type: 'element', prefix: 'app', style: 'kebab-case' }],
      '@angular-eslint/directive-selector': ['error', { type: 'attribute', prefix: 'app', style: 'camelCase' }],
      '@angular-eslint/prefer-on-push-component-change-detection': 'error',
    },
  },
  {
    // In the hosted project a function runs again until it has read all it asks for, so it must ask the same each time.
    files: ['backend/{functions,records}/**/*.ts'],
    ignores: ['**/*.{fixture,test}.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        { paths: [{ name: 'node:crypto', importNames: ['randomUUID'], message: 'Ids come from draft.newId().' }] },
      ],
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
  {
    // A test may bring together what the app keeps apart.
    files: ['src/app/**/*.ts'],
    ignores: ['**/*.test.ts'],
    plugins: { rooms: { rules: { 'imports-point-down': importsPointDown } } },
    rules: { 'rooms/imports-point-down': 'error' },
  },
  {
    files: ['{src,backend}/**/*.ts'],
    plugins: { circles: { rules: { none: importsCloseNoCircle } } },
    rules: { 'circles/none': 'error' },
  },
]);
