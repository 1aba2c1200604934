import { isDeepStrictEqual } from 'node:util';

import type { DocumentReader } from '../documents/documents';
import { isFields, text, texts, type Fields } from '../documents/values';
import { leagueOfRecord, leagueOfSeason } from '../records/competition-ids';
import { nameKey, namesOf } from '../records/roster';
import { always, changedFields, changesOnly, type Asker, type Rules, type Write } from './rule';

const leagueOf = ({ seasonId }: Fields): string => leagueOfSeason(text(seasonId));

/** Its four players, its substitutes, and whoever its channel lets in. */
export function isInMatch({ reader, uid }: Asker, matchId: string, match: Fields): boolean {
  const channelId = `${leagueOf(match)}__match__${matchId}`;
  return (
    reader.get(`chatChannelMemberships/${channelId}__${uid}`)?.fields['canRead'] === true ||
    substitutionsOf(match).some(({ substitutePlayerUserId }) => substitutePlayerUserId === uid) ||
    isPlayer(reader, uid, match)
  );
}

function isPlayer(reader: DocumentReader, uid: string, match: Fields): boolean {
  const players = [match['teamA'], match['teamB']]
    .flatMap((team) => (isFields(team) ? [team['player1Name'], team['player2Name']] : []))
    .map((name) => nameKey(text(name)));
  return reader
    .list('divisionMembers')
    .some(
      ({ fields }) =>
        fields['userId'] === uid &&
        fields['divisionId'] === match['divisionId'] &&
        namesOf(fields).some((name) => players.includes(name)),
    );
}

function substitutionsOf({ substitutions }: Fields): Fields[] {
  return Array.isArray(substitutions) ? substitutions.filter(isFields) : [];
}

/**
 * Players ask for dates and substitutes, enter a result under their own id, and make it final once all agreed.
 * Everything else, and all that follows a final result, is the admins'.
 */
function isPlayersMove(write: Write): boolean {
  const { asker, before, after, ids } = write;
  if (!before || !after || before['status'] === 'final' || !isInMatch(asker, ids[0]!, before)) return false;
  const [earlier, workflow] = [before, after].map(({ workflowMeta }) => (isFields(workflowMeta) ? workflowMeta : {}));
  if (!changedFields(write).includes('status')) {
    return changesOnly(write, 'rescheduleMeta', 'substitutions') || isApproval(write, earlier!, workflow!);
  }

  const isOpen = ['scheduled', 'conflict', undefined].includes(before['status'] as string | undefined);
  const isSubmission =
    isOpen &&
    after['status'] === 'submitted' &&
    workflow!['submittedByUserId'] === asker.uid &&
    texts(workflow!['approvedByUserIds']).length === 0;
  const isAgreed = before['status'] === 'submitted' && after['status'] === 'final';
  return (
    (isSubmission || isAgreed) &&
    changesOnly(write, 'status', 'score', 'workflowMeta', 'rescheduleMeta', 'substitutions')
  );
}

/** Everybody agrees for themselves alone, and nobody to the own result. */
function isApproval(write: Write, earlier: Fields, workflow: Fields): boolean {
  const { uid } = write.asker;
  const approvers = texts(earlier['approvedByUserIds']);
  return (
    write.before?.['status'] === 'submitted' &&
    changesOnly(write, 'workflowMeta') &&
    changedFields({ before: earlier, after: workflow }).join() === 'approvedByUserIds' &&
    earlier['submittedByUserId'] !== uid &&
    isDeepStrictEqual(texts(workflow['approvedByUserIds']), [...approvers, uid])
  );
}

export const matchRules: Rules = {
  matches: {
    read: ({ isInLeague }, match) => isInLeague(leagueOf(match)),
    write: (write) => {
      const isOfLeague = always(write, (match) => leagueOf(match) === leagueOfRecord(write.ids[0]!));
      return isOfLeague && (write.asker.runsLeague(leagueOfRecord(write.ids[0]!)) || isPlayersMove(write));
    },
  },
};
