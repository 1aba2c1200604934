/** The system messages that carry a match's results, dates and substitutes: how they are written, read and counted. */
export * from './channel-messages.rules';
export * from './message-identity.rules';
export * from './message-parts.rules';
export * from './publication-messages.rules';
export * from './read-workflow';
export * from './result-messages.rules';
export * from './schedule-messages.rules';
export * from './substitute-messages.rules';
export * from './system-message-view.rules';
