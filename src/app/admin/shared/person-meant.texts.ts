import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  whoIs: (name: string): string => `Quem é ${name}?`,
  choose: 'Quem é? Escolhe',
  inClub: (name: string): string => `Do clube: ${name}`,
  disabled: 'desativado',
  somebodyNew: 'Outra pessoa, nova no clube',
};

const enGB: typeof ptPT = {
  whoIs: (name) => `Who is ${name}?`,
  choose: 'Who is it? Choose',
  inClub: (name) => `In the club: ${name}`,
  disabled: 'disabled',
  somebodyNew: 'Someone else, new to the club',
};

const esES: typeof ptPT = {
  whoIs: (name) => `¿Quién es ${name}?`,
  choose: '¿Quién es? Elige',
  inClub: (name) => `Del club: ${name}`,
  disabled: 'desactivado',
  somebodyNew: 'Otra persona, nueva en el club',
};

export const personMeantTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
