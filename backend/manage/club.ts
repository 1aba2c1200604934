import { inParts } from '../../src/app/core/tools/lists';
import { text } from '../documents/values';
import type { ServerFunctions } from '../functions/callables';
import { removeLater } from '../removals/removals';
import { leaguesOfClubs } from '../rules/roles';
import type { Project } from './project';

type StartedSession = ServerFunctions['platformStartSupportSession']['answer'];

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** Deletes a club with all its data. The accounts of its people stay, since they may belong to other clubs. */
export async function deleteClub(project: Project, clubId: string): Promise<void> {
  const { database, change, serve } = project;
  // First, so that members write nothing more.
  await project.call('platformSetClubStatus', { clubId, status: 'suspended' });
  const reason = 'The club is deleted.';
  const { session } = (await project.call('platformStartSupportSession', { clubId, reason })) as StartedSession;
  const leagues = await serve((_, draft) => {
    const ids = leaguesOfClubs(draft, new Set([clubId])).map(({ id }) => id);
    // The club's logo can be in the folder of any league. `deleteLeagueCascade` would keep it.
    const folders = [`club-training/${clubId}`, ...ids.map((id) => `league-branding/${id}`)];
    removeLater(draft, `club ${clubId}`, { documents: [], folders: folders.map((folder) => ({ folder })) });
    return ids;
  });
  for (const leagueId of leagues) await project.call('deleteLeagueCascade', { leagueId });
  // The server deletes the details of a league in the background.
  const removals = [`club ${clubId}`, ...leagues].map((id) => database.doc(`removals/${id}`));
  while ((await database.getAll(...removals)).some(({ exists }) => exists)) await pause(1000);

  const { docs } = await database.collection('clubPlayers').where('clubId', '==', clubId).select().get();
  for (const some of inParts(docs, 20)) {
    await change((_, draft) => some.forEach(({ ref }) => draft.remove(ref.path)));
  }
  const { slug } = (await database.doc(`clubAccounts/${clubId}`).get()).data() ?? {};
  await project.call('platformDeleteEmptyClub', { clubId, confirmation: text(slug) });
  await project.call('platformEndSupportSession', { sessionId: session.id });
}
