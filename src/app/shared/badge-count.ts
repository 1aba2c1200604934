const most = 99;

/** Limits a badge to two digits: "99+". */
export const badgeCount = (count: number): string => (count > most ? `${most}+` : String(count));
