export default {
  title: 'No se puede conectar con tu proveedor',
  body: 'Puede que su servidor esté caído o que tu red lo bloquee.',
  bodyVpn: 'Hay una VPN activa y algunos proveedores las rechazan. Prueba sin ella.',
  report: 'Informar',
  detailFailed: 'Tu proveedor no envió los detalles. Puede estar saturado o inaccesible.',
};
