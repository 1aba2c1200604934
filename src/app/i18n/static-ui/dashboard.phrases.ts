import type { Phrases } from './phrases';

/** The dashboard around its sections. */
export const dashboardPhrases = {
  Clube: ['Club', 'Club'],
  'Alterar Imagem': ['Change Image', 'Cambiar Imagen'],
  Predefinido: ['Default', 'Predeterminado'],
  'Editar clube': ['Edit club', 'Editar club'],
  'Nome do clube': ['Club name', 'Nombre del club'],
  'A preparar a secção…': ['Preparing the section…', 'Preparando la sección…'],
  'Gerir ligas': ['Manage leagues', 'Gestionar ligas'],
  'Primeira liga': ['First league', 'Primera liga'],
  'Bem-vindo ao jogo!': ['Welcome to the game!', '¡Bienvenido al juego!'],
  'Estás a um passo de levar a gestão das tuas ligas de padel para um nível profissional. Para desbloqueares o painel completo, a gestão de jogadores, calendários e resultados automáticos, só precisas de dar o serviço de saída.':
    [
      'You are one step away from running your padel leagues at a professional level. To unlock the full dashboard, player management, schedules and automatic results, all you have to do is serve.',
      'Estás a un paso de llevar la gestión de tus ligas de pádel a un nivel profesional. Para desbloquear el panel completo, la gestión de jugadores, los calendarios y los resultados automáticos, solo te falta hacer el saque inicial.',
    ],
  'Criar liga': ['Create league', 'Crear liga'],
  'Criar Liga': ['Create league', 'Crear liga'],
  'Importar jogadores': ['Import players', 'Importar jugadores'],
  'Gerar calendário': ['Generate schedule', 'Generar calendario'],
  'Gerir aulas do clube': ['Manage club lessons', 'Gestionar clases del club'],
  'Fechar menu de admin': ['Close admin menu', 'Cerrar menú de admin'],
  'Fechar edição do clube': ['Close club editor', 'Cerrar edición del club'],
  'Identidade da liga': ['League identity', 'Identidad de la liga'],
  'O nome, avatar e banner da liga são geridos em Configuração da Liga.': [
    'The league’s name, avatar and banner are managed under League Setup.',
    'El nombre, el avatar y el banner de la liga se gestionan en Configuración de la Liga.',
  ],
} satisfies Phrases;
