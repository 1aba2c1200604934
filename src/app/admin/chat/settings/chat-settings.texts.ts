import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  eyebrow: 'Ficheiros',
  title: 'Limites de anexos',
  body: 'Define limites operacionais para imagens e documentos enviados no chat.',
  attachments: 'Permitir anexos',
  imageSize: 'Imagem máx. (MB)',
  documentSize: 'Documento máx. (MB)',
  save: 'Guardar limites',
  saving: 'A guardar...',
  allowedTypes: 'Tipos permitidos',
  allowedTypesBody: (images: string, documents: string) => `Imagens: ${images}. Documentos: ${documents}.`,
  saved: 'Definições do chat guardadas.',
  saveFailed: 'Não foi possível guardar os limites de anexos.',
  emojis: {
    title: 'Emojis',
    body: 'Escolhe os emojis rápidos ao lado do campo de mensagem nos chats desta liga.',
    placeholder: 'Adicionar emoji(s)',
    add: 'Adicionar',
    remove: 'Remover emoji',
    full: 'Limite de 30 emojis adicionados atingido.',
    invalid: 'Insere emojis válidos e curtos.',
  },
};

export type ChatSettingsTexts = typeof ptPT;

const enGB: ChatSettingsTexts = {
  eyebrow: 'Files',
  title: 'Attachment limits',
  body: 'Define operational limits for images and documents sent in chat.',
  attachments: 'Allow attachments',
  imageSize: 'Max image (MB)',
  documentSize: 'Max document (MB)',
  save: 'Save limits',
  saving: 'Saving...',
  allowedTypes: 'Allowed types',
  allowedTypesBody: (images, documents) => `Images: ${images}. Documents: ${documents}.`,
  saved: 'Chat settings saved.',
  saveFailed: 'Could not save attachment limits.',
  emojis: {
    title: 'Emojis',
    body: 'Choose the quick emojis beside the message field of this league’s chats.',
    placeholder: 'Add emojis',
    add: 'Add',
    remove: 'Remove emoji',
    full: 'The league already has 30 emojis of its own.',
    invalid: 'Enter valid, short emojis.',
  },
};

const esES: ChatSettingsTexts = {
  eyebrow: 'Archivos',
  title: 'Límites de adjuntos',
  body: 'Define límites operativos para imágenes y documentos enviados en el chat.',
  attachments: 'Permitir adjuntos',
  imageSize: 'Imagen máx. (MB)',
  documentSize: 'Documento máx. (MB)',
  save: 'Guardar límites',
  saving: 'Guardando...',
  allowedTypes: 'Tipos permitidos',
  allowedTypesBody: (images, documents) => `Imágenes: ${images}. Documentos: ${documents}.`,
  saved: 'Ajustes del chat guardados.',
  saveFailed: 'No fue posible guardar los límites de adjuntos.',
  emojis: {
    title: 'Emojis',
    body: 'Elige los emojis rápidos junto al campo de mensaje en los chats de esta liga.',
    placeholder: 'Añadir emoji(s)',
    add: 'Añadir',
    remove: 'Quitar emoji',
    full: 'Límite de 30 emojis añadidos alcanzado.',
    invalid: 'Introduce emojis válidos y cortos.',
  },
};

export const chatSettingsTexts: InLanguages<ChatSettingsTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
