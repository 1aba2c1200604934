import { chatStatusTopic } from './chat-status.topic';

it('tells live errors in a fixed order, and a failed load before them', () => {
  const status = chatStatusTopic();
  status.setLiveError('liga', 'channels', 'sem rede');
  status.setLiveError('liga', 'memberships', 'recusado');
  const told = 'Falha ao sincronizar chat em tempo real — acessos aos canais: recusado · lista de canais: sem rede';
  expect(status.getErrorForLeague('liga')).toBe(told);

  status.setError('liga', 'Falha ao carregar chat: sem rede');
  expect(status.getErrorForLeague('liga')).toBe('Falha ao carregar chat: sem rede');
  window.dispatchEvent(new Event('online'));
  status.clearLiveError('liga', 'channels');
  status.clearLiveError('liga', 'memberships');
  expect(status.getErrorForLeague('liga')).toBeNull();
});
