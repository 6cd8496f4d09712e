export default {
  continue: 'Continuar',
  getStarted: 'Começar',
  language: 'Idioma',
  s1Body: 'Toda a sua TV em um só lugar: canais ao vivo, filmes e séries da sua própria playlist.',
  s2Body:
    'Filmes e séries organizados pelo que você gosta, com trailers, elencos e a melhor versão de cada um.',
  s2Title: 'Encontre o que combina com você',
  s3Body: 'A programação de hoje, os jogos dos seus times e um aviso antes de começarem.',
  s3Title: 'Não perca nenhum momento',
  s4Body: 'Comece no celular e continue na TV. Cada pessoa da casa tem seu perfil.',
  s4Title: 'Em todas as suas telas',
  skip: 'Pular',
  welcome: 'Boas-vindas ao Korvello',
};
