export default {
  title: 'Digite no celular',
  body: 'Escaneie o código e cole o que seu provedor enviou.',
  waiting: 'Aguardando o celular…',
  received: 'Recebido',
  error: 'Não foi possível criar um código.',
  retry: 'Tentar de novo',
  incomplete: 'O celular não enviou nenhum endereço. Escaneie o novo código e tente de novo.',
};
