using System.Runtime.CompilerServices;
using Engine;

namespace KalnClient;

/// <summary>Keeps copies of effect templates, which are returned after use instead of being destroyed. Idle ones wait switched off below the pool.</summary>
public sealed class EffectPool : Behaviour
{
    private const int LongestTree = 64, LastCount = 24;

    // Worlds do not share objects.
    private static readonly ConditionalWeakTable<World, EffectPool> _instances = [];

    private readonly Dictionary<SceneObject, Stack<SceneObject>> _idle = [];
    private readonly Dictionary<SceneObject, SceneObject> _templates = [];
    private readonly List<(SceneObject Instance, float Seconds)> _releasing = [];
    private readonly (string Name, bool IsNew)[] _last = new (string, bool)[LastCount];
    private readonly EffectTriggeredData[] _asked = new EffectTriggeredData[LastCount];
    private int _askedCount, _taken, _prewarmed, _createdPoolable, _createdNonPoolable, _pooledDeleted, _reused, _returned, _numDestroyed;
    private Transform _store = null!;

    /// <summary>Called when a copy is taken, with whether it had to be made because none was idle.</summary>
    internal event Action<bool>? Taken;

    /// <summary>The copies that were taken lately, the last one first. New ones had to be made because none was idle.</summary>
    public static IEnumerable<(string Name, bool IsNew)> Last =>
        GetInstance() is var pool ? Latest(pool._last, pool._taken) : [];

    /// <summary>The effects that objects were asked for lately, the last one first.</summary>
    public static IEnumerable<EffectTriggeredData> Asked => GetInstance() is var pool ? Latest(pool._asked, pool._askedCount) : [];

    /// <summary>Whether the pool hands out plain copies that are never reused. A mistake that is still seen then is not caused by the pool.</summary>
    public bool IsDisabled { get; set; }

    /// <summary>The counts since the pool was cleared.</summary>
    public IEnumerable<(string Name, int Count)> Statistics =>
    [
        ("Prewarmed", _prewarmed), ("Created - Total", _createdPoolable + _createdNonPoolable), ("Created - Poolable", _createdPoolable), ("Created - Non Poolable", _createdNonPoolable),
        ("Pooled but deleted", _pooledDeleted), ("Reused - Total", _reused), ("Active - Total", _templates.Count), ("Returned - Total", _returned), ("Killed in action", _numDestroyed),
    ];

    /// <returns>Null if the scene has no pool yet.</returns>
    public static EffectPool? GetInstanceDontCreate() => _instances.TryGetValue(World.Current, out var pool) && pool != null ? pool : null;

    public static EffectPool GetInstance()
    {
        if (GetInstanceDontCreate() is { } known) return known;
        var pool = new SceneObject("EffectPool").Add<EffectPool>();
        _instances.AddOrUpdate(World.Current, pool);
        return pool;
    }

    /// <summary>Returns an active copy at the template's own place.</summary>
    public static SceneObject Get(SceneObject template) => GetInstance().Take(template, null, null);

    /// <summary>Returns an active copy that starts at a place, so that it draws no trail from elsewhere.</summary>
    public static SceneObject Get(SceneObject template, Vector3 position, Quaternion? rotation = null) => GetInstance().Take(template, position, rotation);

    /// <summary>Returns an object to the pool. Objects that are not from the pool are destroyed.</summary>
    public static void Release(SceneObject? instance, float seconds = 0)
    {
        if (instance == null || GetInstance() is var pool && instance.Transform.Parent == pool._store) return;
        if (seconds > 0) pool._releasing.Add((instance, seconds));
        else pool.ReleaseObject(instance);
    }

    /// <summary>Returns an object to the pool at once.</summary>
    public static void Save(SceneObject? instance) => Release(instance);

    internal static void Remember(EffectTriggeredData asked)
    {
        var pool = GetInstance();
        pool._asked[pool._askedCount++ % LastCount] = asked;
    }

