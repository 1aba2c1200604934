import type { InLanguages } from '../../src/app/core/language/app-language';
import type { MailKind } from './waiting-mails';

/** The names that a mail mentions. Unknown names are empty. */
export interface LetterNames {
  readonly club: string;
  /** The person who invites or asks to join. */
  readonly person: string;
}

export interface LetterWords {
  readonly subject: string;
  readonly title: string;
  readonly lines: readonly string[];
  /** The label of the button with the link. */
  readonly action: string;
  readonly note: string;
}

/** The kinds of mails. `ownersPassword` is the password mail of a new club owner, which also introduces the club. */
export type LetterKind = MailKind | 'ownersPassword';

interface LetterTexts extends Readonly<Record<LetterKind, (names: LetterNames) => LetterWords>> {
  readonly code: string;
  readonly linkHint: string;
}

const ptPT: LetterTexts = {
  code: 'Código de convite',
  linkHint: 'Se o botão não abrir, copia este endereço para o navegador:',
  clubInvite: ({ club, person }) => ({
    subject: `Convite para entrares em ${club}`,
    title: `${club} espera por ti`,
    lines: [
      `${person || 'O clube'} convidou-te para a Tovalo, a app onde ${club} joga as suas ligas.`,
      'Cria a tua conta com este email e encontras lá os teus jogos, a classificação e as conversas do clube.',
    ],
    action: 'Aceitar convite',
    note: 'Não conheces este clube? Então podes ignorar este email.',
  }),
  resetPassword: ({ club }) => ({
    subject: club ? `Define a tua password · ${club}` : 'Define a tua password',
    title: 'Define a tua password',
    lines: ['Escolhe uma password nova para entrares na Tovalo. A ligação serve uma só vez, durante uma hora.'],
    action: 'Escolher password',
    note: 'Não pediste este email? Ignora-o: a tua conta fica como está.',
  }),
  ownersPassword: ({ club }) => ({
    subject: `${club} já está na Tovalo`,
    title: `${club} já está na Tovalo`,
    lines: [
      'Já podes gerir o clube na app: cria as ligas, convida os jogadores e confirma os resultados.',
      'Escolhe uma password para entrares. A ligação serve uma só vez, durante uma hora.',
    ],
    action: 'Escolher password',
    note: 'Recebes este email porque geres o clube. Se a ligação já não servir, pede outra na página de entrada.',
  }),
  clubOwner: ({ club }) => ({
    subject: `${club} já está na Tovalo`,
    title: `${club} já está na Tovalo`,
    lines: [
      'Já podes gerir o clube na app: cria as ligas, convida os jogadores e confirma os resultados.',
      'Entra com a conta que já tens.',
    ],
    action: 'Abrir a Tovalo',
    note: 'Recebes este email porque geres o clube.',
  }),
  verifyEmail: ({ club }) => ({
    subject: club ? `Confirma o teu email · ${club}` : 'Confirma o teu email',
    title: 'Confirma o teu email',
    lines: ['Só falta um toque para a tua conta ficar pronta.'],
    action: 'Confirmar email',
    note: 'Não criaste uma conta na Tovalo? Então podes ignorar este email.',
  }),
  clubJoinRequest: ({ club, person }) => ({
    subject: `${person || 'Alguém'} quer entrar em ${club}`,
    title: 'Novo pedido de entrada',
    lines: [`${person || 'Alguém'} pediu para entrar em ${club} e espera pela tua resposta.`],
    action: 'Ver pedido',
    note: 'Recebes este email porque geres o clube.',
  }),
  clubJoinAccepted: ({ club }) => ({
    subject: `Já fazes parte de ${club}`,
    title: 'O clube disse que sim',
    lines: [`${club} aceitou o teu pedido. As ligas, os jogos e as conversas do clube estão à tua espera.`],
    action: 'Abrir a Tovalo',
    note: 'Recebes este email porque pediste para entrar no clube.',
  }),
  clubJoinRejected: ({ club }) => ({
    subject: `O teu pedido para entrar em ${club}`,
    title: 'O pedido não foi aceite',
    lines: [`${club} não aceitou o teu pedido de entrada. Se achas que foi engano, fala com o clube.`],
    action: 'Ver outros clubes',
    note: 'Recebes este email porque pediste para entrar no clube.',
  }),
};

