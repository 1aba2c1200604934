import type { InLanguages } from '../core/language/app-language';

const ptPT = {
  notSent: 'Ainda há algo por enviar',
  result: (score: string) => `O teu resultado ${score}`,
  messages: (count: number) => (count === 1 ? '1 mensagem tua' : `${count} mensagens tuas`),
  notSaved: 'Ainda há algo por guardar',
  inputGoes: 'O que escreveste e ainda não guardaste nem enviaste perde-se.',
  sentLater: 'Fica guardado neste dispositivo e só é enviado quando voltares a entrar aqui com a tua conta.',
  lost: 'Este dispositivo está cheio e não guardou isto. Perde-se se terminares a sessão.',
  signOut: 'Terminar sessão',
  cancel: 'Cancelar',
};
const enGB: typeof ptPT = {
  notSent: 'Something is not sent yet',
  result: (score) => `Your result ${score}`,
  messages: (count) => (count === 1 ? '1 message of yours' : `${count} messages of yours`),
  notSaved: 'Something is not saved yet',
  inputGoes: 'What you typed and did not save or send will be lost.',
  sentLater: 'It stays on this device, and will only be sent when you sign in here again with your account.',
  lost: 'This device is full and has not stored this. It will be lost if you sign out.',
  signOut: 'Sign out',
  cancel: 'Cancel',
};
const esES: typeof ptPT = {
  notSent: 'Todavía hay algo por enviar',
  result: (score) => `Tu resultado ${score}`,
  messages: (count) => (count === 1 ? '1 mensaje tuyo' : `${count} mensajes tuyos`),
  notSaved: 'Todavía hay algo por guardar',
  inputGoes: 'Lo que escribiste y no guardaste ni enviaste se perderá.',
  sentLater: 'Se guarda en este dispositivo y solo se enviará cuando vuelvas a entrar aquí con tu cuenta.',
  lost: 'Este dispositivo está lleno y no ha guardado esto. Se perderá si cierras la sesión.',
  signOut: 'Cerrar sesión',
  cancel: 'Cancelar',
};

export const signOutTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
