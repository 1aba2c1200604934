import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  visualSectionBody: 'Define a identidade visual da liga antes de expandir o resto do workspace de admin.',
  appearanceTitle: 'Aparência',
  appearanceBody: 'Controla o aspeto visual do admin workspace sem mexer no branding da liga.',
  appearanceActiveLabel: 'Aspeto ativo',
  modes: { light: 'Claro', dark: 'Escuro', system: 'Sistema' },
  previewEyebrow: 'Preview',
  previewTitle: 'Pré-visualização ao vivo',
  previewBody: 'Feedback imediato para o admin perceber o aspeto antes de guardar.',
  previewPendingLabel: 'Pendente',
  previewExampleTeamsLine1: 'Jogador A / Jogador B',
  previewExampleTeamsLine2: 'vs Jogador C / Jogador D',
  previewStandingsLabel: 'Pré-visualização da classificação',
  previewStandingsBody: 'Cards limpos e modernos com acentos da marca e contraste prático.',
  previewPrimaryActionLabel: 'Ação principal',
  previewSecondaryActionLabel: 'Ação secundária',
};
export type AppearanceTexts = typeof ptPT;

const enGB: AppearanceTexts = {
  visualSectionBody: 'Define the league’s visual identity before expanding the rest of the admin workspace.',
  appearanceTitle: 'Appearance',
  appearanceBody: 'Control how the admin workspace looks without touching the league branding.',
  appearanceActiveLabel: 'Active appearance',
  modes: { light: 'Light', dark: 'Dark', system: 'System' },
  previewEyebrow: 'Preview',
  previewTitle: 'Live preview',
  previewBody: 'Immediate feedback, so that admins see the look before saving.',
  previewPendingLabel: 'Pending',
  previewExampleTeamsLine1: 'Player A / Player B',
  previewExampleTeamsLine2: 'vs Player C / Player D',
  previewStandingsLabel: 'Standings preview',
  previewStandingsBody: 'Clean, modern cards with brand accents and practical contrast.',
  previewPrimaryActionLabel: 'Primary action',
  previewSecondaryActionLabel: 'Secondary action',
};

const esES: AppearanceTexts = {
  visualSectionBody: 'Define la identidad visual de la liga antes de ampliar el resto del panel de administración.',
  appearanceTitle: 'Apariencia',
  appearanceBody: 'Controla el aspecto del panel de administración sin tocar el branding de la liga.',
  appearanceActiveLabel: 'Aspecto activo',
  modes: { light: 'Claro', dark: 'Oscuro', system: 'Sistema' },
  previewEyebrow: 'Vista previa',
  previewTitle: 'Vista previa en tiempo real',
  previewBody: 'Muestra al momento cómo quedará, antes de guardar.',
  previewPendingLabel: 'Pendiente',
  previewExampleTeamsLine1: 'Jugador A / Jugador B',
  previewExampleTeamsLine2: 'vs Jugador C / Jugador D',
  previewStandingsLabel: 'Vista previa de la clasificación',
  previewStandingsBody: 'Tarjetas limpias y modernas con acentos de la marca y contraste práctico.',
  previewPrimaryActionLabel: 'Acción principal',
  previewSecondaryActionLabel: 'Acción secundaria',
};

export const appearanceTexts: InLanguages<AppearanceTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
