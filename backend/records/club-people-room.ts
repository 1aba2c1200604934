import { parentsOf, seasonNumberOf } from '../../src/app/core/names/competition-id.rules';
import type { DocumentChange, Draft } from '../documents/documents';
import { isFields, text, texts, type Fields, type FieldValue } from '../documents/values';
import { leagueClubId } from '../rules/roles';
import { changesOf } from './changes';

/** The length from which on a club's list leaves out former players. A document can have 1 MB. */
const fullFrom = 600_000;

/**
 * Makes room in a club's list when the roster of a season is confirmed. Places no longer change then, so this seldom
 * conflicts with the writes of new entries.
 */
export function makeRoomForPeople(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { after } of changesOf(changes, 'seasons', 'rosterLockedAt')) {
    if (!after?.fields['rosterLockedAt']) continue;
    const list = draft.get(`clubPeople/${leagueClubId(draft, text(after.fields['leagueId']))}`);
    const kept = list && withRoom(list.fields);
    if (kept && kept !== list.fields) draft.set(list.path, kept);
  }
}

const lengthOf = (value: FieldValue): number => JSON.stringify(value).length;

/** Leaves out the people who have paused for the most seasons, until the others fit. Current players and admins stay. */
export function withRoom(people: Fields): Fields {
  let length = lengthOf(people);
  if (length <= fullFrom) return people;
  const entries = Object.entries(people);
  const latest = new Map<string, number>();
  for (const [, entry] of entries) {
    for (const { leagueId, number } of seasonsOf(entry)) {
      latest.set(leagueId, Math.max(number, latest.get(leagueId) ?? 0));
    }
  }
  const pauseOf = (entry: FieldValue): number => {
    // People who have left the club.
    if (!isFields(entry)) return Infinity;
    const pauses = seasonsOf(entry).map(({ leagueId, number }) => latest.get(leagueId)! - number);
    return entry['runsClub'] || entry['runsLeagueIds'] || pauses.length === 0 ? 0 : Math.min(...pauses);
  };
  const gone = new Set<string>();
  const away = entries.map(([userId, entry]) => ({ userId, entry, pause: pauseOf(entry) }));
  for (const { userId, entry, pause } of away.sort((a, b) => b.pause - a.pause)) {
    if (length <= fullFrom || pause === 0) break;
    gone.add(userId);
    length -= lengthOf({ [userId]: entry });
  }
  return Object.fromEntries(entries.filter(([userId]) => !gone.has(userId)));
}

const seasonsOf = (entry: FieldValue) =>
  texts(isFields(entry) ? entry['divisionIds'] : undefined).flatMap((id) => {
    const place = parentsOf(id);
    return place ? [{ leagueId: place.leagueId, number: seasonNumberOf(place.seasonId) }] : [];
  });