    private static IEnumerable<T> Latest<T>(T[] all, int count) => Enumerable.Range(1, Math.Min(count, LastCount)).Select(back => all[(count - back) % LastCount]);

    /// <summary>Returns the effects below an object that is about to be removed. Parts that were made with the object stay.</summary>
    public static void ReleaseChildEffects(SceneObject parent)
    {
        if (GetInstanceDontCreate() is not { } pool) return;
        foreach (var effect in parent.GetInChildren<ReturningEffect>())
        {
            if (effect.SceneObject != parent && pool._templates.ContainsKey(effect.SceneObject)) Release(effect.SceneObject);
        }
    }

    /// <summary>Destroys the idle copies. Those in use are destroyed when they are returned.</summary>
    public static void Clear()
    {
        var pool = GetInstance();
        foreach (var instance in pool._idle.Values.SelectMany(idle => idle)) Destroy(instance);
        foreach (var (instance, _) in pool._releasing) Destroy(instance);
        pool._idle.Clear();
        pool._releasing.Clear();
        pool._prewarmed = pool._createdPoolable = pool._createdNonPoolable = pool._pooledDeleted = pool._reused = pool._returned = pool._numDestroyed = 0;
    }

    /// <summary>Makes copies ahead of their use. Templates that do not return by themselves are left out.</summary>
    public static void Prewarm(SceneObject? template, int amount)
    {
        if (template == null || template.Get<ReturningEffect>() == null) return;
        var pool = GetInstance();
        var idle = pool.IdleOf(template);
        for (var missing = int.Max(amount, template.Get<PoolableEffect>()?.minimumPrewarmed ?? 0) - idle.Count; missing > 0; missing--, pool._prewarmed++) idle.Push(Clone(template, pool._store));
    }

    /// <summary>Makes copies of the parts of all of an object's effects ahead of their use.</summary>
    /// <param name="amount">The number of copies of each part, at most 5 for shared parts and 2 for the object's own ones; 0 for these limits.</param>
    public static void PrewarmEffects(NamedEffects? effects, int amount)
    {
        if (effects == null) return;
        foreach (var entry in effects.effectPackages) PrewarmParts(entry.package?.effects ?? [], 5);
        PrewarmParts(effects.effects, 2);

        void PrewarmParts(List<Effect> all, int most)
        {
            foreach (var part in all.SelectMany(effect => effect.components)) Prewarm(part.effect, amount < 1 ? most : int.Min(amount, most));
        }
    }

    /// <summary>Called when a copy was destroyed elsewhere.</summary>
    internal static void ReportDestroyed(SceneObject instance)
    {
        if (GetInstanceDontCreate() is { } pool && pool._templates.Remove(instance)) pool._numDestroyed++;
    }

    protected override void OnCreated()
    {
        var store = new SceneObject("Idle");
        store.SetActive(false);
        _store = store.Transform;
        _store.SetParent(Transform, false);
    }

    protected override void OnFrame()
    {
        for (var i = 0; i < _releasing.Count; i++) _releasing[i] = (_releasing[i].Instance, _releasing[i].Seconds - Clock.Delta);
        // The release of one object can release others on the list as well, so it is searched anew each time.
        while (_releasing.FindIndex(static waiting => waiting.Seconds <= 0) is >= 0 and var due)
        {
            var instance = _releasing[due].Instance;
            _releasing.RemoveAt(due);
            if (instance != null) ReleaseObject(instance);
        }
    }

    private SceneObject Take(SceneObject template, Vector3? position, Quaternion? rotation)
    {
        var idle = IdleOf(template);
        SceneObject? instance = null;
        while (!IsDisabled && instance == null && idle.TryPop(out var next))
        {
            if (next == null) _pooledDeleted++;
            else instance = next;
        }
        _last[_taken++ % LastCount] = (template.Name, instance == null);
        Taken?.Invoke(instance == null);
        if (instance != null)
        {
            _reused++;
            Copy(template.Transform, instance.Transform);
        }
        else
        {
            instance = Clone(template, _store);
            if (IsDisabled) _createdNonPoolable++;
            else _createdPoolable++;
        }
        if (!IsDisabled) _templates[instance] = template;
        instance.Get<PoolableEffect>()?.Restart();
        var effects = instance.Get<NamedEffects>();
        effects?.Reset();
        instance.Transform.SetParent(Transform, false);
        // Place and rotation are set while the copy is still switched off.
        instance.SetActive(false);
        if (position is { } place) instance.Transform.Position = place;
        if (rotation is { } turn) instance.Transform.Rotation = turn;
        instance.SetActive(true);
        effects?.AutoPlay();
        return instance;
    }

