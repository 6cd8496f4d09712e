export default {
  title: 'O que é IPTV?',
  intro:
    'IPTV é televisão pela internet. O aplicativo reproduz os canais, filmes e séries de um serviço escolhido por você.',
  step1Title: 'Você precisa de uma assinatura',
  step1Body: 'Operadoras de TV e internet oferecem IPTV, e muitos canais são gratuitos.',
  step2Title: 'Encontre seus dados de acesso',
  step2Body: 'O provedor fornece o endereço de um servidor com usuário e senha, ou um link de uma playlist.',
  step3Title: 'Adicione-os aqui',
  step3Body: 'Digite-os uma vez. Canais, filmes e séries aparecem sozinhos em seguida.',
  disclaimer:
    'O aplicativo não inclui canais e não vende assinaturas. Use apenas serviços que tenham o direito de exibir o que oferecem.',
  entryLink: 'O que é IPTV?',
};
