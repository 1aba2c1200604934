import { validateAttachmentFile } from './chat-attachment.rules';

describe('attachment check', () => {
  const megabyte = 1024 * 1024;
  const file = (name: string, size: number, type = '') => ({ name, size, type });

  it.each([
    [file('foto.JPG', 500), { name: 'foto.JPG', type: 'image', mimeType: 'image/jpeg', sizeLabel: '1 KB' }],
    [file('a.png', 2.5 * megabyte), { name: 'a.png', type: 'image', mimeType: 'image/png', sizeLabel: '2.5 MB' }],
    [
      file('a', 10 * megabyte, 'application/PDF '),
      { name: 'a', type: 'document', mimeType: 'application/pdf', sizeLabel: '10 MB' },
    ],
  ])('accepts %o', (picked, attachment) => {
    expect(validateAttachmentFile(picked)).toEqual({ valid: true, attachment });
  });

  it.each([
    [file('a.jpg', 5 * megabyte + 1), 'attachmentSize', 'O ficheiro excede o limite de 5 MB.'],
    [
      file('a.exe', 1),
      'attachmentTypes',
      'Tipo de ficheiro não permitido. Tipos aceites: image/jpeg, image/png, image/webp, application/pdf.',
    ],
  ])('refuses %o', (picked, reason, error) => {
    expect(validateAttachmentFile(picked)).toMatchObject({ valid: false, refusal: { reason }, error });
  });
});
