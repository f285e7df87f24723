using Engine;

namespace KalnClient;

/// <inheritdoc/>
public sealed partial class WidgetPool : IWidgetPool
{
    private readonly SceneObject _home = new("WidgetPool") { KeepAcrossScenes = true };
    private readonly Dictionary<PoolableWidget, Stack<PoolableWidget>> _free = [];

    public WidgetPool() => _home.SetActive(false);

    public T GetInstance<T>(GuiId guiId, T template, Transform? parent) where T : PoolableWidget
    {
        var free = _free.TryGetValue(template, out var known) ? known : _free[template] = [];
        T? instance = null;
        while (instance == null && free.TryPop(out var widget)) instance = (T)widget;
        instance = instance == null ? EngineObject.Clone(template) : instance;
        var transform = instance.Transform;
        transform.SetParent(parent, false);
        (transform.LocalPosition, transform.LocalScale, transform.LocalRotation) = (default, template.Transform.LocalScale, Quaternion.Identity);
        instance.ResetWidget(template.SceneObject);
        instance.SceneObject.SetActive(true);
        instance.OnReturned = () =>
        {
            if (instance == null || _home == null) return;
            instance.Transform.SetParent(_home.Transform, false);
            free.Push(instance);
        };
        return instance;
    }
}
