// `node scripts/run.mjs ng test`: runs a program of the project with all that it needs: the project's own Node, whatever
// Node the machine has, and the packages. This file and `prepare.mjs` are all that an older Node has to understand.
import { spawn } from 'node:child_process';
import { constants } from 'node:os';
import { delimiter, join } from 'node:path';
import { endWithThis, ensurePackages, root } from './prepare.mjs';

const binaries = (folder) => join(root, folder, 'node_modules/.bin');

ensurePackages('scripts/node');
process.env.PATH = [binaries('scripts/node'), process.env.PATH].join(delimiter);
// Installed by the Node that runs them: none of them has anything to say about an older one.
ensurePackages('.');
process.env.PATH = [binaries('.'), process.env.PATH].join(delimiter);

const [command, ...args] = process.argv.slice(2);
const program = spawn(command, args, { stdio: 'inherit' });
endWithThis(program);
// From the keyboard the program hears it itself; it decides when it has ended.
process.on('SIGINT', () => undefined);
for (const signal of ['SIGTERM', 'SIGHUP']) process.on(signal, () => program.kill(signal));
// A signal to npm ends npm and its shell, and goes no further.
const { ppid } = process;
if (process.env.npm_lifecycle_event) setInterval(() => process.ppid === ppid || program.kill('SIGTERM'), 500);
program.once('error', ({ message }) => {
  console.error(message);
  process.exit(127);
});
program.once('exit', (code, signal) => process.exit(code ?? 128 + constants.signals[signal]));
