// `npm run build` builds the app for the web and the phone apps. It takes the options of `ng build`.
import { joinScripts } from './join-scripts.mjs';
import { finish } from './processes.mjs';

const code = await finish('ng', ['build', ...process.argv.slice(2)]);
if (code) process.exit(code);
await joinScripts();
process.exit(0);
