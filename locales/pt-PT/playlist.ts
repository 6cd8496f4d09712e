export default {
  expired: {
    title: 'O seu fornecedor recusa esta conta',
    message: 'A subscrição pode ter terminado. Renove-a junto dele ou escolha outra playlist.',
  },
  listRefused: 'O seu fornecedor recusa esta lista. Pergunte se a sua subscrição a inclui.',
};
