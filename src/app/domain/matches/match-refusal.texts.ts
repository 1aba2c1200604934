import type { AppLanguage } from '../../core/language/app-language';
import { playerApprovalsUserId, type Match } from '../../core/data/matches/match.record';

/** Errors for a step on a match that another user has changed in the meantime. */
const ptPT = {
  final: 'Este jogo já está finalizado.',
  seasonClosed: 'A época deste jogo já foi encerrada.',
  validatedBy: (name: string) => `${name} já validou este jogo.`,
  confirmedBy: (name: string) => `${name} já confirmou este resultado.`,
  rejectedBy: (name: string) => `${name} já recusou este resultado.`,
  submittedBy: (name: string) => `${name} já submeteu um resultado para este jogo.`,
  alreadyPlayed: 'Este jogo já foi jogado: a data não pode ser no futuro.',
  invalidDate: 'Escolhe uma data válida.',
  changed: 'Este jogo mudou entretanto. Vê como está agora e tenta de novo.',
  withdrawn: (name: string) => `${name} já não precisa de substituto neste jogo.`,
  chosen: (by: string, substitute: string) => `${by || 'Outra pessoa'} já escolheu ${substitute} para este jogo.`,
};

const enGB: typeof ptPT = {
  final: 'This match is already final.',
  seasonClosed: 'The season of this match has been closed.',
  validatedBy: (name) => `${name} has already validated this match.`,
  confirmedBy: (name) => `${name} has already confirmed this result.`,
  rejectedBy: (name) => `${name} has already rejected this result.`,
  submittedBy: (name) => `${name} has already submitted a result for this match.`,
  alreadyPlayed: 'This match has already been played: its date can’t be in the future.',
  invalidDate: 'Choose a valid date.',
  changed: 'This match has changed in the meantime. See how it stands now and try again.',
  withdrawn: (name) => `${name} no longer needs a substitute in this match.`,
  chosen: (by, substitute) => `${by || 'Someone else'} has already chosen ${substitute} for this match.`,
};

const esES: typeof ptPT = {
  final: 'Este partido ya está finalizado.',
  seasonClosed: 'La temporada de este partido ya se ha cerrado.',
  validatedBy: (name) => `${name} ya ha validado este partido.`,
  confirmedBy: (name) => `${name} ya ha confirmado este resultado.`,
  rejectedBy: (name) => `${name} ya ha rechazado este resultado.`,
  submittedBy: (name) => `${name} ya ha enviado un resultado para este partido.`,
  alreadyPlayed: 'Este partido ya se ha jugado: la fecha no puede ser futura.',
  invalidDate: 'Escoge una fecha válida.',
  changed: 'Este partido ha cambiado mientras tanto. Mira cómo está ahora e inténtalo de nuevo.',
  withdrawn: (name) => `${name} ya no necesita suplente en este partido.`,
  chosen: (by, substitute) => `${by || 'Otra persona'} ya ha elegido a ${substitute} para este partido.`,
};

/** Says who has changed the match, and how. Without a match, only says that it has changed. */
const movedOnIn = (texts: typeof ptPT) => (match?: Match) => {
  const { status = 'scheduled', workflowMeta = {} } = match ?? {};
  const withName = (text: (name: string) => string, name: string | undefined, otherwise = texts.changed) =>
    name?.trim() ? text(name.trim()) : otherwise;
  switch (status) {
    case 'final':
      return workflowMeta.finalizedByUserId === playerApprovalsUserId
        ? texts.final
        : withName(texts.validatedBy, workflowMeta.finalizedByName, texts.final);
    case 'confirmed':
      return withName(texts.confirmedBy, workflowMeta.confirmedByName);
    case 'conflict':
      return withName(texts.rejectedBy, workflowMeta.conflictMarkedByName);
    case 'submitted':
      return withName(texts.submittedBy, workflowMeta.submittedByName);
    case 'scheduled':
      return texts.changed;
  }
};

export const matchRefusals = {
  'pt-PT': { ...ptPT, movedOn: movedOnIn(ptPT) },
  'en-GB': { ...enGB, movedOn: movedOnIn(enGB) },
  'es-ES': { ...esES, movedOn: movedOnIn(esES) },
} satisfies Record<AppLanguage, unknown>;
