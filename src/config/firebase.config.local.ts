import type { ProjectConnection } from './project-connection';

/** Filled in by the build, or by the test runner, when the local backend listens on another port. */
declare const TOVALO_BACKEND_PORT: number | undefined;

const port = typeof TOVALO_BACKEND_PORT === 'undefined' ? 8787 : TOVALO_BACKEND_PORT;

export const projectConnection: ProjectConnection | undefined = {
  options: {
    projectId: 'tovalo-local',
    apiKey: 'local',
    appId: 'local',
    authDomain: '127.0.0.1',
    storageBucket: 'tovalo-local',
  },
  localBackend: { host: '127.0.0.1', port },
};
