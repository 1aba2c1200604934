import type { TranslatedLanguage } from './phrases';

type Translate = (...parts: string[]) => string;

export interface StaticUiPattern {
  /** Matches a whole text. Its groups are the variable parts. */
  readonly source: RegExp;
  readonly translate: Readonly<Record<TranslatedLanguage, Translate>>;
}

export const pattern = (source: RegExp, enGB: Translate, esES: Translate): StaticUiPattern => ({
  source,
  translate: { 'en-GB': enGB, 'es-ES': esES },
});

/** Sentences that contain a number or a name. The first match is used. */
export const staticUiPatterns: readonly StaticUiPattern[] = [
  pattern(
    /^Criado (.+)$/,
    (date) => `Created ${date}`,
    (date) => `Creado ${date}`,
  ),
  pattern(
    /^(.+) volta a ficar disponível para o Owner, Liga Admins e jogadores\.$/,
    (club) => `${club} will become available to the Owner, League Admins and players again.`,
    (club) => `${club} volverá a estar disponible para el propietario, los administradores de liga y los jugadores.`,
  ),
  pattern(
    /^O acesso a (.+) fica bloqueado, mas nenhum dado será apagado\.$/,
    (club) => `Access to ${club} will be blocked, but no data will be deleted.`,
    (club) => `El acceso a ${club} quedará bloqueado, pero no se eliminará ningún dato.`,
  ),
  pattern(
    /^Apagar (.+)\?$/,
    (name) => `Delete ${name}?`,
    (name) => `¿Eliminar ${name}?`,
  ),
  pattern(
    /^Este clube ainda tem (\d+) liga\(s\) e (\d+) jogador\(es\)\.$/,
    (leagues, players) => `This club still has ${leagues} league(s) and ${players} player(s).`,
    (leagues, players) => `Este club aún tiene ${leagues} liga(s) y ${players} jugador(es).`,
  ),
  pattern(
    /^Escreve (.+) para confirmar$/,
    (word) => `Type ${word} to confirm`,
    (word) => `Escribe ${word} para confirmar`,
  ),
  pattern(
    /^Abrir (.+)$/,
    (name) => `Open ${name}`,
    (name) => `Abrir ${name}`,
  ),
  pattern(
    /^(\d+) selecionado(s?)$/,
    (count) => `${count} selected`,
    (count, plural) => `${count} seleccionado${plural}`,
  ),
  pattern(
    /^Publicar (\d+) vídeo(s?)\?$/,
    (count, plural) => `Publish ${count} video${plural}?`,
    (count, plural) => `¿Publicar ${count} vídeo${plural}?`,
  ),
  pattern(
    /^Finalizados (\d+)$/,
    (count) => `Finalised ${count}`,
    (count) => `Finalizados ${count}`,
  ),
  pattern(
    /^Submetidos (\d+)$/,
    (count) => `Submitted ${count}`,
    (count) => `Enviados ${count}`,
  ),
  pattern(
    /^Conflitos\/atrasos (\d+)$/,
    (count) => `Conflicts/overdue ${count}`,
    (count) => `Conflictos/retrasos ${count}`,
  ),
  pattern(
    /^Adiamentos (\d+)$/,
    (count) => `Reschedules ${count}`,
    (count) => `Aplazamientos ${count}`,
  ),
  pattern(
    /^(\d+) divisão\(ões\)$/,
    (count) => `${count} division(s)`,
    (count) => `${count} división(es)`,
  ),
  pattern(
    /^(\d+) jogador\(es\)$/,
    (count) => `${count} player(s)`,
    (count) => `${count} jugador(es)`,
  ),
  pattern(
    /^(\d+) de (\d+) passos concluídos$/,
    (done, all) => `${done} of ${all} steps complete`,
    (done, all) => `${done} de ${all} pasos completados`,
  ),
  pattern(
    /^Campo (\d+)$/,
    (number) => `Court ${number}`,
    (number) => `Pista ${number}`,
  ),
  pattern(
    /^(\d+) linha\(s\)$/,
    (count) => `${count} line(s)`,
    (count) => `${count} línea(s)`,
  ),
  pattern(
    /^(\d+) válida\(s\)$/,
    (count) => `${count} valid`,
    (count) => `${count} válida(s)`,
  ),
  pattern(
    /^(\d+) com erro$/,
    (count) => `${count} with errors`,
    (count) => `${count} con errores`,
  ),
  pattern(
    /^(\d+) com aviso$/,
    (count) => `${count} with warnings`,
    (count) => `${count} con avisos`,
  ),
  pattern(
    /^Repor (.+)$/,
    (season) => `Reset ${season}`,
    (season) => `Restablecer ${season}`,
  ),
  pattern(
    /^(\d+) turma\(s\) associada\(s\)$/,
    (count) => `${count} associated class(es)`,
    (count) => `${count} clase(s) asociada(s)`,
  ),
  pattern(
    /^Pedido em (.+)$/,
    (date) => `Requested on ${date}`,
    (date) => `Solicitud del ${date}`,
  ),
  pattern(
    /^(\d+)\/(\d+) vagas ocupadas$/,
    (taken, all) => `${taken}/${all} places filled`,
    (taken, all) => `${taken}/${all} plazas ocupadas`,
  ),
  pattern(
    /^(\d+)\/(\d+) jogadores$/,
    (taken, all) => `${taken}/${all} players`,
    (taken, all) => `${taken}/${all} jugadores`,
  ),
];
