import type { Phrases } from './phrases';

export const setupPhrases: Phrases = {
  'Acesso administrativo': ['Administrative access', 'Acceso administrativo'],
  'Configuração da Liga': ['League Setup', 'Configuración de la Liga'],
  'Gere as Ligas reais desta conta de clube.': [
    'Manage the real leagues of this club account.',
    'Gestiona las ligas reales de esta cuenta de club.',
  ],
  'Preparação da Época': ['Season Preparation', 'Preparación de la Temporada'],
  'Continuar preparação': ['Continue preparation', 'Continuar preparación'],
  'Editar detalhes': ['Edit details', 'Editar detalles'],
  'Repor Época': ['Reset Season', 'Restablecer Temporada'],
  'Ainda não existe nenhuma liga.': ['There is no league yet.', 'Todavía no existe ninguna liga.'],
  'Carrega em Criar Liga para preparar a primeira liga real deste clube. Depois vais organizar os jogadores e iniciar a calendarização.':
    [
      'Press Create league to prepare this club’s first league. Then you will organise the players and start scheduling.',
      'Pulsa Crear liga para preparar la primera liga de este club. Después organizarás a los jugadores e iniciarás el calendario.',
    ],
  'Fechar Época': ['Close Season', 'Cerrar Temporada'],
  'Encerrar a Época vai aplicar todas as subidas, descidas e atualizar o ranking Geral da Liga.': [
    'Closing the season applies all promotions and relegations and updates the league’s overall ranking.',
    'Cerrar la temporada aplicará todos los ascensos y descensos y actualizará el ranking general de la liga.',
  ],
  'Campeões por divisão': ['Champions by division', 'Campeones por división'],
  'Sem classificação suficiente para listar campeões.': [
    'Not enough standings to list champions.',
    'Sin clasificación suficiente para mostrar campeones.',
  ],
  'Setup inicial': ['Initial setup', 'Configuración inicial'],
  'Bem-vindo. Vamos preparar uma liga real.': [
    'Welcome. Let’s prepare a real league.',
    'Bienvenido. Vamos a preparar una liga real.',
  ],
  'Este assistente cria clube, liga, época ativa, divisões e jogadores importados.': [
    'This wizard creates the club, league, active season, divisions and imported players.',
    'Este asistente crea el club, la liga, la temporada activa, las divisiones y los jugadores importados.',
  ],
  'Clube e liga': ['Club and league', 'Club y liga'],
  'Define a identidade base que vai aparecer na app.': [
    'Set the basic identity that will appear in the app.',
    'Define la identidad básica que aparecerá en la app.',
  ],
  'Nome da liga': ['League name', 'Nombre de la liga'],
  'Estrutura e regras essenciais': ['Essential structure and rules', 'Estructura y reglas esenciales'],
  'Começamos com defaults sensatos; depois podes afinar em Estrutura & Regras.': [
    'We start with sensible defaults; you can fine-tune them later under Structure & Rules.',
    'Empezamos con valores sensatos; después puedes ajustarlos en Estructura y Reglas.',
  ],
  'Duração do jogo (min.)': ['Match duration (min.)', 'Duración del partido (min.)'],
  'Intervalo entre jornadas (dias)': ['Interval between rounds (days)', 'Intervalo entre jornadas (días)'],
  'Campos disponíveis': ['Available courts', 'Pistas disponibles'],
  'Adiciona os campos que a liga pode usar para gerar a calendarização.': [
    'Add the courts that the league can use for scheduling.',
    'Añade las pistas que la liga puede usar para generar el calendario.',
  ],
  '+ Adicionar campo': ['+ Add court', '+ Añadir pista'],
  'Cola um jogador por linha. Sem divisão fica fora da liga. Suplentes ficam como suplentes gerais.': [
    'Paste one player per line. Without a division, the player stays outside the league. Substitutes become general substitutes.',
    'Pega un jugador por línea. Sin división queda fuera de la liga. Los suplentes quedan como suplentes generales.',
  ],
  'Email já existe · não será duplicado': [
    'Email already exists · it will not be duplicated',
    'El email ya existe · no se duplicará',
  ],
  Revisão: ['Review', 'Revisión'],
  'Confirma o essencial antes de gravar a liga.': [
    'Check the essentials before saving the league.',
    'Confirma lo esencial antes de guardar la liga.',
  ],
  Divisões: ['Divisions', 'Divisiones'],
  'Jogadores importados': ['Imported players', 'Jugadores importados'],
  Campos: ['Courts', 'Pistas'],
  'Estado inicial': ['Initial status', 'Estado inicial'],
  Importante: ['Important', 'Importante'],
  'A liga pode ser criada mesmo sem divisões completas. Mas a calendarização só pode iniciar quando todas as divisões tiverem o número certo de jogadores.':
    [
      'The league can be created even without complete divisions. But scheduling can only start once every division has the right number of players.',
      'La liga se puede crear aunque las divisiones no estén completas. Pero el calendario solo puede empezar cuando todas las divisiones tengan el número correcto de jugadores.',
    ],
  'Setup concluído': ['Setup complete', 'Configuración completada'],
  'A liga foi preparada.': ['The league is ready.', 'La liga está preparada.'],
  'Agora revê a distribuição em': ['Now review the distribution under', 'Ahora revisa la distribución en'],
  'Jogadores & Divisões': ['Players & Divisions', 'Jugadores y Divisiones'],
  '. A calendarização ficará bloqueada até as divisões estarem completas.': [
    '. Scheduling will remain locked until the divisions are complete.',
    '. El calendario permanecerá bloqueado hasta que las divisiones estén completas.',
  ],
  Continuar: ['Continue', 'Continuar'],
  'Ir para Jogadores & Divisões': ['Go to Players & Divisions', 'Ir a Jugadores y Divisiones'],
  'Ajuda rápida': ['Quick help', 'Ayuda rápida'],
  'Atualiza o nome e o avatar da liga. O nome não pode repetir outra liga deste clube.': [
    'Update the league’s name and avatar. The name must differ from this club’s other leagues.',
    'Actualiza el nombre y el avatar de la liga. El nombre no puede repetir el de otra liga de este club.',
  ],
  'Avatar da liga': ['League avatar', 'Avatar de la liga'],
  'PNG, JPG ou WebP até 512 KB.': ['PNG, JPG or WebP up to 512 KB.', 'PNG, JPG o WebP de hasta 512 KB.'],
  'Escolher imagem': ['Choose image', 'Elegir imagen'],
  'Usar predefinido': ['Use default', 'Usar predeterminado'],
  'Novo nome da liga': ['New league name', 'Nuevo nombre de la liga'],
  'Ação destrutiva': ['Destructive action', 'Acción destructiva'],
  'Serão apagados o calendário, jornadas, resultados, pontos, ranking da época, ajustes e canais automáticos. A liga, as divisões, os jogadores e as contas serão mantidos para voltares a configurar.':
    [
      'The schedule, rounds, results, points, season ranking, adjustments and automatic channels will be deleted. The league, divisions, players and accounts will be kept so that you can set it up again.',
      'Se eliminarán el calendario, las jornadas, los resultados, los puntos, el ranking de la temporada, los ajustes y los canales automáticos. La liga, las divisiones, los jugadores y las cuentas se mantendrán para que vuelvas a configurarla.',
    ],
  'Escreve REPOR para confirmar': ['Type REPOR to confirm', 'Escribe REPOR para confirmar'],
  'Apagar Liga': ['Delete League', 'Eliminar Liga'],
  'Esta ação apaga a liga': ['This action deletes the league', 'Esta acción elimina la liga'],
  'e todos os dados associados: épocas, divisões, jogadores da liga, jogos, canais, mensagens e notificações.': [
    'and all associated data: seasons, divisions, league players, matches, channels, messages and notifications.',
    'y todos los datos asociados: temporadas, divisiones, jugadores de la liga, partidos, canales, mensajes y notificaciones.',
  ],
  'Escreve APAGAR para confirmar': ['Type APAGAR to confirm', 'Escribe APAGAR para confirmar'],
  'Progresso da configuração': ['Setup progress', 'Progreso de la configuración'],
  'Fechar janela da época': ['Close season dialog', 'Cerrar ventana de temporada'],
  'Fechar assistente': ['Close wizard', 'Cerrar asistente'],
  'Ex.: Liga Verão': ['E.g. Summer League', 'Ej.: Liga de Verano'],
  'Ajuda sobre tie-break': ['Help about tie-break', 'Ayuda sobre tie-break'],
  'Ajuda sobre jogar todos os sets': ['Help about playing all sets', 'Ayuda sobre jugar todos los sets'],
  'Nome do campo': ['Court name', 'Nombre de la pista'],
  'Nome; Nickname; Email; Estado; Divisão': [
    'Name; Nickname; Email; Status; Division',
    'Nombre; Apodo; Email; Estado; División',
  ],
  'Fechar ajuda': ['Close help', 'Cerrar ayuda'],
  'Cancelar edição': ['Cancel editing', 'Cancelar edición'],
  'Escolher predefinição': ['Choose preset', 'Elegir valor predeterminado'],
  'Cancelar reposição da época': ['Cancel season reset', 'Cancelar restablecimiento de la temporada'],
  'Cancelar eliminação': ['Cancel deletion', 'Cancelar eliminación'],
  'Configuração futura guardada': ['Future settings saved', 'Configuración futura guardada'],
  'Jogar todos os sets': ['Play all sets', 'Jugar todos los sets'],
  'Define os campos disponíveis para esta liga.': [
    'Set the courts available to this league.',
    'Define las pistas disponibles para esta liga.',
  ],
  'Suplente geral': ['General substitute', 'Suplente general'],
  'nome em falta': ['name missing', 'falta el nombre'],
  'divisão inválida': ['invalid division', 'división no válida'],
  duplicado: ['duplicate', 'duplicado'],
  'email inválido': ['invalid email address', 'email no válido'],
  'diz quem é': ['say who it is', 'di quién es'],
  'talvez já esteja no clube': ['may be in the club already', 'quizá ya esté en el club'],
  'desativado no clube': ['disabled in the club', 'desactivado en el club'],
  'mesmo email que outra pessoa': ['same email address as somebody else', 'mismo email que otra persona'],
  'Um email convida uma só pessoa, a primeira que o tem. As outras jogam sem conta até terem um email próprio.': [
    'An email address invites one person, the first who has it. The others play without an account until they have their own.',
    'Un email invita a una sola persona, la primera que lo tiene. Las demás juegan sin cuenta hasta tener un email propio.',
  ],
  'A repor...': ['Resetting...', 'Restableciendo...'],
  'Em preparação': ['In preparation', 'En preparación'],
  'A sincronizar época ativa': ['Syncing active season', 'Sincronizando temporada activa'],
  'Sem calendário': ['No schedule', 'Sin calendario'],
  Estrutura: ['Structure', 'Estructura'],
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
  'Guardar detalhes': ['Save details', 'Guardar detalles'],
  'Indica o novo nome da liga.': ['Enter the new name of the league.', 'Indica el nuevo nombre de la liga.'],
  'Detalhes da liga atualizados.': ['League details updated.', 'Detalles de la liga actualizados.'],
  'Erro ao atualizar detalhes da liga.': [
    'The league details could not be updated.',
    'Error al actualizar los detalles de la liga.',
  ],
  'Apagar liga': ['Delete league', 'Eliminar liga'],
  'Confirma a eliminação escrevendo APAGAR.': [
    'Confirm the deletion by typing APAGAR.',
    'Confirma la eliminación escribiendo APAGAR.',
  ],
  'Erro ao apagar a liga.': ['The league could not be deleted.', 'Error al eliminar la liga.'],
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
  'A gravar...': ['Saving...', 'Guardando...'],
  'Concluir setup': ['Finish setup', 'Completar configuración'],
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
  '{0} divisão(ões)': ['{0} division(s)', '{0} división(es)'],
  '{0} jogador(es)': ['{0} player(s)', '{0} jugador(es)'],
  '{0} de {1} passos concluídos': ['{0} of {1} steps complete', '{0} de {1} pasos completados'],
  'Campo {0}': ['Court {0}', 'Pista {0}'],
  '{0} linha(s)': ['{0} line(s)', '{0} línea(s)'],
  '{0} válida(s)': ['{0} valid', '{0} válida(s)'],
  '{0} com erro': ['{0} with errors', '{0} con errores'],
  '{0} com aviso': ['{0} with warnings', '{0} con avisos'],
  'Repor {0} · {1}': ['Reset {0} · {1}', 'Restablecer {0} · {1}'],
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
  'Linha {0}': ['Line {0}', 'Línea {0}'],
  'Linha {0} · aviso: {1}': ['Line {0} · warning: {1}', 'Línea {0} · aviso: {1}'],
  'Já existe uma liga com este nome: {0}. Escolhe outro nome.': [
    'There is already a league with this name: {0}. Choose another name.',
    'Ya existe una liga con este nombre: {0}. Elige otro nombre.',
  ],
  'Ajuda: Hora base': ['Help: Base time', 'Ayuda: Hora base'],
  'Ajuda: Intervalo entre jornadas (dias)': [
    'Help: Interval between rounds (days)',
    'Ayuda: Intervalo entre jornadas (días)',
  ],
  'Ajuda: Dias preferenciais': ['Help: Preferred days', 'Ayuda: Días preferentes'],
};
