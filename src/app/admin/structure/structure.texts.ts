import type { AdjustmentTrigger } from '../../core/data/leagues/league-structure.record';
import type { AppLanguage } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';

const ptPT = {
  triggers: {
    presence: 'Presença',
    late_arrival: 'Atraso',
    no_show: 'Falta',
    win_bonus: 'Bónus de vitória',
    loss_penalty: 'Penalização por derrota',
    manual: 'Ação manual',
    custom: 'Personalizada',
  } satisfies Record<AdjustmentTrigger, string>,
  manual: 'Manual',
  manualNote: 'Fica aqui como nota: a classificação não a conta.',
  automatic: 'Automática',
  disableCourt: 'Desativar campo',
  enableCourt: 'Ativar campo',
  courtName: (number: number) => `Campo ${number}`,
  divisionName: (number: number) => `Divisão ${number}`,
  overCapacity: (players: number) => inNumber(`O roster excede a capacidade atual em ${players} jogador(es).`),
  freeSlots: (slots: number) => inNumber(`A estrutura atual ainda tem ${slots} vaga(s) livre(s).`),
  aligned: 'A estrutura atual está exatamente alinhada com o roster.',
  seasonCreated: (league: string, divisions: number) =>
    inNumber(`Estrutura guardada para ${league}. Foi criada uma época ativa com ${divisions} divisão(ões).`),
  seasonChanged: 'A época desta liga mudou entretanto. Revê as regras, que já estão atualizadas, e guarda de novo.',
  rulesChanged:
    'Alguém guardou entretanto outras regras para a próxima época. Já estão aqui: revê-as e guarda de novo.',
  liveRulesChanged: 'Alguém mudou entretanto as regras desta liga. Já estão aqui: revê-as e guarda de novo.',
  atOnce: {
    banner: 'A época ainda não começou',
    bannerBody: 'Sem jogos marcados, o que guardares aqui aplica-se já a esta época.',
    eyebrow: 'Época ainda sem jogos',
    question: 'Mudar já as regras desta época?',
    consequences: 'A época ainda não tem jogos: estas regras aplicam-se já.',
    resized: (before: string, after: string) => `A liga passa de ${before} para ${after}.`,
    leaving: (names: string, count: number) =>
      count === 1
        ? `${names} fica sem divisão e passa a suplente.`
        : `${names} ficam sem divisão e passam a suplentes.`,
    andOthers: (names: string, others: number) => `${names} e mais ${others}`,
    mayNotMove: 'Fala primeiro com quem pode mover jogadores: não tens essa permissão.',
    plansGo: 'As regras que estavam guardadas para a próxima época deixam de existir.',
    cancel: 'Cancelar',
    confirm: 'Aplicar já',
    done: (size: string) => `Regras aplicadas a esta época: ${size}.`,
  },
};
const enGB: typeof ptPT = {
  triggers: {
    presence: 'Presence',
    late_arrival: 'Late arrival',
    no_show: 'No-show',
    win_bonus: 'Win bonus',
    loss_penalty: 'Loss penalty',
    manual: 'Manual admin action',
    custom: 'Custom',
  },
  manual: 'Manual',
  manualNote: 'Kept here as a note: the table does not count it.',
  automatic: 'Automatic',
  disableCourt: 'Disable court',
  enableCourt: 'Enable court',
  courtName: (number) => `Court ${number}`,
  divisionName: (number) => `Division ${number}`,
  overCapacity: (players) => inNumber(`The roster exceeds current capacity by ${players} player(s).`),
  freeSlots: (slots) => inNumber(`The current structure still has ${slots} free slot(s).`),
  aligned: 'The current structure is exactly aligned with the roster.',
  seasonCreated: (league, divisions) =>
    inNumber(`Structure saved for ${league}. An active season was created with ${divisions} division(s).`),
  seasonChanged: 'The season of this league has changed. Check the rules, which are now up to date, and save again.',
  rulesChanged:
    'Someone else has saved other rules for the next season. They are shown now: check them and save again.',
  liveRulesChanged: 'Someone else has changed the rules of this league. They are shown now: check them and save again.',
  atOnce: {
    banner: 'The season has not begun',
    bannerBody: 'There are no matches yet: what you save here applies to this season at once.',
    eyebrow: 'No matches yet',
    question: 'Change the rules of this season now?',
    consequences: 'The season has no matches yet: these rules apply at once.',
    resized: (before, after) => `The league goes from ${before} to ${after}.`,
    leaving: (names, count) =>
      count === 1
        ? `${names} will have no division and become a substitute.`
        : `${names} will have no division and become substitutes.`,
    andOthers: (names, others) => `${names} and ${others} more`,
    mayNotMove: 'You do not have permission to move players. Ask an admin who does.',
    plansGo: 'The rules that were saved for the next season are dropped.',
    cancel: 'Cancel',
    confirm: 'Apply now',
    done: (size) => `Rules applied to this season: ${size}.`,
  },
};
const esES: typeof ptPT = {
  triggers: {
    presence: 'Presencia',
    late_arrival: 'Retraso',
    no_show: 'Falta',
    win_bonus: 'Bonus por victoria',
    loss_penalty: 'Penalización por derrota',
    manual: 'Acción manual',
    custom: 'Personalizada',
  },
  manual: 'Manual',
  manualNote: 'Queda aquí como nota: la clasificación no la cuenta.',
  automatic: 'Automática',
  disableCourt: 'Desactivar pista',
  enableCourt: 'Activar pista',
  courtName: (number) => `Pista ${number}`,
  divisionName: (number) => `División ${number}`,
  overCapacity: (players) => inNumber(`El roster supera la capacidad actual en ${players} jugador(es).`),
  freeSlots: (slots) => inNumber(`La estructura actual todavía tiene ${slots} plaza(s) libre(s).`),
  aligned: 'La estructura actual está exactamente alineada con el roster.',
  seasonCreated: (league, divisions) =>
    inNumber(`Estructura guardada para ${league}. Se creó una temporada activa con ${divisions} división(es).`),
  seasonChanged:
    'La temporada de esta liga ha cambiado mientras tanto. Revisa las reglas, ya actualizadas, y guarda de nuevo.',
  rulesChanged:
    'Alguien ha guardado mientras tanto otras reglas para la próxima temporada. Ya están aquí: revísalas y guarda de nuevo.',
  liveRulesChanged:
    'Alguien ha cambiado mientras tanto las reglas de esta liga. Ya están aquí: revísalas y guarda de nuevo.',
  atOnce: {
    banner: 'La temporada aún no ha empezado',
    bannerBody: 'Sin partidos programados, lo que guardes aquí se aplica ya a esta temporada.',
    eyebrow: 'Temporada aún sin partidos',
    question: '¿Cambiar ya las reglas de esta temporada?',
    consequences: 'La temporada aún no tiene partidos: estas reglas se aplican ya.',
    resized: (before, after) => `La liga pasa de ${before} a ${after}.`,
    leaving: (names, count) =>
      count === 1
        ? `${names} se queda sin división y pasa a suplente.`
        : `${names} se quedan sin división y pasan a suplentes.`,
    andOthers: (names, others) => `${names} y ${others} más`,
    mayNotMove: 'Habla primero con quien puede mover jugadores: no tienes ese permiso.',
    plansGo: 'Las reglas que estaban guardadas para la próxima temporada dejan de existir.',
    cancel: 'Cancelar',
    confirm: 'Aplicar ya',
    done: (size) => `Reglas aplicadas a esta temporada: ${size}.`,
  },
};

export const structureTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
export type StructureTexts = typeof ptPT;
