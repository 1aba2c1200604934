import type { AppLanguage } from '../../../core/language/app-language';
import { isMatchReadyForResult } from '../../matches/match-time.rules';
import type { MatchRequests } from './match-requests.rules';
import { plays } from './match-scene.rules';
import { pendingScheduleRequest } from './schedule-requests.rules';
import { canChooseSubstitute } from './substitute-requests.rules';

/** A step that the viewer can take in a match. */
export type NextStep = 'submit' | 'answer_result' | 'answer_date' | 'choose_substitute' | 'validate' | 'set_date';

/** All steps that the viewer can take in a match, the most urgent one first. */
export function nextStepsOf(requests: MatchRequests, now: Date): readonly NextStep[] {
  const { scene, result, schedule } = requests;
  const { match, viewer } = scene;
  if (!match || !viewer || scene.isSeasonOver) return [];
  const hasResult = match.status === 'submitted' || match.status === 'confirmed';
  const day = viewer.rights.runsMatches ? pendingScheduleRequest({ schedule }) : undefined;
  const steps: Readonly<Record<NextStep, boolean>> = {
    validate: viewer.rights.decidesResults && hasResult,
    set_date: !!day && day.approvals >= day.required,
    answer_result: result?.canApprove === true,
    answer_date: schedule.some(({ canApprove }) => canApprove),
    submit: plays(scene) && !scene.sentScore && isMatchReadyForResult(match, now),
    choose_substitute: canChooseSubstitute(requests),
  };
  return (Object.keys(steps) as NextStep[]).filter((step) => steps[step]);
}

export const nextStepOf = (requests: MatchRequests, now: Date): NextStep | undefined => nextStepsOf(requests, now)[0];

/** Labels of the primary button. */
export const nextStepTexts: Record<AppLanguage, Record<NextStep, string>> = {
  'pt-PT': {
    submit: 'Submeter resultado',
    answer_result: 'Responder',
    answer_date: 'Responder à nova data',
    choose_substitute: 'Escolher substituto',
    validate: 'Validar resultado',
    set_date: 'Marcar a nova data',
  },
  'en-GB': {
    submit: 'Submit result',
    answer_result: 'Answer',
    answer_date: 'Answer the new date',
    choose_substitute: 'Choose substitute',
    validate: 'Validate result',
    set_date: 'Set the new date',
  },
  'es-ES': {
    submit: 'Enviar resultado',
    answer_result: 'Responder',
    answer_date: 'Responder a la nueva fecha',
    choose_substitute: 'Elegir suplente',
    validate: 'Validar resultado',
    set_date: 'Fijar la nueva fecha',
  },
};
