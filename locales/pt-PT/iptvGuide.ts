export default {
  title: 'O que é IPTV?',
  intro:
    'A IPTV é televisão pela Internet. A aplicação reproduz os canais, filmes e séries de um serviço escolhido por si.',
  step1Title: 'Precisa de uma subscrição',
  step1Body: 'Os operadores de televisão e Internet oferecem IPTV, e muitos canais são gratuitos.',
  step2Title: 'Encontre os seus dados de acesso',
  step2Body:
    'O fornecedor dá-lhe o endereço de um servidor com utilizador e palavra-passe, ou um link para uma playlist.',
  step3Title: 'Adicione-os aqui',
  step3Body: 'Introduza-os uma vez. Os canais, filmes e séries aparecem depois automaticamente.',
  disclaimer:
    'A aplicação não inclui canais nem vende subscrições. Utilize apenas serviços que tenham o direito de mostrar o que oferecem.',
  entryLink: 'O que é IPTV?',
};
