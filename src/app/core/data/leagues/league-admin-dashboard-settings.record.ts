import { fieldsOf, instant, optionalText } from '../stored-values';

/** Which sections and actions of the dashboard the league admins may use, by name. */
export interface LeagueAdminDashboardSettings {
  readonly sections: Readonly<Record<string, boolean>>;
  readonly actions: Readonly<Record<string, boolean>>;
  readonly updatedAt?: string;
  readonly updatedByUserId?: string;
}

export function mapLeagueAdminDashboardSettings(value: unknown): LeagueAdminDashboardSettings | undefined {
  const stored = fieldsOf(value);
  return (
    stored && {
      sections: mapBooleanRecord(stored['sections']),
      actions: mapBooleanRecord(stored['actions']),
      updatedAt: instant(stored['updatedAt']),
      updatedByUserId: optionalText(stored['updatedByUserId']),
    }
  );
}

const mapBooleanRecord = (value: unknown): Record<string, boolean> =>
  Object.fromEntries(
    Object.entries(fieldsOf(value) ?? {}).filter((entry): entry is [string, boolean] => typeof entry[1] === 'boolean'),
  );
