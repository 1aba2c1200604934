const ptPT = {
  heading: 'Há uma versão nova do Tovalo',
  message: 'Para continuar, a app tem de recomeçar. O que escreveste e ainda não guardaste perde-se.',
  confirm: 'Recomeçar',
  cancel: 'Guardar primeiro',
  retry: 'Tentar de novo',
};

const enGB: typeof ptPT = {
  heading: 'There is a new version of Tovalo',
  message: 'To go on, the app has to start again. What you typed and have not saved yet will be lost.',
  confirm: 'Start again',
  cancel: 'Save first',
  retry: 'Try again',
};

const esES: typeof ptPT = {
  heading: 'Hay una versión nueva de Tovalo',
  message: 'Para seguir, la app tiene que reiniciarse. Lo que has escrito y aún no has guardado se perderá.',
  confirm: 'Reiniciar',
  cancel: 'Guardar antes',
  retry: 'Reintentar',
};

export const newReleaseTexts = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
