export * from '../core/competition-id.rules';
