import { inject, Injectable } from '@angular/core';

import { pause } from '../../core/tools/time';
import { MatchResultFlowService, type SentResult } from '../matches/match-result-flow.service';
import { MatchService } from '../matches/match.service';
import { MatchStepsService } from './match-steps.service';

/** After this time, the page no longer waits for the server. Slow servers take several seconds. */
const patienceMs = 8000;

/** Submits the results of players. Without a connection, a result is sent when the connection is back. */
@Injectable({ providedIn: 'root' })
export class SentResultsService {
  private readonly matches = inject(MatchService);
  private readonly steps = inject(MatchStepsService);
  private readonly results = inject(MatchResultFlowService);

  constructor() {
    this.results.unsent.sendWith(this.store);
  }

  /** Returns false if the result is not stored yet, and will be sent later. Throws if it is refused or can't be sent. */
  async submit(result: SentResult): Promise<boolean> {
    // When the server refuses it, the players may have gone home.
    const { refusal } = this.matches.validateResultScoreForMatch(result.match, result.score);
    if (refusal) throw refusal;
    const entry = this.results.send(result);
    if (!entry) {
      // The user waits for the server.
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
    const sending = this.results.unsent.deliver(entry, this.store, () => !isLate);
    return Promise.race([sending.then(() => true), giveUp()]);
  }

  private readonly store = async (result: SentResult, isWithdrawn?: () => boolean): Promise<void> => {
    const { match, score, by, writer, channel, about } = result;
    const telling = { page: writer === 'match' ? writer : undefined };
    await this.steps.submitResult({ match, score, by, channel, about, isWithdrawn, telling });
  };
}
