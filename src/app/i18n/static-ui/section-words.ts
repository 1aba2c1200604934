import type { Phrases } from './phrases';

/** Texts of buttons and messages that are missing in the phrase table. Most show only during an operation. */
export const sectionWords: Phrases = {
  Ativar: ['Turn on', 'Activar'],
  Desativar: ['Turn off', 'Desactivar'],
  Ativa: ['On', 'Activa'],
  Desativada: ['Off', 'Desactivada'],
  'A guardar…': ['Saving…', 'Guardando…'],
  'A criar...': ['Creating...', 'Creando...'],
  'A adicionar...': ['Adding...', 'Añadiendo...'],

  // The club.
  'Indica um nome de clube entre 2 e 120 caracteres.': [
    'Enter a club name of 2 to 120 characters.',
    'Indica un nombre de club de entre 2 y 120 caracteres.',
  ],
  'O serviço de ficheiros recusou esta alteração. Confirma que tens permissões de administração neste clube e tenta novamente.':
    [
      'The file service refused this change. Make sure that you are an admin of this club, and try again.',
      'El servicio de archivos ha rechazado este cambio. Comprueba que administras este club e inténtalo de nuevo.',
    ],
  'Não tens permissão para alterar a identidade deste clube.': [
    'You do not have permission to change the name and logo of this club.',
    'No tienes permiso para cambiar el nombre y el logo de este club.',
  ],
  'Não foi possível guardar o clube.': ['The club could not be saved.', 'No se pudo guardar el club.'],
  'Escolhe uma imagem PNG, JPG ou WebP até 512 KB.': [
    'Choose a PNG, JPG or WebP image of up to 512 KB.',
    'Elige una imagen PNG, JPG o WebP de hasta 512 KB.',
  ],

  // Training.
  'Novo treinador': ['New coach', 'Nuevo entrenador'],
  'Editar treinador': ['Edit coach', 'Editar entrenador'],
  'Guardar treinador': ['Save coach', 'Guardar entrenador'],
  'Pré-visualização do treinador': ['Preview of the coach', 'Vista previa del entrenador'],
  'Guardar dias': ['Save days', 'Guardar días'],
  'Nova turma': ['New class', 'Nueva clase'],
  'Editar turma': ['Edit class', 'Editar clase'],
  'Guardar turma': ['Save class', 'Guardar clase'],
  'Criar turmas': ['Create classes', 'Crear clases'],
  'Conta ativa': ['Active account', 'Cuenta activa'],
  'Nenhum jogador corresponde à pesquisa.': [
    'No player matches the search.',
    'Ningún jugador coincide con la búsqueda.',
  ],
  'Não existem outros jogadores ativos disponíveis.': [
    'There are no other active players to choose from.',
    'No hay otros jugadores activos disponibles.',
  ],

  // Labels of tab lists for screen readers.
  'Estrutura e regras': ['Structure and rules', 'Estructura y reglas'],
  'Selecionar liga para estrutura': ['Select league for the structure', 'Seleccionar liga para la estructura'],
  'Roles e permissões': ['Roles and permissions', 'Roles y permisos'],
  'Transmissões e vídeos': ['Broadcasts and videos', 'Transmisiones y vídeos'],
  'Jogadores e divisões': ['Players and divisions', 'Jugadores y divisiones'],
  'Chat e canais': ['Chat and channels', 'Chat y canales'],
  'Filtros de canais': ['Channel filters', 'Filtros de canales'],
  'Moderação do chat': ['Chat moderation', 'Moderación del chat'],
  'Filtrar biblioteca': ['Filter library', 'Filtrar biblioteca'],

  // Broadcasts.
  'Configuração do YouTube': ['YouTube settings', 'Configuración de YouTube'],
  'Ligar canal YouTube': ['Connect a YouTube channel', 'Conectar un canal de YouTube'],
  'Ligar canal': ['Connect channel', 'Conectar canal'],
  'Guardar configuração': ['Save settings', 'Guardar configuración'],
  'Guardar vídeo': ['Save video', 'Guardar vídeo'],
  'A sincronizar…': ['Syncing…', 'Sincronizando…'],
  'Sincronizar agora': ['Sync now', 'Sincronizar ahora'],
  Sincronizar: ['Sync', 'Sincronizar'],
  'Ainda não realizada': ['Not yet', 'Todavía no realizada'],
  'Ativar transmissões': ['Turn broadcasts on', 'Activar transmisiones'],
  'Desativar transmissões': ['Turn broadcasts off', 'Desactivar transmisiones'],
  'Publicar selecionados': ['Publish selected', 'Publicar seleccionados'],
  'A publicar…': ['Publishing…', 'Publicando…'],
  'Confirmar publicação': ['Confirm publication', 'Confirmar publicación'],

  // How the setup wizard understands pasted players.
  'Na liga': ['In the league', 'En la liga'],
  'Suplente geral': ['General substitute', 'Suplente general'],
  'Fora da liga': ['Outside the league', 'Fuera de la liga'],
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
  'Ajuda: Hora base': ['Help: Base time', 'Ayuda: Hora base'],
  'Ajuda: Intervalo entre jornadas (dias)': [
    'Help: Interval between rounds (days)',
    'Ayuda: Intervalo entre jornadas (días)',
  ],
  'Ajuda: Dias preferenciais': ['Help: Preferred days', 'Ayuda: Días preferentes'],

  // Why a card is suggested for the account of a join request.
  'Mesmo nome': ['Same name', 'Mismo nombre'],
  'Mesmo email': ['Same email address', 'Mismo email'],
  'Ficha sem conta associada': ['Profile without an account', 'Ficha sin cuenta asociada'],

  // Invitations.
  'Enviar email': ['Send email', 'Enviar email'],
  'Reenviar email': ['Resend email', 'Reenviar email'],

  // The platform's pages.
  'Email por definir': ['No email address yet', 'Email por definir'],
  'A enviar...': ['Sending...', 'Enviando...'],
  'Reenviar convite': ['Resend invitation', 'Reenviar invitación'],
  Reativar: ['Reactivate', 'Reactivar'],
  Suspender: ['Suspend', 'Suspender'],
  'Reativar clube?': ['Reactivate club?', '¿Reactivar club?'],
  'Suspender clube?': ['Suspend club?', '¿Suspender club?'],
  'A atualizar...': ['Refreshing...', 'Actualizando...'],
  Atualizar: ['Refresh', 'Actualizar'],
  'A preparar...': ['Preparing...', 'Preparando...'],
  'A validar...': ['Signing in...', 'Validando...'],
  'Entrar na plataforma': ['Sign in to the platform', 'Entrar en la plataforma'],
  'A eliminação permanente está bloqueada para proteger os dados.': [
    'Permanent deletion is blocked to protect the data.',
    'La eliminación permanente está bloqueada para proteger los datos.',
  ],
  'A repor...': ['Resetting...', 'Restableciendo...'],

  // Structure and rules.
  'Formato do jogo': ['Match format', 'Formato del partido'],
  'Requer um número de jogadores por divisão múltiplo de 4.': [
    'Needs a number of players per division that is a multiple of 4.',
    'Requiere un número de jugadores por división múltiplo de 4.',
  ],
  'Guardar para a próxima época': ['Save for next season', 'Guardar para la próxima temporada'],
  'Guardar Tabela e Ranking': ['Save Table and Ranking', 'Guardar Tabla y Ranking'],
  'Guardar para próxima época': ['Save for next season', 'Guardar para la próxima temporada'],
  'Alterações guardadas. Tabela e Ranking foram aplicados à época ativa; as restantes regras serão aplicadas apenas na próxima época.':
    [
      'Changes saved. Table and ranking apply to the active season; the other rules apply from next season on.',
      'Cambios guardados. Tabla y Ranking se han aplicado a la temporada activa; las demás reglas se aplicarán solo en la próxima temporada.',
    ],
  'Alterações guardadas para a próxima época. A época ativa não foi alterada.': [
    'Changes saved for next season. The active season has not been changed.',
    'Cambios guardados para la próxima temporada. La temporada activa no ha cambiado.',
  ],
  'Tabela e Ranking atualizados para a época ativa.': [
    'Table and ranking updated for the active season.',
    'Tabla y Ranking actualizados para la temporada activa.',
  ],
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
};
