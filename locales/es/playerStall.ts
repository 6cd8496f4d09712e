export default {
  title: 'La reproducción se ha detenido',
  message: 'El proveedor ya no envía nada. Inténtalo de nuevo o vuelve más tarde.',
  close: 'Cerrar',
  retry: 'Reintentar',
  diagnosing: 'Buscando la causa…',
  keepsTrying: 'El reproductor sigue intentándolo.',
  cause: {
    deadStream: 'El canal no envía nada en este momento.',
    forbidden:
      'El proveedor rechaza esta versión. Puede que tu suscripción haya terminado o se esté usando en otro lugar.',
    inUse: 'Tu suscripción se está usando en otro dispositivo.',
    notFound: 'El proveedor ya no tiene esta versión.',
    providerBusy: 'El proveedor está saturado.',
    serverError: 'El servidor del proveedor tiene un problema.',
    unreachable: 'No se puede contactar con el proveedor. Comprueba tu conexión.',
    webPage: 'El proveedor envía una página web en lugar de este canal.',
  },
};
