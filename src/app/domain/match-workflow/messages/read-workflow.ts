/** The reading half of the workflow, for pages that only tell what waits: the texts of new messages stay behind. */
export * from './message-reading.rules';
export * from './requests.rules';
export * from './scene.rules';
export * from './substitute-requests.rules';
