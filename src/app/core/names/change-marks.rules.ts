import { getLeagueIdFromDivisionId } from './competition-id.rules';

/**
 * The server keeps a row for each league and club, in `lastChanges`, with marks that are others each time that something
 * there has changed. A device that comes back reads this row, and asks only for what is no longer as it remembers it.
 */
export interface ChangeMark {
  /** The league or the club whose row has the mark. */
  readonly home: string;
  readonly name: string;
}

/** Changes from the row's own beginning: whatever was known of the league or club before no longer counts. */
export const anew = 'anew';

/** By which field the records of a collection are asked for; without one they are read by their ids. */
const placeFields: Readonly<Record<string, string>> = {
  clubAccounts: '',
  clubInvites: 'clubId',
  clubJoinRequests: 'clubId',
  clubPlayers: 'clubId',
  clubYouTubeChannels: '',
  clubYouTubeVideos: 'clubId',
  divisionMembers: 'divisionId',
  divisions: 'seasonId',
  friendlyMatches: 'leagueId',
  leagues: '',
  matches: 'divisionId',
  messages: 'channelId',
  penalties: 'divisionId',
  rounds: 'divisionId',
  seasonTransitions: '',
  seasons: 'leagueId',
  trainingCoaches: 'clubId',
  trainingGroups: 'clubId',
};

/**
 * Of messages only those are marked that people are told of: all others reach their channel alone. Videos that are not
 * out yet are for some admins, and no mark tells when somebody stops being one.
 */
function isMarked(collection: string, valueOf: (field: string) => unknown): boolean {
  const says = (field: string) => ![undefined, false].includes(valueOf(field) as undefined);
  if (collection === 'clubYouTubeVideos') return says('visibility');
  return collection !== 'messages' || ['notificationEvent', 'mentionAll', 'mentionRecipientKeys'].some(says);
}

/** `valueOf` tells what a record says in a field, or what a question asks for: one text, or several. */
export function changeMarks(path: string, valueOf: (field: string) => unknown): readonly ChangeMark[] {
  const [collection = '', id = '', ...inner] = path.split('/');
  const field = placeFields[collection];
  if (field === undefined || inner.length > 0 || !isMarked(collection, valueOf)) return [];
  const places = [field ? valueOf(field) : id].flat();
  return places
    .filter((place): place is string => typeof place === 'string' && place !== '')
    .map((place) => ({ home: homeOf(place), name: nameOf(`${collection}/${place}`) }));
}

/** Ids of channels begin with the league or the club that has them. */
const homeOf = (place: string): string => getLeagueIdFromDivisionId(place.split('__', 1)[0]!);

const mostNames = 200;

/** Few names keep the row small for good. Two that share one are at worst asked for once too often. */
const nameOf = (text: string): string =>
  `m${[...text].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 1_000_003, 0) % mostNames}`;
