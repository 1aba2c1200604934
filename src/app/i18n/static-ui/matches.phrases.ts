import type { Phrases } from './phrases';

export const matchesPhrases = {
  'Passo final': ['Final step', 'Paso final'],
  'Rever calendário da liga': ['Review league schedule', 'Revisar calendario de la liga'],
  'Confirma as datas antes de criar as jornadas, gerar os jogos e colocar a época em curso.': [
    'Confirm the dates before creating rounds, generating matches and starting the season.',
    'Confirma las fechas antes de crear las jornadas, generar los partidos e iniciar la temporada.',
  ],
  'Data de início': ['Start date', 'Fecha de inicio'],
  'A época começa hoje ou mais tarde. Não é possível lançar resultados de jornadas anteriores.': [
    'The season starts today or later. Results of earlier rounds can’t be entered.',
    'La temporada empieza hoy o más tarde. No se pueden introducir resultados de jornadas anteriores.',
  ],
  'Hora base': ['Base time', 'Hora base'],
  'Campos ativos': ['Active courts', 'Pistas activas'],
  'Dias preferenciais': ['Preferred days', 'Días preferentes'],
  'Manter divisão no mesmo horário': [
    'Keep each division at the same time',
    'Mantener la división en el mismo horario',
  ],
  'Usar disponibilidade dos jogadores': ['Use player availability', 'Usar disponibilidad de los jugadores'],
  'Fica guardado, mas não muda o calendário.': [
    'This is stored, but doesn’t change the schedule.',
    'Queda guardado, pero no cambia el calendario.',
  ],
  'Validação antes de gerar': ['Validation before generation', 'Validación antes de generar'],
  'Filtros da fila ativa': ['Active queue filters', 'Filtros de la cola activa'],
  'Comunicação dos jogos': ['Match communication', 'Comunicación de los partidos'],
} satisfies Phrases;
