import type { InLanguages } from '../language/app-language';

const ptPT = {
  connection: 'Sem ligação ao servidor. Verifica a internet e tenta de novo.',
  late: 'O servidor não respondeu a tempo. Verifica a internet e tenta de novo.',
  download: 'Esta parte da app não chegou a carregar. Verifica a internet e tenta de novo, ou volta a abrir a app.',
  release: 'Há uma versão nova da Tovalo. Copia o que escreveste aqui e volta a abrir a app para o guardares.',
  session: 'A tua sessão terminou. Entra de novo para continuares.',
  rights: 'A tua conta não tem acesso a isto. Fala com um administrador do clube.',
  gone: 'Isto já não existe. Atualiza a página para veres como está agora.',
  changed: 'Isto mudou entretanto. Vê como está agora e tenta de novo.',
  busy: 'O servidor está ocupado. Espera um momento e tenta de novo.',
  unknown: 'Algo correu mal. Tenta de novo.',
};

const enGB: typeof ptPT = {
  connection: 'No connection to the server. Check your internet and try again.',
  late: 'The server did not answer in time. Check your internet and try again.',
  download: 'This part of the app did not load. Check your internet and try again, or reopen the app.',
  release: 'There is a new version of Tovalo. Copy what you wrote here, and reopen the app to save it.',
  session: 'Your session has ended. Sign in again to continue.',
  rights: 'Your account has no access to this. Talk to a club administrator.',
  gone: 'This no longer exists. Refresh the page to see how things stand.',
  changed: 'This has changed in the meantime. Check the current version and try again.',
  busy: 'The server is busy. Wait a moment and try again.',
  unknown: 'Something went wrong. Try again.',
};

const esES: typeof ptPT = {
  connection: 'Sin conexión con el servidor. Comprueba tu conexión a internet e inténtalo de nuevo.',
  late: 'El servidor no respondió a tiempo. Comprueba tu conexión a internet e inténtalo de nuevo.',
  download:
    'Esta parte de la app no llegó a cargarse. Comprueba tu conexión a internet e inténtalo de nuevo, o vuelve a abrir la app.',
  release: 'Hay una versión nueva de Tovalo. Copia lo que escribiste aquí y vuelve a abrir la app para guardarlo.',
  session: 'Tu sesión ha terminado. Entra de nuevo para continuar.',
  rights: 'Tu cuenta no tiene acceso a esto. Habla con un administrador del club.',
  gone: 'Esto ya no existe. Actualiza la página para ver cómo está ahora.',
  changed: 'Esto ha cambiado mientras tanto. Mira cómo está ahora e inténtalo de nuevo.',
  busy: 'El servidor está ocupado. Espera un momento e inténtalo de nuevo.',
  unknown: 'Algo ha ido mal. Inténtalo de nuevo.',
};

export const failureTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