const enGB: LetterTexts = {
  code: 'Invitation code',
  linkHint: 'If the button doesn’t work, copy this link into your browser:',
  clubInvite: ({ club, person }) => ({
    subject: `Your invitation to ${club}`,
    title: `${club} is waiting for you`,
    lines: [
      `${person || 'The club'} has invited you to Tovalo, the app where ${club} plays its leagues.`,
      'Create your account with this email address and you will find your matches, the standings and the club’s chats.',
    ],
    action: 'Accept invitation',
    note: 'Don’t know this club? Then you can ignore this email.',
  }),
  resetPassword: ({ club }) => ({
    subject: club ? `Set your password · ${club}` : 'Set your password',
    title: 'Set your password',
    lines: ['Choose a new password to sign in to Tovalo. The link works only once and expires after one hour.'],
    action: 'Choose a password',
    note: 'Didn’t ask for this email? Ignore it: your account stays as it is.',
  }),
  ownersPassword: ({ club }) => ({
    subject: `${club} is now on Tovalo`,
    title: `${club} is now on Tovalo`,
    lines: [
      'You can now run the club in the app: create leagues, invite players and confirm results.',
      'Choose a password to sign in. The link works only once and expires after one hour.',
    ],
    action: 'Choose a password',
    note: 'You’re receiving this email because you run the club. If the link has expired, get a new one at sign-in.',
  }),
  clubOwner: ({ club }) => ({
    subject: `${club} is now on Tovalo`,
    title: `${club} is now on Tovalo`,
    lines: [
      'You can now run the club in the app: create leagues, invite players and confirm results.',
      'Sign in with the account you already have.',
    ],
    action: 'Open Tovalo',
    note: 'You’re receiving this email because you run the club.',
  }),
  verifyEmail: ({ club }) => ({
    subject: club ? `Confirm your email · ${club}` : 'Confirm your email',
    title: 'Confirm your email',
    lines: ['One more tap and your account is ready.'],
    action: 'Confirm email',
    note: 'Didn’t create a Tovalo account? Then you can ignore this email.',
  }),
  clubJoinRequest: ({ club, person }) => ({
    subject: `${person || 'Someone'} would like to join ${club}`,
    title: 'New request to join',
    lines: [`${person || 'Someone'} has asked to join ${club} and is waiting for your answer.`],
    action: 'See the request',
    note: 'You’re receiving this email because you run the club.',
  }),
  clubJoinAccepted: ({ club }) => ({
    subject: `You are now part of ${club}`,
    title: 'The club said yes',
    lines: [`${club} has accepted your request. The club’s leagues, matches and chats are waiting for you.`],
    action: 'Open Tovalo',
    note: 'You’re receiving this email because you asked to join the club.',
  }),
  clubJoinRejected: ({ club }) => ({
    subject: `Your request to join ${club}`,
    title: 'The request was not accepted',
    lines: [`${club} has not accepted your request to join. If you think this is a mistake, talk to the club.`],
    action: 'See other clubs',
    note: 'You’re receiving this email because you asked to join the club.',
  }),
};

const esES: LetterTexts = {
  code: 'Código de invitación',
  linkHint: 'Si el botón no funciona, copia esta dirección en el navegador:',
  clubInvite: ({ club, person }) => ({
    subject: `Invitación para entrar en ${club}`,
    title: `${club} te espera`,
    lines: [
      `${person || 'El club'} te ha invitado a Tovalo, la app en la que ${club} juega sus ligas.`,
      'Crea tu cuenta con este email y encontrarás tus partidos, la clasificación y las conversaciones del club.',
    ],
    action: 'Aceptar invitación',
    note: '¿No conoces este club? Entonces puedes ignorar este email.',
  }),
  resetPassword: ({ club }) => ({
    subject: club ? `Define tu contraseña · ${club}` : 'Define tu contraseña',
    title: 'Define tu contraseña',
    lines: ['Elige una contraseña nueva para entrar en Tovalo. El enlace sirve una sola vez, durante una hora.'],
    action: 'Elegir contraseña',
    note: '¿No has pedido este email? Ignóralo: tu cuenta queda como está.',
  }),
  ownersPassword: ({ club }) => ({
    subject: `${club} ya está en Tovalo`,
    title: `${club} ya está en Tovalo`,
    lines: [
      'Ya puedes gestionar el club en la app: crea las ligas, invita a los jugadores y confirma los resultados.',
      'Elige una contraseña para entrar. El enlace sirve una sola vez, durante una hora.',
    ],
    action: 'Elegir contraseña',
    note: 'Recibes este email porque gestionas el club. Si el enlace ya no sirve, pide otro en la página de acceso.',
  }),
  clubOwner: ({ club }) => ({
    subject: `${club} ya está en Tovalo`,
    title: `${club} ya está en Tovalo`,
    lines: [
      'Ya puedes gestionar el club en la app: crea las ligas, invita a los jugadores y confirma los resultados.',
      'Entra con la cuenta que ya tienes.',
    ],
    action: 'Abrir Tovalo',
    note: 'Recibes este email porque gestionas el club.',
  }),
  verifyEmail: ({ club }) => ({
    subject: club ? `Confirma tu email · ${club}` : 'Confirma tu email',
    title: 'Confirma tu email',
    lines: ['Solo falta un toque para que tu cuenta esté lista.'],
    action: 'Confirmar email',
    note: '¿No has creado una cuenta en Tovalo? Entonces puedes ignorar este email.',
  }),
  clubJoinRequest: ({ club, person }) => ({
    subject: `${person || 'Alguien'} quiere entrar en ${club}`,
    title: 'Nueva solicitud de entrada',
    lines: [`${person || 'Alguien'} ha pedido entrar en ${club} y espera tu respuesta.`],
    action: 'Ver solicitud',
    note: 'Recibes este email porque gestionas el club.',
  }),
  clubJoinAccepted: ({ club }) => ({
    subject: `Ya formas parte de ${club}`,
    title: 'El club ha dicho que sí',
    lines: [`${club} ha aceptado tu solicitud. Las ligas, los partidos y las conversaciones del club te esperan.`],
    action: 'Abrir Tovalo',
    note: 'Recibes este email porque pediste entrar en el club.',
  }),
  clubJoinRejected: ({ club }) => ({
    subject: `Tu solicitud para entrar en ${club}`,
    title: 'La solicitud no fue aceptada',
    lines: [`${club} no ha aceptado tu solicitud de entrada. Si crees que es un error, habla con el club.`],
    action: 'Ver otros clubes',
    note: 'Recibes este email porque pediste entrar en el club.',
  }),
};

export const letterTexts: InLanguages<LetterTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
