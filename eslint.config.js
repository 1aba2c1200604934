import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { basename, dirname, resolve } from 'node:path';

import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import tseslint from 'typescript-eslint';

// `npm run lint` caches its results. After a change of a rule in this file, delete node_modules/.cache/eslint.

const changeDetection = {
  name: '@angular/core',
  importNames: ['ChangeDetectionStrategy'],
  message: 'Leave it out: `OnPush` is the default.',
};
const ionicPaths = {
  name: '@ionic/angular',
  message: 'Import each part from its own path, such as @ionic/angular/ion-content.',
};
/** The layers of src/app, lowest first. A file imports from its own area and from lower layers. */
const layers = [
  ['core'],
  ['domain'],
  ['i18n'],
  ['shared'],
  ['auth', 'profile', 'league', 'chat', 'admin', 'activities', 'platform'],
  ['frame'],
  ['start'],
];
/** The areas of src/app/domain, each with the areas that it may import from. */
const domainImports = {
  divisions: ['seasons'],
  matches: ['divisions', 'seasons'],
  standings: ['divisions', 'matches'],
  chat: ['divisions', 'seasons'],
  'match-workflow': ['chat', 'divisions', 'matches'],
  'season-changes': ['chat', 'divisions', 'match-workflow', 'matches', 'seasons', 'standings'],
  'league-sync': ['chat', 'divisions', 'match-workflow', 'matches', 'season-changes', 'seasons', 'standings'],
  notifications: ['match-workflow', 'matches'],
  push: ['chat', 'league-sync'],
  demo: ['chat', 'divisions', 'matches'],
};
const placeOf = (path) => path.split('/src/app/')[1]?.split('/') ?? [];
const layerOf = (area) => layers.findIndex((areas) => areas.includes(area));
const mayUse = ([from, fromPart], [to, toPart]) => {
  if (!to || layerOf(to) < layerOf(from)) return true;
  if (from !== 'domain' || to !== 'domain') return to === from;
  return toPart === fromPart || (domainImports[fromPart] ?? []).includes(toPart);
};

const serverCode = resolve(import.meta.dirname, 'backend');
/** The demo mode runs server functions in the browser. Calls of server functions only need their types. */
const mayUseServer = (from, importKind) =>
  from.slice(0, 2).join('/') === 'domain/demo' ||
  (from.join('/') === 'core/connection/server-functions.ts' && importKind === 'type');

