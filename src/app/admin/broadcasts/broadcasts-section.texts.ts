import type { BroadcastState, VideoVisibility } from '../../core/data/media/club-youtube-video.record';
import type { InLanguages } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';

const ptPT = {
  tabs: { channel: 'Canal YouTube', live: 'Diretos e próximos', library: 'Biblioteca' },
  filters: { all: 'Todos', draft: 'Rascunhos', published: 'Publicados', archived: 'Arquivados' },
  states: {
    live: 'Em direto',
    upcoming: 'Agendado',
    completed: 'Direto terminado',
    recorded: 'Gravação',
  } satisfies Record<BroadcastState, string>,
  visibilities: { draft: 'Rascunho', published: 'Publicado', archived: 'Arquivado' } satisfies Record<
    VideoVisibility,
    string
  >,
  channelSaved: 'Canal ligado e biblioteca sincronizada com sucesso.',
  synced: (imported: number, updated: number) => inNumber(`${imported} novo(s) vídeo(s) e ${updated} atualizado(s).`),
  switchedOff: 'Transmissões desativadas.',
  switchedOn: 'Transmissões ativadas.',
  published: (count: number) => `${count} ${count === 1 ? 'vídeo publicado' : 'vídeos publicados'} com sucesso.`,
  videoSaved: 'Organização do vídeo guardada.',
  failed: 'Não foi possível concluir a operação.',
  datePending: 'Data por confirmar',
  division: 'Divisão',
  unclassified: 'Por classificar',
  round: 'Jornada',
};

export type AdminBroadcastsTexts = typeof ptPT;

const enGB: AdminBroadcastsTexts = {
  tabs: { channel: 'YouTube channel', live: 'Live and upcoming', library: 'Library' },
  filters: { all: 'All', draft: 'Drafts', published: 'Published', archived: 'Archived' },
  states: { live: 'Live', upcoming: 'Scheduled', completed: 'Live stream ended', recorded: 'Recording' },
  visibilities: { draft: 'Draft', published: 'Published', archived: 'Archived' },
  channelSaved: 'Channel connected and library synced successfully.',
  synced: (imported, updated) => inNumber(`${imported} new video(s) and ${updated} updated.`),
  switchedOff: 'Broadcasts disabled.',
  switchedOn: 'Broadcasts enabled.',
  published: (count) => `${count} ${count === 1 ? 'video' : 'videos'} published successfully.`,
  videoSaved: 'Video organisation saved.',
  failed: 'Could not complete the operation.',
  datePending: 'Date to be confirmed',
  division: 'Division',
  unclassified: 'Unclassified',
  round: 'Round',
};

const esES: AdminBroadcastsTexts = {
  tabs: { channel: 'Canal de YouTube', live: 'Directos y próximos', library: 'Biblioteca' },
  filters: { all: 'Todos', draft: 'Borradores', published: 'Publicados', archived: 'Archivados' },
  states: { live: 'En directo', upcoming: 'Programado', completed: 'Directo finalizado', recorded: 'Grabación' },
  visibilities: { draft: 'Borrador', published: 'Publicado', archived: 'Archivado' },
  channelSaved: 'Canal conectado y biblioteca sincronizada correctamente.',
  synced: (imported, updated) => inNumber(`${imported} vídeo(s) nuevo(s) y ${updated} actualizado(s).`),
  switchedOff: 'Transmisiones desactivadas.',
  switchedOn: 'Transmisiones activadas.',
  published: (count) => `${count} ${count === 1 ? 'vídeo publicado' : 'vídeos publicados'} correctamente.`,
  videoSaved: 'Organización del vídeo guardada.',
  failed: 'No se pudo completar la operación.',
  datePending: 'Fecha por confirmar',
  division: 'División',
  unclassified: 'Sin clasificar',
  round: 'Jornada',
};

export const adminBroadcastsTexts: InLanguages<AdminBroadcastsTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
