import { fieldsOf, oneOf, trimmed } from '../../core/data/stored-values';

const pushCategories = ['chat', 'match', 'admin'] as const;
type PushCategory = (typeof pushCategories)[number];

const idNames = [
  'leagueId',
  'channelId',
  'messageId',
  'divisionId',
  'matchId',
  'clubId',
  'groupId',
  'requestId',
  'notificationId',
] as const;
type IdName = (typeof idNames)[number];

const pushTargetTypes = ['chat', 'match', 'admin', 'training', 'training_admin'] as const;
type PushTargetType = (typeof pushTargetTypes)[number];

const neededIds: Record<PushTargetType, readonly IdName[]> = {
  chat: ['channelId', 'messageId'],
  match: ['divisionId', 'matchId'],
  admin: [],
  training: ['clubId', 'groupId'],
  training_admin: ['clubId'],
};

/** The page that a tapped notification opens. The server sends all fields as strings. */
export interface PushNotificationTarget extends Readonly<Partial<Record<IdName, string>>> {
  readonly kind: string;
  readonly category: PushCategory;
  readonly targetType: PushTargetType;
  /** The user for whom the notification is. */
  readonly userId: string;
  /** Empty for notifications of a club. */
  readonly leagueId: string;
}

/** The longest id of a document. The id of a message about a match contains the ids of its channel and of a player. */
const longestId = 1500;

export function parsePushNotificationTarget(data: unknown): PushNotificationTarget | null {
  const fields = fieldsOf(data) ?? {};
  const read = (name: string, longest: number): string => trimmed(fields[name]).slice(0, longest);

  const kind = read('kind', 80);
  const category = oneOf(pushCategories, read('category', 20));
  const targetType = oneOf(pushTargetTypes, read('targetType', 20));
  const userId = read('userId', 180);
  const ids: Partial<Record<IdName, string>> = {};
  for (const name of idNames) {
    const id = read(name, longestId);
    if (id) ids[name] = id;
  }
  const isWhole =
    kind &&
    category &&
    targetType &&
    userId &&
    (ids.leagueId || ids.clubId) &&
    neededIds[targetType].every((name) => ids[name]);
  return isWhole ? { leagueId: '', ...ids, kind, category, targetType, userId } : null;
}
