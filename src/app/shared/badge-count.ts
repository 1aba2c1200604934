const most = 99;

/** What a badge has room for: "99+" is as good as 1204. */
export const badgeCount = (count: number): string => (count > most ? `${most}+` : String(count));
