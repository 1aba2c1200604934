import type { ToldStep } from '../../../core/data/chat/told-step.record';

/**
 * Whether an approval belongs to the request that was made at `moment`. Older messages have no `about`: they belong to
 * the last request before them.
 */
export const isAbout = (step: ToldStep, moment: string | undefined): boolean =>
  !step.about || !moment || step.about === moment;
