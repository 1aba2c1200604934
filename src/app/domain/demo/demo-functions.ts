import { collectionOf, Documents, Draft, idOf, type DocumentChange } from '../../../../backend/documents/documents';
import type { Fields } from '../../../../backend/documents/values';
import { BackendError } from '../../../../backend/errors';
import type { Callable } from '../../../../backend/functions/call';
import { friendlyMatches } from '../../../../backend/functions/friendly-matches';
import type { FunctionWorld } from '../../../../backend/functions/function-world';
import { leagues } from '../../../../backend/functions/leagues';
import { playerGender } from '../../../../backend/functions/player-gender';
import { playerLists } from '../../../../backend/functions/player-list';
import { keepPlacePlayers } from '../../../../backend/records/place-players';
import { newRemovals, removalIn, removeNamed } from '../../../../backend/removals/removals';
import { supportSessions } from '../../../../backend/rules/roles';
import { collectionNames } from '../../core/data/collections';
import type { StoredFields } from '../../core/data/document';
import { leaguePath } from '../../core/data/leagues/league.writes';
import type { MemoryDocuments } from '../../core/data/memory-documents';
import type { UserProfile } from '../../core/data/people/user-profile.record';
import { plain, text } from '../../core/data/stored-values';
import { remove, replace } from '../../core/data/write-values';
import { clock } from '../../core/tools/clock';

/** The server functions that also work in demo mode, because they only need documents. */
const served: Readonly<Record<string, Callable>> = { ...friendlyMatches, ...leagues, ...playerGender, ...playerLists };

export function demoFunctions(documents: MemoryDocuments, currentUser: () => Pick<UserProfile, 'id' | 'email'> | null) {
  const run = (call: Callable, data: object): Promise<unknown> =>
    documents.transaction(async ({ apply }) => {
      const user = currentUser();
      const stored = documentsFor(documents.all(), user, text((data as { clubId?: unknown }).clubId));
      const store = (draft: Draft): readonly DocumentChange[] => {
        const changes = stored.apply(draft);
        for (const { path, after } of changes) {
          apply(after ? replace(path, plain(after.fields) as StoredFields) : remove(path));
        }
        return changes;
      };
      const world: Pick<FunctionWorld, 'documents' | 'serve'> = {
        documents: stored,
        serve(work) {
          const draft = new Draft(stored);
          const done = work(draft);
          for (const { path, after } of newRemovals(store(draft))) {
            const clearing = new Draft(stored);
            removeNamed(clearing, removalIn(after!, []));
            clearing.remove(path);
            store(clearing);
          }
          return done;
        },
      };
      const caller = user ? { uid: user.id, email: user.email, emailVerified: true, claims: {} } : undefined;
      return call({ world: world as FunctionWorld, caller, data: { ...data }, origin: '', from: '' });
    });

  const answer = (call: Callable) => async (data: object) => ({ data: await run(call, data).catch(asSdkSays) });

  return {
    ...Object.fromEntries(Object.entries(served).map(([name, call]) => [name, answer(call)])),

    async deleteLeagueCascade(data: { readonly leagueId?: unknown }) {
      const leagueId = text(data.leagueId);
      documents.forget((path, fields) => path.includes(`${leagueId}-season-`) || fields?.['leagueId'] === leagueId);
      await documents.commit([remove(leaguePath(leagueId))]);
      // If no league is left, restore the built-in ones.
      const isLast = (await documents.count({ collection: collectionNames.leagues })) === 0;
      if (isLast) documents.forget((path) => path.startsWith(leaguePath('')));
      return { data: {} };
    },
  };
}

const asSdkSays = (error: unknown): never => {
  if (!(error instanceof BackendError)) throw error;
  throw Object.assign(error, { code: `functions/${error.code}` });
};

/** A copy of the database in which the user may manage every club, also the one of the first league. */
function documentsFor(
  all: ReadonlyMap<string, StoredFields>,
  user: Pick<UserProfile, 'id'> | null,
  newClubId = '',
): Documents {
  const stored = new Documents();
  for (const [path, fields] of all) put(stored, path, fields);
  const clubIds = stored.list(collectionNames.leagues).map(({ fields }) => text(fields['clubAccountId']));
  for (const clubId of new Set([...clubIds, newClubId])) {
    const session = { clubId, actorUserId: user?.id, status: 'active', expiresAt: '9999' };
    put(stored, `${supportSessions}/${clubId}`, session);
  }
  return stored;
}

function put(documents: Documents, path: string, fields: StoredFields): void {
  const now = clock.now();
  documents.restore({ path, id: idOf(path), fields: fields as Fields, version: 0, createdAt: now, updatedAt: now });
}

/** Updates the names and accounts in places, as the server does after each write. */
export function keepPlaces(
  changes: Map<string, StoredFields | undefined>,
  stored: ReadonlyMap<string, StoredFields>,
): void {
  const sources: readonly string[] = [collectionNames.clubPlayers, collectionNames.divisionMembers];
  if (![...changes.keys()].some((path) => sources.includes(collectionOf(path)))) return;
  const draft = new Draft(documentsFor(stored, null));
  for (const [path, fields] of changes) {
    if (fields) draft.set(path, fields as Fields);
    else draft.remove(path);
  }
  keepPlacePlayers(draft, draft.changes());
  for (const { path, after } of draft.changes()) changes.set(path, after && (plain(after.fields) as StoredFields));
}