const followLayers = {
  create(context) {
    const from = placeOf(context.filename);
    const check = ({ source, importKind }) => {
      if (source?.type !== 'Literal' || !String(source.value).startsWith('.')) return;
      const file = resolve(dirname(context.filename), source.value);
      if (file.startsWith(`${serverCode}/`) && !mayUseServer(from, importKind)) {
        context.report({ node: source, message: 'Server code must not reach the app. Use `server-functions.ts`.' });
      }
      const to = placeOf(file);
      if (mayUse(from, to)) return;
      const [user, used] = [from, to].map((place) => place.slice(0, place[0] === 'domain' ? 2 : 1).join('/'));
      context.report({
        node: source,
        message: `"${user}" must not import from "${used}", which is not in a lower layer.`,
      });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

/** A text from another language's table, or from a constant that several tables share, is not translated. */
const copiedText = {
  selector: [
    "Identifier[name=/ptPT$/i]:not(.id, TSTypeQuery > *, Property[key.value='pt-PT'] *)",
    ...Object.entries({ enGB: /^(pt-PT|es-ES)$/, esES: /^(pt-PT|en-GB)$/ }).map(
      ([table, others]) =>
        `VariableDeclarator[id.name=/${table}$/i] > .init :matches(Literal[value=${others}], Identifier[name=/(enGB|esES)$/i], ObjectExpression > * > Identifier:not(.key))`,
    ),
  ].join(),
  message: 'Translate this text.',
};

/** The same text in two tables could have two translations, and only one of them counts. */
const onlyOnePhrase = {
  create(context) {
    const folder = dirname(context.filename);
    const others = readdirSync(folder)
      .filter((file) => file.endsWith('.phrases.ts') && file !== basename(context.filename))
      .map((file) => [file, readFileSync(resolve(folder, file), 'utf8')]);
    return {
      'VariableDeclarator > ObjectExpression > Property'({ key }) {
        const [other] = others.find(([, code]) => code.includes(`\n  ${context.sourceCode.getText(key)}:`)) ?? [];
        if (other) context.report({ node: key, message: `${other} translates this text, too.` });
      },
    };
  },
};

/** A `computed` that reads the time from `Date` keeps it, also on a page that stays open for days. */
const passingTime = [
  {
    selector:
      "NewExpression[callee.name='Date'][arguments.length=0], MemberExpression[object.name='Date'][property.name='now']",
    message: 'Use `clock`, which updates what depends on the time, or `nowText()` for the time in a record.',
  },
  {
    selector: "CallExpression[callee.name='computed'] CallExpression[callee.name='nowText']",
    message: 'Use `clock`: `nowText()` is only for records.',
  },
];

/** Angular writes a bound value into the field at each change, also while somebody types there. */
const rewrittenText = {
  selector:
    "Element[name=/^(input|textarea)$/]:not(:has(> TextAttribute[name='type'][value='color'])) > BoundAttribute[name='value']",
  message: 'Use `appValue`, which keeps what was typed until the user leaves the field.',
};

/** Newer than the oldest browsers in `.browserslistrc`. */
const tooNew = {
  selector: "MemberExpression[property.name='checkVisibility']",
  message: 'Use `isShown`: iOS has this only from 17.4 on.',
};

const knownImports = new Map();
/** The files that this one imports, statically or dynamically, except for types. */
function importsOf(file) {
  if (knownImports.has(file)) return knownImports.get(file);
  const code = existsSync(file) ? readFileSync(file, 'utf8') : '';
  const found = code.matchAll(
    /^(?:import|export) (?!type )([^;]*?) ?from '(\.[^']+)'|(?<!typeof )import\('(\.[^']+)'\)/gm,
  );
  const files = [...found]
    .filter(([, names = '']) => !/^\{(\s*type \w+( as \w+)?,?)+\s*\}$/.test(names))
    .map(([, , atOnce, later]) => resolve(dirname(file), `${atOnce ?? later}.ts`));
  knownImports.set(file, files);
  return files;
}

/** All files that `start` imports, also through others. Each has the path of imports that leads to it. */
function reachedFrom(start) {
  const paths = new Map(importsOf(start).map((file) => [file, [file]]));
  for (const [file, steps] of paths) {
    for (const next of importsOf(file)) if (!paths.has(next)) paths.set(next, [...steps, next]);
  }
  return paths;
}

const runByServer = reachedFrom(resolve(serverCode, 'hosted/functions.ts'));

/** Server functions have no pages. Angular would double their size, and so their start-up time. */
const keepServerSmall = {
  create: (context) => ({
    ImportDeclaration(node) {
      if (node.importKind === 'type' || !runByServer.has(context.filename)) return;
      if (!/^(@(angular|ionic|capacitor)|firebase|rxjs)\b/.test(node.source.value)) return;
      context.report({
        node,
        message: 'The server runs this file, too. Move what needs this package to another file.',
      });
    },
  }),
};

const avoidCycles = {
  create: (context) => ({
    Program(node) {
      const cycle = reachedFrom(context.filename)
        .get(context.filename)
        ?.map((file) => file.split('/').at(-1));
      if (cycle) context.report({ node, message: `These files import each other in a cycle: ${cycle.join(', ')}.` });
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
      // A floating promise hides its failure, and a condition on a promise is always true.
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      '@typescript-eslint/no-unused-private-class-members': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      'no-restricted-imports': ['error', { paths: [ionicPaths, changeDetection] }],
      '@angular-eslint/component-class-suffix': ['error', { suffixes: ['Component', 'Page'] }],
      '@angular-eslint/component-selector': ['error', { type: 'element', prefix: 'app', style: 'kebab-case' }],
      '@angular-eslint/directive-selector': ['error', { type: 'attribute', prefix: 'app', style: 'camelCase' }],
    },
  },
  {
    // In the hosted project a function runs again until its reads are cached, so each run must ask for the same ones.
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
    files: ['src/app/**/*.ts'],
    ignores: ['**/*.test.ts', 'src/app/core/tools/storage.ts'],
    rules: {
      'no-restricted-globals': [
        'error',
        ...['localStorage', 'sessionStorage'].map((name) => ({
          name,
          message: 'Browsers can refuse storage at any call. Use `safeLocalStorage` or `safeSessionStorage`.',
        })),
      ],
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      '@angular-eslint/template/label-has-associated-control': [
        'error',
        { controlComponents: ['app-number', 'app-number-choice'] },
      ],
      'no-restricted-syntax': ['error', rewrittenText],
    },
  },
  {
    // Tests may import from every layer.
    files: ['src/app/**/*.ts'],
    ignores: ['**/*.test.ts'],
    plugins: { layers: { rules: { 'no-upward-imports': followLayers, 'keep-server-small': keepServerSmall } } },
    rules: { 'layers/no-upward-imports': 'error', 'layers/keep-server-small': 'error' },
  },
  {
    files: ['{src,backend}/**/*.ts'],
    rules: { 'no-restricted-syntax': ['error', copiedText] },
  },
  {
    // The server uses `core/data` as well. It has no open pages.
    files: ['src/app/**/*.ts'],
    ignores: [
      '**/*.{test,fixture}.ts',
      'src/app/core/{connection,data}/**',
      'src/app/core/tools/{clock,time,unique-id}.ts',
    ],
    rules: { 'no-restricted-syntax': ['error', copiedText, tooNew, ...passingTime] },
  },
  {
    files: ['**/*.phrases.ts'],
    plugins: { phrases: { rules: { 'only-one': onlyOnePhrase } } },
    rules: { 'phrases/only-one': 'error' },
  },
  {
    files: ['{src,backend}/**/*.ts'],
    plugins: { cycles: { rules: { none: avoidCycles } } },
    rules: { 'cycles/none': 'error' },
  },
]);
