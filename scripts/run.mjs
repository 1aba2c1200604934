// `node scripts/run.mjs ng test` runs a program with the project's own version of Node and its packages, and installs
// both if needed. Only this file and `prepare.mjs` must work on an older Node.
import { spawn } from 'node:child_process';
import { existsSync, readdirSync } from 'node:fs';
import { constants } from 'node:os';
import { delimiter, join } from 'node:path';
import { endWithThis, ensurePackages, root } from './prepare.mjs';

/** npm before 11.6 deletes the link to Node in `.bin`, because the packages for other platforms have one of the same name. */
function ownNode() {
  const packages = join(root, 'scripts/node/node_modules');
  const folders = readdirSync(packages).map((name) => join(packages, name, 'bin'));
  return folders.filter((folder) => existsSync(join(folder, 'node')));
}

let program;
// npm does not forward signals: when npm ends, end too.
const { ppid } = process;
const end = () => (program ? program.kill('SIGTERM') : process.exit(1));
if (process.env.npm_lifecycle_event) setInterval(() => process.ppid === ppid || end(), 500);

await ensurePackages('scripts/node');
process.env.PATH = [...ownNode(), process.env.PATH].join(delimiter);
// Installed with the project's own Node, so that npm does not warn about an older one.
await ensurePackages('.');
process.env.PATH = [join(root, 'node_modules/.bin'), process.env.PATH].join(delimiter);

const [command, ...args] = process.argv.slice(2);
program = spawn(command, args, { stdio: 'inherit' });
endWithThis(program);
// Ctrl+C also reaches the program, which decides when to exit.
process.on('SIGINT', () => undefined);
for (const signal of ['SIGTERM', 'SIGHUP']) process.on(signal, () => program.kill(signal));
program.once('error', ({ message }) => {
  console.error(message);
  process.exit(127);
});
program.once('exit', (code, signal) => process.exit(code ?? 128 + constants.signals[signal]));
