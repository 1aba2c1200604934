import type { AppLanguage } from './app-language';

interface NumberedLabel {
  /** The words in stored labels, in any language, as a regular expression. */
  readonly stored: string;
  readonly names: Record<AppLanguage, string>;
  /** The number as a regular expression. The default matches "2", "2b" and "2ª". */
  readonly number?: string;
}

const round: NumberedLabel = {
  stored: 'jornada|round',
  names: { 'pt-PT': 'Jornada', 'en-GB': 'Round', 'es-ES': 'Jornada' },
};

const division: NumberedLabel = {
  stored: 'divisão|divisao|division|división',
  names: { 'pt-PT': 'Divisão', 'en-GB': 'Division', 'es-ES': 'División' },
};

const season: NumberedLabel = {
  stored: 'época|season|temporada',
  names: { 'pt-PT': 'Época', 'en-GB': 'Season', 'es-ES': 'Temporada' },
};

const court: NumberedLabel = {
  stored: 'campo|court|pista',
  names: { 'pt-PT': 'Campo', 'en-GB': 'Court', 'es-ES': 'Pista' },
  number: String.raw`\d+`,
};

const phrase = ({ stored, number = String.raw`\d+[a-zªº]?` }: NumberedLabel): string =>
  String.raw`(?:${stored})\s+(${number})`;

const translateWhole = (label: string, kind: NumberedLabel, language: AppLanguage): string =>
  label.trim().replace(new RegExp(`^${phrase(kind)}$`, 'i'), `${kind.names[language]} $1`);

/** Translates numbered names in a text. Does not use `\b`, which does not match before the "é" of "época". */
const translateInside = (text: string, kinds: readonly NumberedLabel[], language: AppLanguage): string =>
  kinds.reduce((translated, kind) => {
    const inside = new RegExp(String.raw`(^|[^\p{L}\d])${phrase(kind)}(?![\p{L}\d])`, 'giu');
    return translated.replace(inside, `$1${kind.names[language]} $2`);
  }, text);

export const translateRoundLabel = (label: string, language: AppLanguage): string =>
  translateWhole(label, round, language);

export const translateDivisionLabel = (label: string, language: AppLanguage): string =>
  translateWhole(label, division, language);

/** "Campo 2" becomes "Court 2". "Campo Central" is a name and stays. */
export const translateCourtLabel = (label: string, language: AppLanguage): string =>
  translateWhole(label, court, language);

/** "Jornada 3 · Divisão 2" becomes "Round 3 · Division 2". */
export const translateRoundAndDivisionLabels = (text: string, language: AppLanguage): string =>
  translateInside(text.trim(), [division, round], language);

const numbered = [division, round, season, court];
const numberedName = new RegExp(`^(?:${numbered.map(phrase).join('|')})$`, 'i');

/** Translates the names of divisions, rounds, seasons and courts in a text. */
export const translateNumberedNames = (text: string, language: AppLanguage): string =>
  translateInside(text, numbered, language);

/**
 * For texts that users may have typed: translates only if a whole part is such a name, as in "Ouro · Campo 2" and
 * "Ana Reis (Divisão 1)".
 */
export const translateNumberedParts = (text: string, language: AppLanguage): string =>
  text.split(/ · | ?[()]/).some((part) => numberedName.test(part)) ? translateNumberedNames(text, language) : text;
