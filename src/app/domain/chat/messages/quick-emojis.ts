/** The emojis offered in every conversation. Leagues can add their own. */
export const defaultEmojiOptions = [
  ...['🙂', '😂', '😅', '😍', '😎', '🤔', '👏', '🙏', '👍', '👎', '✅', '🔥', '💪', '🎾', '🥎', '🏟️', '🏆', '🥇'],
  ...['🏅', '⚡', '⏱️', '📣', '🤝', '💧', '👟', '🧢', '🎯', '🚀', '⭐', '❤️', '🙌', '🎽', '🦵', '🧤', '🕹️'],
];
