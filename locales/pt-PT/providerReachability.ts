export default {
  title: 'Não é possível aceder ao seu fornecedor',
  body: 'O servidor pode estar em baixo ou a sua rede bloqueia-o.',
  bodyVpn: 'Há uma VPN ativa e alguns fornecedores recusam-nas. Experimente sem ela.',
  report: 'Reportar',
  detailFailed: 'O seu fornecedor não enviou os detalhes. Pode estar ocupado ou inacessível.',
};
