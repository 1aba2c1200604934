/** Which sections and actions of the dashboard the league admins may use, by name. */
export interface LeagueAdminDashboardSettings {
  readonly sections: Readonly<Record<string, boolean>>;
  readonly actions: Readonly<Record<string, boolean>>;
  readonly updatedAt?: string;
  readonly updatedByUserId?: string;
}
