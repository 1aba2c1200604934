import { createHash, timingSafeEqual } from 'node:crypto';

import { getAuth, type UserRecord } from 'firebase-admin/auth';
import { getFirestore, type Firestore } from 'firebase-admin/firestore';
import { getMessaging } from 'firebase-admin/messaging';
import { getStorage } from 'firebase-admin/storage';
import { defineJsonSecret, defineSecret } from 'firebase-functions/params';

import type { KnownAccount } from '../accounts/account-world';
import { sampleChannel } from '../functions/clubs/channel-videos';
import type { LatestVideos } from '../functions/clubs/club-media';
import type { ChannelVideo, YouTubeChannel } from '../functions/function-world';
import { appOrigin, nearOrigin } from '../mails/links';
import { needsCode, type CodeMail } from '../mails/waiting-mails';
import type { SentPush } from '../records/record-world';
import { isKept, type EmptiedFolder } from '../removals/removals';
import type { Accounts } from './firestore';
import { deliver, tryMailServer, type MailServer } from './mail-server';
import { isAppleToken, isGone, messageOf } from './push-message';
import type { MailService } from './send-mail';
import { readLatestVideos, readYouTubeChannel } from './youtube';

/** Whether this runs in the emulator. There, mails and pushes are not sent: tests read them from the database. */
const isEmulated = process.env['FUNCTIONS_EMULATOR'] === 'true';

/**
 * The time to collect events before a write. The emulator handles events one after the other, so there a pause would
 * delay all of them.
 */
export const eventCollectionTime = isEmulated ? 0 : undefined;

/** Returns the origin of links in mails. In the hosted project, it's fixed, so that the caller can't change it. */
export const originFor = (page: string | undefined): string => (isEmulated ? nearOrigin(page) : appOrigin);

const mostAccounts = 100;

export const accounts: Accounts = {
  async read(keys) {
    const found = new Map<string, KnownAccount>();
    // Cards can have invalid addresses. The SDK rejects the whole batch if one has no text on both sides of its "@".
    const valid = keys.filter((key) => !key.startsWith('mailto:') || /^mailto:[^@]+@[^@]+$/.test(key));
    for (let at = 0; at < valid.length; at += mostAccounts) {
      const asked = valid.slice(at, at + mostAccounts);
      const { users } = await getAuth().getUsers(
        asked.map((key) => (key.startsWith('mailto:') ? { email: key.slice('mailto:'.length) } : { uid: key })),
      );
      for (const user of users) found.set(user.uid, accountOf(user)).set(`mailto:${user.email}`, accountOf(user));
    }
    return found;
  },

  async make(call) {
    const [kind, what] = [call.slice(0, call.indexOf(' ')), call.slice(call.indexOf(' ') + 1)];
    if (kind === 'token') return getAuth().createCustomToken(what);
    if (kind === 'channel') return JSON.stringify(await readChannel(JSON.parse(what)));
    const { email, displayName } = JSON.parse(what) as { email: string; displayName: string };
    // Without a password, the account can't be used yet. If a later step fails, the retry finds it by its address.
    return (await getAuth().createUser({ email, ...(displayName && { displayName }) })).uid;
  },
};

const youtubeKey = defineSecret('YOUTUBE_KEY', { description: 'A key for the YouTube Data API, or "none".' });

const youtubeFunctions = ['saveClubYouTubeChannel', 'syncClubYouTubeChannel', 'follow_broadcasts'];
export const secretsOf = (name: string) => (!isEmulated && youtubeFunctions.includes(name) ? [youtubeKey] : []);

export const latestVideos = (wanted: LatestVideos): Promise<ChannelVideo[]> =>
  readLatestVideos(wanted, youtubeKey.value());

async function readChannel({ page, origin }: { page: string; origin: string }): Promise<YouTubeChannel> {
  return isEmulated ? sampleChannel(page, origin) : readYouTubeChannel(page, youtubeKey.value());
}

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

