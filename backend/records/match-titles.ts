import { mapMatch } from '../../src/app/core/data/matches/match.record';
import { translateRoundAndDivisionLabels } from '../../src/app/core/language/competition-label.rules';
import { onCourtLabel, withoutSubstituteMark } from '../../src/app/core/names/match-player-name.rules';
import { playersOf } from '../../src/app/core/names/match-seats.rules';
import { withNamesOfNow } from '../../src/app/domain/matches/match-players.rules';
import type { DocumentChange, Draft } from '../documents/documents';
import { text } from '../documents/values';
import { changesOf } from './changes';
import { membersIn } from './match-players';

/** What the app writes in these titles, apart from the names of players, divisions and rounds. */
const usualWords = ['Jogo', 'Match', 'Partido', 'Jogador', 'Sub', 'Chat do jogo', 'Substituto necessário'];

/**
 * Corrects the title and subtitle of a match's channel. The apps of its players write both, so a player could write
 * anything there past the app. Also shows the new name of a player.
 */
export function keepMatchTitles(draft: Draft, changes: readonly DocumentChange[]): void {
  const renamed = changesOf(changes, 'divisionMembers', 'displayName').flatMap(({ before, after }) =>
    before && after ? text(after.fields['divisionId']) : [],
  );
  const open = draft.find('chats', { divisionId: new Set(renamed), type: 'match', status: 'active' });
  const written = changesOf(changes, 'chats', 'title', 'subtitle');
  for (const path of new Set([...written, ...open].map((one) => one.path))) {
    const [, matchId] = path.split('__match__');
    const channel = draft.get(path);
    const stored = channel && matchId ? draft.get(`matches/${matchId}`) : undefined;
    if (!channel || !matchId || !stored) continue;
    const match = mapMatch(matchId, stored.fields);
    const { divisionId, roundId, substitutions = [] } = match;
    const now = withNamesOfNow(match, membersIn(draft, divisionId));
    const place = [`divisions/${divisionId}`, `rounds/${roundId}`].map((one) => text(draft.get(one)?.fields['name']));
    const names = [
      ...playersOf(now).map(({ name }) => name),
      ...substitutions.flatMap((one) => [one.substitutePlayerName ?? '', one.displayPlaceholderName ?? '']),
    ];
    const known = new Set([...usualWords, ...place, ...names].map(inOneLanguage));
    const isByApp = (words: string) =>
      words.split(/ (?:\/|vs|·) /).every((part) => known.has(inOneLanguage(withoutSubstituteMark(part))));
    const { title, subtitle } = channel.fields;
    if (!isByApp(text(title))) draft.update(path, { title: onCourtLabel(now) });
    if (text(subtitle) && !isByApp(text(subtitle)))
      draft.update(path, { subtitle: place.filter(Boolean).join(' · ') || 'Chat do jogo' });
  }
}

const inOneLanguage = (words: string): string => translateRoundAndDivisionLabels(words, 'pt-PT');
