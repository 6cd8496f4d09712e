export default {
  body: 'Uma lista traz os canais, filmes e séries do seu fornecedor. Até poder adicionar a sua aqui, esta mostra o que o Korvello faz.',
  defaultName: 'A minha lista',
  demo: 'Adicionar a lista de demonstração',
  diagnosis: {
    botCheckpoint:
      'Uma página de proteção está à frente deste servidor e só deixa entrar navegadores. Peça outro endereço ao seu fornecedor.',
    credentialsRefused:
      'O servidor recusa este utilizador ou esta palavra-passe. Verifique ambos, incluindo as maiúsculas.',
    dnsNotFound: 'Não existe nenhum servidor chamado “{{host}}”. Verifique o endereço.',
    dnsNotFoundNoHost: 'Não existe nenhum servidor neste endereço. Verifique-o.',
    expired: 'A sua subscrição com este fornecedor terminou.',
    expiredOn: 'A sua subscrição com este fornecedor terminou em {{date}}.',
    malformedLink: 'Esta ligação está incompleta. Deveria ser assim: {{example}}',
    notAPlaylist:
      'Neste endereço está uma página web, não uma lista. A ligação deveria ser assim: {{example}}',
    notAPlaylistStore:
      'Esta ligação leva a uma loja de aplicações ou a um site, não a uma lista. A ligação do seu fornecedor é assim: {{example}}',
    notAServer: 'Nenhum servidor de televisão responde neste endereço. Deveria ser assim: {{example}}',
    unreachable: 'O servidor não responde de momento. Tente mais tarde ou contacte o seu fornecedor.',
  },
  failed: 'Não foi possível adicionar a lista. Tente novamente.',
  later: 'Mais tarde',
  title: 'A sua primeira lista',
};
