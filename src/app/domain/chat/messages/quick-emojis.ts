/** Offered in every conversation; leagues add their own. */
export const defaultEmojiOptions = [
  ...['🙂', '😂', '😅', '😍', '😎', '🤔', '👏', '🙏', '👍', '👎', '✅', '🔥', '💪', '🎾', '🥎', '🏟️', '🏆', '🥇'],
  ...['🏅', '⚡', '⏱️', '📣', '🤝', '💧', '👟', '🧢', '🎯', '🚀', '⭐', '❤️', '🙌', '🎽', '🦵', '🧤', '🕹️'],
];
