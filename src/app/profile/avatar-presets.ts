import { initialsOf } from '../core/names/initials';

export interface AvatarPreset {
  readonly id: string;
  readonly label: string;
  readonly gradient: string;
}

export const avatarPresets: readonly AvatarPreset[] = [
  { id: 'teal', label: 'Teal', gradient: 'linear-gradient(135deg, #0f766e, #14b8a6)' },
  { id: 'blue', label: 'Blue', gradient: 'linear-gradient(135deg, #2563eb, #38bdf8)' },
  { id: 'purple', label: 'Purple', gradient: 'linear-gradient(135deg, #7c3aed, #c084fc)' },
  { id: 'orange', label: 'Orange', gradient: 'linear-gradient(135deg, #ea580c, #facc15)' },
];

const side = 320;
const drawingHead = 'data:image/svg+xml;charset=UTF-8,';
const escapes: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#039;',
};

/** An SVG with the initials of `name` on the preset's gradient. */
export function buildAvatarPresetDataUrl({ gradient }: AvatarPreset, name: string): string {
  const [from = '#0f766e', to = '#14b8a6'] = gradient.match(/#[0-9a-f]{6}/gi) ?? [];
  const initials = initialsOf(name, 'P').replace(/[&<>"']/g, (character) => escapes[character] ?? '');
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${side}" height="${side}" viewBox="0 0 ${side} ${side}">
  <defs>
    <linearGradient id="g" x1="0" y1="0" x2="1" y2="1">
      <stop offset="0%" stop-color="${from}"/>
      <stop offset="100%" stop-color="${to}"/>
    </linearGradient>
  </defs>
  <rect width="${side}" height="${side}" rx="78" fill="url(#g)"/>
  <circle cx="246" cy="74" r="58" fill="rgba(255,255,255,0.16)"/>
  <text x="50%" y="54%" text-anchor="middle" dominant-baseline="middle" fill="#ffffff" font-family="Arial, Helvetica, sans-serif" font-size="104" font-weight="900">${initials}</text>
</svg>`;
  return drawingHead + encodeURIComponent(drawing);
}

export const isDrawing = (address: string): boolean => address.startsWith('data:image/svg+xml');

/** Converts an SVG to an image that can be uploaded; undefined if the browser can't. */
export async function pictureOfDrawing(address: string): Promise<Blob | undefined> {
  try {
    const image = new Image(side, side);
    image.src = address;
    await image.decode();
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = side;
    canvas.getContext('2d')?.drawImage(image, 0, 0, side, side);
    return await new Promise((resolve) => canvas.toBlob((picture) => resolve(picture ?? undefined), 'image/png'));
  } catch {
    return undefined;
  }
}
