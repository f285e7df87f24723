using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Art;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The settings for the launch of a projectile.</summary>
public sealed class ProjectileInfo
{
    public UnitViewPivotPoint StartingPivot = UnitViewPivotPoint.WeaponTip;
    public UnitViewPivotPoint TargetPivot = UnitViewPivotPoint.Chest;

    /// <summary>Whether the effect at the impact is turned in the direction of the flight.</summary>
    public bool AlignHitToProjectileDirection;
    public float ObjectToInstantiateOnImpactScale = 1;

    /// <summary>The box around the target in which the projectile hits a random point.</summary>
    public Box Spread;

    /// <summary>The seconds before the launch.</summary>
    public float Delay;
    public Quaternion? OverrideInitialRotation;
}

/// <summary>The base class for the visuals of abilities and effects. It provides the services of the battle, projectiles, and the events of a unit's clips.</summary>
public abstract class AbilityVisualsActions : Behaviour
{
    private const string DisposedProjectile = ".Shutdown: cleaned up projectile";

    public IKalnGameViews Views { get; protected set; } = null!;
    public IVisualBattleQuery Query { get; protected set; } = null!;
    public Effects Effects { get; protected set; } = null!;
    public AbilityVisualsUtils Utils { get; protected set; } = null!;
    protected IQueueableStepHandlerFactory StepHandlerFactory = null!;
    protected IQueueableGroupHandlerFactory GroupHandlerFactory = null!;

    /// <summary>The number of additional routines that are running. The visual ends only after all of them.</summary>
    protected int _amountOfSeparateTasksRunning;

    /// <summary>The point to which the last projectile flies.</summary>
    public Vector3 LastProjectileTargetPosition { get; internal set; }

    /// <summary>Called once, at the next impact of a projectile.</summary>
    public Action? OnProjectileHit;

    /// <summary>The unit with which the visual acts if no other unit is given.</summary>
    public AUnitView? DefaultUnit { get; protected set; }

    // Shared by the modules of the toolkit
    internal readonly List<Routine> Coroutines = [];
    internal List<GroupMessage> TargetsHit = [];
    internal List<int> TargetsHitByIndex = [];
    internal List<EngineObject> ObjectsToDispose = [];
    internal Tween? AnimationSpeedTween;
    internal float CurrentWaitTime;
    private readonly List<AProjectile> _currentProjectiles = [];
    private readonly List<StoppableCoroutine> _stoppableCoroutines = [];

    /// <summary>A description of what the visual is doing. It is never set.</summary>
    public string Status { get; protected set; } = null!;

    /// <summary>Does nothing. Callers pass a function instead of a text, so that no text is created that nobody reads.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "What the ability does is known by then.")]
    public void SetStatus(Func<string> status) { }

    /// <summary>Sets the art that is made only once: the template gets it, and its copies keep it.</summary>
    /// <param name="element">The element whose colours it has.</param>
    internal virtual void SetArt(Element element) { }

    /// <summary>Lets subclasses react to an event of the caster's clip.</summary>
    protected virtual void OnCasterAnimationEventInternal(string eventName) { }

    /// <summary>Ends the visual without calling back.</summary>
    public virtual void Stop() { }

    /// <summary>Runs a routine of the visual. <paramref name="onFinished"/> is called however the routine ends.</summary>
    protected void StartMainStoppableCoroutine(IEnumerator routine, Action? onFinished = null)
    {
        StoppableCoroutine steps = new(routine, Views.HandleException, onFinished);
        _stoppableCoroutines.Add(steps);
        if (SceneObject.ActiveInHierarchy) Run(steps);
        else steps.Stop();
    }

    protected void StopMainStoppableCoroutine()
    {
        var all = _stoppableCoroutines.ToArray();
        _stoppableCoroutines.Clear();
        foreach (var routine in all) routine.Stop();
    }

