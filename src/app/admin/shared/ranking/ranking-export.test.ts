import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { openWorld } from '../../../../testing/open-world';
import { isKnown, known, LoadFailure } from '../../../core/data/live-records';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { openPlayersSection } from '../../players/players-section.fixture';
import { rankingDialogTopic } from '../../players/ranking/ranking-dialog.topic';
import { structureLeagueTopic } from '../../structure/structure-league.topic';
import { structureRankingTopic } from '../../structure/structure-ranking.topic';

openWorld();

it('never exports the ranking of a part of the players', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const { host } = await openPlayersSection('liga-de-verao');
  const exported = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:x');
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  const members = TestBed.inject(DivisionMembershipService);
  const answerFor = members.answerForDivision;
  const second = vi.fn((): ReturnType<typeof answerFor> => undefined);
  Object.assign(members, {
    answerForDivision: (id: string) => (id.endsWith('division-2') ? second() : answerFor(id)),
    getMembersForDivision: (id: string) =>
      id.endsWith('division-2') && !isKnown(second()) ? [] : (answerFor(id) as []),
  });
  const open = () =>
    TestBed.runInInjectionContext(() => {
      const ranking = rankingDialogTopic(host);
      const ofStructure = structureRankingTopic(structureLeagueTopic());
      return [
        { answer: ranking.table, exports: ranking.exportLeagueRankingSpreadsheet },
        { answer: ofStructure.table, exports: ofStructure.exportStructureLeagueRankingSpreadsheet },
      ];
    });

  for (const part of [undefined, new LoadFailure('Sem ligação.')]) {
    second.mockReturnValue(part);
    for (const { answer, exports } of open()) {
      expect(answer()).toBe(part);
      await exports();
    }
  }
  expect(exported).not.toHaveBeenCalled();
  second.mockImplementation(() => answerFor('liga-de-verao-season-1-division-2'));
  for (const { answer, exports } of open()) {
    expect(known(answer())?.rows).toHaveLength(8);
    await exports();
  }
  expect(exported).toHaveBeenCalledTimes(2);
});
