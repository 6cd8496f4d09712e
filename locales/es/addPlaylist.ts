export default {
  body: 'Una lista trae los canales, películas y series de tu proveedor. Hasta que puedas añadir la tuya aquí, esta muestra lo que hace Korvello.',
  defaultName: 'Mi lista',
  demo: 'Añadir la lista de demostración',
  diagnosis: {
    botCheckpoint:
      'Una página de protección precede a este servidor y solo deja pasar a navegadores. Pide otra dirección a tu proveedor.',
    credentialsRefused:
      'El servidor rechaza este usuario o esta contraseña. Comprueba ambos, también las mayúsculas.',
    dnsNotFound: 'No existe ningún servidor llamado «{{host}}». Comprueba la dirección.',
    dnsNotFoundNoHost: 'No existe ningún servidor en esta dirección. Compruébala.',
    expired: 'Tu suscripción con este proveedor ha terminado.',
    expiredOn: 'Tu suscripción con este proveedor terminó el {{date}}.',
    malformedLink: 'Este enlace está incompleto. Debería ser así: {{example}}',
    notAPlaylist:
      'En esta dirección hay una página web, no una lista. El enlace debería ser así: {{example}}',
    notAPlaylistStore:
      'Este enlace lleva a una tienda de aplicaciones o a un sitio web, no a una lista. El enlace de tu proveedor es así: {{example}}',
    notAServer: 'Ningún servidor de televisión responde en esta dirección. Debería ser así: {{example}}',
    unreachable: 'El servidor no responde en este momento. Inténtalo más tarde o pregunta a tu proveedor.',
  },
  failed: 'No se pudo añadir la lista. Inténtalo de nuevo.',
  later: 'Más tarde',
  title: 'Tu primera lista',
};
