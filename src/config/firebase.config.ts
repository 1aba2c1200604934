import type { ProjectConnection } from './project-connection';

/**
 * The hosted project that a production build talks to. Fill in the values that the Firebase console
 * shows for the project's web app; without them the app runs in demo mode.
 */
export const projectConnection: ProjectConnection | undefined = undefined;
