export default {
  title: 'Tudo pronto',
  subtitle: 'A sua playlist está pronta. Eis três bons pontos de partida.',
  subtitleNoPlaylist: 'A sua conta está pronta. Adicione uma playlist quando quiser.',
  titleLoading: 'A sua playlist ainda está a carregar',
  subtitleLoading:
    'Uma playlist longa demora alguns minutos. Tudo aparece sozinho, por isso já pode começar.',
  titleEmpty: 'Ainda não há nada para ver',
  subtitleEmpty: 'A playlist foi adicionada, mas está vazia. Pergunte porquê ao seu fornecedor.',
  pairHint: 'Tem uma televisão? Abra nela o Korvello e associe-a a este telemóvel.',
  enter: 'Começar a ver',
  footer: 'Veja mais em O meu espaço › Descobrir.',
  tvFooter: 'Veja mais em Definições › Descobrir.',
};
