// `node scripts/run.mjs node scripts/build-functions.mjs` bundles the functions for Firebase into dist/functions.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { rolldown } from 'rolldown';
import { root } from './prepare.mjs';

const folder = join(root, 'dist/functions');
rmSync(folder, { recursive: true, force: true });
const bundle = async (input, output) => {
  const external = [/^firebase-/, /^nodemailer/, /^node:/];
  return (await rolldown({ cwd: root, input, platform: 'node', external })).write(output);
};
const { output } = await bundle('backend/hosted/functions.ts', {
  file: join(folder, 'index.js'),
  format: 'cjs',
  outro: 'module.exports = functions;',
});
// Angular would double the size, and so the time that a function takes to start.
if (output[0].moduleIds.some((id) => id.includes('/@angular/'))) {
  console.error('The functions load Angular. Import their rules from files that do not need it.');
  process.exit(1);
}
// Only for `firebase emulators:start`.
await bundle('backend/hosted/suite/lay-sample.ts', { file: join(folder, 'lay-sample.mjs'), format: 'esm' });

// Packages that Firebase installs for the functions.
const { dependencies, devDependencies } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));
const used = output.flatMap(({ imports }) => imports).filter((name) => !name.startsWith('node:'));
const packages = [...new Set(used.map((name) => name.split('/')[0]))].sort();
const versions = packages.map((name) => [name, { ...dependencies, ...devDependencies }[name]]);
const description = { name: 'functions', private: true, main: 'index.js', engines: { node: '24' } };
writeFileSync(
  join(folder, 'package.json'),
  `${JSON.stringify({ ...description, dependencies: Object.fromEntries(versions) }, undefined, 2)}\n`,
);
console.log(`${Math.round(output[0].code.length / 1024)} kB in dist/functions, with ${packages.join(', ')}`);
