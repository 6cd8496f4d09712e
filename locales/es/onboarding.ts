export default {
  continue: 'Continuar',
  getStarted: 'Empezar',
  language: 'Idioma',
  s1Body:
    'Toda tu televisión en un solo lugar: canales en directo, películas y series de tu propia playlist.',
  s2Body:
    'Películas y series ordenadas según tus gustos, con tráilers, repartos y la mejor versión de cada una.',
  s2Title: 'Encuentra lo que te gusta',
  s3Body: 'La programación de hoy, los partidos de tus equipos y un aviso antes de que empiecen.',
  s3Title: 'No te pierdas nada',
  s4Body: 'Empieza en el móvil y sigue en el televisor. Cada persona de la casa tiene su perfil.',
  s4Title: 'En todas tus pantallas',
  skip: 'Omitir',
  welcome: 'Te damos la bienvenida a Korvello',
};
