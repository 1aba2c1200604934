import type { Phrases } from './phrases';

/** Sentences with numbers and names, which take the places of `{0}`, `{1}` and so on. */
export const sentencePhrases: Phrases = {
  'Criado {0}': ['Created {0}', 'Creado {0}'],
  '{0} volta a ficar disponível para o Owner, Liga Admins e jogadores.': [
    '{0} will become available to the Owner, League Admins and players again.',
    '{0} volverá a estar disponible para el propietario, los administradores de liga y los jugadores.',
  ],
  'O acesso a {0} fica bloqueado, mas nenhum dado será apagado.': [
    'Access to {0} will be blocked, but no data will be deleted.',
    'El acceso a {0} quedará bloqueado, pero no se eliminará ningún dato.',
  ],
  'Apagar {0}?': ['Delete {0}?', '¿Eliminar {0}?'],
  'Este clube ainda tem {0} liga(s) e {1} jogador(es).': [
    'This club still has {0} league(s) and {1} player(s).',
    'Este club aún tiene {0} liga(s) y {1} jugador(es).',
  ],
  'Escreve {0} para confirmar': ['Type {0} to confirm', 'Escribe {0} para confirmar'],
  'Abrir {0}': ['Open {0}', 'Abrir {0}'],
  '{0} selecionado(s)': ['{0} selected', '{0} seleccionado(s)'],
  'Publicar {0} vídeo(s)?': ['Publish {0} video(s)?', '¿Publicar {0} vídeo(s)?'],
  'Finalizados {0}': ['Finalised {0}', 'Finalizados {0}'],
  'Submetidos {0}': ['Submitted {0}', 'Enviados {0}'],
  'Conflitos/atrasos {0}': ['Conflicts/overdue {0}', 'Conflictos/retrasos {0}'],
  'Adiamentos {0}': ['Reschedules {0}', 'Aplazamientos {0}'],
  '{0} divisão(ões)': ['{0} division(s)', '{0} división(es)'],
  '{0} jogador(es)': ['{0} player(s)', '{0} jugador(es)'],
  '{0} de {1} passos concluídos': ['{0} of {1} steps complete', '{0} de {1} pasos completados'],
  'Campo {0}': ['Court {0}', 'Pista {0}'],
  '{0} linha(s)': ['{0} line(s)', '{0} línea(s)'],
  '{0} válida(s)': ['{0} valid', '{0} válida(s)'],
  '{0} com erro': ['{0} with errors', '{0} con errores'],
  '{0} com aviso': ['{0} with warnings', '{0} con avisos'],
  'Repor {0} · {1}': ['Reset {0} · {1}', 'Restablecer {0} · {1}'],
  '{0} turma(s) associada(s)': ['{0} associated class(es)', '{0} clase(s) asociada(s)'],
  'Pedido em {0}': ['Requested on {0}', 'Solicitud del {0}'],
  '{0}/{1} vagas ocupadas': ['{0}/{1} places filled', '{0}/{1} plazas ocupadas'],
  '{0}/{1} jogadores': ['{0}/{1} players', '{0}/{1} jugadores'],
  'Liga apagada: {0} época(s), {1} divisão(ões), {2} jogador(es) da liga, {3} jogo(s), {4} canal(is) e {5} mensagem(ns) removidos. {6} chave(s) locais limpas.':
    [
      'League deleted, with {0} season(s), {1} division(s), {2} player(s), {3} match(es), {4} channel(s) and {5} message(s). {6} local key(s) cleared.',
      'Liga eliminada, con {0} temporada(s), {1} división(es), {2} jugador(es), {3} partido(s), {4} canal(es) y {5} mensaje(s). {6} clave(s) locales borradas.',
    ],
  'Liga removida localmente. {0} chave(s) locais limpas.': [
    'League removed on this device. {0} local key(s) cleared.',
    'Liga eliminada en este dispositivo. {0} clave(s) locales borradas.',
  ],
  'Passo {0}': ['Step {0}', 'Paso {0}'],
  '{0} divisão(ões) criada(s)': ['{0} division(s) created', '{0} división(es) creada(s)'],
  '{0} jogo(s) gerado(s)': ['{0} match(es) generated', '{0} partido(s) generado(s)'],
  '{0} jogo(s) por finalizar.': ['{0} match(es) still to be finished.', '{0} partido(s) por finalizar.'],
  '{0} jogo(s)': ['{0} match(es)', '{0} partido(s)'],
  'Já existe uma liga com o nome {0}.': [
    'There is already a league called {0}.',
    'Ya existe una liga con el nombre {0}.',
  ],
  'A {0} foi reposta. O calendário, jornadas, resultados, pontos, ajustes, canais automáticos e lugares Sub foram removidos. As divisões, os jogadores e as contas foram mantidos.':
    [
      '{0} has been reset. Schedule, rounds, results, points, adjustments, automatic channels and substitute places were removed. Divisions, players and accounts were kept.',
      '{0} se ha restablecido. Se eliminaron el calendario, las jornadas, los resultados, los puntos, los ajustes, los canales automáticos y las plazas Sub. Se mantuvieron las divisiones, los jugadores y las cuentas.',
    ],
  'Sessão atual: {0}': ['Signed in as: {0}', 'Sesión actual: {0}'],
  'Linha {0}': ['Line {0}', 'Línea {0}'],
  'Linha {0} · aviso: {1}': ['Line {0} · warning: {1}', 'Línea {0} · aviso: {1}'],
  'Já existe uma liga com este nome: {0}. Escolhe outro nome.': [
    'There is already a league with this name: {0}. Choose another name.',
    'Ya existe una liga con este nombre: {0}. Elige otro nombre.',
  ],
  'Email em envio': ['Sending email', 'Enviando email'],
  'Falha no último envio — podes tentar novamente': [
    'Last email failed — you can try again',
    'Falló el último envío — puedes volver a intentarlo',
  ],
  'Email enviado {0}': ['Email sent {0}', 'Email enviado {0}'],
  '{0} minutos': ['{0} minutes', '{0} minutos'],
  '{0} turma(s) pronta(s) a criar': ['{0} class(es) ready to create', '{0} clase(s) lista(s) para crear'],
  'Publicar selecionados ({0})': ['Publish selected ({0})', 'Publicar seleccionados ({0})'],
  'Publicar todos os rascunhos ({0})': ['Publish all drafts ({0})', 'Publicar todos los borradores ({0})'],
  'Disponível até {0} jornadas com {1} jogadores por divisão.': [
    'Available for up to {0} rounds with {1} players per division.',
    'Disponible hasta {0} jornadas con {1} jugadores por división.',
  ],
  '{0} jogadores permitem no máximo {1} jornadas sem repetir uma dupla.': [
    '{0} players allow {1} rounds at most without repeating a pair.',
    '{0} jugadores permiten como máximo {1} jornadas sin repetir pareja.',
  ],
  'Selecionar {0} para convite': ['Select {0} for an invitation', 'Seleccionar a {0} para una invitación'],
  'Selecionar {0}': ['Select {0}', 'Seleccionar {0}'],
  '{0} tem {1}/{2} jogadores ativos.': ['{0} has {1}/{2} active players.', '{0} tiene {1}/{2} jugadores activos.'],
  '{0} precisa de um número de jogadores múltiplo de 4 para gerar jogos completos.': [
    '{0} needs a number of players that is a multiple of 4 for complete matches.',
    '{0} necesita un número de jugadores múltiplo de 4 para generar partidos completos.',
  ],
  'Não é possível iniciar a calendarização: {0}': [
    'The schedule cannot start: {0}',
    'No se puede iniciar el calendario: {0}',
  ],
  'Calendarização iniciada: {0} jornada(s), {1} jogo(s) e canais das divisões criados.': [
    'Schedule started: {0} round(s), {1} match(es) and the chats of the divisions.',
    'Calendario iniciado: {0} jornada(s), {1} partido(s) y los chats de las divisiones.',
  ],
  'Calendarização iniciada: {0} jornada(s) e {1} jogo(s) criados. Os canais serão reparados ao abrir o Chat.': [
    'Schedule started: {0} round(s) and {1} match(es). The chats are created when the chat is opened.',
    'Calendario iniciado: {0} jornada(s) y {1} partido(s). Los chats se crearán al abrir el chat.',
  ],
};
