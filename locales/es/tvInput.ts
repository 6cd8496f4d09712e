export default {
  title: 'Escribe en el móvil',
  body: 'Escanea el código y pega lo que te envió tu proveedor.',
  waiting: 'Esperando al móvil…',
  titleHere: 'Escribe en un navegador',
  bodyHere: 'Abre esta página en un navegador de este dispositivo y pega lo que te envió tu proveedor.',
  waitingHere: 'Esperando al navegador…',
  open: 'Abrir la página',
  received: 'Recibido',
  error: 'No se ha podido crear un código.',
  retry: 'Reintentar',
  incomplete: 'El móvil no envió ninguna dirección. Escanea el nuevo código y vuelve a intentarlo.',
};
