import { getAuth, type UserRecord } from 'firebase-admin/auth';
import { getFirestore, type Firestore } from 'firebase-admin/firestore';
import { getMessaging } from 'firebase-admin/messaging';
import { getStorage } from 'firebase-admin/storage';

import type { KnownAccount } from '../accounts/account-world';
import { needsCode, type CodeMail, type WaitingMail } from '../mails/waiting-mails';
import type { SentPush } from '../records/record-world';
import type { Accounts } from './firestore';
import type { EmptiedFolder } from './replay';

/** On a developer's machine: nothing leaves it, and tests read from the database what would have left. */
const isEmulated = process.env['FUNCTIONS_EMULATOR'] === 'true';

const mostAccounts = 100;

export const accounts: Accounts = {
  async read(keys) {
    const found = new Map<string, KnownAccount>();
    for (let at = 0; at < keys.length; at += mostAccounts) {
      const asked = keys.slice(at, at + mostAccounts);
      const { users } = await getAuth().getUsers(
        asked.map((key) => (key.startsWith('mailto:') ? { email: key.slice('mailto:'.length) } : { uid: key })),
      );
      for (const user of users) found.set(user.uid, accountOf(user)).set(`mailto:${user.email}`, accountOf(user));
    }
    return found;
  },

  async make(wish) {
    const [kind, what] = [wish.slice(0, wish.indexOf(' ')), wish.slice(wish.indexOf(' ') + 1)];
    if (kind === 'token') return getAuth().createCustomToken(what);
    const { email, displayName } = JSON.parse(what) as { email: string; displayName: string };
    // Without a password nobody enters: if the rest fails, the next try finds the account and goes on with it.
    return (await getAuth().createUser({ email, ...(displayName && { displayName }) })).uid;
  },
};

const accountOf = (user: UserRecord): KnownAccount => ({
  uid: user.uid,
  email: user.email ?? '',
  emailVerified: user.emailVerified,
  displayName: user.displayName ?? '',
  disabled: user.disabled,
  claims: user.customClaims ?? {},
  secret: user.providerData.some(({ providerId }) => providerId === 'password') ? 'kept by the service' : '',
});

const codeLinks: Readonly<Record<CodeMail, (email: string) => Promise<string>>> = {
  resetPassword: (email) => getAuth().generatePasswordResetLink(email),
  verifyEmail: (email) => getAuth().generateEmailVerificationLink(email),
};

/** Where the mail leads. Codes are made when it leaves, by the service that will be shown them. */
export async function linkOf({ to, kind, link }: WaitingMail): Promise<string> {
  if (!needsCode(kind)) return link;
  const code = new URL(await codeLinks[kind](to)).searchParams.get('oobCode') ?? '';
  return `${link}&oobCode=${encodeURIComponent(code)}`;
}

export async function sendMail(mail: WaitingMail): Promise<void> {
  const link = await linkOf(mail);
  if (isEmulated)
    await getFirestore()
      .collection('sentMails')
      .add({ ...mail, link, sentAt: new Date().toISOString() });
  else throw new Error('This project has no mail server yet.');
}

/** Best effort: who misses a push finds the same in the app. */
export async function sendPushes(pushes: readonly SentPush[]): Promise<void> {
  if (pushes.length === 0) return;
  if (isEmulated) await addAll(getFirestore(), 'sentPushes', pushes);
  else {
    const messages = pushes.map(({ to, payload }) => ({
      token: to,
      data: Object.fromEntries(Object.entries(payload).map(([name, value]) => [name, String(value)])),
    }));
    for (let at = 0; at < messages.length; at += 500) await getMessaging().sendEach(messages.slice(at, at + 500));
  }
}

async function addAll(database: Firestore, collection: string, all: readonly object[]): Promise<void> {
  const batch = database.batch();
  for (const one of all) batch.create(database.collection(collection).doc(), one);
  await batch.commit();
}

export async function emptyFolder({ folder, except }: EmptiedFolder): Promise<void> {
  if (isEmulated) return;
  const [files] = await getStorage()
    .bucket()
    .getFiles({ prefix: `${folder}/` });
  const gone = files.filter(({ name }) => !except.some((kept) => name.startsWith(`${kept}/`)));
  await Promise.all(gone.map((file) => file.delete({ ignoreNotFound: true })));
}
