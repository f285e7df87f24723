using Engine;
using KalnMeta;

namespace KalnClient;

/// <inheritdoc/>
public sealed partial class WidgetPool : IWidgetPool
{
    private readonly SceneObject _home = new("WidgetPool") { KeepAcrossScenes = true };
    private readonly Dictionary<PoolableWidget, Stack<PoolableWidget>> _free = [];
    private readonly Dictionary<EngineObject, List<(PoolableWidget Template, PoolableWidget Widget)>> _trackedInstances = [];

    /// <summary>What widgets of a class need beyond the pool. They get it each time one is taken.</summary>
    private readonly Dictionary<Type, Action<PoolableWidget>> _builders = [];

    public WidgetPool() => _home.SetActive(false);

    public void Init(IPlayerProgression playerProgression, IUnitProgression unitProgression, IFeatureUnlocker featureUnlocker)
    {
        Build<PlayerAvatarWidget>(widget => widget.Init(playerProgression, unitProgression));
        Build<PlayerAvatarFrame>(frame => frame.Init(featureUnlocker));

        void Build<T>(Action<T> builder) where T : PoolableWidget => _builders[typeof(T)] = widget => builder((T)widget);
    }

    public T GetInstance<T>(GuiId guiId, T template, Transform? parent) where T : PoolableWidget
    {
        var free = _free.TryGetValue(template, out var known) ? known : _free[template] = [];
        T? instance = null;
        while (instance == null && free.TryPop(out var widget)) instance = (T)widget;
        instance = instance == null ? EngineObject.Clone(template) : instance;
        var transform = instance.Transform;
        transform.SetParent(parent, false);
        (transform.LocalPosition, transform.LocalScale, transform.LocalRotation) = (default, template.Transform.LocalScale, Quaternion.Identity);
        instance.SetServices(this, guiId);
        _builders.GetValueOrDefault(typeof(T))?.Invoke(instance);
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

    public T GetTrackedInstance<T>(EngineObject owner, GuiId guiId, T template, Transform? parent) where T : PoolableWidget
    {
        var instance = GetInstance(guiId, template, parent);
        if (!_trackedInstances.TryGetValue(owner, out var widgets)) _trackedInstances[owner] = widgets = [];
        widgets.Add((template, instance));
        instance.OnReturned += () => widgets.Remove((template, instance));
        return instance;
    }

    public void ReturnAllTrackedInstances(EngineObject owner)
    {
        if (!_trackedInstances.Remove(owner, out var widgets)) return;
        foreach (var (_, widget) in widgets.ToArray()) widget.ReturnToPool();
    }

    public void ReturnAllTrackedInstances(PoolableWidget template, EngineObject owner)
    {
        if (!_trackedInstances.TryGetValue(owner, out var widgets)) return;
        foreach (var (of, widget) in widgets.ToArray())
            if (of == template) widget.ReturnToPool();
    }
}
