import type { InLanguages } from '../../../core/language/app-language';

const s = (count: number): string => (count === 1 ? '' : 's');

const ptPT = {
  title: 'Convites de jogadores',
  description: 'Gera um link de convite para jogadores com email que ainda não têm conta.',
  summaryTitle: 'Jogadores do clube',
  summaryBody: 'Cada pessoa do clube aparece uma só vez, mesmo que jogue em várias ligas.',
  summaryEmpty: 'Ainda não há jogadores neste clube.',
  accountStatus: {
    active: 'Conta ativa',
    invited: 'Convidado',
    disabled: 'Desativado',
    merged: 'Unido',
    local: 'Sem conta',
  },
  noInvite: 'Sem convite',
  inviteStatus: {
    pending: 'Convite pendente',
    accepted: 'Convite aceite',
    revoked: 'Convite revogado',
    expired: 'Convite expirado',
  },
  bulkTitle: 'Convites do clube',
  bulkBody: 'Seleciona jogadores sem conta e com email e gera um único convite por pessoa no clube.',
  selected: (count: number): string => `${count} selecionado${s(count)}`,
  creating: 'A gerar...',
  createSelected: 'Gerar convites selecionados',
  clearSelection: 'Limpar seleção',
  noCandidates: 'Não há jogadores elegíveis para convite.',
  missingEmails: (count: number): string =>
    count === 1
      ? 'Falta o email de 1 jogador sem conta. Junta-o em “Roster”, nos detalhes do jogador.'
      : `Faltam os emails de ${count} jogadores sem conta. Junta-os em “Roster”, ou cola-os com os nomes em “Importar jogadores”.`,
  sharesAddress: (name: string): string =>
    `O convite por este email é para ${name}. Para convidar este jogador, dá-lhe um email próprio.`,
  createdOn: (date: string): string => `Criado em ${date}`,
  missingCandidate: 'Escolhe um jogador elegível para convidar.',
  backendMissing: 'Serviço de autenticação indisponível.',
  inviteFailed: 'Erro desconhecido ao gerar convite.',
  linkCopied: 'Link do convite copiado.',
  copyLink: 'Copia este link de convite:',
  codeCopied: 'Código de convite copiado.',
  copyCode: 'Copia este código de convite:',
  emailSent: (email: string): string => `Email de convite enviado para ${email}.`,
  emailFailed: 'Não foi possível enviar o email de convite.',
  deleteQuestion: (name: string): string => `Apagar o convite pendente de ${name}?`,
  deleted: (name: string): string => `Convite apagado para ${name}.`,
  deleteFailed: 'Não foi possível apagar o convite.',
  processed: (processed: number, created: number, reused: number): string =>
    `${processed} convite${s(processed)} processado${s(processed)} · ${created} criado${s(created)} · ${reused} reutilizado${s(reused)}. Não foi enviado nenhum email: usa “Enviar email” ou copia o link.`,
  notCreated: (count: number): string => `${count} convite${s(count)} não foi possível gerar.`,
};
const enGB: typeof ptPT = {
  title: 'Player invites',
  description: 'Generate an invite link for players who have an email, but no account yet.',
  summaryTitle: 'Club players',
  summaryBody: 'Each person in the club is listed once, even if they play in several leagues.',
  summaryEmpty: 'There are no players in this club yet.',
  accountStatus: {
    active: 'Active account',
    invited: 'Invited',
    disabled: 'Disabled',
    merged: 'Merged',
    local: 'No account',
  },
  noInvite: 'No invite',
  inviteStatus: {
    pending: 'Pending invite',
    accepted: 'Accepted invite',
    revoked: 'Revoked invite',
    expired: 'Expired invite',
  },
  bulkTitle: 'Club invites',
  bulkBody: 'Select players who have an email, but no account, and create one invite per person in the club.',
  selected: (count) => `${count} selected`,
  creating: 'Creating...',
  createSelected: 'Create selected invites',
  clearSelection: 'Clear selection',
  noCandidates: 'There are no eligible players to invite.',
  missingEmails: (count) =>
    count === 1
      ? '1 player without an account has no email. Add it under “Roster”, in the details of the player.'
      : `${count} players without an account have no email. Add them under “Roster”, or paste them with the names into “Import players”.`,
  sharesAddress: (name) =>
    `The invite for this email is for ${name}. To invite this player, give them their own email.`,
  createdOn: (date) => `Created on ${date}`,
  missingCandidate: 'Choose an eligible player to invite.',
  backendMissing: 'Authentication service unavailable.',
  inviteFailed: 'Unknown error while creating invite.',
  linkCopied: 'Invite link copied.',
  copyLink: 'Copy this invite link:',
  codeCopied: 'Invite code copied.',
  copyCode: 'Copy this invite code:',
  emailSent: (email) => `Invite sent by email to ${email}.`,
  emailFailed: 'The invite could not be sent by email.',
  deleteQuestion: (name) => `Delete the pending invite for ${name}?`,
  deleted: (name) => `Invite deleted for ${name}.`,
  deleteFailed: 'It was not possible to delete the invite.',
  processed: (processed, created, reused) =>
    `${processed} invite${s(processed)} processed · ${created} created · ${reused} reused. No email was sent: use “Send email”, or copy the link.`,
  notCreated: (count) => `${count} invite${s(count)} could not be created.`,
};

