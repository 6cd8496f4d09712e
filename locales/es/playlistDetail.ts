export default {
  subscriptionExpired: 'Suscripción caducada',
  expiresIn: 'Caduca en {{time}}',
  server: 'Servidor: {{location}}',
  channelHealth: 'Estado de los canales',
  channelHealthSubtitle: 'Descubre qué canales funcionan',
  dataRefreshed: 'Datos actualizados',
  loadingData: 'Cargando…',
  loadingError: 'No se han podido cargar los detalles',
  retry: 'Reintentar',
};
