import type { ProjectConnection } from './project-connection';

/**
 * The hosted project of a production build. Fill in the values of the project's web app from the Firebase console.
 * Without them, the app runs in demo mode.
 */
export const projectConnection: ProjectConnection | undefined = undefined;
