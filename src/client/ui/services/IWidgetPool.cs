using Engine;

namespace KalnClient;

/// <summary>Lends widgets, copied from templates.</summary>
public interface IWidgetPool
{
    /// <summary>The one that all screens share.</summary>
    /// <param name="width">None for widgets that take the size of their content, as the height.</param>
    T GetTemplate<T>(float width = 0, float height = 0) where T : PoolableWidget;

    /// <summary>The widget goes back by its own <see cref="PoolableWidget.ReturnToPool"/>.</summary>
    T GetInstance<T>(GuiId guiId, T template, Transform? parent) where T : PoolableWidget;

    /// <summary>Notes who has the widget, so that it can go back together with all others of this owner.</summary>
    T GetTrackedInstance<T>(EngineObject owner, GuiId guiId, T template, Transform? parent) where T : PoolableWidget;
    void ReturnAllTrackedInstances(EngineObject owner);

    /// <summary>Only the copies of this template.</summary>
    void ReturnAllTrackedInstances(PoolableWidget template, EngineObject owner);
}
