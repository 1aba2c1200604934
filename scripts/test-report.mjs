import { readFileSync } from 'node:fs';
import { relative } from 'node:path';
import { stripVTControlCharacters } from 'node:util';

/** What a part's report says: how many passed, and by name what was late or failed. */
export function readReport(file) {
  const report = JSON.parse(readFileSync(file, 'utf8'));
  return report.testResults ? ofVitest(report) : ofRoads(report);
}

function ofVitest({ numPassedTests, testResults }) {
  const failed = testResults.flatMap(({ name, status, message, assertionResults }) => {
    const found = assertionResults.filter((test) => test.status === 'failed');
    const nameOfFile = relative(process.cwd(), name);
    // A file that could not even be loaded has no tests.
    if (status === 'failed' && found.length === 0) return [{ name: nameOfFile, why: firstLine(message) }];
    return found.map(({ fullName, failureMessages }) => ({
      name: `${nameOfFile} › ${fullName}`,
      why: firstLine(failureMessages[0]),
    }));
  });
  return { passed: numPassedTests, late: [], failed };
}

function ofRoads({ stats, suites, errors }) {
  const found = {
    passed: stats.expected,
    late: [],
    failed: errors.map((error) => ({ name: 'the roads', ...why(error) })),
  };
  const look = (suite, path) => {
    for (const inner of suite.suites ?? []) look(inner, [...path, inner.title]);
    for (const { title, file, line, tests } of suite.specs) {
      for (const { status, results } of tests) {
        const list = { flaky: found.late, unexpected: found.failed }[status];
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
