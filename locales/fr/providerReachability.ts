export default {
  title: 'Votre fournisseur est injoignable',
  body: 'Son serveur est peut-être en panne, ou votre réseau le bloque.',
  bodyVpn: 'Un VPN est actif, et certains fournisseurs les refusent. Essayez sans.',
  report: 'Signaler',
};