    /// <summary>Called at the end of the battle. Returns the projectiles to the pool and destroys the objects that the visual has created.</summary>
    public virtual void Dispose()
    {
        for (var i = _currentProjectiles.Count - 1; i >= 0; i--)
        {
            var projectile = _currentProjectiles[i];
            _currentProjectiles.RemoveAt(i);
            if (projectile == null) continue;
            KalnViewLogger.Log(GetType().FullName + DisposedProjectile, LogTopic.BattleVisuals, LogLevel.Info);
            projectile.StopAll();
            EffectPool.Release(projectile.SceneObject);
        }
        foreach (var created in ObjectsToDispose) Destroy(created);
    }

    protected void Init(
        IKalnGameViews views, IVisualBattleQuery query, Effects effects, IQueueableStepHandlerFactory stepHandlerFactory,
        IQueueableGroupHandlerFactory groupHandlerFactory, IStateMachineActions stateMachineActions)
    {
        (Views, Query, Effects) = (views, query, effects);
        (StepHandlerFactory, GroupHandlerFactory) = (stepHandlerFactory, groupHandlerFactory);
        Utils = new(views, query, effects, stepHandlerFactory, groupHandlerFactory, stateMachineActions);
        Utils.SetContext(this, this as AbilityVisualsBase, this as ATriggeredEffectVisualsBase);
        (TargetsHitByIndex, TargetsHit, ObjectsToDispose) = ([], [], []);
    }

    // Projectiles

    /// <returns>The point to which the projectile flies; the zero vector if there is no projectile.</returns>
    public Vector3 SpawnProjectile(
        ProjectileAnimationEventConfig projectileConfig, Vector3 startPosition, Vector3 endPosition, ProjectileInfo projectileInfo, Action<Vector3>? onHit,
        Action? onFinish)
    {
        if (projectileConfig == null) return Fail(".SpawnProjectile: can not find projectile config", onFinish);
        var rotation = projectileInfo.OverrideInitialRotation ?? Turn.Towards(endPosition - startPosition);
        if (GetProjectile((projectileConfig.ProjectilePrefab as Projectile)!, startPosition, rotation) is not { } projectile)
            return Fail(".SpawnProjectile: can not find projectile", onFinish);
        projectile.SetTarget(endPosition, projectileInfo.Spread);
        if (projectileInfo.OverrideInitialRotation == null) projectile.Transform.LookAt(projectile.Target);
        if (projectileInfo.Delay > 0) Run(LaunchLater());
        else Launch();
        return projectile.Target;

        IEnumerator LaunchLater()
        {
            projectile.SceneObject.SetActive(false);
            yield return BattleTime.WaitForSeconds(projectileInfo.Delay);
            // The battle may have ended during the delay, and then the projectile is in the pool again.
            if (projectile == null || !_currentProjectiles.Contains(projectile)) yield break;
            projectile.SceneObject.SetActive(true);
            Launch();
        }

        void Launch()
        {
            Utils.Effects.Sound.PlaySfx(projectileConfig.SoundToPlayOnStart);
            if (projectileConfig.ObjectToInstantiateOnStart is { } flash)
                Utils.Effects.Instantiate.CreateObject(flash, startPosition, Quaternion.Identity, false).Transform.LookAt(projectile.Target);
            LastProjectileTargetPosition = projectile.Target;
            projectile.StartFlying(_ => OnImpact(), () =>
            {
                if (this != null) onFinish?.Invoke();
            });
        }

        void OnImpact()
        {
            if (projectile == null || projectileConfig == null || this == null || Utils == null) return;
            if (projectileConfig.ObjectToInstantiateOnImpact is { } impact)
            {
                var direction = (endPosition - startPosition).NormalizedOrZero() with { Y = 0 };
                Utils.Effects.Instantiate.CreateObject(
                    impact, endPosition, projectileInfo.AlignHitToProjectileDirection ? Turn.Towards(direction) : Quaternion.Identity, true,
                    projectileInfo.ObjectToInstantiateOnImpactScale);
                Utils.Effects.Sound.PlaySfx(projectileConfig.SoundToPlayOnImpact);
            }
            var callback = OnProjectileHit;
            OnProjectileHit = null;
            callback?.Invoke();
            onHit?.Invoke(LastProjectileTargetPosition);
        }
    }

