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
  ['auth', 'league', 'chat', 'admin', 'activities', 'platform'],
];
const areaOf = (path) => path.split('/src/app/')[1]?.split('/')[0];
const floorOf = (area) => floors.findIndex((areas) => areas.includes(area));

const importsPointDown = {
  create(context) {
    const from = areaOf(context.filename);
    const check = ({ source }) => {
      if (source?.type !== 'Literal' || !String(source.value).startsWith('.')) return;
      const to = areaOf(resolve(dirname(context.filename), source.value));
      if (!to || to === from || floorOf(to) < floorOf(from)) return;
      context.report({ node: source, message: `Imports point one way: "${from}" uses nothing of "${to}".` });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

export default defineConfig([
  globalIgnores(['dist/', '.angular/', 'android/', 'ios/', 'playwright-report/', 'test-results/']),
  {
    files: ['**/*.ts'],
    extends: [tseslint.configs.recommended, tseslint.configs.stylistic],
    rules: {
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
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
  {
    // Routes name the pages that they open.
    files: ['src/app/**/*.ts'],
    ignores: ['src/app/core/start/**', 'src/app/league/tabs.routes.ts'],
    plugins: { rooms: { rules: { 'imports-point-down': importsPointDown } } },
    rules: { 'rooms/imports-point-down': 'error' },
  },
]);
