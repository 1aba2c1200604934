import type { Phrases } from './phrases';

export const playersPhrases = {
  Workspace: ['Workspace', 'Espacio de trabajo'],
  Contas: ['Accounts', 'Cuentas'],
  'A carregar jogadores do clube...': ['Loading club players...', 'Cargando jugadores del club...'],
  'Link de convite': ['Invitation link', 'Enlace de invitación'],
  'Pedidos de Entrada': ['Join requests', 'Solicitudes de acceso'],
  'Decide quem pode entrar no clube. A aceitação não coloca o jogador automaticamente numa liga ou divisão.': [
    'Decide who can join the club. Acceptance does not automatically place the player in a league or division.',
    'Decide quién puede entrar en el club. La aceptación no coloca automáticamente al jugador en una liga o división.',
  ],
  'Visível em Procurar Clubes': ['Visible in Find Clubs', 'Visible en Buscar Clubes'],
  'Permite que utilizadores encontrem este clube e enviem um pedido.': [
    'Allow users to find this club and submit a request.',
    'Permite que los usuarios encuentren este club y envíen una solicitud.',
  ],
  'A carregar pedidos...': ['Loading requests...', 'Cargando solicitudes...'],
  'Os novos pedidos enviados pelos utilizadores aparecerão aqui.': [
    'New requests submitted by users will appear here.',
    'Las nuevas solicitudes enviadas por los usuarios aparecerán aquí.',
  ],
  'Nome:': ['Name:', 'Nombre:'],
  'Lugar técnico da época': ['Season roster place', 'Plaza técnica de la temporada'],
  'PLANTEL BLOQUEADO': ['ROSTER LOCKED', 'PLANTILLA BLOQUEADA'],
  Género: ['Gender', 'Género'],
  'Ligas do clube': ['Club leagues', 'Ligas del club'],
  'A conta pertence ao clube independentemente destas associações. Sem liga, o jogador mantém acesso à Home, ao Perfil e aos canais partilhados com todos.':
    [
      'The account belongs to the club regardless of these associations. Without a league, the player retains access to Home, Profile and channels shared with everyone.',
      'La cuenta pertenece al club independientemente de estas asociaciones. Sin liga, el jugador conserva el acceso a Inicio, Perfil y los canales compartidos con todos.',
    ],
  'Não pertence': ['Not a member', 'No pertenece'],
  Suplente: ['Substitute', 'Suplente'],
  'Escolher divisão': ['Choose division', 'Elegir división'],
  'Plantel bloqueado nesta época.': ['Roster locked for this season.', 'Plantilla bloqueada esta temporada.'],
  'A época está a decorrer e o plantel está bloqueado. Podes criar a ficha do jogador, mas ficará fora da liga e sem divisão até à próxima época.':
    [
      'The season is under way and the roster is locked. You can create the player profile, but they will remain outside the league and without a division until next season.',
      'La temporada está en curso y la plantilla está bloqueada. Puedes crear la ficha del jugador, pero quedará fuera de la liga y sin división hasta la próxima temporada.',
    ],
  'A época está a decorrer. Nesta importação, os jogadores novos têm de ficar Fora da liga e sem divisão.': [
    'The season is under way. In this import, new players must stay outside the league and without a division.',
    'La temporada está en curso. En esta importación, los jugadores nuevos deben quedar fuera de la liga y sin división.',
  ],
  'Pedido de entrada': ['Join request', 'Solicitud de acceso'],
  'Resolver acesso ao clube': ['Resolve club access', 'Resolver acceso al club'],
  'A procurar fichas compatíveis...': ['Looking for matching profiles...', 'Buscando fichas compatibles...'],
  'Correspondência exata por email': ['Exact email match', 'Coincidencia exacta por email'],
  'Esta conta será associada à ficha existente de': [
    'This account will be linked to the existing profile for',
    'Esta cuenta se vinculará a la ficha existente de',
  ],
  '. Assim são preservados jogos, pontos, ranking e histórico.': [
    '. This preserves matches, points, ranking and history.',
    '. Así se conservan partidos, puntos, ranking e historial.',
  ],
  'Associar ao jogador existente': ['Link to existing player', 'Vincular al jugador existente'],
  'Preserva a ficha, jogos, pontos e histórico já existentes.': [
    'Preserves the existing profile, matches, points and history.',
    'Conserva la ficha, los partidos, los puntos y el historial existentes.',
  ],
  'Criar como novo jogador': ['Create as new player', 'Crear como nuevo jugador'],
  'Cria uma ficha ligada à conta, fora da liga e sem divisão.': [
    'Creates a profile linked to the account, outside the league and without a division.',
    'Crea una ficha vinculada a la cuenta, fuera de la liga y sin división.',
  ],
  'Pesquisar ficha existente': ['Search existing profile', 'Buscar ficha existente'],
  'Nenhuma ficha corresponde à pesquisa.': [
    'No profile matches the search.',
    'Ninguna ficha coincide con la búsqueda.',
  ],
  'Nova ficha ligada à conta autenticada': [
    'New profile linked to the authenticated account',
    'Nueva ficha vinculada a la cuenta autenticada',
  ],
  'Será criado apenas um jogador no clube, inicialmente fora da liga e sem divisão. O admin poderá colocá-lo depois no roster.':
    [
      'Only one player will be created in the club, initially outside the league and without a division. An admin can later add them to the roster.',
      'Solo se creará un jugador en el club, inicialmente fuera de la liga y sin división. Un administrador podrá añadirlo después a la plantilla.',
    ],
  'Informação sobre as ligas do clube': [
    'Information about the club’s leagues',
    'Información sobre las ligas del club',
  ],
  'Nome, nickname ou email...': ['Name, nickname or email...', 'Nombre, apodo o email...'],
  Desativar: ['Turn off', 'Desactivar'],
  'Roles e permissões': ['Roles and permissions', 'Roles y permisos'],
  'Jogadores e divisões': ['Players and divisions', 'Jugadores y divisiones'],
  'Mesmo nome': ['Same name', 'Mismo nombre'],
  'Mesmo email': ['Same email address', 'Mismo email'],
  'Enviar email': ['Send email', 'Enviar email'],
  'Reenviar email': ['Resend email', 'Reenviar email'],
  'Email em envio': ['Sending email', 'Enviando email'],
  'Falha no último envio — podes tentar novamente': [
    'Last email failed — you can try again',
    'Falló el último envío — puedes volver a intentarlo',
  ],
  'Email enviado {0}': ['Email sent {0}', 'Email enviado {0}'],
  'Selecionar {0} para convite': ['Select {0} for an invitation', 'Seleccionar a {0} para una invitación'],
  'Ficha sem conta associada': ['Profile without an account', 'Ficha sin cuenta asociada'],
} satisfies Phrases;
