/** System messages about results, dates and substitutes of a match: their texts and steps. */
export * from './channel-messages.rules';
export * from './current-slot.rules';
export * from './message-parts.rules';
export * from './player-steps.rules';
export * from './publication-messages.rules';
export * from './result-messages.rules';
export * from './schedule-messages.rules';
export * from './step-identity.rules';
export * from './substitute-messages.rules';
export * from './system-message-view.rules';
