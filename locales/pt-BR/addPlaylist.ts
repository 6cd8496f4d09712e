export default {
  defaultName: 'Minha playlist',
  demo: 'Ainda sem provedor? Experimente a demo',
  diagnosis: {
    botCheckpoint: 'Este servidor só deixa entrar navegadores da web. Peça outro endereço ao seu provedor.',
    credentialsRefused:
      'O servidor recusa este usuário ou esta senha. Confira os dois, inclusive as maiúsculas.',
    dnsNotFound: 'Não existe um servidor chamado “{{host}}”. Confira o endereço.',
    dnsNotFoundNoHost: 'Não existe um servidor neste endereço. Confira-o.',
    emptyPlaylist:
      'Esta playlist está vazia: não tem canais, filmes nem séries. Pergunte ao seu provedor se a sua assinatura está ativa.',
    expired: 'Sua assinatura com este provedor terminou.',
    expiredOn: 'Sua assinatura com este provedor terminou em {{date}}.',
    malformedLink: 'Este link está incompleto. Ele deveria ser assim: {{example}}',
    notAPlaylist: 'Neste endereço não há nenhuma playlist. O link deveria ser assim: {{example}}',
    notAPlaylistStore:
      'Este link leva a uma loja de aplicativos ou a um site, não a uma playlist. O link do seu provedor é assim: {{example}}',
    notALink: 'Isto é um arquivo em um dispositivo. O Korvello precisa de um link, que começa com “http”.',
    notAPlaylistStream:
      'Este link reproduz apenas um canal ou filme. O da playlist completa é assim: {{example}}',
    notAServer: 'Nenhum servidor de televisão responde neste endereço. Ele deveria ser assim: {{example}}',
    portalWantsLogin:
      'Este portal pede um usuário e uma senha, que não podem ser informados aqui. Peça ao seu provedor um acesso Xtream ou um link M3U.',
    portalRefused:
      'O portal recusa este dispositivo: “{{reason}}”. Confira o endereço MAC ou peça ao seu provedor que o adicione.',
    portalRefusedKind:
      'O portal não aceita este tipo de dispositivo: “{{reason}}”. Pergunte ao seu provedor quais ele aceita.',
    refused:
      'O servidor responde, mas recusa o acesso. Confira o usuário e a senha, ou pergunte ao seu provedor se a sua assinatura está ativa.',
    unreachable:
      'O servidor não responde no momento. Verifique o endereço e o número da porta, ou tente mais tarde.',
    untrusted:
      'Não é possível uma conexão segura com este servidor: ele não tem um certificado assinado para este endereço por uma autoridade conhecida.',
  },
  title: 'Adicionar uma playlist',
  firstTitle: 'Sua primeira playlist',
  intro:
    'Seu provedor lhe deu um link ou um login. Digite-o aqui e o Korvello traz seus canais, filmes e séries.',
  pasteTitle: 'Copiou a mensagem?',
  pasteBody: 'Cole tudo: o link é encontrado e preenchido.',
  pasteButton: 'Colar',
  pasteEmpty:
    'Não há nenhum link na área de transferência. Copie a mensagem do seu provedor e cole-a, ou digite o endereço.',
  typeHintXtream: 'Um servidor com usuário e senha. É o que a maioria dos provedores oferece.',
  typeHintM3u: 'Um link longo, muitas vezes com “get.php” ou “.m3u”.',
  typeHintMac: 'Um portal que reconhece você pelo endereço MAC do seu dispositivo.',
  server: 'Endereço do servidor',
  identifier: 'Usuário',
  password: 'Senha',
  passwordHint: 'Do seu provedor',
  nameOptional: 'Nome (opcional)',
  playlistName: 'Nome',
  m3uUrl: 'Link da playlist',
  m3uCarriesXtream:
    'Este link traz o login, então o Korvello também pode mostrar a programação e os detalhes.',
  portalUrl: 'Endereço do portal',
  macAddress: 'Endereço MAC',
  macAddressInvalid: 'Um endereço MAC tem seis pares: 00:1A:79:12:34:56',
  checking: 'Verificando com seu provedor…',
  added: 'Playlist adicionada',
  filling: 'Carregando seus canais, filmes e séries…',
  findingOut: 'Procurando o motivo…',
  add: 'Adicionar a playlist',
  tryHttp: 'Tentar sem criptografia (http)',
  tryHttps: 'Tentar com criptografia (https)',
  linkXtreamFilled: 'Link encontrado: servidor, usuário e senha preenchidos.',
  linkM3uFilled: 'Link encontrado e preenchido.',
  linkMacFilled: 'Link encontrado: endereço do portal e endereço MAC preenchidos.',
  playlistType: 'Tipo',
  information: 'Informações',
  authentication: 'Conexão',
  validating: 'Verificando a conexão…',
  validatingSubtitle: 'Seu provedor está sendo consultado. Leva alguns segundos.',
  correctFormErrors: 'Corrija os campos marcados',
  xtreamRecommendedTip: 'Xtream é recomendado: ele também traz o guia.',
};
