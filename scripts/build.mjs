// `npm run build`: the app as a web host or a phone gets it. Takes the options of `ng build`.
import { ensurePackages } from './prepare.mjs';
import { finish } from './processes.mjs';

ensurePackages();
process.exit(await finish('npx', ['ng', 'build', ...process.argv.slice(2)]));
