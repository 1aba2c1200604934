import { toInternalRoute } from './app-link.rules';

describe('deep links', () => {
  it.each([
    ['tovalo://invite/TVO-AB12C?lang=en', '/invite/TVO-AB12C?lang=en'],
    ['TOVALO://INVITE/x', '/invite/x'],
    ['tovalo://invite', '/invite'],
    ['tovalo://invite/a%2Fb', '/invite/a%252Fb'],
    ['tovalo://auth/login?invite=t1', '/auth/login?invite=t1'],
    ['tovalo://invite-help', null],
    ['tovalo://app/home', null],
    ['https://app.tovalo.example/invite/TVO-AB12C/', '/invite/TVO-AB12C'],
    ['https://app.tovalo.example/auth/login/?code=1', '/auth/login?code=1'],
    ['https://app.tovalo.example/app/home', null],
    ['https://elsewhere.example/invite/TVO-AB12C', null],
    ['javascript:alert(1)', null],
    ['invite', null],
    [' ', null],
  ])('"%s" opens %s', (link, route) => {
    expect(toInternalRoute(link)).toBe(route);
  });
});
