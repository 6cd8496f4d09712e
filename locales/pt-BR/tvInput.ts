export default {
  title: 'Digite no celular',
  body: 'Escaneie o código e cole o que seu provedor enviou.',
  waiting: 'Aguardando o celular…',
  titleHere: 'Digite em um navegador',
  bodyHere: 'Abra esta página em um navegador deste dispositivo e cole o que seu provedor enviou.',
  waitingHere: 'Aguardando o navegador…',
  open: 'Abrir a página',
  received: 'Recebido',
  error: 'Não foi possível criar um código.',
  retry: 'Tentar novamente',
  incomplete: 'O celular não enviou nenhum endereço. Escaneie o novo código e tente novamente.',
};
