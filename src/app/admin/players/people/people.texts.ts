import type { AppLanguage } from '../../../core/language/app-language';

const ptPT = {
  loadFailed: 'Não foi possível carregar todos os jogadores do clube.',
  retry: 'Tentar novamente',
  reviewPrefix: 'Revisão',
  duplicates: (count: number): string => (count === 1 ? '1 duplicado' : `${count} duplicados`),
  sameAs: {
    email: (name: string): string => `Mesmo email que ${name}`,
    name: (name: string): string => `Mesmo nome que ${name}`,
    nickname: (name: string): string => `Mesmo nickname que ${name}`,
  },
  riskTitle: 'Risco de duplicação',
  riskBody:
    'Estes sinais não bloqueiam a conta, mas ajudam o admin a evitar duplicados e preparar futuras uniões de contas.',
  markReviewed: 'Marcar como revisto',
  reviewed: (name: string): string => `${name} foi marcado como revisto.`,
  eyebrowDisabled: 'Jogador desativado',
  eyebrowReview: 'Jogador a rever',
  eyebrow: 'Ficha do jogador',
  reviewBanner: (reasons: string): string =>
    `Motivo: ${reasons}. Revê antes de avançar com convites, sincronização ou alterações sensíveis.`,
  genders: { male: 'Masculino', female: 'Feminino', unspecified: 'Prefere não indicar' },
  accountStates: {
    active: { label: 'Conta ligada', description: 'O jogador já tem conta ligada.' },
    pending_invite: { label: 'Convite pendente', description: 'A aguardar que o jogador aceite o convite.' },
    expired_invite: { label: 'Convite expirado', description: 'O convite expirou. Podes gerar um novo.' },
    revoked_invite: { label: 'Convite revogado', description: 'O convite foi revogado. Podes gerar outro.' },
    accepted_invite: { label: 'Conta ligada', description: 'O convite foi aceite. A conta deve estar ligada.' },
    ready_to_invite: { label: 'Pronto para convite', description: 'Tem email, mas ainda não tem conta ligada.' },
    missing_email: {
      label: 'Perfil sem conta',
      description: 'Mantém jogos e pontuação sem acesso à app. Pode ser convertido mais tarde com email e convite.',
    },
    disabled: { label: 'Desativado', description: 'Jogador desativado.' },
  },
  division: (n: number): string => `Divisão ${n}`,
  noLeagues: 'Sem ligas',
  leagues: (count: number): string => `${count} ligas`,
  disablePermissionDenied: 'Não tens permissão para desativar, reativar ou apagar jogadores.',
  reactivated: (name: string): string => `${name} foi reativado e colocado fora da liga ativa.`,
  reactivatedInPlace: (name: string, where: string): string => `${name} foi reativado e mantém o lugar em ${where}.`,
  reactivatedAsSubstitute: (name: string): string => `${name} foi reativado e fica como suplente.`,
  placeHasSub: (name: string, where: string): string =>
    `O lugar em ${where} está com um Sub: para o devolver, usa “Volta: ${name}” nas divisões.`,
  reactivateFailed: 'Erro ao reativar jogador.',
  deleteQuestion: (name: string): string => `Apagar ${name} permanentemente?`,
  deleted: (name: string): string => `${name} foi apagado permanentemente.`,
  deleteFailed: 'Erro ao apagar jogador permanentemente.',
  disableWarning:
    'Tem a certeza que quer desativar este jogador? O jogador será removido da operação normal das ligas onde participa e perderá acesso à plataforma.',
  deleteWarning: 'Tem a certeza que quer apagar permanentemente este jogador? Esta ação não pode ser desfeita.',
  deleteLeavesSub:
    'O lugar no plantel passa a “Sub”, e cada jogo por disputar recebe um pedido de substituto. Os resultados mantêm-se.',
  disableQuestion: (name: string): string => `Desativar ${name}?`,
  wasDisabled: (name: string): string => `${name} foi desativado.`,
  separate: 'Separar conta',
  separateQuestion: (name: string): string => `Separar esta conta de ${name}?`,
  separateWarning: (name: string): string =>
    `Para quando a conta é de outra pessoa: volta aos pedidos de entrada, onde a podes associar à ficha certa. Os jogos, os pontos e o histórico continuam com ${name}.`,
  separated: (name: string): string => `${name} já não tem esta conta. A pessoa da conta está nos pedidos de entrada.`,
  separateFailed: 'Não foi possível separar a conta.',
  disableFailed: 'Erro ao desativar jogador.',
};
const enGB: typeof ptPT = {
  loadFailed: "Not all of the club's players could be loaded.",
  retry: 'Try again',
  reviewPrefix: 'Review',
  duplicates: (count) => (count === 1 ? '1 duplicate' : `${count} duplicates`),
  sameAs: {
    email: (name) => `Same email as ${name}`,
    name: (name) => `Same name as ${name}`,
    nickname: (name) => `Same nickname as ${name}`,
  },
  riskTitle: 'Duplicate risk',
  riskBody:
    'These signals do not block the account, but help the admin avoid duplicates and prepare future account merges.',
  markReviewed: 'Mark as reviewed',
  reviewed: (name) => `${name} was marked as reviewed.`,
  eyebrowDisabled: 'Disabled player',
  eyebrowReview: 'Player under review',
  eyebrow: 'Player ID Card',
  reviewBanner: (reasons) =>
    `Reason: ${reasons}. Review before moving forward with invites, sync, or sensitive changes.`,
  genders: { male: 'Male', female: 'Female', unspecified: 'Prefer not to say' },
  accountStates: {
    active: { label: 'Linked account', description: 'The player already has a linked account.' },
    pending_invite: { label: 'Pending invite', description: 'Waiting for the player to accept the invite.' },
    expired_invite: { label: 'Expired invite', description: 'The invite expired. You can create a new one.' },
    revoked_invite: { label: 'Revoked invite', description: 'The invite was revoked. You can create another one.' },
    accepted_invite: { label: 'Linked account', description: 'The invite was accepted. The account should be linked.' },
    ready_to_invite: { label: 'Ready for invite', description: 'Has an email, but no linked account yet.' },
    missing_email: {
      label: 'Profile without account',
      description: 'Keeps matches and points without app access. It can be converted later with an email and invite.',
    },
    disabled: { label: 'Disabled', description: 'Disabled player.' },
  },
  division: (n) => `Division ${n}`,
  noLeagues: 'No leagues',
  leagues: (count) => `${count} leagues`,
  disablePermissionDenied: 'You do not have permission to disable, reactivate, or delete players.',
  reactivated: (name) => `${name} was reactivated and placed outside the active league.`,
  reactivatedInPlace: (name, where) => `${name} was reactivated and keeps their place in ${where}.`,
  reactivatedAsSubstitute: (name) => `${name} was reactivated as a substitute.`,
  placeHasSub: (name, where) =>
    `A Sub has the place in ${where}: to give it back, use “Back: ${name}” in the divisions.`,
  reactivateFailed: 'Error reactivating player.',
  deleteQuestion: (name) => `Delete ${name} permanently?`,
  deleted: (name) => `${name} was permanently deleted.`,
  deleteFailed: 'Error permanently deleting player.',
  disableWarning:
    'Are you sure you want to disable this player? The player will be removed from normal operations in every league where they participate and lose platform access.',
  deleteWarning: 'Are you sure you want to permanently delete this player? This action cannot be undone.',
  deleteLeavesSub:
    'A “Sub” takes the place in the roster, and a substitute is requested for each remaining match. The results stay.',
  disableQuestion: (name) => `Disable ${name}?`,
  wasDisabled: (name) => `${name} was disabled.`,
  separate: 'Separate account',
  separateQuestion: (name) => `Separate this account from ${name}?`,
  separateWarning: (name) =>
    `For an account that belongs to someone else: it goes back to the join requests, where you can link it to the right profile. Matches, points and history stay with ${name}.`,
  separated: (name) => `${name} no longer has this account. Its owner is among the join requests.`,
  separateFailed: 'The account could not be separated.',
  disableFailed: 'Error disabling player.',
};

