// `npm run build`: the app as a web host or a phone gets it. Takes the options of `ng build`.
import { finish } from './processes.mjs';

const code = await finish('npx', ['ng', 'build', ...process.argv.slice(2)]);
if (code) process.exit(code);
// What this needs may only just have been installed.
const { joinScripts } = await import('./join-scripts.mjs');
await joinScripts();
process.exit(0);