    public T GetProjectile<T>(T projectileTemplate, Vector3 position, Quaternion rotation) where T : AProjectile
    {
        if (projectileTemplate == null || EffectPool.Get(projectileTemplate.SceneObject, position, rotation).Get<T>() is not { } projectile) return null!;
        _currentProjectiles.Add(projectile);
        projectile.OnReturned = ReturnProjectile;
        return projectile;
    }

    /// <returns>Null if projectiles of this template can have only one target.</returns>
    public MultiTargetProjectile? GetMultiTargetProjectile(AProjectile? projectileTemplate, Vector3 position) =>
        projectileTemplate?.Get<MultiTargetProjectile>() is { } template ? GetProjectile(template, position, Quaternion.Identity) : null;

    public void ReturnProjectile(AProjectile projectile) => _currentProjectiles.Remove(projectile);

    /// <summary>Lets one projectile fly from target to target. The routine ends when the projectile has started, not when it arrives.</summary>
    public IEnumerator SpawnMultiTargetProjectile(
        List<GroupMessage> targets, ProjectileAnimationEventConfig projectileConfig, Vector3 startingPosition, bool showDamageFlyoutOnHit, float heightOffset = 0,
        Action<MultiTargetProjectile>? onFinished = null, Action? onHit = null)
    {
        if (targets is not { Count: > 0 })
        {
            onFinished?.Invoke(null!);
            yield break;
        }
        List<(GroupMessage Target, UnitView Unit)> stops = [];
        foreach (var target in targets)
        {
            yield return Utils.Flow.Execute.ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities(target);
            if (Utils.Board.Units.Get(target) is { } unit) stops.Add((target, unit));
        }
        SpawnMultiTargetProjectileFollowingSpline(
            stops.ConvertAll(stop => stop.Unit.Position + new Vector3(0, heightOffset, 0)), projectileConfig, startingPosition, 1, (_, index) =>
            {
                var (target, unit) = stops[index];
                Utils.Flow.Execute.HitTarget(target);
                if (projectileConfig.ObjectToInstantiateOnImpact is { } impact)
                    Utils.Effects.Instantiate.CreateHitEffectForUnit(impact, CreateObjectPosition.TargetChest, unit);
                if (showDamageFlyoutOnHit) unit.DequeueFlyouts();
                onHit?.Invoke();
            }, onFinished);
    }

    public MultiTargetProjectile? SpawnMultiTargetProjectileFollowingSpline(
        List<UnitView> targets, ProjectileAnimationEventConfig projectileConfig, Vector3 startingPosition, UnitViewPivotPoint pivotPoint, float heightOffset = 0,
        int loops = 1, Action<Vector3>? onHit = null, Action<MultiTargetProjectile>? onFinished = null)
    {
        var units = targets.FindAll(unit => !unit.IsNullOrDisposed());
        return SpawnMultiTargetProjectileFollowingSpline(
            units.ConvertAll(unit => unit.GetPivotPoint(pivotPoint).Position + new Vector3(0, heightOffset, 0)), projectileConfig, startingPosition, loops,
            (point, index) =>
            {
                onHit?.Invoke(point);
                if (projectileConfig.ObjectToInstantiateOnImpact is { } impact)
                    Utils.Effects.Instantiate.CreateHitEffectForUnit(impact, CreateObjectPosition.TargetChest, units[index]);
            }, onFinished);
    }