const esES: typeof ptPT = {
  title: 'Invitaciones de jugadores',
  description: 'Genera un enlace de invitación para jugadores con email que todavía no tienen cuenta.',
  summaryTitle: 'Jugadores del club',
  summaryBody: 'Cada persona del club aparece una sola vez, aunque juegue en varias ligas.',
  summaryEmpty: 'Todavía no hay jugadores en este club.',
  accountStatus: {
    active: 'Cuenta activa',
    invited: 'Invitado',
    disabled: 'Desactivado',
    merged: 'Fusionado',
    local: 'Sin cuenta',
  },
  noInvite: 'Sin invitación',
  inviteStatus: {
    pending: 'Invitación pendiente',
    accepted: 'Invitación aceptada',
    revoked: 'Invitación revocada',
    expired: 'Invitación expirada',
  },
  bulkTitle: 'Invitaciones del club',
  bulkBody: 'Selecciona jugadores sin cuenta y con email y genera una única invitación por persona en el club.',
  selected: (count) => `${count} seleccionado${s(count)}`,
  creating: 'Generando...',
  createSelected: 'Generar invitaciones seleccionadas',
  clearSelection: 'Limpiar selección',
  noCandidates: 'No hay jugadores elegibles para invitar.',
  missingEmails: (count) =>
    count === 1
      ? 'Falta el email de 1 jugador sin cuenta. Añádelo en “Roster”, en los detalles del jugador.'
      : `Faltan los emails de ${count} jugadores sin cuenta. Añádelos en “Roster”, o pégalos con los nombres en “Importar jugadores”.`,
  sharesAddress: (name) =>
    `La invitación para este email es de ${name}. Para invitar a este jugador, ponle un email propio.`,
  createdOn: (date) => `Creado el ${date}`,
  missingCandidate: 'Elige un jugador elegible para invitar.',
  backendMissing: 'Servicio de autenticación no disponible.',
  inviteFailed: 'Error desconocido al generar la invitación.',
  linkCopied: 'Enlace de invitación copiado.',
  copyLink: 'Copia este enlace de invitación:',
  codeCopied: 'Código de invitación copiado.',
  copyCode: 'Copia este código de invitación:',
  emailSent: (email) => `Invitación enviada por email a ${email}.`,
  emailFailed: 'No se pudo enviar la invitación por email.',
  deleteQuestion: (name) => `¿Eliminar la invitación pendiente de ${name}?`,
  deleted: (name) => `Invitación eliminada para ${name}.`,
  deleteFailed: 'No fue posible eliminar la invitación.',
  processed: (processed, created, reused) =>
    `${processed} ${processed === 1 ? 'invitación' : 'invitaciones'} procesada${s(processed)} · ${created} creada${s(created)} · ${reused} reutilizada${s(reused)}. No se ha enviado ningún email: usa “Enviar email” o copia el enlace.`,
  notCreated: (count) => `No se pudo generar ${count} ${count === 1 ? 'invitación' : 'invitaciones'}.`,
};

export const accountsTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
