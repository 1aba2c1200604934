import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import tseslint from 'typescript-eslint';

const ionicPaths = {
  name: '@ionic/angular',
  message: 'Import each part from its own path, such as @ionic/angular/ion-content.',
};
// Records and a part of the domain are named "chat", like an area of screens.
const above = (...areas) => ({
  regex: `^(?!\\./|.*/${areas.includes('domain') ? 'data' : '(?:data|domain)'}/chat/).*/(?:${areas.join('|')})/`,
  message: 'Imports point one way: screens to domain and shared, domain to core.',
});
const imports = (...patterns) => ({ 'no-restricted-imports': ['error', { paths: [ionicPaths], patterns }] });

const screens = ['auth', 'league', 'chat', 'admin', 'activities', 'platform'];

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
      ...imports(),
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
  // Only the start-up knows what stands above it: routes name the pages that they open.
  {
    files: ['src/app/core/**/*.ts'],
    ignores: ['src/app/core/start/**'],
    rules: imports(above('domain', 'shared', 'i18n', ...screens)),
  },
  {
    files: ['src/app/core/data/*/*.ts'],
    rules: imports(above('domain', 'shared', 'i18n', ...screens.filter((area) => area !== 'chat'))),
  },
  { files: ['src/app/domain/**/*.ts'], rules: imports(above('shared', 'i18n', ...screens)) },
  { files: ['src/app/shared/**/*.ts', 'src/app/i18n/**/*.ts'], rules: imports(above(...screens)) },
  ...screens.map((area) => ({
    files: [`src/app/${area}/**/*.ts`],
    ignores: ['src/app/league/tabs.routes.ts'],
    rules: imports(above(...screens.filter((other) => other !== area))),
  })),
]);
