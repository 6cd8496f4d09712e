export default {
  title: 'Tudo pronto',
  subtitle: 'Sua playlist está pronta. Veja três bons pontos de partida.',
  subtitleNoPlaylist: 'Sua conta está pronta. Adicione uma playlist quando quiser.',
  titleLoading: 'Sua playlist ainda está carregando',
  subtitleLoading:
    'Uma playlist longa leva alguns minutos. Tudo aparece sozinho, então você já pode começar.',
  titleEmpty: 'Ainda não há nada para assistir',
  subtitleEmpty: 'A playlist foi adicionada, mas está vazia. Pergunte o motivo ao seu provedor.',
  pairHint: 'Tem uma TV? Abra o Korvello nela e conecte-a a este celular.',
  enter: 'Começar a assistir',
  footer: 'Veja mais em Meu espaço › Descobrir.',
  tvFooter: 'Veja mais em Configurações › Descobrir.',
};
