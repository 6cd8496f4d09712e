export default {
  expired: {
    title: 'Seu provedor recusa esta conta',
    message: 'A assinatura pode ter acabado. Renove-a com ele ou escolha outra playlist.',
  },
  listRefused: 'Seu provedor recusa esta lista. Pergunte se sua assinatura a inclui.',
};
