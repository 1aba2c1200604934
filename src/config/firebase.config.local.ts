import { emulators } from '../../firebase.json';
import type { ProjectConnection } from './project-connection';

/** Set before the app loads, to use another port of the backend or another world (the project). */
declare const TOVALO_BACKEND_PORT: number | undefined;
declare const TOVALO_PROJECT: string | undefined;
/** Set by tests that need refusals without delay. */
declare const TOVALO_ROWS_TAKE: number;

/** End-to-end tests set these on the pages of a running `npm start`, whose build has a port of its own. */
const ofPage = globalThis as { readonly TOVALO_BACKEND_PORT?: number; readonly TOVALO_PROJECT?: string };
const ofBuild = typeof TOVALO_BACKEND_PORT === 'undefined' ? undefined : TOVALO_BACKEND_PORT;
/** `ng serve` alone sets no port: it runs on what `firebase emulators:start` has started, and on its default project. */
const port = ofPage.TOVALO_BACKEND_PORT ?? ofBuild;
const usualProject = port === undefined ? 'demo-no-project' : 'tovalo-local';
const projectOfBuild = typeof TOVALO_PROJECT === 'undefined' ? usualProject : TOVALO_PROJECT;
const projectId = ofPage.TOVALO_PROJECT ?? projectOfBuild;
const portOf = (name: 'auth' | 'firestore' | 'functions' | 'storage') => port ?? emulators[name].port;

/** An empty project name means a build without configuration: demo mode. */
export const projectConnection: ProjectConnection | undefined = projectId
  ? {
      options: { projectId, apiKey: projectId, appId: projectId, authDomain: '127.0.0.1', storageBucket: projectId },
      localBackend: {
        host: '127.0.0.1',
        ports: {
          auth: portOf('auth'),
          firestore: portOf('firestore'),
          functions: portOf('functions'),
          storage: portOf('storage'),
        },
        get rowsTake() {
          return typeof TOVALO_ROWS_TAKE === 'undefined' ? undefined : TOVALO_ROWS_TAKE;
        },
      },
    }
  : undefined;
