import type { Phrases } from './phrases';

export const structurePhrases = {
  'Tabela de Classificação': ['Standings Table', 'Tabla de Clasificación'],
  'Escolhe que colunas aparecem para os jogadores na página da Liga.': [
    'Choose which columns players see on the League page.',
    'Elige qué columnas ven los jugadores en la página de la Liga.',
  ],
  'Mostrar Vitórias': ['Show Wins', 'Mostrar Victorias'],
  On: ['On', 'Sí'],
  Off: ['Off', 'No'],
  'Mostrar Derrotas': ['Show Losses', 'Mostrar Derrotas'],
  'Mostrar Diferença de sets ganhos': ['Show Set difference', 'Mostrar Diferencia de sets ganados'],
  'Mostrar avatares': ['Show avatars', 'Mostrar avatares'],
  'Ranking da Liga': ['League Ranking', 'Ranking de la Liga'],
  'Controla se o ranking geral aparece na página da Liga.': [
    'Controls whether the overall ranking appears on the League page.',
    'Controla si el ranking general aparece en la página de la Liga.',
  ],
  'Ver ranking da Liga': ['View League ranking', 'Ver ranking de la Liga'],
  'Ativar ranking da liga': ['Enable league ranking', 'Activar ranking de la liga'],
  Calendarização: ['Scheduling', 'Horarios'],
  'Define o calendário base usado para gerar os jogos desta liga.': [
    'Set the base schedule used to generate this league’s matches.',
    'Define el calendario base usado para generar los partidos de esta liga.',
  ],
  'Hora base de início': ['Base start time', 'Hora base de inicio'],
  'Duração do jogo (minutos)': ['Match duration (minutes)', 'Duración del partido (minutos)'],
  'Gerar automaticamente no arranque da época': [
    'Generate automatically at season start',
    'Generar automáticamente al inicio de la temporada',
  ],
  'Evitar repetir duplas': ['Avoid repeated partners', 'Evitar repetir parejas'],
  'Estado atual da edição': ['Current editing status', 'Estado actual de la edición'],
  'Estas regras definem a base usada quando fores gerar o calendário real da época.': [
    'These rules set the base used when you generate the season’s real schedule.',
    'Estas reglas definen la base que se usará cuando generes el calendario real de la temporada.',
  ],
  'Época ativa protegida': ['Active season protected', 'Temporada activa protegida'],
  'Guardar alterações para a próxima época?': [
    'Save changes for next season?',
    '¿Guardar cambios para la próxima temporada?',
  ],
  'A estrutura, as divisões, os jogos e a classificação da época atual não serão alterados. Estas regras ficam preparadas e serão aplicadas automaticamente quando a próxima época for criada.':
    [
      'The current season’s structure, divisions, matches and standings will not change. These rules are kept ready and will be applied automatically when the next season is created.',
      'La estructura, las divisiones, los partidos y la clasificación de la temporada actual no cambiarán. Estas reglas quedan preparadas y se aplicarán automáticamente cuando se cree la próxima temporada.',
    ],
  'As alterações feitas em': ['Changes made under', 'Los cambios realizados en'],
  'Tabela e Ranking': ['Table and Ranking', 'Tabla y Ranking'],
  'são a única exceção e serão aplicadas já à época ativa.': [
    'are the only exception and will be applied to the active season immediately.',
    'son la única excepción y se aplicarán de inmediato a la temporada activa.',
  ],
  'Ranking geral': ['General ranking', 'Ranking general'],
  'Ranking calculado pela ordem atual das divisões e dos jogadores.': [
    'Ranking calculated from the current division and player order.',
    'Ranking calculado por el orden actual de las divisiones y los jugadores.',
  ],
  'Critério atual': ['Current criterion', 'Criterio actual'],
  Ranking: ['Ranking', 'Ranking'],
  Pontos: ['Points', 'Puntos'],
  'Ainda não existem jogadores elegíveis para ranking.': [
    'There are no players eligible for ranking yet.',
    'Todavía no hay jugadores elegibles para ranking.',
  ],
  'Exportar folha de cálculo': ['Export spreadsheet', 'Exportar hoja de cálculo'],
  'Exportar PDF': ['Export PDF', 'Exportar PDF'],
  'Gerar calendário automaticamente': ['Generate schedule automatically', 'Generar calendario automáticamente'],
  'Fechar ranking da Liga': ['Close League ranking', 'Cerrar ranking de la Liga'],
  'Estrutura e regras': ['Structure and rules', 'Estructura y reglas'],
  'Selecionar liga para estrutura': ['Select league for the structure', 'Seleccionar liga para la estructura'],
  'Formato do jogo': ['Match format', 'Formato del partido'],
  'Requer um número de jogadores por divisão múltiplo de 4.': [
    'Needs a number of players per division that is a multiple of 4.',
    'Requiere un número de jugadores por división múltiplo de 4.',
  ],
  'Guardar para próxima época': ['Save for next season', 'Guardar para la próxima temporada'],
  'Define as regras para cada liga escolhida.': [
    'Set the rules of the league that you choose.',
    'Define las reglas de cada liga elegida.',
  ],
  'Alterações permitidas durante a época': [
    'Changes allowed during the season',
    'Cambios permitidos durante la temporada',
  ],
  'Os dados de Tabela e Ranking são aplicados imediatamente à época ativa.': [
    'Table and ranking settings apply to the active season at once.',
    'Los datos de Tabla y Ranking se aplican de inmediato a la temporada activa.',
  ],
  'Configuração da próxima época': ['Settings of next season', 'Configuración de la próxima temporada'],
  'Para proteger os jogos, divisões e classificação atuais, as alterações desta tab só serão aplicadas quando começar a próxima época.':
    [
      'To protect the current matches, divisions and standings, changes on this tab only apply when the next season begins.',
      'Para proteger los partidos, las divisiones y la clasificación actuales, los cambios de esta pestaña solo se aplicarán cuando empiece la próxima temporada.',
    ],
  'Disponível até {0} jornadas com {1} jogadores por divisão.': [
    'Available for up to {0} rounds with {1} players per division.',
    'Disponible hasta {0} jornadas con {1} jugadores por división.',
  ],
  '{0} jogadores permitem no máximo {1} jornadas sem repetir uma dupla.': [
    '{0} players allow {1} rounds at most without repeating a pair.',
    '{0} jugadores permiten como máximo {1} jornadas sin repetir pareja.',
  ],
} satisfies Phrases;
