export default {
  title: 'No se puede conectar con tu proveedor',
  body: 'Su servidor puede estar caído o tu red lo bloquea.',
  bodyVpn: 'Hay una VPN activa y algunos proveedores las rechazan. Prueba sin ella.',
  report: 'Informar',
  detailFailed: 'Tu proveedor no envió los detalles. Puede estar saturado o inaccesible.',
};
