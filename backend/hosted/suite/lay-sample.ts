// Fills an empty project of the Firebase emulators with a sample club.
import { initializeApp } from 'firebase-admin/app';
import { getAuth } from 'firebase-admin/auth';

import { fillWithSeed, password } from './lay-seed';

const projectId = process.env['GCLOUD_PROJECT'] ?? 'demo-no-project';
initializeApp({ projectId });
const { users } = await getAuth().listUsers(1);
if (users.length === 0) {
  await fillWithSeed('clube', projectId);
  console.log('The sample club is ready. Sign in as ana@clube.test, or as rita@clube.test for the dashboard.');
  console.log(`The password is ${password}.`);
}
