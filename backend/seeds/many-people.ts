import type { Person } from './seeded-people';

const women = (
  'Sofia Inês Marta Beatriz Catarina Joana Mariana Rita Teresa Íris Leonor Madalena Filipa Cláudia Sandra Mónica ' +
  'Vera Patrícia Lúcia Benedita'
).split(' ');
const men = (
  'João Miguel Tiago Nuno André Luís Pedro Rui Vasco Gonçalo Hugo Sérgio Álvaro Tomás Ricardo Paulo Jorge Simão ' +
  'Fábio Bernardo'
).split(' ');
const surnames = (
  'Silva Santos Ferreira Pereira Oliveira Costa Rodrigues Martins Jesus Sousa Fernandes Gonçalves Gomes Lopes ' +
  'Marques Alves Almeida Ribeiro Carvalho Teixeira Moreira Correia Mendes Conceição Soares Vieira Monteiro Cardoso ' +
  'Rocha Neves Coelho Cruz Cunha Pires Ramos Reis Simões Antunes Matos Fonseca Machado Araújo Barbosa Tavares ' +
  'Lourenço Castro Figueiredo Azevedo Freitas Magalhães'
).split(' ');

/** Special cases by number: no surname, a name that fills two lines, or the same name as another player. */
const specialNames: Readonly<Record<number, string>> = {
  7: 'Xico',
  23: 'Maria do Carmo de Vasconcelos e Sousa Bettencourt',
  58: 'Tó',
  64: 'José Eduardo Montenegro Albuquerque Pinheiro',
  77: 'Bé',
  140: 'João Silva',
  171: 'Nela',
  215: 'Ana Reis',
  233: 'Li Wu',
  250: 'João Silva',
  266: "Caetana D'Orey-O'Neill",
};

/** Players p001, p002 and so on, with the same names at every start. */
export const manyPeople = (count: number): readonly Person[] =>
  Array.from({ length: count }, (_, index) => {
    const isWoman = index % 2 === 0;
    const round = Math.floor(index / 40);
    const first = (isWoman ? women : men)[Math.floor(index / 2) % 20]!;
    const last = surnames[(index * 7 + round * 3) % surnames.length]!;
    const gender = index % 29 === 0 ? 'unspecified' : isWoman ? 'female' : 'male';
    return {
      uid: `p${String(index + 1).padStart(3, '0')}`,
      name: specialNames[index + 1] ?? `${first} ${last}`,
      gender,
    };
  });
