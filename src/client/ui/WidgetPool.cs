using Engine;
using KalnMeta;

namespace KalnClient;

/// <inheritdoc/>
public sealed partial class WidgetPool : IWidgetPool
{
    private readonly SceneObject _home = new("WidgetPool") { KeepAcrossScenes = true };
    private readonly Dictionary<PoolableWidget, Stack<PoolableWidget>> _free = [];
    private readonly Dictionary<EngineObject, List<(PoolableWidget Template, PoolableWidget Widget)>> _trackedInstances = [];

    /// <summary>The widgets to copy, by class and size. They outlive their screens, so that later screens find the same ones.</summary>
    private readonly Dictionary<(Type, Vector2), PoolableWidget> _templates = [];

    /// <summary>Gives widgets of a class what they need beyond the pool, each time one is taken.</summary>
    private readonly Dictionary<Type, Action<PoolableWidget>> _builders = [];

    private Scene? _scene;

    /// <summary>Widgets that are destroyed instead of reused when they return.</summary>
    private readonly HashSet<PoolableWidget> _doomed = [];

    /// <summary>Logs what the pool does, for developers.</summary>
    public bool EnableLog { get; set; }

    /// <summary>Lets the pool make a new widget each time, for developers.</summary>
    public bool IsDisabled { get; set; }

    /// <summary>Through it, widgets find tooltips and commands.</summary>
    internal MenuSystems? Menus { get; set; }

    public WidgetPool() => _home.SetActive(false);

    public void Init(IPlayerProgression playerProgression, IUnitProgression unitProgression, IFeatureUnlocker featureUnlocker)
    {
        Build<PlayerAvatarWidget>(widget => widget.Init(playerProgression, unitProgression));
        Build<PlayerAvatarFrame>(frame => frame.Init(featureUnlocker));

        void Build<T>(Action<T> builder) where T : PoolableWidget => _builders[typeof(T)] = widget => builder((T)widget);
    }

    public T GetTemplate<T>(float width, float height) where T : PoolableWidget
    {
        if (!_templates.TryGetValue((typeof(T), new(width, height)), out var template)) _templates[(typeof(T), new(width, height))] = template = PoolableWidget.CreateTemplate<T>(_home, width, height);
        return (T)template;
    }

    public T GetInstance<T>(GuiId guiId, T template, Transform? parent) where T : PoolableWidget
    {
        if (_scene != Scenes.Active) DisposeUnloadedPools();
        _scene = Scenes.Active;
        var free = _free.TryGetValue(template, out var known) ? known : _free[template] = [];
        T? instance = null;
        while (instance == null && !IsDisabled && free.TryPop(out var widget)) instance = (T)widget;
        instance = instance == null ? EngineObject.Clone(template) : instance;
        var transform = instance.Transform;
        transform.SetParent(parent, false);
        ForgetPlace(instance, template);
        (transform.LocalPosition, transform.LocalScale, transform.LocalRotation) = (default, template.Transform.LocalScale, Quaternion.Identity);
        if (EnableLog) Log.Write(LogKind.Log, $"[WidgetPool] Got instance {instance.SceneObject.Name} from pool");
        instance.SetServices(this, guiId, Menus);
        InitWidget(instance);
        instance.ResetWidget(template.SceneObject);
        instance.SceneObject.SetActive(true);
        instance.OnReturned = () =>
        {
            if (instance == null || _home == null) return;
            if (EnableLog) Log.Write(LogKind.Log, $"[WidgetPool] Returning {instance.SceneObject.Name} to pool, destroying {IsDisabled || _doomed.Contains(instance)}");
            instance.Transform.SetParent(_home.Transform, false);
            if (IsDisabled) EngineObject.Destroy(instance.SceneObject);
            else if (!_doomed.Contains(instance)) free.Push(instance);
        };
        return instance;
    }

    /// <summary>Resets the widget's position and size: its last owner may have placed it by hand, while the next one leaves that to a layout.</summary>
    private static void ForgetPlace(PoolableWidget instance, PoolableWidget template)
    {
        if (instance.Get<CanvasGroup>() is { } group) group.Alpha = template.Get<CanvasGroup>()?.Alpha ?? 1;
        if (instance.Get<LayoutElement>() is { } element) element.Ignore = template.Get<LayoutElement>()?.Ignore == true;
        if (instance.Transform is not RectTransform rect || template.Transform is not RectTransform wanted) return;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.SizeDelta) = (wanted.AnchorMin, wanted.AnchorMax, wanted.Pivot, wanted.SizeDelta);
    }

    public T GetTrackedInstance<T>(EngineObject owner, GuiId guiId, T template, Transform? parent) where T : PoolableWidget
    {
        var instance = GetInstance(guiId, template, parent);
        if (!_trackedInstances.TryGetValue(owner, out var widgets)) _trackedInstances[owner] = widgets = [];
        widgets.Add((template, instance));
        instance.OnReturned += () => widgets.Remove((template, instance));
        return instance;
    }

    public void DisposeUnloadedPools()
    {
        if (!MemoryGameConfigToggles.disposeUnloadedPools) return;
        foreach (var (template, free) in _free.Where(it => it.Key == null).ToArray())
        {
            foreach (var widget in free)
                if (widget != null) EngineObject.Destroy(widget.SceneObject);
            _free.Remove(template);
        }
    }

    /// <summary>Forgets owners that were destroyed without returning their widgets, and widgets that were destroyed before their owner.</summary>
    private void CleanupTrackedInstances()
    {
        foreach (var owner in _trackedInstances.Keys.Where(it => it == null).ToArray()) _trackedInstances.Remove(owner);
        foreach (var widgets in _trackedInstances.Values) widgets.RemoveAll(it => it.Widget == null);
    }

    public void InitWidget<T>(T widget) where T : PoolableWidget => _builders.GetValueOrDefault(typeof(T))?.Invoke(widget);

    public void ReturnAllTrackedInstances(EngineObject owner, bool forceDestroy = false)
    {
        if (!_trackedInstances.Remove(owner, out var widgets)) return;
        foreach (var (_, widget) in widgets.ToArray()) ReturnTrackedInstance(widget, forceDestroy);
    }

    public void ReturnAllTrackedInstances(PoolableWidget template, EngineObject owner, bool forceDestroy = false)
    {
        if (!_trackedInstances.TryGetValue(owner, out var widgets)) return;
        foreach (var (of, widget) in widgets.ToArray())
            if (of == template) ReturnTrackedInstance(widget, forceDestroy);
    }

    public void ReturnTrackedInstance(PoolableWidget instance, bool forceDestroy = false)
    {
        if (forceDestroy) _doomed.Add(instance);
        instance.ReturnToPool();
        if (_doomed.Remove(instance)) EngineObject.Destroy(instance.SceneObject);
    }

    /// <summary>Cleans up between two scenes: widgets of screens that are gone are destroyed.</summary>
    /// <param name="all">Also destroys widgets that could be used again.</param>
    public void CleanupPools(bool all = false)
    {
        DisposeUnloadedPools();
        CleanupTrackedInstances();
        if (!all) return;
        foreach (var free in _free.Values)
            while (free.TryPop(out var widget)) EngineObject.Destroy(widget?.SceneObject);
    }

    /// <summary>Makes some copies of a widget in advance, before a screen needs them.</summary>
    public void Prewarm<T>(T template, int amount) where T : PoolableWidget
    {
        foreach (var widget in Enumerable.Range(0, amount).Select(_ => GetInstance(GuiId.Unknown, template, _home.Transform)).ToArray()) widget.ReturnToPool();
    }
}
