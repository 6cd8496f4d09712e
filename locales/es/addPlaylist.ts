export default {
  body: 'Una lista trae los canales, películas y series de tu proveedor. Hasta que puedas añadir la tuya aquí, esta muestra lo que hace Korvello.',
  demo: 'Añadir la lista de demostración',
  failed: 'No se pudo añadir la lista. Inténtalo de nuevo.',
  later: 'Más tarde',
  title: 'Tu primera lista',
};
