export default {
  cancel: 'Cancelar',
  play: 'Reproduzir',
  pause: 'Pausar',
  close: 'Fechar o player',
  back: 'Voltar',
  playbackError: 'Não é possível reproduzir agora.',
  aspectFit: 'Imagem inteira',
  aspectCover: 'Tela cheia',
  smallWindow: 'Janela pequena',
  goLive: 'Voltar ao vivo',
  introSlow: 'Está demorando mais que o normal…',
  introStartLighter: 'Iniciar em {{target}}',
};
