import type { InLanguages } from '../../../core/language/app-language';
import { inNumber } from '../../../core/language/plural.rules';

const ptPT = {
  eyebrow: 'PLANTEL BLOQUEADO',
  stillPlays: (name: string, division: string): string =>
    `${name} continua no plantel de ${division}: nos seus próximos jogos pode faltar um jogador.`,
  leaveQuestion: 'Retirar também do plantel?',
  leave: 'Retirar e pedir substitutos',
  title: (name: string): string => `Retirar ${name} do plantel`,
  destination: { substitute: 'Passa para suplente', inactive: 'Sai da liga' },
  analysis: (played: number, remaining: number): string =>
    inNumber(`${played} jogo(s) com atividade · ${remaining} jogo(s) por disputar`),
  warning:
    'Por defeito, os pontos e resultados anteriores são preservados. Cada jogo futuro recebe um pedido de substituto no respetivo chat.',
  withoutResult: (name: string, count: number): string =>
    `Jogos já passados sem resultado: ${count}. Se ${name} jogou, regista primeiro o resultado. Senão, fica com 0 pontos.`,
  replacement: 'Substituição direta opcional',
  replacementHint: 'Como ainda não participou em nenhum jogo, podes colocar já outro jogador no lugar.',
  createSub: 'Criar lugar Sub',
  reason: 'Motivo (opcional)',
  reasonPlaceholder: 'Ex.: desistência, expulsão ou indisponibilidade prolongada',
  annulPoints: 'Anular também os pontos já conquistados (expulsão)',
  confirm: 'Confirmar saída',
  saving: 'A guardar...',
  replaced: (name: string, replacement: string): string =>
    `${name} foi substituído por ${replacement} antes do primeiro jogo. O calendário foi atualizado.`,
  withdrawn: (name: string, created: number, failed: number): string =>
    `${name} foi retirado do plantel e substituído por Sub. ${created === 1 ? 'Foi criado 1 pedido de substituto.' : `Foram criados ${created} pedidos de substituto.`}${failed > 0 ? ` Pedidos a rever manualmente: ${failed}.` : ''}`,
};
const enGB: typeof ptPT = {
  eyebrow: 'ROSTER LOCKED',
  stillPlays: (name, division) =>
    `${name} is still in the roster of ${division}: their next matches may be one player short.`,
  leaveQuestion: 'Remove from the roster as well?',
  leave: 'Remove and ask for substitutes',
  title: (name) => `Remove ${name} from the roster`,
  destination: { substitute: 'Moves to substitute pool', inactive: 'Leaves the league' },
  analysis: (played, remaining) => `${played} played · ${remaining} remaining`,
  warning: 'Previous points are preserved by default. Every future match receives a substitute request in its chat.',
  withoutResult: (name, count) =>
    `Past matches without a result: ${count}. If ${name} played, enter the result first. Otherwise they get 0 points.`,
  replacement: 'Optional direct replacement',
  replacementHint: 'Because this player has not played yet, another player may take the place directly.',
  createSub: 'Create a Sub place',
  reason: 'Reason (optional)',
  reasonPlaceholder: 'E.g. withdrawal, expulsion or long-term unavailability',
  annulPoints: 'Also annul previously earned points (expulsion)',
  confirm: 'Confirm exit',
  saving: 'Saving...',
  replaced: (name, replacement) => `${name} was replaced by ${replacement} before their first match.`,
  withdrawn: (name, created, failed) =>
    `${name} left the roster and was replaced by Sub. Substitute requests created: ${created}.${failed > 0 ? ` Requests to review manually: ${failed}.` : ''}`,
};

const esES: typeof ptPT = {
  eyebrow: 'PLANTILLA BLOQUEADA',
  stillPlays: (name, division) =>
    `${name} sigue en la plantilla de ${division}: en sus próximos partidos puede faltar un jugador.`,
  leaveQuestion: '¿Retirar también de la plantilla?',
  leave: 'Retirar y pedir suplentes',
  title: (name) => `Retirar a ${name} de la plantilla`,
  destination: { substitute: 'Pasa a suplente', inactive: 'Sale de la liga' },
  analysis: (played, remaining) => inNumber(`${played} partido(s) jugado(s) · ${remaining} pendiente(s)`),
  warning: 'Por defecto se conservan los puntos anteriores. Cada partido futuro recibe una solicitud de suplente.',
  withoutResult: (name, count) =>
    `Partidos pasados sin resultado: ${count}. Si ${name} jugó, registra primero el resultado. Si no, se queda con 0 puntos.`,
  replacement: 'Sustitución directa opcional',
  replacementHint: 'Como todavía no ha jugado, puedes colocar a otro jugador en su lugar.',
  createSub: 'Crear plaza Sub',
  reason: 'Motivo (opcional)',
  reasonPlaceholder: 'Ej.: baja, expulsión o indisponibilidad prolongada',
  annulPoints: 'Anular también los puntos ya obtenidos (expulsión)',
  confirm: 'Confirmar salida',
  saving: 'Guardando...',
  replaced: (name, replacement) => `${name} fue sustituido por ${replacement} antes del primer partido.`,
  withdrawn: (name, _, failed) =>
    `${name} fue retirado de la plantilla y sustituido por Sub.${failed > 0 ? ` Solicitudes por revisar manualmente: ${failed}.` : ''}`,
};

export const seasonExitTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
