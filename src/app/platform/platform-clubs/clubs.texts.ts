import type { Translate } from '../../core/language/app-language.service';

/** Messages of the page. Each message is a function, so that it follows the language of the app. */
export const clubTexts = (translate: Translate) => ({
  created: () =>
    translate(
      'Clube criado e convite enviado ao Club Owner.',
      'Club created and invitation sent to the Club Owner.',
      'Club creado e invitación enviada al propietario del club.',
    ),
  createdWithoutMail: () =>
    translate(
      'Clube criado, mas o email de primeira password não foi enviado. Podes reenviá-lo no cartão do clube.',
      'Club created, but the first-password email was not sent. You can resend it from the club card.',
      'Club creado, pero no se envió el email de la primera contraseña. Puedes reenviarlo desde la tarjeta del club.',
    ),
  createdForKnownOwner: () =>
    translate(
      'Clube criado. O Club Owner já tinha conta e pode entrar com a password atual.',
      'Club created. The Club Owner already had an account and can sign in with the current password.',
      'Club creado. El propietario ya tenía una cuenta y puede entrar con su contraseña actual.',
    ),
  suspended: (name: string) =>
    translate(
      `${name} foi suspenso. Os dados permanecem guardados.`,
      `${name} was suspended. Its data remains saved.`,
      `${name} fue suspendido. Sus datos permanecen guardados.`,
    ),
  reactivated: (name: string) =>
    translate(`${name} foi reativado.`, `${name} was reactivated.`, `${name} fue reactivado.`),
  deleted: (name: string) =>
    translate(
      `${name} foi apagado definitivamente. A conta do antigo Owner foi preservada.`,
      `${name} was permanently deleted. The former owner’s account was preserved.`,
      `${name} fue eliminado definitivamente. La cuenta del antiguo propietario se conservó.`,
    ),
  resent: (email: string) =>
    translate(
      `Email para definir a password reenviado para ${email}.`,
      `Password setup email resent to ${email}.`,
      `Email para establecer la contraseña reenviado a ${email}.`,
    ),
  supportStarted: (name: string) =>
    translate(
      `Sessão de suporte iniciada para ${name}. Expira dentro de 60 minutos.`,
      `Support session started for ${name}. It expires in 60 minutes.`,
      `Sesión de soporte iniciada para ${name}. Caduca en 60 minutos.`,
    ),
  supportEnded: () =>
    translate('A sessão de suporte terminou.', 'The support session has ended.', 'La sesión de soporte ha terminado.'),
  windowTitle: (name: string) => translate(`A abrir ${name}...`, `Opening ${name}...`, `Abriendo ${name}...`),
  windowBody: () =>
    translate(
      'A preparar a sessão segura de suporte...',
      'Preparing the secure support session...',
      'Preparando la sesión segura de soporte...',
    ),
  loadFailed: () =>
    translate('Não foi possível carregar os clubes.', 'Could not load the clubs.', 'No se pudieron cargar los clubes.'),
  createFailed: () =>
    translate('Não foi possível criar o clube.', 'Could not create the club.', 'No se pudo crear el club.'),
  statusFailed: () =>
    translate(
      'Não foi possível alterar o estado do clube.',
      'Could not change the club status.',
      'No se pudo cambiar el estado del club.',
    ),
  deleteFailed: () =>
    translate('Não foi possível apagar o clube.', 'Could not delete the club.', 'No se pudo eliminar el club.'),
  resendFailed: () =>
    translate('Não foi possível reenviar o email.', 'Could not resend the email.', 'No se pudo reenviar el email.'),
  supportFailed: () =>
    translate(
      'Não foi possível iniciar a sessão de suporte.',
      'Could not start the support session.',
      'No se pudo iniciar la sesión de soporte.',
    ),
});
