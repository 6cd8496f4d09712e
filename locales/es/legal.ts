export default {
  close: 'Cerrar',
  privacyContent:
    'Guardamos lo que el servicio necesita: tu correo electrónico, tus perfiles, tus playlists con sus datos de acceso, tus favoritos y hasta dónde has visto.\n\nSirve para que lo encuentres todo en cada uno de tus dispositivos. No vendemos estos datos ni los usamos para publicidad.\n\nTu contraseña se guarda solo de una forma que nadie puede leer. Lo que ves viene directamente de tu proveedor, que ve tu conexión.\n\nCuando eliminas tu cuenta en los ajustes, todo esto se elimina con ella.',
  privacyPolicy: 'Política de privacidad',
  termsContent:
    'Korvello reproduce los canales, películas y series de las playlists que añades tú. No incluye contenido propio, y no somos el proveedor del tuyo.\n\nUsa solo playlists que tengas derecho a usar. Eres responsable de lo que añades y ves.\n\nTu cuenta es para ti y tu hogar. No compartas la contraseña y avísanos si alguien más la conoce.\n\nPodemos cambiar o terminar partes del servicio y avisaremos con tiempo. Puedes eliminar tu cuenta en cualquier momento en los ajustes.',
  termsOfUse: 'Condiciones de uso',
  privacyPolicySubtitle: 'Qué ocurre con tus datos',
  termsOfUseSubtitle: 'Las normas de uso de Korvello',
};
