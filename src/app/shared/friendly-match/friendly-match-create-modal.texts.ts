import { normalizeAppLanguage, type InLanguages } from '../../core/language/app-language';

const ptPT = {
  eyebrow: { friendly: 'Jogo amigável', event: 'Evento' },
  title: { friendly: 'Criar jogo', event: 'Criar evento' },
  subtitle: {
    friendly: 'Combina o próximo jogo e reúne os jogadores.',
    event: 'Partilha o próximo evento com a comunidade.',
  },
  dateLabel: 'Dia',
  timeLabel: 'Hora',
  capacityLabel: 'Jogadores',
  slotsLabel: 'lugares',
  levelLabel: 'Nível',
  channelsLabel: 'Publicar em',
  typeLabel: 'Formato',
  friendlyLabel: 'Amigável',
  eventLabel: 'Evento',
  descriptionLabel: 'Descrição',
  descriptionPlaceholder: 'Acrescenta os detalhes do evento…',
  imageLabel: 'Imagem',
  imageButtonLabel: 'Escolher imagem',
  imageRemoveLabel: 'Remover',
  cancelLabel: 'Cancelar',
  submitLabel: 'Publicar jogo',
  submittingLabel: 'A publicar…',
  futureError: 'Escolhe uma data e hora futuras.',
  channelError: 'Seleciona pelo menos um canal.',
  channelLimitError: 'Seleciona no máximo cinco canais.',
  imageError: 'Escolhe uma imagem JPG, PNG ou WEBP até 5 MB.',
};

const enGB: typeof ptPT = {
  eyebrow: { friendly: 'Friendly match', event: 'Event' },
  title: { friendly: 'Create match', event: 'Create event' },
  subtitle: {
    friendly: 'Set up the next match and bring the players together.',
    event: 'Share the next event with the community.',
  },
  dateLabel: 'Date',
  timeLabel: 'Time',
  capacityLabel: 'Players',
  slotsLabel: 'places',
  levelLabel: 'Level',
  channelsLabel: 'Publish in',
  typeLabel: 'Format',
  friendlyLabel: 'Friendly',
  eventLabel: 'Event',
  descriptionLabel: 'Description',
  descriptionPlaceholder: 'Add the event details…',
  imageLabel: 'Image',
  imageButtonLabel: 'Choose image',
  imageRemoveLabel: 'Remove',
  cancelLabel: 'Cancel',
  submitLabel: 'Publish match',
  submittingLabel: 'Publishing…',
  futureError: 'Choose a future date and time.',
  channelError: 'Select at least one channel.',
  channelLimitError: 'Select up to five channels.',
  imageError: 'Choose a JPG, PNG or WEBP image up to 5 MB.',
};

const esES: typeof ptPT = {
  eyebrow: { friendly: 'Partido amistoso', event: 'Evento' },
  title: { friendly: 'Crear partido', event: 'Crear evento' },
  subtitle: {
    friendly: 'Organiza el próximo partido y reúne a los jugadores.',
    event: 'Comparte el próximo evento con la comunidad.',
  },
  dateLabel: 'Fecha',
  timeLabel: 'Hora',
  capacityLabel: 'Jugadores',
  slotsLabel: 'plazas',
  levelLabel: 'Nivel',
  channelsLabel: 'Publicar en',
  typeLabel: 'Formato',
  friendlyLabel: 'Amistoso',
  eventLabel: 'Evento',
  descriptionLabel: 'Descripción',
  descriptionPlaceholder: 'Añade los detalles del evento…',
  imageLabel: 'Imagen',
  imageButtonLabel: 'Elegir imagen',
  imageRemoveLabel: 'Quitar',
  cancelLabel: 'Cancelar',
  submitLabel: 'Publicar partido',
  submittingLabel: 'Publicando…',
  futureError: 'Elige una fecha y hora futuras.',
  channelError: 'Selecciona al menos un canal.',
  channelLimitError: 'Selecciona un máximo de cinco canales.',
  imageError: 'Elige una imagen JPG, PNG o WEBP de hasta 5 MB.',
};
type FriendlyMatchCreateTexts = typeof ptPT;

const texts: InLanguages<FriendlyMatchCreateTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

export const friendlyMatchCreateTexts = (language: string): FriendlyMatchCreateTexts =>
  texts[normalizeAppLanguage(language)];
