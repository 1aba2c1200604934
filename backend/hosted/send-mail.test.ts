import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';

import { Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';
import { Mailbox } from '../testing/mailbox';
import { deliver } from './mail-server';
import type { HostedWorld } from './replay';
import { sendWaitingMail, type MailService } from './send-mail';

const mailbox = new Mailbox();
let port: number;
beforeAll(async () => void (port = await mailbox.open()));
afterAll(() => mailbox.close());
afterEach(() => {
  mailbox.received.length = 0;
  mailbox.refusals.clear();
  mailbox.answer = Promise.resolve();
  answerTime = undefined;
  vi.useRealTimers();
});

/** The timeout for an answer of the mail server; undefined for the default. */
let answerTime: number | undefined;
const { world, put, fields } = openWorld();
const service: MailService = {
  linkOf: ({ kind, link }) => Promise.resolve(kind === 'resetPassword' ? `${link}&oobCode=secret` : link),
  deliver: (id, { to }, _, letter) =>
    deliver({ host: '127.0.0.1', port, from: 'Tovalo <tovalo@clube.test>' }, id, to, letter, answerTime),
};

/** Stores a mail without triggers, then sends it. */
async function send(mail: Fields): Promise<void> {
  const draft = new Draft(world.documents);
  draft.set('mails/m', { status: 'waiting', queuedAt: new Date().toISOString(), ...mail });
  world.documents.apply(draft);
  await handleEvent();
}
/** Handles the event of the mail. A second call simulates a repeated event. */
const handleEvent = () =>
  sendWaitingMail('mails/m', service, async (work) => {
    const draft = new Draft(world.documents);
    const answer = work(world as unknown as HostedWorld, draft);
    world.documents.apply(draft);
    return answer;
  });

it('writes in the language of the recipient, and marks the invite as sent', async () => {
  put('users/nuno', { language: 'es-ES' });
  put('clubInvites/i', { clubId: 'clube-marlume', status: 'pending', emailDeliveryStatus: 'queued' });
  const link = 'https://app.tovalo.example/invite/K7PQ2M?clubInviteId=i&code=K7PQ2M';
  await send({
    to: 'nuno@clube.test',
    kind: 'clubInvite',
    link,
    clubId: 'clube-marlume',
    fromUserId: 'rita',
    inviteId: 'i',
  });
  await handleEvent();

  expect(mailbox.received).toHaveLength(1);
  const [{ to, headers, text, html } = { to: '', headers: '', text: '', html: '' }] = mailbox.received;
  expect(to).toBe('nuno@clube.test');
  expect(headers).toMatch(/^Subject: /m);
  expect(text).toContain('te ha invitado a Tovalo');
  expect(text).toContain(link);
  expect(text).toContain('K7PQ2M');
  expect(html).toContain('<title>Invitación para entrar en Clube Marlume</title>');
  expect(html).toContain(`href="${link.replace('&', '&amp;')}"`);
  expect(fields('clubInvites/i')).toMatchObject({ emailDeliveryStatus: 'sent', emailSendCount: 1 });
});

it('escapes user input in headers and HTML', async () => {
  put('clubAccounts/clube-marlume', { name: 'Marlume & Filhos\r\nBcc: <b>eva@clube.test</b>' });
  const link = 'https://app.tovalo.example/app/home';
  await send({ to: 'ana@clube.test', kind: 'clubJoinAccepted', link, clubId: 'clube-marlume' });
  const [mail] = mailbox.received;
  expect(mail?.headers).not.toMatch(/^Bcc:/im);
  expect(mail?.html).toContain('Marlume &amp; Filhos Bcc b eva clube. test b');
  expect(mail?.html).not.toContain('<b>');
});

it('stores no code for resetting a password', async () => {
  await send({
    to: 'ana@clube.test',
    kind: 'resetPassword',
    link: 'https://app.tovalo.example/auth/action?mode=resetPassword',
  });
  expect(mailbox.received[0]?.text).toContain('oobCode=secret');
  expect(JSON.stringify(world.documents.all().map((document) => document.fields))).not.toContain('oobCode');
});

const joined = { to: 'ana@clube.test', kind: 'clubJoinAccepted', link: 'https://app.tovalo.example/app/home' };

it('sends a mail once if its event arrives several times', async () => {
  let say = (_: unknown): void => undefined;
  mailbox.answer = new Promise((resolve) => (say = resolve));
  const first = send(joined);
  await expect(handleEvent()).rejects.toThrow('being sent');
  say('taken');
  await first;
  await handleEvent();
  expect(mailbox.received).toHaveLength(1);
  expect(fields('mails/m')).toMatchObject({ status: 'sent' });
});

it('sends a mail at most twice if the server does not confirm it', async () => {
  mailbox.answer = new Promise(() => undefined);
  answerTime = 2000;
  await expect(send(joined)).rejects.toThrow('Timeout');
  await expect(handleEvent()).rejects.toThrow('Timeout');
  await handleEvent();
  await handleEvent();
  expect(mailbox.received).toHaveLength(2);
  expect(fields('mails/m')).toMatchObject({ status: 'failed', cause: 'silence' });
});

it('retries a mail ten minutes after its sender has crashed', async () => {
  const minutesAgo = (count: number) => new Date(Date.now() - count * 60_000).toISOString();
  await expect(send({ ...joined, deliveries: 1, sendingSince: minutesAgo(5) })).rejects.toThrow('being sent');
  await send({ ...joined, deliveries: 1, sendingSince: minutesAgo(11) });
  expect(mailbox.received).toHaveLength(1);
});

it('retries after temporary errors only, and stores the reason of a failure', async () => {
  const mail = { kind: 'clubJoinAccepted', link: 'https://app.tovalo.example/app/home' };
  mailbox.refusals.set('ana@clube.test', '451 come back later');
  await expect(send({ ...mail, to: 'ana@clube.test' })).rejects.toThrow();
  expect(fields('mails/m')).toMatchObject({
    status: 'waiting',
    tries: 1,
    reason: expect.stringContaining('come back'),
  });
  mailbox.refusals.clear();
  await handleEvent();
  expect(fields('mails/m')).toMatchObject({ status: 'sent' });

  mailbox.refusals.set('gone@clube.test', '550 no such mailbox');
  await send({ ...mail, to: 'gone@clube.test' });
  expect(fields('mails/m')).toMatchObject({ status: 'failed', reason: expect.stringContaining('no such mailbox') });

  const yesterday = new Date(Date.now() - 86_400_000).toISOString();
  mailbox.refusals.set('ana@clube.test', '451 come back later');
  await send({ ...mail, to: 'ana@clube.test', queuedAt: yesterday });
  expect(fields('mails/m')).toMatchObject({ status: 'failed', reason: expect.stringContaining('come back') });
});
