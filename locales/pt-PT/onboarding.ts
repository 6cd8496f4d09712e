export default {
  continue: 'Continuar',
  getStarted: 'Começar',
  language: 'Idioma',
  s1Body: 'Toda a sua televisão num só lugar: canais em direto, filmes e séries da sua própria playlist.',
  s2Body: 'Filmes e séries ordenados ao seu gosto, com trailers, elencos e a melhor versão de cada um.',
  s2Title: 'Encontre o que lhe agrada',
  s3Body: 'A programação de hoje, os jogos das suas equipas e um aviso antes de começarem.',
  s3Title: 'Não perca nenhum momento',
  s4Body: 'Comece no telemóvel e continue na televisão. Cada pessoa em casa tem o seu perfil.',
  s4Title: 'Em todos os seus ecrãs',
  skip: 'Saltar',
  welcome: 'Boas-vindas ao Korvello',
};
