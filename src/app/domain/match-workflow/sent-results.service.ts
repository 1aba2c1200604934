import { inject, Injectable, untracked } from '@angular/core';

import { CodedError } from '../../core/connection/failure.rules';
import { untilConnected } from '../../core/connection/until-connected';
import { AppLanguageService } from '../../core/language/app-language.service';
import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import type { Unsent } from '../../core/session/outbox';
import { pause } from '../../core/tools/time';
import { MatchResultFlowService, type SentResult } from '../matches/match-result-flow.service';
import { MatchStepsService } from './match-steps.service';
import { resultSubmittedMessage } from './messages/result-messages.rules';

/** After this time, the page no longer waits for the server. Slow servers take several seconds. */
const patienceMs = 8000;

/** Submits the results of players. Without a connection, a result is sent when the connection is back. */
@Injectable({ providedIn: 'root' })
export class SentResultsService {
  private readonly steps = inject(MatchStepsService);
  private readonly results = inject(MatchResultFlowService);
  private readonly language = inject(AppLanguageService).language;

  constructor() {
    const leagues = inject(LeagueContextService);
    // The settings of the league decide which scores are valid.
    const isLeagueKnown = ({ match }: SentResult) =>
      leagues.getLeagueById(getLeagueIdFromDivisionId(match.divisionId)) !== null;
    this.results.sent.resend((entry) => this.send(entry), isLeagueKnown);
  }

  /** Returns false if the result is not stored yet, and will be sent later. Throws if it is refused or can't be sent. */
  async submit(result: SentResult): Promise<boolean> {
    const entry = this.results.addSent(result);
    if (!entry) {
      // A result that is not on the device would be lost with this page, so the user waits for the server.
      await this.store(result);
      this.results.clearOverride(result.match.id);
      return true;
    }
    let isLate = false;
    const giveUp = async () => {
      await pause(navigator.onLine ? patienceMs : 0);
      isLate = true;
      return false;
    };
    const sending = this.results.sent.deliver(
      entry,
      () => this.send(entry),
      () => !isLate,
    );
    return Promise.race([sending.then(() => true), giveUp()]);
  }

  private async send(entry: Unsent<SentResult>): Promise<void> {
    const { isCurrent } = this.results.sent;
    await untilConnected(async () => {
      if (!isCurrent(entry)) throw new CodedError('aborted');
      await this.store(entry, () => !isCurrent(entry));
    });
    if (isCurrent(entry)) this.results.clearOverride(entry.match.id);
  }

  private async store(result: SentResult, isWithdrawn?: () => boolean): Promise<void> {
    const { writer, by, score } = result;
    await this.steps.submitResult({
      ...result,
      isWithdrawn,
      tells: (changed) =>
        resultSubmittedMessage(
          untracked(this.language),
          writer === 'chats' ? { writer, name: by.name, score } : { writer, match: changed },
        ),
    });
  }
}
