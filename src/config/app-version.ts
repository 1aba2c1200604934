export interface AppVersionInfo {
  readonly version: string;
  readonly build: number;
  /** Day/month/year. */
  readonly releaseDate: string;
}

export const appVersion: AppVersionInfo = { version: '0.1.0-alpha.51', build: 54, releaseDate: '13/08/2026' };