    /// <param name="onHit">Gets the point that was hit and its index in the list.</param>
    public MultiTargetProjectile? SpawnMultiTargetProjectileFollowingSpline(
        List<Vector3> positions, ProjectileAnimationEventConfig projectileConfig, Vector3 startingPosition, int loops = 1, Action<Vector3, int>? onHit = null,
        Action<MultiTargetProjectile>? onFinished = null)
    {
        if (positions.Count == 0 || projectileConfig == null || GetMultiTargetProjectile(projectileConfig.ProjectilePrefab, startingPosition) is not { } projectile)
        {
            onFinished?.Invoke(null!);
            return null;
        }
        projectile.overallTime = projectileConfig.ProjectilePrefab.Get<MultiTargetProjectile>()!.overallTime * loops; // the pooled copy may still have the duration of an earlier flight
        projectile.SetTargets(positions, returnToStartPosition: false);
        Utils.Effects.Sound.PlaySfx(projectileConfig.SoundToPlayOnStart);
        var index = 0;
        projectile.StartFlying(point => onHit?.Invoke(point, index++), () =>
        {
            ReturnProjectile(projectile);
            onFinished?.Invoke(projectile);
            EffectPool.Release(projectile.SceneObject);
        });
        return projectile;
    }

    // Events of the clips

    public void SubscribeToAnimationEvents(ABaseUnitView unit, string unitId)
    {
        if (unit?.PooledView?.EventReceiver is not { } receiver) return;
        receiver.SetUnit(unit, unitId);
        receiver.OnGenericEventFired -= OnGenericAnimationEvent;
        receiver.OnGenericEventFired += OnGenericAnimationEvent;
    }

    public void UnsubscribeToAnimationEvents(ABaseUnitView? unit)
    {
        if (unit == null) return;
        if (unit.PooledView?.EventReceiver is { } receiver) receiver.OnGenericEventFired -= OnGenericAnimationEvent;
        unit.CachedAnimationEvents.Clear();
    }

    /// <summary>Waits for the longest time that a clip may take. Parts of a unit such as its shadow send no event for a hit.</summary>
    public IEnumerator WaitForHitNextTargetOfSubObject(UnitViewAnimationEventReceiver _)
    {
        var waited = 0f;
        for (; waited < AbilityVisualsUtils.FlowWait.ANIMATION_TIMEOUT; waited += BattleTime.DeltaTime) yield return null;
        Log.Write(LogKind.Warning, $"Animation for hit next target timed out after {waited}");
    }

    private void OnGenericAnimationEvent(ABaseUnitView unit, string eventName)
    {
        if (unit == null) return;
        unit.CachedAnimationEvents.Add(eventName);
        if (!DefaultUnit!.IsNullOrDisposed() && DefaultUnit!.EntityId == unit.EntityId) OnCasterAnimationEvent(eventName);
    }

    /// <summary>Plays the sound with the name of the event.</summary>
    public void OnCasterAnimationEvent(string eventName) => Utils.Effects.Sound.PlaySoundEvent(eventName);

    private Vector3 Fail(string fault, Action? onFinish)
    {
        KalnViewLogger.Log(GetType().FullName + fault, LogTopic.BattleVisuals, LogLevel.Error);
        onFinish?.Invoke();
        return default;
    }
}

internal static class VectorExtensions
{
    /// <summary>Returns the zero vector if the vector is too short to have a direction.</summary>
    public static Vector3 NormalizedOrZero(this Vector3 vector) => vector.Length() > 1e-5f ? Vector3.Normalize(vector) : default;

    /// <summary>The angle from one direction to another about the vertical axis, in degrees. It is positive to the right, and 0 if one of the vectors has no direction.</summary>
    public static float AngleTo(this Vector3 first, Vector3 second)
    {
        var (a, b) = ((first with { Y = 0 }).NormalizedOrZero(), (second with { Y = 0 }).NormalizedOrZero());
        if (a == default || b == default) return 0;
        var angle = MathF.Acos(float.Clamp(Vector3.Dot(a, b), -1, 1)) * 180 / MathF.PI;
        return Vector3.Cross(a, b).Y < 0 ? -angle : angle;
    }
}
