import type { InLanguages } from '../core/language/app-language';

const ptPT = {
  pushLabel: 'Notificações push',
  pushOnDeviceOnly: 'Apenas no dispositivo',
  pushNotAsked: 'Permissão necessária',
  pushBlocked: 'Bloqueadas no sistema',
  pushEnabled: 'Notificações push ativadas neste dispositivo.',
  pushRefused: 'A permissão não foi concedida. Podes ativá-la nas definições do dispositivo.',
  saving: 'A guardar automaticamente…',
  saved: 'Alterações guardadas',
  error: 'Não foi possível guardar automaticamente',
};

const enGB: typeof ptPT = {
  pushLabel: 'Push notifications',
  pushOnDeviceOnly: 'Device only',
  pushNotAsked: 'Permission required',
  pushBlocked: 'Blocked by system',
  pushEnabled: 'Push notifications enabled on this device.',
  pushRefused: 'Notification permission was not granted. You can enable it in device settings.',
  saving: 'Saving automatically…',
  saved: 'Changes saved',
  error: 'Could not save automatically',
};

const esES: typeof ptPT = {
  pushLabel: 'Notificaciones push',
  pushOnDeviceOnly: 'Solo dispositivo',
  pushNotAsked: 'Permiso necesario',
  pushBlocked: 'Bloqueadas por el sistema',
  pushEnabled: 'Notificaciones push activadas en este dispositivo.',
  pushRefused: 'No se concedió el permiso. Puedes activarlo en los ajustes del dispositivo.',
  saving: 'Guardando automáticamente…',
  saved: 'Cambios guardados',
  error: 'No se pudo guardar automáticamente',
};

export const preferencesTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
