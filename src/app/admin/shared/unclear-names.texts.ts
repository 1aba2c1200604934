import type { AppLanguage } from '../../core/language/app-language';

const ptPT = {
  question: (names: string): string => `Quem é “${names}”?`,
  nickname: (name: string, nickname: string): string => `${name}, com o nickname ${nickname}`,
  answerFirst: 'Diz primeiro se a lista tem apelidos antes da vírgula.',
};
const enGB: typeof ptPT = {
  question: (names) => `Who is “${names}”?`,
  nickname: (name, nickname) => `${name}, with the nickname ${nickname}`,
  answerFirst: 'Say first whether the list has surnames before the comma.',
};
const esES: typeof ptPT = {
  question: (names) => `¿Quién es “${names}”?`,
  nickname: (name, nickname) => `${name}, con el apodo ${nickname}`,
  answerFirst: 'Di primero si la lista tiene apellidos antes de la coma.',
};
export const unclearNamesTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
