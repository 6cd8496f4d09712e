export default {
  title: 'Votre fournisseur est injoignable',
  body: 'Son serveur est peut-être en panne, ou votre réseau le bloque.',
  bodyVpn: 'Un VPN est actif, et certains fournisseurs les refusent. Essayez sans.',
  report: 'Signaler',
  detailFailed: 'Votre fournisseur n’a pas envoyé les détails. Il est peut-être surchargé ou injoignable.',
};
