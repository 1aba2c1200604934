// `node scripts/run.mjs ng test`: runs a program of the project with all that it needs: the project's own Node, whatever
// Node the machine has, and the packages. This file and `prepare.mjs` are all that an older Node has to understand.
import { spawn } from 'node:child_process';
import { delimiter, join } from 'node:path';
import { ensurePackages, root } from './prepare.mjs';

const binaries = (folder) => join(root, folder, 'node_modules/.bin');

ensurePackages('scripts/node');
process.env.PATH = [binaries('scripts/node'), process.env.PATH].join(delimiter);
// Installed by the Node that runs them: none of them has anything to say about an older one.
ensurePackages('.');
process.env.PATH = [binaries('.'), process.env.PATH].join(delimiter);

const [command, ...args] = process.argv.slice(2);
const program = spawn(command, args, { stdio: 'inherit' });
// From the keyboard the program hears them itself; it decides when it has ended.
process.on('SIGINT', () => undefined);
process.on('SIGTERM', () => program.kill('SIGTERM'));
program.once('error', ({ message }) => {
  console.error(message);
  process.exit(127);
});
program.once('exit', (code) => process.exit(code ?? 1));
