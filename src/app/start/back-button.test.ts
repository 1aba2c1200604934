import { handleBackPress } from './back-button';

describe('device back button', () => {
  const clicked = vi.fn<(id: string) => void>();
  const back = vi.spyOn(history, 'back').mockReturnValue();

  const show = (html: string): void => {
    document.body.innerHTML = html;
    for (const element of document.body.querySelectorAll('[id]')) {
      element.addEventListener('click', () => clicked(element.id));
    }
  };
  afterEach(() => {
    document.body.innerHTML = '';
    vi.clearAllMocks();
  });

  it.each([
    [
      'the cancel button of an alert before anything else',
      `<button id="close" aria-label="Fechar menu">x</button>
       <ion-alert><button id="cancel" class="alert-button-role-cancel">Não</button></ion-alert>`,
      'cancel',
    ],
    [
      'the layer opened last',
      '<button id="first" class="modal-close">x</button><button id="last" class="modal-close">x</button>',
      'last',
    ],
    [
      'only what can be seen and touched',
      `<button id="shown" class="modal-close">x</button>
       <button id="hidden" class="modal-close" style="visibility: hidden">x</button>
       <button id="passive" class="modal-close" style="pointer-events: none">x</button>
       <div style="display: none"><button id="away" class="modal-close">x</button></div>`,
      'shown',
    ],
  ])('closes %s', (_what, html, expected) => {
    show(html);
    handleBackPress(true);
    expect(clicked.mock.calls).toEqual([[expected]]);
    expect(back).not.toHaveBeenCalled();
  });

  it('navigates back when nothing is open', () => {
    show('<button id="english" aria-label="Close">x</button>');
    handleBackPress(true);
    expect(clicked).not.toHaveBeenCalled();
    expect(back).toHaveBeenCalledOnce();
  });

  it('closes only the topmost dialog', () => {
    show(
      '<dialog id="below"><button id="close" class="modal-close">x</button></dialog><dialog id="top">Certo?</dialog>',
    );
    const asked: string[] = [];
    for (const dialog of document.querySelectorAll('dialog')) {
      dialog.addEventListener('cancel', () => asked.push(dialog.id));
      dialog.showModal();
    }
    handleBackPress(true);
    expect(asked).toEqual(['top']);
    expect(clicked).not.toHaveBeenCalled();
    expect(back).not.toHaveBeenCalled();
  });

  it('does nothing if a page handles the press', () => {
    show('<button id="close" class="modal-close">x</button>');
    window.addEventListener('tovalo-app-back', (event) => event.preventDefault(), { once: true });
    handleBackPress(true);
    expect(clicked).not.toHaveBeenCalled();
    expect(back).not.toHaveBeenCalled();
  });
});
