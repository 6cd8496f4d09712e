/**
 * Guides the viewer through entering what the provider sent, on a phone or in a browser. Keys that
 * end in `Here` word the same steps for a browser on this computer.
 */
export default {
  title: 'Escreva no telemóvel',
  body: 'Leia o código e cole o que o seu fornecedor enviou.',
  waiting: 'À espera do telemóvel…',
  titleHere: 'Escreva num navegador',
  bodyHere: 'Abra esta página num navegador deste computador e cole o que o seu fornecedor enviou.',
  waitingHere: 'À espera do navegador…',
  open: 'Abrir a página',
  received: 'Recebido',
  error: 'Não foi possível criar um código.',
  retry: 'Tentar novamente',
  incomplete: 'O telemóvel não enviou nenhum endereço. Leia o novo código e tente novamente.',
};
