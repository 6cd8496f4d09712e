export default {
  title: '¿Qué es IPTV?',
  intro:
    'IPTV es televisión por Internet. La aplicación reproduce los canales, las películas y las series del servicio que tú eliges.',
  step1Title: 'Necesitas una suscripción',
  step1Body: 'Los operadores de televisión e Internet ofrecen IPTV, y muchos canales son gratuitos.',
  step2Title: 'Busca tus datos de acceso',
  step2Body:
    'El proveedor te da la dirección de un servidor con usuario y contraseña, o un enlace a una playlist.',
  step3Title: 'Añádelos aquí',
  step3Body: 'Escríbelos una vez. Los canales, las películas y las series aparecen después solos.',
  disclaimer:
    'La aplicación no incluye canales ni vende suscripciones. Usa solo servicios que tengan derecho a mostrar lo que ofrecen.',
  entryLink: '¿Qué es IPTV?',
};
