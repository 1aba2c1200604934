import { readFileSync } from 'node:fs';
import { relative } from 'node:path';
import { stripVTControlCharacters } from 'node:util';

/** Reads the report of a part: the number of passed tests, and the names of the flaky and failed ones. */
export function readReport(file) {
  const report = JSON.parse(readFileSync(file, 'utf8'));
  return report.testResults ? ofVitest(report) : ofPlaywright(report);
}

function ofVitest({ testResults }) {
  const found = { passed: 0, flaky: [], failed: [] };
  for (const { name, status, message, assertionResults } of testResults) {
    const file = relative(process.cwd(), name);
    for (const test of assertionResults) {
      const why = firstLine(test.failureMessages[0]);
      if (test.status === 'failed') found.failed.push({ name: `${file} › ${test.fullName}`, why });
      else if (why) found.flaky.push({ name: `${file} › ${test.fullName}`, why });
      else if (test.status === 'passed') found.passed += 1;
    }
    const hasFailedTest = assertionResults.some((test) => test.status === 'failed');
    // A file that failed to load has no tests.
    if (status === 'failed' && !hasFailedTest) found.failed.push({ name: file, why: firstLine(message) });
  }
  return found;
}

function ofPlaywright({ stats, suites, errors }) {
  const found = {
    passed: stats.expected,
    flaky: [],
    failed: errors.map((error) => ({ name: 'the end-to-end tests', ...why(error) })),
  };
  const look = (suite, path) => {
    for (const inner of suite.suites ?? []) look(inner, [...path, inner.title]);
    for (const { title, file, line, tests } of suite.specs) {
      for (const { status, results } of tests) {
        const list = { flaky: found.flaky, unexpected: found.failed }[status];
        const error = results.find((result) => result.error)?.error;
        list?.push({ name: [`tests/${file}:${line}`, ...path, title].join(' › '), ...why(error) });
      }
    }
  };
  for (const suite of suites) look(suite, []);
  return found;
}

const why = (error) => ({ why: firstLine(error?.message) });

const firstLine = (message = '') => stripVTControlCharacters(message).trim().split('\n')[0].slice(0, 300);
