export default {
  title: 'Não foi possível acessar seu provedor',
  body: 'O servidor pode estar fora do ar ou sua rede o bloqueia.',
  bodyVpn: 'Há uma VPN ativa e alguns provedores as recusam. Tente sem ela.',
  report: 'Relatar',
  detailFailed: 'Seu provedor não enviou os detalhes. Ele pode estar ocupado ou inacessível.',
};
