import { mapChatMessage, type ChatMessage } from '../../src/app/core/data/chat/chat-message.record';
import { mapToldStep, type ToldStep } from '../../src/app/core/data/chat/told-step.record';
import type { DivisionMember } from '../../src/app/core/data/competition/division-member.record';
import { mapMatch, type Match } from '../../src/app/core/data/matches/match.record';
import { appLanguages, normalizeAppLanguage } from '../../src/app/core/language/app-language';
import { idNamedIn, idOfName, playersOf, withPlayers } from '../../src/app/core/names/match-seats.rules';
import { messageInDivision, messageInMatch } from '../../src/app/domain/match-workflow/messages/player-steps.rules';
import { workflowTexts } from '../../src/app/domain/match-workflow/messages/workflow.texts';
import { withNamesOfNow } from '../../src/app/domain/matches/match-players.rules';
import type { Draft } from '../documents/documents';
import { isFields, text, type Fields } from '../documents/values';
import { clubIdOf } from '../rules/roles';
import { membersIn, peopleOf } from './match-players';

/** Events can arrive hours late. Then the match has changed, and a text can't be compared with it any more. */
const comparedFor = 10 * 60_000;

/**
 * Corrects what a player could have invented in the message about a step, because access rules can't check it: the names
 * in the step, and the text. The chat words its cards from the steps, but the list of channels shows the text.
 */
export function withKnownWords(draft: Draft, id: string, stored: Fields): Fields {
  const message = mapChatMessage(id, stored);
  const { channelId, systemKind, firestoreCreatedAt = '' } = message;
  // The id of a message in the division's channel ends with that of the message in the match's channel.
  const [, idInMatch = ''] = systemKind?.endsWith('_broadcast') ? id.split(`${channelId}__`) : [];
  const step = idInMatch ? mapToldStep(draft.get(`messages/${idInMatch}`)?.fields['step']) : message.step;
  const matchId = (idInMatch || channelId).split('__match__')[1]?.split('__')[0];
  const match = step && matchId ? draft.get(`matches/${matchId}`) : undefined;
  if (!step || !match) return stored;

  const isNew = draft.now.getTime() - Date.parse(firestoreCreatedAt) < comparedFor;
  const names = namesIn(draft, match.fields, matchId!, step, isNew);
  const told = { ...step, ...names };
  const named = isFields(stored['step']) ? { ...stored, step: { ...stored['step'], ...names } } : stored;
  // Messages of admins and of earlier releases have texts of their own.
  if (!isNew || !(idInMatch || told.language)) return named;

  const known = mapMatch(matchId!, match.fields);
  const members = membersIn(draft, known.divisionId);
  const scene = { match: withNamesOfNow(known, members), members, sender: message };
  const says = idInMatch ? messageInDivision : messageInMatch;
  const languages = told.language ? [normalizeAppLanguage(told.language)] : appLanguages;
  const all = languages.flatMap((language) => {
    const slot = slotIn(message, workflowTexts[language].currentSlot(''));
    const say = (match: Match) => says({ ...told, language }, { ...scene, match, slot, isNew: true });
    const [said, ofAnyone] = [say(scene.match), say(withAnyone(known))];
    if (!said || !ofAnyone) return [];
    // An admin chooses the substitute if the partner can't.
    const { anAdmin } = workflowTexts[language];
    const expected = ofAnyone.text.replace(anAdmin, anyone);
    return { ...said, isSaid: isTextOf(expected, [...namesAround(scene), anAdmin], message.text) };
  });
  if (all.some(({ text, kind, isSaid }) => kind === systemKind && (isSaid || text === message.text))) return named;
  const titleOf = (written: string) => written.split('\n')[0];
  const inItsLanguage = all.find((said) => titleOf(said.text) === titleOf(message.text)) ?? all[0];
  const said = idInMatch ? inItsLanguage : says(told, scene);
  return said ? { ...named, text: said.text, systemKind: said.kind } : named;
}

/** Stands for any player in an expected text. The match can have got other players since the message was sent. */
const anyone = '\0';

const withAnyone = (match: Match): Match => ({
  ...withPlayers(match, ({ id }) => ({ id, name: anyone })),
  substitutions: match.substitutions?.map((one) => ({
    ...one,
    displayPlaceholderName: anyone,
    substitutePlayerName: one.substitutePlayerName && anyone,
  })),
});

/** The names of all who can have played in the match when the message was sent. */
const namesAround = ({ match, members }: { match: Match; members: readonly DivisionMember[] }): string[] => [
  ...[...members.map(({ displayName }) => displayName), ...playersOf(match).map(({ name }) => name), 'Sub'],
  ...(match.substitutions ?? []).map(({ substitutePlayerName = '' }) => substitutePlayerName),
];

/** Whether a text is the expected one, with one of these names in each place of `anyone`. */
function isTextOf(expected: string, names: readonly string[], written: string): boolean {
  const escaped = (part: string) => part.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
  const known = names.map((name) => escaped(name.trim())).filter(Boolean);
  const parts = expected.replaceAll(`(Sub) ${anyone}`, anyone).split(anyone);
  return new RegExp(`^${parts.map(escaped).join(`(?:\\(Sub\\) )?(?:${known.join('|')})`)}$`).test(written);
}

/** The date and court in the first message of a channel. Each page writes them in its own form, but none has a link. */
function slotIn({ text: written }: ChatMessage, label: string): string | undefined {
  const slot = written.split(label)[1]?.split('\n')[0];
  return slot && slot.length <= 80 && !/\w\.\w|\/\//.test(slot) ? slot : undefined;
}

interface PlayerNames {
  playerName?: string;
  substituteName?: string;
}

/** The names of the players in a step, as on their cards. */
function namesIn(draft: Draft, match: Fields, matchId: string, step: ToldStep, isNew: boolean): Fields & PlayerNames {
  const { substitutions = [], ...seats } = mapMatch(matchId, match);
  const players = [
    ...playersOf(seats),
    ...substitutions.map((one) => ({ id: one.substitutePlayerId, name: one.substitutePlayerName ?? '' })),
  ];
  const nameOf = (playerId: string | undefined, userId = '', name: string): string => {
    const id = playerId ?? peopleOf(match).get(userId)?.playerId ?? idNamedIn(seats, [], { userId, name });
    // The id comes from the sender. A slash would change the document path.
    const card = id && !id.includes('/') ? draft.get(`clubPlayers/${id}`)?.fields : undefined;
    if (card) return card['clubId'] === clubIdOf(draft, match) ? text(card['displayName']) : '';
    const player = players.find((one) => one.id === id || idOfName(one.name) === id);
    // An admin who doesn't play can submit a result. Access rules check this account.
    const isSubmitter = step.happened === 'result_submitted' && !!userId && !userId.includes('/');
    const submitter = isSubmitter ? text(draft.get(`users/${userId}`)?.fields['name']).trim() : '';
    // Later, the player can have been deleted.
    return player?.name || submitter || (isNew ? '' : name);
  };
  const { playerName, substituteName } = step;
  return {
    ...(playerName && { playerName: nameOf(step.playerId, step.playerUserId, playerName) }),
    ...(substituteName && { substituteName: nameOf(step.substituteId, step.substituteUserId, substituteName) }),
  };
}
