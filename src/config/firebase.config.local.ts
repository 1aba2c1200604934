import type { ProjectConnection } from './project-connection';

/** Set before the app loads, to use another port of the backend or another world (the project). */
declare const TOVALO_BACKEND_PORT: number | undefined;
declare const TOVALO_PROJECT: string | undefined;
/** Set by tests that need refusals without delay. */
declare const TOVALO_ROWS_TAKE: number;

const port = typeof TOVALO_BACKEND_PORT === 'undefined' ? 8787 : TOVALO_BACKEND_PORT;
const projectId = typeof TOVALO_PROJECT === 'undefined' ? 'tovalo-local' : TOVALO_PROJECT;

/** An empty project name means a build without configuration: demo mode. */
export const projectConnection: ProjectConnection | undefined = projectId
  ? {
      options: { projectId, apiKey: projectId, appId: projectId, authDomain: '127.0.0.1', storageBucket: projectId },
      localBackend: {
        host: '127.0.0.1',
        port,
        get rowsTake() {
          return typeof TOVALO_ROWS_TAKE === 'undefined' ? undefined : TOVALO_ROWS_TAKE;
        },
      },
    }
  : undefined;
