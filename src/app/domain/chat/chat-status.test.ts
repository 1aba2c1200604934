import { Refusal } from '../../core/connection/refusal';
import { chatRefusals } from '../../core/data/chat/chat-refusals.texts';
import { preferredLanguage } from '../../core/language/preferred-language';
import { chatStatusTopic } from './chat-status.topic';

it('lists live errors in a fixed order, and shows only the load error if there is one', () => {
  const status = chatStatusTopic();
  status.setLiveError('liga', 'channels', 'sem rede');
  status.setLiveError('liga', 'memberships', 'recusado');
  const message = 'Falha ao sincronizar chat em tempo real — acessos aos canais: recusado · lista de canais: sem rede';
  expect(status.getErrorForLeague('liga')).toBe(message);

  status.setError('liga', new Refusal(chatRefusals, 'chatNotLoaded', 'sem rede'));
  expect(status.getErrorForLeague('liga')).toBe('Falha ao carregar chat: sem rede');
  expect(status.getReasonForLeague('liga')).toBe(chatRefusals[preferredLanguage()].chatNotLoaded('sem rede'));
  status.clearErrors();
  status.clearLiveError('liga', 'channels');
  status.clearLiveError('liga', 'memberships');
  expect(status.getErrorForLeague('liga')).toBeNull();
});
