export default {
  title: 'Tudo pronto',
  subtitle: 'Sua playlist está pronta. Veja três bons pontos de partida.',
  subtitleNoPlaylist: 'Sua conta está pronta. Adicione uma playlist quando quiser.',
  pairHint: 'Tem uma TV? Abra o Korvello nela e conecte-a a este celular.',
  enter: 'Começar a assistir',
  footer: 'Veja mais em Meu espaço › Descobrir.',
  tvFooter: 'Veja mais em Configurações › Descobrir.',
};
