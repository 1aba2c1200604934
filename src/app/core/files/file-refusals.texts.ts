import type { InLanguages } from '../language/app-language';

const ptPT = {
  noPicture: 'O ficheiro selecionado não contém uma imagem válida.',
  noSize: 'Não foi possível determinar as dimensões da imagem.',
  tooManyPixels: 'A imagem tem uma resolução demasiado elevada para ser processada em segurança.',
  leagueLogoType: 'Escolhe uma imagem PNG, JPG ou WebP.',
  leagueLogoSize: 'A imagem da liga deve ter 512 KB ou menos.',
  gamePicture: 'Escolhe uma imagem JPG, PNG ou WEBP até 5 MB.',
  coachPhotoType: 'Escolhe uma fotografia JPG, PNG ou WebP.',
  coachPhotoSize: 'A fotografia do treinador deve ter no máximo 5 MB.',
  channelPictureType: 'A imagem do canal deve ser PNG, JPG/JPEG ou WebP.',
  channelPictureSize: 'A imagem do canal deve ter no máximo 512 KB.',
  avatarType: 'O avatar deve ser uma imagem PNG, JPG/JPEG ou WebP.',
  avatarSize: 'O avatar original deve ter no máximo 10 MB.',
  avatarStaysLarge: 'Não foi possível reduzir o avatar para menos de 512 KB.',
  signedOut: 'Inicia sessão para publicares a imagem.',
  tooManyMessages: (end: string) =>
    `Enviaste demasiadas mensagens em pouco tempo. Podes voltar a enviar a partir das ${end}.`,
  tooManyFiles: (end: string) =>
    `Enviaste demasiados ficheiros em pouco tempo. Podes voltar a enviar ficheiros a partir das ${end}.`,
  attachmentsOff: 'Os anexos estão desativados para esta liga.',
  attachmentType: 'Este tipo de ficheiro não é permitido.',
  attachmentTypes: (types: string) => `Tipo de ficheiro não permitido. Tipos aceites: ${types}.`,
  attachmentSize: (megabytes: number) => `O ficheiro excede o limite de ${megabytes} MB.`,
};

const enGB: typeof ptPT = {
  noPicture: 'This file does not contain a valid picture.',
  noSize: 'The size of this picture could not be read.',
  tooManyPixels: 'This picture is too large. Choose a smaller one.',
  leagueLogoType: 'Choose a PNG, JPG or WebP picture.',
  leagueLogoSize: 'The league picture can be up to 512 KB.',
  gamePicture: 'Choose a JPG, PNG or WebP picture of up to 5 MB.',
  coachPhotoType: 'Choose a JPG, PNG or WebP photo.',
  coachPhotoSize: 'The coach photo can be up to 5 MB.',
  channelPictureType: 'Choose a PNG, JPG or WebP picture.',
  channelPictureSize: 'The chat picture can be up to 512 KB.',
  avatarType: 'Choose a PNG, JPG or WebP picture.',
  avatarSize: 'Your picture can be up to 10 MB.',
  avatarStaysLarge: 'This picture could not be made small enough. Choose another one.',
  signedOut: 'Sign in to publish the picture.',
  tooManyMessages: (end) => `You have sent too many messages in a short time. You can send again from ${end}.`,
  tooManyFiles: (end) => `You have sent too many files in a short time. You can send files again from ${end}.`,
  attachmentsOff: 'Attachments are turned off in this league.',
  attachmentType: 'This type of file is not allowed.',
  attachmentTypes: (types) => `This type of file is not allowed. Allowed types: ${types}.`,
  attachmentSize: (megabytes) => `The file is larger than ${megabytes} MB.`,
};

const esES: typeof ptPT = {
  noPicture: 'Este archivo no contiene una imagen válida.',
  noSize: 'No se pudo leer el tamaño de esta imagen.',
  tooManyPixels: 'Esta imagen es demasiado grande. Elige una más pequeña.',
  leagueLogoType: 'Elige una imagen PNG, JPG o WebP.',
  leagueLogoSize: 'La imagen de la liga puede tener hasta 512 KB.',
  gamePicture: 'Elige una imagen JPG, PNG o WebP de hasta 5 MB.',
  coachPhotoType: 'Elige una fotografía JPG, PNG o WebP.',
  coachPhotoSize: 'La fotografía del entrenador puede tener hasta 5 MB.',
  channelPictureType: 'Elige una imagen PNG, JPG o WebP.',
  channelPictureSize: 'La imagen de un chat puede tener hasta 512 KB.',
  avatarType: 'Elige una imagen PNG, JPG o WebP.',
  avatarSize: 'Tu imagen puede tener hasta 10 MB.',
  avatarStaysLarge: 'No se pudo reducir esta imagen lo suficiente. Elige otra.',
  signedOut: 'Inicia sesión para publicar la imagen.',
  tooManyMessages: (end) =>
    `Has enviado demasiados mensajes en poco tiempo. Podrás volver a enviar a partir de las ${end}.`,
  tooManyFiles: (end) =>
    `Has enviado demasiados archivos en poco tiempo. Podrás volver a enviar archivos a partir de las ${end}.`,
  attachmentsOff: 'Los archivos adjuntos están desactivados en esta liga.',
  attachmentType: 'Este tipo de archivo no está permitido.',
  attachmentTypes: (types) => `Este tipo de archivo no está permitido. Tipos permitidos: ${types}.`,
  attachmentSize: (megabytes) => `El archivo supera el límite de ${megabytes} MB.`,
};

export const fileRefusals: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
