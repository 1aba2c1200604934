import { keepInSight } from './in-sight';

it('floats a message that is off the screen, also before iOS 17.4', async () => {
  const { checkVisibility } = Element.prototype;
  Reflect.deleteProperty(Element.prototype, 'checkVisibility');
  document.body.innerHTML = '<ion-tab-bar>Jogos</ion-tab-bar><p style="margin-top: 300vh">Resultado inválido</p>';
  const message = document.querySelector('p')!;
  const end = keepInSight(message);
  await expect.poll(() => message.matches(':popover-open')).toBe(true);
  end();
  Object.assign(Element.prototype, { checkVisibility });
});
