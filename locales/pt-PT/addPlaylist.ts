export default {
  defaultName: 'A minha playlist',
  demo: 'Ainda sem fornecedor? Experimente a demo',
  diagnosis: {
    botCheckpoint: 'Este servidor só deixa entrar navegadores web. Peça outro endereço ao seu fornecedor.',
    credentialsRefused:
      'O servidor recusa este utilizador ou esta palavra-passe. Verifique ambos, incluindo as maiúsculas.',
    dnsNotFound: 'Não existe nenhum servidor chamado “{{host}}”. Verifique o endereço.',
    dnsNotFoundNoHost: 'Não existe nenhum servidor neste endereço. Verifique-o.',
    emptyPlaylist:
      'Esta playlist está vazia: não tem canais, filmes nem séries. Pergunte ao seu fornecedor se a sua subscrição está ativa.',
    expired: 'A sua subscrição com este fornecedor terminou.',
    expiredOn: 'A sua subscrição com este fornecedor terminou em {{date}}.',
    malformedLink: 'Este link está incompleto. Deveria ser assim: {{example}}',
    notAPlaylist: 'Neste endereço não há nenhuma playlist. O link deveria ser assim: {{example}}',
    notAPlaylistStore:
      'Este link leva a uma loja de aplicações ou a um site, não a uma playlist. O link do seu fornecedor é assim: {{example}}',
    notALink: 'Isto é um ficheiro num dispositivo. O Korvello precisa de um link, que começa por “http”.',
    notAPlaylistStream:
      'Este link reproduz apenas um canal ou filme. O da playlist completa é assim: {{example}}',
    notAServer: 'Nenhum servidor de televisão responde neste endereço. Deveria ser assim: {{example}}',
    portalWantsLogin:
      'Este portal pede um utilizador e uma palavra-passe, que não podem ser introduzidos aqui. Peça ao seu fornecedor um acesso Xtream ou um link M3U.',
    portalRefused:
      'O portal recusa este dispositivo: “{{reason}}”. Verifique o endereço MAC ou peça ao seu fornecedor que o adicione.',
    portalRefusedKind:
      'O portal não aceita este tipo de dispositivo: “{{reason}}”. Pergunte ao seu fornecedor quais aceita.',
    refused:
      'O servidor responde, mas recusa o acesso. Verifique o utilizador e a palavra-passe, ou pergunte ao seu fornecedor se a sua subscrição está ativa.',
    unreachable:
      'O servidor não responde de momento. Verifique o endereço e o número da porta, ou tente mais tarde.',
    untrusted:
      'Não é possível uma ligação segura a este servidor: não tem um certificado assinado para este endereço por uma autoridade conhecida.',
  },
  title: 'Adicionar uma playlist',
  firstTitle: 'A sua primeira playlist',
  intro:
    'O seu fornecedor deu-lhe um link ou dados de acesso. Introduza-os aqui e o Korvello traz os seus canais, filmes e séries.',
  pasteTitle: 'Copiou a mensagem?',
  pasteBody: 'Cole tudo: o link é encontrado e preenchido.',
  pasteButton: 'Colar',
  pasteEmpty:
    'Não há nenhum link na área de transferência. Copie a mensagem do seu fornecedor e cole-a, ou escreva o endereço.',
  typeHintXtream: 'Um servidor com utilizador e palavra-passe. É o que a maioria dos fornecedores oferece.',
  typeHintM3u: 'Um link longo, muitas vezes com “get.php” ou “.m3u”.',
  typeHintMac: 'Um portal que o reconhece pelo endereço MAC do seu dispositivo.',
  server: 'Endereço do servidor',
  identifier: 'Utilizador',
  password: 'Palavra-passe',
  passwordHint: 'Do seu fornecedor',
  nameOptional: 'Nome (opcional)',
  playlistName: 'Nome',
  m3uUrl: 'Link da playlist',
  m3uCarriesXtream:
    'Este link traz os dados de acesso, por isso o Korvello também pode mostrar a programação e os detalhes.',
  portalUrl: 'Endereço do portal',
  macAddress: 'Endereço MAC',
  macAddressInvalid: 'Um endereço MAC tem seis pares: 00:1A:79:12:34:56',
  checking: 'A verificar com o seu fornecedor…',
  added: 'Playlist adicionada',
  filling: 'A obter os seus canais, filmes e séries…',
  findingOut: 'A procurar o motivo…',
  add: 'Adicionar a playlist',
  tryHttp: 'Tentar sem encriptação (http)',
  tryHttps: 'Tentar com encriptação (https)',
  linkXtreamFilled: 'Link encontrado: servidor, utilizador e palavra-passe preenchidos.',
  linkM3uFilled: 'Link encontrado e preenchido.',
  linkMacFilled: 'Link encontrado: endereço do portal e endereço MAC preenchidos.',
  playlistType: 'Tipo',
  information: 'Informações',
  authentication: 'Ligação',
  validating: 'A verificar a ligação…',
  validatingSubtitle: 'O seu fornecedor está a ser consultado. Demora alguns segundos.',
  correctFormErrors: 'Corrija os campos assinalados',
  xtreamRecommendedTip: 'Recomenda-se Xtream: também traz o guia.',
};
