import type { Phrases } from './phrases';

export const platformPhrases: Phrases = {
  'Administração da plataforma': ['Platform administration', 'Administración de la plataforma'],
  'Super Administrador': ['Super Administrator', 'Superadministrador'],
  Clientes: ['Clients', 'Clientes'],
  Clubes: ['Clubs', 'Clubes'],
  'Cria e gere os ambientes independentes dos clubes clientes.': [
    'Create and manage independent environments for client clubs.',
    'Crea y gestiona entornos independientes para los clubes clientes.',
  ],
  '+ Criar clube': ['+ Create club', '+ Crear club'],
  'Total de clubes': ['Total clubs', 'Total de clubes'],
  Suspensos: ['Suspended', 'Suspendidos'],
  'Lista de clubes': ['Club list', 'Lista de clubes'],
  'Cada clube tem dados, Owner e acessos próprios.': [
    'Each club has its own data, owner and access.',
    'Cada club tiene sus propios datos, propietario y accesos.',
  ],
  'A carregar clubes...': ['Loading clubs...', 'Cargando clubes...'],
  'Ainda não existem clubes.': ['There are no clubs yet.', 'Todavía no hay clubes.'],
  'Cria o primeiro ambiente de cliente para começar.': [
    'Create the first client environment to get started.',
    'Crea el primer entorno de cliente para empezar.',
  ],
  'Club Owner': ['Club Owner', 'Propietario del club'],
  ligas: ['leagues', 'ligas'],
  jogadores: ['players', 'jugadores'],
  'Abrir em suporte': ['Open in support mode', 'Abrir en modo soporte'],
  'Apagar definitivamente': ['Delete permanently', 'Eliminar definitivamente'],
  'Novo cliente': ['New client', 'Nuevo cliente'],
  'Criar clube': ['Create club', 'Crear club'],
  'É criado um ambiente vazio e independente para o cliente.': [
    'An empty, independent environment is created for the client.',
    'Se crea un entorno vacío e independiente para el cliente.',
  ],
  Identificador: ['Identifier', 'Identificador'],
  'Usado internamente para separar os dados do clube.': [
    'Used internally to separate the club data.',
    'Se usa internamente para separar los datos del club.',
  ],
  'Administrador único da app deste clube.': [
    'The sole app administrator for this club.',
    'El único administrador de la app de este club.',
  ],
  'Primeiro acesso': ['First access', 'Primer acceso'],
  'Se o email ainda não tiver conta, recebe uma ligação segura para definir a primeira password.': [
    'If the email does not have an account yet, they will receive a secure link to set their first password.',
    'Si el email aún no tiene cuenta, recibirá un enlace seguro para establecer su primera contraseña.',
  ],
  'Esta ação apaga definitivamente o ambiente vazio do clube. A conta Firebase do Owner é preservada porque pode pertencer a outros clubes.':
    [
      'This permanently deletes the empty club environment. The owner’s Firebase account is preserved because it may belong to other clubs.',
      'Esta acción elimina definitivamente el entorno vacío del club. La cuenta Firebase del propietario se conserva porque puede pertenecer a otros clubes.',
    ],
  'Suporte auditado': ['Audited support', 'Soporte auditado'],
  'A sessão usa a tua identidade real, fica limitada a este clube e expira em 60 minutos.': [
    'The session uses your real identity, is limited to this club and expires in 60 minutes.',
    'La sesión usa tu identidad real, se limita a este club y caduca en 60 minutos.',
  ],
  'Motivo do acesso': ['Reason for access', 'Motivo del acceso'],
  'O motivo, o utilizador, o clube e o início/fim da sessão ficam registados.': [
    'The reason, user, club and session start/end are recorded.',
    'El motivo, el usuario, el club y el inicio/fin de la sesión quedan registrados.',
  ],
  'Sem impersonação': ['No impersonation', 'Sin suplantación'],
  'As ações continuam associadas ao Super Administrador da plataforma.': [
    'Actions remain associated with the platform Super Administrator.',
    'Las acciones siguen asociadas al Superadministrador de la plataforma.',
  ],
  'Resumo dos clubes': ['Club summary', 'Resumen de clubes'],
  'Ex.: Clube Marlume': ['E.g. Marlume Club', 'Ej.: Club Marlume'],
  'clube-marlume': ['marlume-club', 'club-marlume'],
  'Nome do responsável': ['Owner name', 'Nombre del responsable'],
  'responsavel@exemplo.com': ['owner@example.com', 'responsable@ejemplo.com'],
  'Ex.: validar configuração reportada pelo Club Owner': [
    'E.g. validate configuration reported by the Club Owner',
    'Ej.: validar la configuración notificada por el propietario del club',
  ],
  'Modo de suporte': ['Support mode', 'Modo soporte'],
  'A validar a sessão e a preparar o ambiente do clube...': [
    'Validating the session and preparing the club environment...',
    'Validando la sesión y preparando el entorno del club...',
  ],
  'Tentar novamente': ['Try again', 'Intentar de nuevo'],
  'Entrar com outra conta': ['Sign in with another account', 'Entrar con otra cuenta'],
  Entrar: ['Sign in', 'Entrar'],
  'Usa a conta de Super Administrador da plataforma.': [
    'Use the platform Super Administrator account.',
    'Usa la cuenta de Superadministrador de la plataforma.',
  ],
  'Terminar sessão': ['Sign out', 'Cerrar sesión'],
  'admin@exemplo.com': ['admin@example.com', 'admin@ejemplo.com'],
  'A tua password': ['Your password', 'Tu contraseña'],
};
