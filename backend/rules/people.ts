import { always, changedFields, type Asker, type Rule, type Rules } from './rule';

const isOwnPlace = ({ uid }: Asker, [userId]: readonly string[]): boolean => userId === uid;

/** Under the user's own id. */
const own: Rule = { place: isOwnPlace, write: ({ asker, ids }) => isOwnPlace(asker, ids) };
const ownKeptByServer: Rule = { place: isOwnPlace };

/** In one collection with everybody else's, under an id that has the user's in it. */
const ownAmongOthers: Rule = {
  read: ({ uid }, { userId }) => userId === uid,
  write: (write) =>
    write.ids.some((id) => id.split('__').includes(write.asker.uid)) &&
    always(write, ({ userId }) => userId === write.asker.uid),
};

export const peopleRules: Rules = {
  users: {
    place: () => true,
    // The rest of the app trusts the admin role, so nobody may give it to themselves.
    write: (write) =>
      isOwnPlace(write.asker, write.ids) &&
      write.after !== undefined &&
      !changedFields(write).some((name) => name.startsWith('adminRole')),
  },
  'users/pushTokens': own,
  'users/chatChannelPreferences': own,
  'userClubAccess/clubs': ownKeptByServer,
  'userNotifications/items': ownKeptByServer,
  chatReadStates: ownAmongOthers,
  appNotificationStates: ownAmongOthers,
  chatChannelMemberships: { read: ({ uid }, { userId }) => userId === uid },
};
