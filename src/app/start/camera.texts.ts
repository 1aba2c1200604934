import type { InLanguages } from '../core/language/app-language';

const ptPT = { picture: 'Adicionar imagem', take: 'Tirar fotografia', choose: 'Escolher imagem' };
const enGB: typeof ptPT = { picture: 'Add a picture', take: 'Take a photo', choose: 'Choose a picture' };
const esES: typeof ptPT = { picture: 'Añadir imagen', take: 'Hacer una foto', choose: 'Elegir una imagen' };

export const cameraTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
