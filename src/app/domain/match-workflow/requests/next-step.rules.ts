import type { AppLanguage } from '../../../core/language/app-language';
import { isMatchReadyForResult } from '../../matches/match-time.rules';
import type { MatchRequests } from './match-requests.rules';
import { plays } from './match-scene.rules';
import { pendingScheduleRequest } from './schedule-requests.rules';
import { canChooseSubstitute } from './substitute-requests.rules';

/** The next step that the viewer can take in a match. */
export type NextStep = 'submit' | 'answer_result' | 'answer_date' | 'choose_substitute' | 'validate' | 'set_date';

export function nextStepOf(requests: MatchRequests, now: Date): NextStep | undefined {
  const { scene, result, schedule } = requests;
  const { match, viewer } = scene;
  if (!match || !viewer || scene.isSeasonOver) return undefined;
  if (viewer.rights.decidesResults && (match.status === 'submitted' || match.status === 'confirmed')) return 'validate';
  const day = viewer.rights.runsMatches ? pendingScheduleRequest({ schedule }) : undefined;
  if (day && day.approvals >= day.required) return 'set_date';
  if (result?.canApprove) return 'answer_result';
  if (schedule.some(({ canApprove }) => canApprove)) return 'answer_date';
  if (plays(scene) && !scene.sentScore && isMatchReadyForResult(match, now)) return 'submit';
  return canChooseSubstitute(requests) ? 'choose_substitute' : undefined;
}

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
