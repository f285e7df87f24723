using Engine;

namespace KalnClient;

/// <summary>Lends widgets, copied from templates.</summary>
public interface IWidgetPool
{
    /// <summary>The widget goes back by its own <see cref="PoolableWidget.ReturnToPool"/>.</summary>
    T GetInstance<T>(GuiId guiId, T template, Transform? parent) where T : PoolableWidget;
}
