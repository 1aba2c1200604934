/** Backgrounds for players without a photo. Each player always gets the same gradient. */
const gradients = [
  ['#0f766e', '#14b8a6'],
  ['#2563eb', '#38bdf8'],
  ['#7c3aed', '#c084fc'],
  ['#dc2626', '#fb7185'],
  ['#ea580c', '#facc15'],
  ['#475569', '#94a3b8'],
] as const;

export function getPlayerAvatarGradient(player: { readonly userId?: string; readonly displayName: string }): string {
  const sum = [...(player.userId || player.displayName)].reduce((total, sign) => total + sign.charCodeAt(0), 0);
  const [from, to] = gradients[sum % gradients.length] ?? gradients[0];
  return `linear-gradient(135deg, ${from}, ${to})`;
}

/** The background of the initials of a person without a photo. */
export const faceBackground = (player: Parameters<typeof getPlayerAvatarGradient>[0]): string =>
  `var(--face-veil), ${getPlayerAvatarGradient(player)}`;
