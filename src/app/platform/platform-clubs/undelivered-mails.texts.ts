import type { UndeliveredMail } from '../../core/data/mails/undelivered-mail.record';
import type { InLanguages } from '../../core/language/app-language';

interface Texts {
  readonly title: string;
  readonly hint: string;
  readonly givenUp: string;
  readonly triesAgain: string;
  readonly causes: Readonly<Record<UndeliveredMail['cause'], string>>;
}

export const undeliveredMailsTexts: InLanguages<Texts> = {
  'pt-PT': {
    title: 'Emails que não chegaram',
    hint: 'Os últimos que o servidor de email não levou ao destino.',
    givenUp: 'Não foi entregue',
    triesAgain: 'Vai ser tentado de novo',
    causes: {
      account: 'A conta já não existe.',
      login: 'O servidor de email não aceita o utilizador ou a password da plataforma.',
      refused: 'O servidor de email recusou-o.',
      silence: 'O servidor de email não respondeu.',
    },
  },
  'en-GB': {
    title: 'Emails that did not arrive',
    hint: 'The latest emails that the mail server could not deliver.',
    givenUp: 'Not delivered',
    triesAgain: 'Will be tried again',
    causes: {
      account: 'The account no longer exists.',
      login: 'The mail server does not accept the platform’s username or password.',
      refused: 'The mail server refused it.',
      silence: 'The mail server did not answer.',
    },
  },
  'es-ES': {
    title: 'Emails que no han llegado',
    hint: 'Los últimos que el servidor de correo no ha podido entregar.',
    givenUp: 'No se ha entregado',
    triesAgain: 'Se intentará de nuevo',
    causes: {
      account: 'La cuenta ya no existe.',
      login: 'El servidor de correo no acepta el usuario o la contraseña de la plataforma.',
      refused: 'El servidor de correo lo rechazó.',
      silence: 'El servidor de correo no respondió.',
    },
  },
};
