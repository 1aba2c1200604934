import { collectionNames } from '../collections';
import type { RecordReader } from '../record-reader';
import { mapUndeliveredMail, type UndeliveredMail } from './undelivered-mail.record';

const mostMails = 20;

export const mailReads = (reader: RecordReader) => ({
  /** The e-mails that were not delivered, latest first. Only platform admins have access. */
  async getUndeliveredMails(): Promise<UndeliveredMail[]> {
    const latest = { collection: collectionNames.mails, orderBy: [['failedAt', 'desc']], limit: mostMails } as const;
    return (await reader.all(latest, mapUndeliveredMail)).filter((mail) => mail !== undefined);
  },
});