const esES: typeof ptPT = {
  loadFailed: 'No se pudieron cargar todos los jugadores del club.',
  retry: 'Intentar de nuevo',
  reviewPrefix: 'Revisión',
  duplicates: (count) => (count === 1 ? '1 duplicado' : `${count} duplicados`),
  sameAs: {
    email: (name) => `Mismo email que ${name}`,
    name: (name) => `Mismo nombre que ${name}`,
    nickname: (name) => `Mismo nickname que ${name}`,
  },
  riskTitle: 'Riesgo de duplicación',
  riskBody:
    'Estas señales no bloquean la cuenta, pero ayudan al admin a evitar duplicados y preparar futuras uniones de cuentas.',
  markReviewed: 'Marcar como revisado',
  reviewed: (name) => `${name} fue marcado como revisado.`,
  eyebrowDisabled: 'Jugador desactivado',
  eyebrowReview: 'Jugador a revisar',
  eyebrow: 'Ficha del jugador',
  reviewBanner: (reasons) =>
    `Motivo: ${reasons}. Revisa antes de avanzar con invitaciones, sincronización o cambios sensibles.`,
  genders: { male: 'Masculino', female: 'Femenino', unspecified: 'Prefiere no indicarlo' },
  accountStates: {
    active: { label: 'Cuenta vinculada', description: 'El jugador ya tiene cuenta vinculada.' },
    pending_invite: { label: 'Invitación pendiente', description: 'Esperando a que el jugador acepte la invitación.' },
    expired_invite: { label: 'Invitación caducada', description: 'La invitación expiró. Puedes generar una nueva.' },
    revoked_invite: { label: 'Invitación revocada', description: 'La invitación fue revocada. Puedes generar otra.' },
    accepted_invite: {
      label: 'Cuenta vinculada',
      description: 'La invitación fue aceptada. La cuenta debe estar vinculada.',
    },
    ready_to_invite: {
      label: 'Listo para invitación',
      description: 'Tiene email, pero todavía no tiene una cuenta vinculada.',
    },
    missing_email: {
      label: 'Perfil sin cuenta',
      description:
        'Mantiene partidos y puntuación sin acceso a la app. Puede convertirse más tarde con email e invitación.',
    },
    disabled: { label: 'Desactivado', description: 'Jugador desactivado.' },
  },
  division: (n) => `División ${n}`,
  noLeagues: 'Sin ligas',
  leagues: (count) => `${count} ligas`,
  disablePermissionDenied: 'No tienes permiso para desactivar, reactivar o eliminar jugadores.',
  reactivated: (name) => `${name} fue reactivado y colocado fuera de la liga activa.`,
  reactivatedInPlace: (name, where) => `${name} fue reactivado y mantiene su plaza en ${where}.`,
  reactivatedAsSubstitute: (name) => `${name} fue reactivado y queda como suplente.`,
  placeHasSub: (name, where) =>
    `Un Sub tiene la plaza en ${where}: para devolvérsela, usa “Vuelve: ${name}” en las divisiones.`,
  reactivateFailed: 'Error al reactivar jugador.',
  deleteQuestion: (name) => `¿Eliminar a ${name} permanentemente?`,
  deleted: (name) => `${name} fue eliminado permanentemente.`,
  deleteFailed: 'Error al eliminar jugador permanentemente.',
  disableWarning:
    '¿Seguro que quieres desactivar este jugador? El jugador será retirado de la operación normal de las ligas en las que participa y perderá acceso a la plataforma.',
  deleteWarning: '¿Seguro que quieres eliminar permanentemente este jugador? Esta acción no se puede deshacer.',
  deleteLeavesSub:
    'La plaza en la plantilla pasa a “Sub”, y cada partido pendiente recibe una solicitud de suplente. Los resultados se conservan.',
  disableQuestion: (name) => `¿Desactivar a ${name}?`,
  wasDisabled: (name) => `${name} fue desactivado.`,
  separate: 'Separar cuenta',
  separateQuestion: (name) => `¿Separar esta cuenta de ${name}?`,
  separateWarning: (name) =>
    `Para cuando la cuenta es de otra persona: vuelve a las solicitudes de acceso, donde puedes vincularla a la ficha correcta. Los partidos, los puntos y el historial siguen con ${name}.`,
  separated: (name) => `${name} ya no tiene esta cuenta. Su dueño está en las solicitudes de acceso.`,
  separateFailed: 'No se pudo separar la cuenta.',
  disableFailed: 'Error al desactivar jugador.',
};

export const peopleTexts: Readonly<Record<AppLanguage, typeof ptPT>> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
