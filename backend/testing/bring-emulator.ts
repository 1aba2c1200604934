// Installs the hosted database's emulator if it is missing. Prints the reason if that fails.
import { installEmulator } from './document-emulator';

process.stdout.write(installEmulator() ?? '');
