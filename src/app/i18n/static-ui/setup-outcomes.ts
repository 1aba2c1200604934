import type { Phrases } from './phrases';

/** Texts that the setup section computes: steps, outcomes and reasons. */
export const setupOutcomes: Phrases = {
  // The steps of a league.
  'Em preparação': ['In preparation', 'En preparación'],
  'A sincronizar época ativa': ['Syncing active season', 'Sincronizando temporada activa'],
  'Sem calendário': ['No schedule', 'Sin calendario'],
  'Plantéis confirmados': ['Rosters confirmed', 'Plantillas confirmadas'],
  Estrutura: ['Structure', 'Estructura'],
  Jogadores: ['Players', 'Jugadores'],
  Plantéis: ['Rosters', 'Plantillas'],
  Calendário: ['Schedule', 'Calendario'],
  'Divisões completas': ['Divisions complete', 'Divisiones completas'],
  'Configuração concluída no arranque': ['Set up at the start', 'Configuración completada al inicio'],
  'Falta criar as divisões': ['The divisions are still to be created', 'Falta crear las divisiones'],
  'Falta completar as divisões': ['The divisions are still to be filled', 'Falta completar las divisiones'],
  'Falta confirmar os plantéis': ['The rosters are still to be confirmed', 'Falta confirmar las plantillas'],
  'Falta gerar o calendário': ['The schedule is still to be generated', 'Falta generar el calendario'],
  Configurar: ['Set up', 'Configurar'],
  Organizar: ['Organise', 'Organizar'],
  Iniciar: ['Start', 'Iniciar'],
  'A iniciar...': ['Starting...', 'Iniciando...'],
  'Iniciar nova Época': ['Start new Season', 'Iniciar nueva Temporada'],
  'Todos os jogos estão finalizados.': ['All matches are finished.', 'Todos los partidos están finalizados.'],
  'Sem campeão definido': ['No champion yet', 'Sin campeón definido'],

  // Details and deletion.
  'A guardar...': ['Saving...', 'Guardando...'],
  'Guardar detalhes': ['Save details', 'Guardar detalles'],
  'Indica o novo nome da liga.': ['Enter the new name of the league.', 'Indica el nuevo nombre de la liga.'],
  'Detalhes da liga atualizados.': ['League details updated.', 'Detalles de la liga actualizados.'],
  'Erro ao atualizar detalhes da liga.': [
    'The league details could not be updated.',
    'Error al actualizar los detalles de la liga.',
  ],
  'A apagar...': ['Deleting...', 'Eliminando...'],
  'Apagar liga': ['Delete league', 'Eliminar liga'],
  'Confirma a eliminação escrevendo APAGAR.': [
    'Confirm the deletion by typing APAGAR.',
    'Confirma la eliminación escribiendo APAGAR.',
  ],
  'Erro ao apagar a liga.': ['The league could not be deleted.', 'Error al eliminar la liga.'],

  // The season.
  'Confirma a reposição escrevendo REPOR.': [
    'Confirm the reset by typing REPOR.',
    'Confirma el restablecimiento escribiendo REPOR.',
  ],
  'Erro ao repor a época.': ['The season could not be reset.', 'Error al restablecer la temporada.'],
  'A encerrar...': ['Closing...', 'Cerrando...'],
  'Encerrar Época': ['Close Season', 'Cerrar Temporada'],
  'Época encerrada. As subidas, descidas e ranking geral foram atualizados.': [
    'Season closed. Promotions, relegations and the overall ranking have been updated.',
    'Temporada cerrada. Se han actualizado los ascensos, los descensos y el ranking general.',
  ],
  'Nova época iniciada.': ['New season started.', 'Nueva temporada iniciada.'],
  'Não foi possível encerrar a época. Confirma que existe uma época ativa.': [
    'The season could not be closed. Make sure that there is an active season.',
    'No se pudo cerrar la temporada. Confirma que existe una temporada activa.',
  ],
  'Erro ao encerrar a época.': ['The season could not be closed.', 'Error al cerrar la temporada.'],
  'Erro ao iniciar a nova época.': ['The new season could not be started.', 'Error al iniciar la nueva temporada.'],

  // The wizard.
  Remover: ['Remove', 'Quitar'],
  'A gravar...': ['Saving...', 'Guardando...'],
  'Concluir setup': ['Finish setup', 'Completar configuración'],
  'nome em falta': ['name missing', 'falta el nombre'],
  'divisão inválida': ['invalid division', 'división no válida'],
  'Sem nome': ['No name', 'Sin nombre'],
  'Sem conta': ['No account', 'Sin cuenta'],
  'Nova liga': ['New league', 'Nueva liga'],
  'Não foi possível identificar o clube associado a esta conta. Volta a entrar e tenta novamente.': [
    'The club of this account could not be found. Sign in again and try once more.',
    'No se pudo identificar el club asociado a esta cuenta. Vuelve a entrar e inténtalo de nuevo.',
  ],
  'Indica o nome do clube e o nome da liga.': [
    'Enter the name of the club and the name of the league.',
    'Indica el nombre del club y el nombre de la liga.',
  ],
  'Confirma a estrutura da liga antes de continuar.': [
    'Check the structure of the league before you go on.',
    'Confirma la estructura de la liga antes de continuar.',
  ],
  'Adiciona pelo menos um campo disponível.': [
    'Add at least one available court.',
    'Añade al menos una pista disponible.',
  ],
  'Importa pelo menos um jogador válido.': ['Import at least one valid player.', 'Importa al menos un jugador válido.'],
  'Revê a importação de jogadores antes de concluir.': [
    'Check the imported players before you finish.',
    'Revisa la importación de jugadores antes de terminar.',
  ],
  'Confirma os dados da liga e a estrutura antes de concluir.': [
    'Check the league and its structure before you finish.',
    'Confirma los datos de la liga y la estructura antes de terminar.',
  ],
  'Liga preparada. Agora organiza as divisões e valida a distribuição dos jogadores.': [
    'League ready. Now organise the divisions and check how the players are distributed.',
    'Liga preparada. Ahora organiza las divisiones y valida la distribución de los jugadores.',
  ],
  'Erro ao concluir o assistente inicial.': [
    'The setup could not be finished.',
    'Error al completar el asistente inicial.',
  ],
  'Hora inicial usada como referência para criar os primeiros slots dos jogos. Depois podes ajustar jogos específicos.':
    [
      'The start time used to create the first match slots. You can adjust individual matches later.',
      'Hora inicial que sirve de referencia para crear los primeros horarios de los partidos. Después puedes ajustar partidos concretos.',
    ],
  'Número de dias entre uma jornada e a seguinte. Exemplo: 7 cria uma jornada por semana.': [
    'Days between one round and the next. For example, 7 makes one round a week.',
    'Número de días entre una jornada y la siguiente. Ejemplo: 7 crea una jornada por semana.',
  ],
  'Dias da semana preferenciais para marcar jogos. Usa números de 0 a 6: 0 domingo, 1 segunda, 2 terça, 3 quarta, 4 quinta, 5 sexta, 6 sábado.':
    [
      'Weekdays on which matches are preferably played, as numbers from 0 to 6: 0 Sunday, 1 Monday, 2 Tuesday, 3 Wednesday, 4 Thursday, 5 Friday, 6 Saturday.',
      'Días de la semana preferidos para los partidos. Usa números del 0 al 6: 0 domingo, 1 lunes, 2 martes, 3 miércoles, 4 jueves, 5 viernes, 6 sábado.',
    ],
  'Quando ativo, um set empatado a 6-6 pode terminar em 7-6 com tie-break. Esta é a regra internacional mais comum.': [
    'When on, a set tied at 6-6 can end 7-6 with a tie-break. This is the most common international rule.',
    'Si está activo, un set empatado a 6-6 puede terminar 7-6 con tie-break. Es la regla internacional más común.',
  ],
  'Quando ativo, a liga permite registar todos os sets configurados, mesmo que uma equipa já tenha ganho os dois primeiros.':
    [
      'When on, every planned set can be recorded, even when a team has already won the first two.',
      'Si está activo, la liga permite registrar todos los sets configurados, aunque un equipo ya haya ganado los dos primeros.',
    ],

  // Why something was not stored.
  'O serviço de ficheiros recusou esta alteração. Confirma que tens permissões de administração neste clube ou liga e tenta novamente.':
    [
      'The file service refused this change. Make sure that you are an admin of this club or league and try again.',
      'El servicio de archivos rechazó este cambio. Confirma que tienes permisos de administración en este club o liga e inténtalo de nuevo.',
    ],
  'A base de dados recusou esta alteração. Confirma que tens permissões de administração neste clube ou liga e tenta novamente.':
    [
      'The database refused this change. Make sure that you are an admin of this club or league and try again.',
      'La base de datos rechazó este cambio. Confirma que tienes permisos de administración en este club o liga e inténtalo de nuevo.',
    ],
  'Não foi possível contactar o serviço. Verifica a ligação e tenta novamente.': [
    'The service could not be reached. Check the connection and try again.',
    'No se pudo contactar con el servicio. Comprueba la conexión e inténtalo de nuevo.',
  ],
  'A liga não foi apagada porque o serviço de ficheiros recusou a limpeza dos recursos associados. Confirma as permissões de administração do clube e tenta novamente.':
    [
      'The league was not deleted because the file service refused to remove what belongs to it. Check your admin permissions in the club and try again.',
      'La liga no se eliminó porque el servicio de archivos rechazó la limpieza de los recursos asociados. Confirma los permisos de administración del club e inténtalo de nuevo.',
    ],
  'A liga não foi apagada porque a base de dados recusou a eliminação de um dos registos associados. Confirma que és responsável ou administrador deste clube e tenta novamente.':
    [
      'The league was not deleted because the database refused to delete one of its records. Make sure that you are the owner or an admin of this club and try again.',
      'La liga no se eliminó porque la base de datos rechazó la eliminación de uno de los registros asociados. Confirma que eres responsable o administrador de este club e inténtalo de nuevo.',
    ],
  'A liga não foi apagada porque a ligação ao serviço foi interrompida. Verifica a ligação e tenta novamente.': [
    'The league was not deleted because the connection was lost. Check the connection and try again.',
    'La liga no se eliminó porque se interrumpió la conexión con el servicio. Comprueba la conexión e inténtalo de nuevo.',
  ],
};
