export default {
  body: 'Uma lista traz os canais, filmes e séries do seu provedor. Até você poder adicionar a sua aqui, esta mostra o que o Korvello faz.',
  defaultName: 'Minha lista',
  demo: 'Adicionar a lista de demonstração',
  diagnosis: {
    botCheckpoint:
      'Uma página de proteção fica na frente deste servidor e só deixa entrar navegadores. Peça outro endereço ao seu provedor.',
    credentialsRefused:
      'O servidor recusa este usuário ou esta senha. Confira os dois, inclusive as maiúsculas.',
    dnsNotFound: 'Não existe um servidor chamado “{{host}}”. Confira o endereço.',
    dnsNotFoundNoHost: 'Não existe um servidor neste endereço. Confira-o.',
    expired: 'Sua assinatura com este provedor terminou.',
    expiredOn: 'Sua assinatura com este provedor terminou em {{date}}.',
    malformedLink: 'Este link está incompleto. Ele deveria ser assim: {{example}}',
    notAPlaylist: 'Neste endereço há uma página da web, não uma lista. O link deveria ser assim: {{example}}',
    notAPlaylistStore:
      'Este link leva a uma loja de aplicativos ou a um site, não a uma lista. O link do seu provedor é assim: {{example}}',
    notAServer: 'Nenhum servidor de televisão responde neste endereço. Ele deveria ser assim: {{example}}',
    unreachable: 'O servidor não responde no momento. Tente mais tarde ou fale com o seu provedor.',
  },
  failed: 'Não foi possível adicionar a lista. Tente novamente.',
  later: 'Mais tarde',
  title: 'Sua primeira lista',
};
