import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  eyebrow: 'Convite',
  title: 'Foste convidado para um clube de padel',
  intro: 'Usa o link ou o código de convite para criares conta, entrares na app e veres as ligas onde foste inscrito.',
  code: 'Código de convite',
  copy: 'Copiar código',
  noCode: 'Sem código no link',
  noCodeBody: 'Abre o convite original ou introduz o código na app.',
  browser: 'Continuar no browser',
  haveApp: 'Já tenho a app',
  installing: 'Vais instalar a app?',
  installBody:
    'Guarda este código. Depois de instalares a app, abre “Tenho código de convite” e introduz o código acima.',
  how: 'Como funciona?',
  step1: 'O clube envia-te um convite.',
  step2: 'Crias conta ou entras com o email convidado.',
  step3: 'A app liga a tua conta ao clube e às ligas onde foste colocado.',
  copyPrompt: 'Copia este código de convite:',
};

const enGB: typeof ptPT = {
  eyebrow: 'Invitation',
  title: 'You have been invited to a padel club',
  intro: 'Use the link or invitation code to create an account, sign in and see the leagues you have joined.',
  code: 'Invitation code',
  copy: 'Copy code',
  noCode: 'No code in this link',
  noCodeBody: 'Open the original invitation or enter the code in the app.',
  browser: 'Continue in browser',
  haveApp: 'I already have the app',
  installing: 'Installing the app?',
  installBody: 'Save this code. After installing the app, open “I have an invitation code” and enter the code above.',
  how: 'How does it work?',
  step1: 'The club sends you an invitation.',
  step2: 'Create an account or sign in with the invited email.',
  step3: 'The app links your account to the club and the leagues you joined.',
  copyPrompt: 'Copy this invitation code:',
};

const esES: typeof ptPT = {
  eyebrow: 'Invitación',
  title: 'Has recibido una invitación a un club de pádel',
  intro:
    'Usa el enlace o el código de invitación para crear una cuenta, entrar y ver las ligas en las que estás inscrito.',
  code: 'Código de invitación',
  copy: 'Copiar código',
  noCode: 'El enlace no contiene un código',
  noCodeBody: 'Abre la invitación original o introduce el código en la app.',
  browser: 'Continuar en el navegador',
  haveApp: 'Ya tengo la app',
  installing: '¿Vas a instalar la app?',
  installBody:
    'Guarda este código. Después de instalar la app, abre “Tengo un código de invitación” e introduce el código de arriba.',
  how: '¿Cómo funciona?',
  step1: 'El club te envía una invitación.',
  step2: 'Creas una cuenta o entras con el email invitado.',
  step3: 'La app vincula tu cuenta al club y a las ligas en las que te han incluido.',
  copyPrompt: 'Copia este código de invitación:',
};

export type InviteLandingTexts = typeof ptPT;

export const inviteLandingTexts: InLanguages<InviteLandingTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
