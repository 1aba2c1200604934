import type { InLanguages } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';
import type { WorkSection } from '../../shared/admin-work/admin-work.service';

/** Texts without a translation in the phrase table. All others are in the templates, in Portuguese. */
const ptPT = {
  waiting: 'À tua espera',
  /** What waits for the admin: one, and several. */
  tasks: {
    matches: ['Jogo', 'Jogos'],
    players: ['Entrada', 'Entradas'],
    training: ['Aula', 'Aulas'],
    chat: ['Denúncia', 'Denúncias'],
  } as Readonly<Record<WorkSection, readonly [one: string, several: string]>>,
  otherMatches: (count: number): string => inNumber(`${count} outro(s) jogo(s) à tua espera`),
  substitute: 'Substituto',
  needsSubstitute: (player: string): string => `${player} precisa de substituto.`,
  partnerIsAsked: (partner: string): string => `${partner} ainda não escolheu.`,
  chooseSubstitute: 'Escolher substituto',
  otherSubstitutes: (count: number): string => inNumber(`Mais ${count} jogo(s) sem substituto`),
  validate: 'Validar',
  validating: 'A validar...',
  closing: 'A fechar...',
  publishing: 'A publicar...',
  notStarted: 'Por iniciar',
  goesTo: (chats: number): string =>
    chats === 0 ? 'Nenhum chat selecionado.' : inNumber(`A mensagem vai para ${chats} chat(s).`),
  chooseChannel: 'Seleciona pelo menos um canal.',
  noChannel: 'Ativa “Publicar jogos e resultados” nos Detalhes de pelo menos um canal.',
  publishError: 'Não foi possível publicar o jogo.',
};
export type OverviewTexts = typeof ptPT;

const enGB: OverviewTexts = {
  waiting: 'Waiting for you',
  tasks: {
    matches: ['Match', 'Matches'],
    players: ['To join', 'To join'],
    training: ['Class', 'Classes'],
    chat: ['Report', 'Reports'],
  },
  otherMatches: (count) => inNumber(`${count} other match(es) waiting for you`),
  substitute: 'Substitute',
  needsSubstitute: (player) => `${player} needs a substitute.`,
  partnerIsAsked: (partner) => `${partner} has not chosen one yet.`,
  chooseSubstitute: 'Choose substitute',
  otherSubstitutes: (count) => inNumber(`${count} more match(es) without a substitute`),
  validate: 'Validate',
  validating: 'Validating...',
  closing: 'Closing...',
  publishing: 'Publishing...',
  notStarted: 'Not started',
  goesTo: (chats) => (chats === 0 ? 'No chat selected.' : inNumber(`The message goes to ${chats} chat(s).`)),
  chooseChannel: 'Select at least one channel.',
  noChannel: 'Turn on “Allow match and result publications” in the Details of at least one channel.',
  publishError: 'Could not publish the match.',
};

const esES: OverviewTexts = {
  waiting: 'Te esperan',
  tasks: {
    matches: ['Partido', 'Partidos'],
    players: ['Entrada', 'Entradas'],
    training: ['Clase', 'Clases'],
    chat: ['Denuncia', 'Denuncias'],
  },
  otherMatches: (count) => inNumber(`${count} partido(s) más pendiente(s)`),
  substitute: 'Suplente',
  needsSubstitute: (player) => `${player} necesita suplente.`,
  partnerIsAsked: (partner) => `${partner} todavía no ha elegido.`,
  chooseSubstitute: 'Elegir suplente',
  otherSubstitutes: (count) => inNumber(`${count} partido(s) más sin suplente`),
  validate: 'Validar',
  validating: 'Validando...',
  closing: 'Cerrando...',
  publishing: 'Publicando...',
  notStarted: 'Por iniciar',
  goesTo: (chats) => (chats === 0 ? 'Ningún chat seleccionado.' : inNumber(`El mensaje va a ${chats} chat(s).`)),
  chooseChannel: 'Selecciona al menos un canal.',
  noChannel: 'Activa “Permitir publicar partidos y resultados” en los Detalles de al menos un canal.',
  publishError: 'No se pudo publicar el partido.',
};

export const overviewTexts: InLanguages<OverviewTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
