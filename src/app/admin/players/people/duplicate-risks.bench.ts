import { medianTime } from '../../../../testing/median-time';
import { findDuplicateRisks } from './duplicate-risks.rules';

const firstNames = ['Ana', 'Bruno', 'Carla', 'Duarte', 'Eva'];

it('Risk review of 1,000 players', ({ task }) => {
  // Every tenth player shares a name with another one.
  const people = Array.from({ length: 1000 }, (_, place) => ({
    id: `card-${place}`,
    identityKey: `card-${place}`,
    displayName: `${firstNames[place % 5]} ${place % 10 === 0 ? Math.floor(place / 20) : `Sá ${place}`}`,
    email: `player${place}@clube.test`,
  }));
  task.meta.milliseconds = medianTime(30, () => findDuplicateRisks(people, () => false));
});
