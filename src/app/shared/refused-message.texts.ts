import type { InLanguages } from '../core/language/app-language';

const ptPT = {
  notSent: 'Mensagem por enviar',
  refused: (why: string, text: string) => `${why} A tua mensagem “${text}” não foi enviada.`,
  openChat: 'Abrir chat',
  later: 'Agora não',
  saveFile: 'Guardar ficheiro',
  close: 'Fechar',
};
const enGB: typeof ptPT = {
  notSent: 'Message not sent',
  refused: (why, text) => `${why} Your message “${text}” was not sent.`,
  openChat: 'Open chat',
  later: 'Not now',
  saveFile: 'Save file',
  close: 'Close',
};
const esES: typeof ptPT = {
  notSent: 'Mensaje sin enviar',
  refused: (why, text) => `${why} Tu mensaje “${text}” no se envió.`,
  openChat: 'Abrir chat',
  later: 'Ahora no',
  saveFile: 'Guardar archivo',
  close: 'Cerrar',
};

export const refusedMessageTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
