export default {
  defaultName: 'Mi playlist',
  demo: '¿Aún sin proveedor? Prueba la demo',
  diagnosis: {
    botCheckpoint: 'Este servidor solo deja entrar a navegadores web. Pide otra dirección a tu proveedor.',
    credentialsRefused:
      'El servidor rechaza este usuario o esta contraseña. Comprueba ambos, también las mayúsculas.',
    dnsNotFound: 'No existe ningún servidor llamado «{{host}}». Comprueba la dirección.',
    dnsNotFoundNoHost: 'No existe ningún servidor en esta dirección. Compruébala.',
    emptyPlaylist:
      'Esta playlist está vacía: no tiene canales, películas ni series. Pregunta a tu proveedor si tu suscripción está activa.',
    expired: 'Tu suscripción con este proveedor ha terminado.',
    expiredOn: 'Tu suscripción con este proveedor terminó el {{date}}.',
    malformedLink: 'Este enlace está incompleto. Debería ser así: {{example}}',
    notAPlaylist: 'En esta dirección no hay ninguna playlist. El enlace debería ser así: {{example}}',
    notAPlaylistStore:
      'Este enlace lleva a una tienda de aplicaciones o a un sitio web, no a una playlist. El enlace de tu proveedor es así: {{example}}',
    notALink: 'Esto es un archivo de un dispositivo. Korvello necesita un enlace, que empieza por «http».',
    notAPlaylistStream:
      'Este enlace solo reproduce un canal o una película. El de la playlist completa es así: {{example}}',
    notAServer: 'Ningún servidor de televisión responde en esta dirección. Debería ser así: {{example}}',
    portalWantsLogin:
      'Este portal pide un usuario y una contraseña, que no se pueden introducir aquí. Pide a tu proveedor un acceso Xtream o un enlace M3U.',
    portalRefused:
      'El portal rechaza este dispositivo: «{{reason}}». Comprueba la dirección MAC o pide a tu proveedor que la añada.',
    portalRefusedKind:
      'El portal no acepta este tipo de dispositivo: «{{reason}}». Pregunta a tu proveedor cuáles acepta.',
    refused:
      'El servidor responde, pero deniega el acceso. Comprueba el usuario y la contraseña, o pregunta a tu proveedor si tu suscripción está activa.',
    unreachable:
      'El servidor no responde en este momento. Comprueba la dirección y su número de puerto, o inténtalo más tarde.',
    untrusted:
      'No es posible una conexión segura con este servidor: no tiene un certificado firmado para esta dirección por una autoridad conocida.',
  },
  title: 'Añadir una playlist',
  firstTitle: 'Tu primera playlist',
  intro:
    'Tu proveedor te dio un enlace o unos datos de acceso. Escríbelos aquí y Korvello traerá tus canales, películas y series.',
  pasteTitle: '¿Has copiado el mensaje?',
  pasteBody: 'Pégalo entero: encontramos el enlace y lo rellenamos.',
  pasteButton: 'Pegar',
  pasteEmpty:
    'No hay ningún enlace en el portapapeles. Copia el mensaje de tu proveedor y pégalo, o escribe la dirección.',
  typeHintXtream: 'Un servidor con usuario y contraseña. Es lo que dan casi todos los proveedores.',
  typeHintM3u: 'Un enlace largo, a menudo con «get.php» o «.m3u».',
  typeHintMac: 'Un portal que te reconoce por la dirección MAC de tu dispositivo.',
  server: 'Dirección del servidor',
  identifier: 'Usuario',
  password: 'Contraseña',
  passwordHint: 'De tu proveedor',
  nameOptional: 'Nombre (opcional)',
  playlistName: 'Nombre',
  m3uUrl: 'Enlace de la playlist',
  m3uCarriesXtream:
    'Este enlace incluye los datos de acceso: Korvello también podrá mostrar la programación y las fichas.',
  portalUrl: 'Dirección del portal',
  macAddress: 'Dirección MAC',
  macAddressInvalid: 'Una dirección MAC tiene seis pares: 00:1A:79:12:34:56',
  checking: 'Comprobando con tu proveedor…',
  added: 'Playlist añadida',
  filling: 'Cargando tus canales, películas y series…',
  findingOut: 'Buscando la causa…',
  add: 'Añadir la playlist',
  tryHttp: 'Probar sin cifrado (http)',
  tryHttps: 'Probar con cifrado (https)',
  linkXtreamFilled: 'Enlace encontrado: servidor, usuario y contraseña rellenados.',
  linkM3uFilled: 'Enlace encontrado y rellenado.',
  linkMacFilled: 'Enlace encontrado: dirección del portal y dirección MAC rellenadas.',
  playlistType: 'Tipo',
  information: 'Información',
  authentication: 'Conexión',
  validating: 'Comprobando la conexión…',
  validatingSubtitle: 'Estamos preguntando a tu proveedor. Tarda unos segundos.',
  correctFormErrors: 'Corrige los campos marcados',
  xtreamRecommendedTip: 'Se recomienda Xtream: también trae la guía.',
};