const mailServer = defineJsonSecret<MailServer>('MAIL_SERVER', {
  description: 'The mail server: {"host": "…", "port": 465, "user": "…", "password": "…", "from": "Tovalo <…>"}.',
});
export const mailSecrets = isEmulated ? [] : [mailServer];

const setUpWord = defineSecret('SET_UP_WORD', {
  description: 'Authenticates the deploy for the function "set_up". The first deploy creates it.',
});
export const setUpSecrets = isEmulated ? [] : [mailServer, setUpWord];

/** Whether a request comes from the deploy, which knows the secret SET_UP_WORD. */
export function isDeploy(word = ''): boolean {
  const digest = (text: string) => createHash('sha256').update(text).digest();
  return isEmulated || (setUpWord.value() !== '' && timingSafeEqual(digest(word), digest(setUpWord.value())));
}

function readMailServer(): MailServer {
  try {
    return mailServer.value();
  } catch {
    // The original error would contain a part of the secret.
    throw new Error('The secret MAIL_SERVER is missing or not valid JSON.');
  }
}

export async function takesMails(): Promise<'ready' | 'no password' | 'no answer'> {
  if (isEmulated) return 'ready';
  try {
    await tryMailServer(readMailServer());
    return 'ready';
  } catch (error) {
    console.error('The mail server fails:', error);
    return Object(error).code === 'EAUTH' ? 'no password' : 'no answer';
  }
}

export const mailService: MailService = {
  /**
   * Returns the link of a mail. Its code is created only now, when the mail is sent, so that codes are never stored.
   */
  async linkOf({ to, kind, link }) {
    if (!needsCode(kind)) return link;
    const code = new URL(await codeLinks[kind](to)).searchParams.get('oobCode') ?? '';
    return `${link}&oobCode=${encodeURIComponent(code)}`;
  },

  async deliver(id, { to, kind }, link, letter) {
    if (!isEmulated) return deliver(readMailServer(), id, to, letter);
    await getFirestore().collection('sentMails').add({ to, kind, link, letter, sentAt: new Date().toISOString() });
  },
};

const mostMessages = 500;

/**
 * Sends pushes. Returns those with an invalid device token. Other failures are not retried: the app shows the same
 * notifications.
 */
export async function sendPushes(pushes: readonly SentPush[]): Promise<SentPush[]> {
  if (isEmulated && pushes.length > 0) await addAll(getFirestore(), 'sentPushes', pushes);
  if (isEmulated || pushes.length === 0) return [];
  const reachable = pushes.filter(({ to }) => !isAppleToken(to));
  const gone = pushes.filter(({ to }) => isAppleToken(to));
  const reasons: string[] = [];
  for (let at = 0; at < reachable.length; at += mostMessages) {
    const group = reachable.slice(at, at + mostMessages);
    const { responses } = await getMessaging().sendEach(group.map(messageOf));
    gone.push(...group.filter((_, index) => isGone(responses[index]?.error)));
    reasons.push(...responses.flatMap(({ error }) => (error && !isGone(error) ? error.code : [])));
  }
  // Log the reasons, or a missing APNs key would go unnoticed.
  if (reasons.length > 0) console.error(`${reasons.length} of ${pushes.length} pushes failed:`, ...new Set(reasons));
  return gone;
}

async function addAll(database: Firestore, collection: string, all: readonly object[]): Promise<void> {
  const batch = database.batch();
  for (const one of all) batch.create(database.collection(collection).doc(), one);
  await batch.commit();
}

export async function emptyFolder(emptied: EmptiedFolder): Promise<void> {
  if (isEmulated) return;
  const bucket = getStorage().bucket();
  const [files] = await bucket.getFiles({ prefix: `${emptied.folder}/` });
  const gone = [bucket.file(emptied.folder), ...files].filter(({ name }) => !isKept(name, emptied));
  await Promise.all(gone.map((file) => file.delete({ ignoreNotFound: true })));
}
