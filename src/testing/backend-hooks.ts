import { getApp } from 'firebase/app';
import { inject } from 'vitest';

import { caughtUp } from '../app/core/connection/caught-up';

/** Calls a test hook of the local backend, for the project that this test file opened. */
export async function hook<T = unknown>(method: string, path: string, body?: object): Promise<T> {
  const address = new URL(`http://127.0.0.1:${inject('backendPort')}/__local/${path}`);
  address.searchParams.set('project', getApp().options.projectId ?? '');
  const response = await fetch(address, {
    method,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
  if (!response.ok) throw new Error(`${method} ${path}: ${response.status} ${await response.text()}`);
  // Open live queries of an earlier test still have its data for a moment, and new ones would start with it.
  if (path === 'reset') await caughtUp();
  return (await response.json().catch(() => undefined)) as T;
}

interface Mail {
  readonly to: string;
  readonly kind: string;
  readonly link: string;
}

/** The link in the latest mail to this address. */
export async function mailedLink(to: string): Promise<URL> {
  const mails = await hook<Mail[]>('GET', 'mails');
  const mail = mails.filter((sent) => sent.to === to).at(-1);
  if (!mail) throw new Error(`No mail to ${to}`);
  return new URL(mail.link);
}
