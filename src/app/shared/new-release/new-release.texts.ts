const ptPT = {
  heading: 'Há uma versão nova da Tovalo',
  restartHeading: 'A app tem de recomeçar',
  message: 'Para continuar, a app tem de recomeçar. O que ainda não guardaste ou enviaste perde-se.',
  confirm: 'Recomeçar',
  cancel: 'Guardar primeiro',
  retry: 'Tentar novamente',
};

const enGB: typeof ptPT = {
  heading: 'There is a new version of Tovalo',
  restartHeading: 'The app has to restart',
  message: 'To continue, the app has to restart. Anything you have not saved or sent yet will be lost.',
  confirm: 'Restart',
  cancel: 'Save first',
  retry: 'Try again',
};

const esES: typeof ptPT = {
  heading: 'Hay una versión nueva de Tovalo',
  restartHeading: 'La app tiene que reiniciarse',
  message: 'Para seguir, la app tiene que reiniciarse. Lo que aún no has guardado o enviado se perderá.',
  confirm: 'Reiniciar',
  cancel: 'Guardar antes',
  retry: 'Intentar de nuevo',
};

export const newReleaseTexts = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
