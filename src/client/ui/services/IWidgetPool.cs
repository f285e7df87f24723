using Engine;

namespace KalnClient;

/// <summary>Lends widgets, copied from templates.</summary>
public interface IWidgetPool;
