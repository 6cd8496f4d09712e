export default {
  cancel: 'Cancelar',
  play: 'Reproduzir',
  pause: 'Pausa',
  close: 'Fechar o leitor',
  back: 'Voltar',
  playbackError: 'De momento não é possível reproduzir.',
  aspectFit: 'Imagem inteira',
  aspectCover: 'Ecrã inteiro',
  smallWindow: 'Janela pequena',
  goLive: 'Voltar ao direto',
  introSlow: 'Está a demorar mais do que o habitual…',
  introStartLighter: 'Iniciar em {{target}}',
};
