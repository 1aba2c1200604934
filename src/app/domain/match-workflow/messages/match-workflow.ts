/** The system messages that tell of a match's results, dates and substitutes: their words, and the steps in them. */
export * from './channel-messages.rules';
export * from './message-parts.rules';
export * from './publication-messages.rules';
export * from './result-messages.rules';
export * from './schedule-messages.rules';
export * from './step-identity.rules';
export * from './substitute-messages.rules';
export * from './system-message-view.rules';
