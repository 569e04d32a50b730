import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import typescript from 'typescript-eslint';

export default defineConfig(
  { ignores: ['dist/', '.angular/', '.korvex/', 'test-results/'] },
  {
    files: ['**/*.ts'],
    extends: [typescript.configs.recommended],
    rules: {
      '@typescript-eslint/consistent-type-imports': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/no-empty-function': 'off',
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      // The guided tours, dictionaries and other pages know these names.
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/no-output-on-prefix': 'off',
      '@angular-eslint/no-output-native': 'off',
      'no-restricted-imports': ['error', { patterns: [{ regex: '#core/../|^server/', message: 'Not from here.' }] }],
    },
  },
  // Imports run one way: model, core, shared, areas, shell.
  {
    files: ['src/app/core/**/*.ts'],
    rules: {
      'no-restricted-imports': ['error', { patterns: ['#shared/*', '**/shared/*', '**/shell/*', '**/auth/*'] }],
    },
  },
  {
    files: ['src/app/shared/**/*.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: ['**/shell/*', '**/auth/*', '**/customers/*'] }] },
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      // A button with an icon alone is named by its label.
      '@angular-eslint/template/elements-content': ['error', { allowList: ['aria-label', 'label'] }],
    },
  },
);