    private void ReleaseObject(SceneObject instance)
    {
        // An object may be returned before its delay is over. The delay has to end with it, or it would take the object from its next user.
        for (var i = _releasing.Count - 1; i >= 0; i--)
        {
            if (_releasing[i].Instance == instance) _releasing.RemoveAt(i);
        }
        if (instance.Transform.Parent == _store) return;
        ReleaseChildEffects(instance);
        if (!_templates.Remove(instance, out var template) || !_idle.TryGetValue(template, out var idle))
        {
            Destroy(instance);
            return;
        }
        _returned++;
        instance.SetActive(false);
        instance.Transform.SetParent(_store, false);
        idle.Push(instance);
    }

    private Stack<SceneObject> IdleOf(SceneObject template)
    {
        if (!_idle.TryGetValue(template, out var idle)) _idle.Add(template, idle = []);
        return idle;
    }

    private static void Copy(Transform from, Transform to)
    {
        (to.LocalPosition, to.LocalScale, to.LocalRotation) = (from.LocalPosition, from.LocalScale, from.LocalRotation);
        for (var i = 0; i < int.Min(int.Min(from.ChildCount, to.ChildCount), LongestTree); i++) Copy(from.Child(i), to.Child(i));
    }
}

/// <summary>The base of effects that return to the pool by themselves. As nothing else waits for them, the object that they hang on may return them earlier.</summary>
public abstract class ReturningEffect : Behaviour
{
    protected override void OnDestroyed()
    {
        if (!Globals.ApplicationQuit) EffectPool.ReportDestroyed(SceneObject);
    }
}

/// <summary>Returns its effect to the pool after a time, or at the end of its particles or its projectile.</summary>
public sealed class PoolableEffect : ReturningEffect
{
    /// <summary>The time until the effect is returned; 0 for no limit.</summary>
    public float poolAfterSeconds;
    public bool poolAfterParticles, poolAfterProjectileFinished;
    public AFlight? projectile;
    public int minimumPrewarmed;
    private ParticleSystem[] _particles = [];
    private bool _played, _pooled;
    private float _timer;

    internal void Restart() => (_played, _pooled, _timer) = (false, false, 0);

    public void ReturnToPool()
    {
        if (_pooled) return;
        _pooled = true;
        EffectPool.Release(SceneObject);
    }

    protected override void OnStarted()
    {
        if (poolAfterParticles) _particles = GetInChildren<ParticleSystem>();
        if (poolAfterProjectileFinished) projectile?.RegisterOnEveryProjectileFinishedCallback(ReturnToPool);
    }

    protected override void OnLateFrame()
    {
        if (_pooled) return;
        if (poolAfterParticles)
        {
            _played |= Array.TrueForAll(_particles, particles => particles is { Playing: true } && particles != null);
            if (_played && !Array.Exists(_particles, particles => particles != null && particles.Alive(children: true)))
            {
                ReturnToPool();
                return;
            }
        }
        if (poolAfterSeconds > 0 && (_timer += Clock.Delta) > poolAfterSeconds) ReturnToPool();
    }
}

/// <summary>The base of projectiles, which report each arrival.</summary>
public abstract class AFlight : Behaviour
{
    private Action? _onEveryProjectileFinished;

    public void RegisterOnEveryProjectileFinishedCallback(Action callback) => _onEveryProjectileFinished += callback;
    public void OnProjectileFinished() => _onEveryProjectileFinished?.Invoke();
}
