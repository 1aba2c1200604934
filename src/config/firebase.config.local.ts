import type { ProjectConnection } from './project-connection';

/** Set before the app loads by whoever wants another backend (the port) or a world of its own (the project). */
declare const TOVALO_BACKEND_PORT: number | undefined;
declare const TOVALO_PROJECT: string | undefined;
/** Set by tests that want to hear at once what is refused. */
declare const TOVALO_ROWS_TAKE: number;

const port = typeof TOVALO_BACKEND_PORT === 'undefined' ? 8787 : TOVALO_BACKEND_PORT;
const projectId = typeof TOVALO_PROJECT === 'undefined' ? 'tovalo-local' : TOVALO_PROJECT;

/** A project without a name stands for a build that was not configured: demo mode. */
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
