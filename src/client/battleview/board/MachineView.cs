/*
 * Shows the machines of war and the platforms they stand on, together with scene behaviours for
 * boss platforms, shields and wings. MachineView learns of damage from the tags of a battle step,
 * and the flags it sets are not cleared again. MachinePlatformView wraps a model that is already
 * placed and owns the spawn point put on it. The behaviours work on their own: ShieldView runs
 * from its rise through hits to its removal, and UnitWingsView hands the screen positions of
 * nearby units to a material.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The view of a machine of war.</summary>
public class MachineView(
    KalnUnitViewPool unitViewPool, IUnitModel? unitModel, Camera gameCamera, GameViewSetup gameViewSetup, SoundPlayer soundPlayer, Effects effects,
    float outlineMultiplier, IStateMachineActions actions, IConfirmationCheckmark confirmationCheckmark, IWidgetPool widgetPool, IKalnGameViews views,
    IMatchView matchView, bool isBoss, EntityId parentId, MachineOfWarPosition machineOfWarPosition, bool isPvpEnemyUnit)
    : AUnitView(
        unitViewPool, unitModel, gameCamera, gameViewSetup, soundPlayer, effects, outlineMultiplier, actions, confirmationCheckmark, widgetPool, views,
        matchView, isBoss, parentId, isPvpEnemyUnit)
{
    private protected readonly MachineOfWarPosition _machineOfWarPosition = machineOfWarPosition;

    private bool _isDestroyed;

    /// <summary>Whether the machine has been harmed in this battle.</summary>
    public bool IsDamaged { get; private set; }

    protected override bool HasHealthBar => false;
    public override bool IsDead() => _isDestroyed;
    /// <summary>
    /// Downed and dead share one flag, so a machine has no state between working and destroyed.
    /// </summary>
    public override bool IsDowned() => _isDestroyed;

    protected override void GetHitInternal(StepMessage step, bool queueUpdate, bool isLastHitFromThisAttack, Vector3? attackerPosition)
    {
        if (_isDisposed) return;
        // A missing tag counts as 0. Because of the |= a later hit without the tag does not undo
        // the damage, and the same holds for the destruction below.
        IsDamaged |= step.Tags.GetValueOrDefault(TagKey.Attack_WasMachineDamaged) == 1;
        _isDestroyed |= step.Tags.GetValueOrDefault(TagKey.Attack_WasMachineDestroyed) == 1;
        // The flags are set before this, so callbacks already see the new state. They run over a
        // copy of the list, so that one may add or remove callbacks meanwhile.
        foreach (var callback in _onHit.ToArray()) callback(this, attackerPosition);
        PlayHitOrDeath(
            hpOrArmorIsRemoved: true, shieldIsRemoved: false, wasOverkill: false, wasMemberKilled: false, isLastHitFromThisAttack, numMembersKilled: 0);
    }

    protected override void RefreshLocalPosition()
    {
        // The offset is given in the container's space and depends on the machine's position.
        // Units without this setting keep the position they have.
        if (_unitType.UseMachineOfWarLocalOffset) ObjectTransform.Position = ContainerTransform.ToWorld(_unitType.GetMachineOfWarLocalOffset(_machineOfWarPosition));
    }
}

public sealed class MachinePlatformViewDefinition : Behaviour
{
    public SceneObject Collider = null!;
}

/// <summary>The place where a side's machine of war stands.</summary>
public sealed class MachinePlatformView(MachinePlatformViewDefinition model, MachineOfWarPosition position, TeamWithPlayerIndex team, bool canShowSpawnPoint) : IDisposable
{
    private readonly MachinePlatformViewDefinition _model = model;
    private SceneObject? _spawnPoint;

    public EntityId Id { get; private set; }
    public SceneObject Collider => _model.Collider;
    public MachineOfWarPosition MachineOfWarPosition { get; } = position;
    public TeamWithPlayerIndex Team { get; } = team;
    public bool CanShowSpawnPoint { get; } = canShowSpawnPoint;

    public void Setup(EntityId id) => Id = id;
    public void SetVisible(bool isVisible) => _model.SceneObject.SetActive(isVisible);
    public Vector3 GetPosition() => _model.Transform.Position;
    public Quaternion GetRotation() => _model.Transform.Rotation;

    /// <summary>
    /// Takes over the spawn point: the previous one is destroyed, and the new one is later
    /// destroyed by RemoveSpawnPoint or together with the model.
    /// </summary>
    public void ShowSpawnPoint(SceneObject spawnPoint)
    {
        RemoveSpawnPoint();
        _spawnPoint = spawnPoint;
        spawnPoint.Transform.SetParent(_model.Transform, false);
        spawnPoint.Transform.LocalPosition = default;
    }

    public void RemoveSpawnPoint()
    {
        if (_spawnPoint != null) EngineObject.Destroy(_spawnPoint);
        // Clearing the field lets the method be called again without a spawn point.
        _spawnPoint = null;
    }

    /// <summary>
    /// Removes the model at once and does not wait for the end of the frame.
    /// </summary>
    public void Dispose() => EngineObject.DestroyNow(_model.SceneObject);
}

/// <summary>Shows which way a boss will face.</summary>
public sealed class BossPlatformViewDefinition : Behaviour
{
    public SceneObject[] MarkerPerDirection = [];

    public void ShowDirection(int direction)
    {
        // One marker at most stays on. A direction outside the array, such as -1, turns them all
        // off.
        for (var i = 0; i < MarkerPerDirection.Length; i++) MarkerPerDirection[i].SetActive(i == direction);
    }
}

/// <summary>A shield around a unit.</summary>
public sealed class ShieldView : Behaviour
{
    private const float SecondsToVanish = 3, SecondsToRise = 0.25f, SecondsToShake = 0.2f, SecondsToBurst = 0.2f;

    public Animator Animator = null!;

    /// <summary>The flag in the unit's animator that is set while the shield is up; may be empty.</summary>
    public string ShieldIdleBlendParameterName = "";
    public TimelinePlayer EnableTimeLine = null!, DeathTimeLine = null!;
    public SoundEvent hitSound = null!, dieSound = null!;
    private bool _dying;
    /// <summary>
    /// The time since the last hit starts at the full shaking time, so a new shield does not swell
    /// before it is hit.
    /// </summary>
    private float _age, _sinceHit = SecondsToShake, _sinceDeath;
    private Vector3? _size;

    public void PlayStart() => Play(EnableTimeLine);

    public void PlayHit()
    {
        // A dying shield ignores hits, so they cannot disturb its end.
        if (_dying) return;
        _sinceHit = 0;
        if (hitSound != null) SoundPlayer.Instance?.PlaySfx(hitSound);
        Animator?.Trigger("Hit");
    }

    public void PlayDeath()
    {
        if (_dying) return;
        _dying = true;
        Play(DeathTimeLine);
        Animator?.Trigger("Death");
        if (dieSound != null) SoundPlayer.Instance?.PlaySfx(dieSound);
        // This delayed removal happens even if no animation ever reports its end. OnFrame may
        // remove the shield sooner.
        EngineObject.Destroy(SceneObject, SecondsToVanish);
    }

    public void Dispose() => EngineObject.Destroy(SceneObject);

    protected override void OnFrame()
    {
        if (Animator == null) Move();
        if (!_dying || Animator == null || DeathTimeLine is { Playing: true }) return;
        // A normalized time of 1 means the state has played through once. The hash is compared
        // too, because another state may also have run that long.
        if (Animator.Current is { NormalizedTime: >= 1 } state && state.Hash == Engine.Animator.Hash("Death")) Dispose();
    }

    /// <summary>A shield without clips of its own grows as it rises, swells when it is hit, and bursts at its end.</summary>
    private void Move()
    {
        // The scale is remembered in the first frame and later sizes are computed from it, so the
        // factors do not pile up from frame to frame.
        var size = _size ??= Transform.LocalScale;
        (_age, _sinceHit) = (_age + Clock.Delta, _sinceHit + Clock.Delta);
        if (_dying && (_sinceDeath += Clock.Delta) >= SecondsToBurst)
        {
            // Only hides the burst shield; the removal scheduled by PlayDeath follows later.
            SceneObject.SetActive(false);
            return;
        }
        // Three factors are multiplied: rise, hit and burst. After 0.125 seconds the rise gives
        // 0.5, and 0.1 seconds after a hit the swelling gives 1.09, so together 0.545. Halfway
        // through the burst the last factor is 1.3.
        var factor = MathF.Min(1, _age / SecondsToRise) * (1 + 0.18f * MathF.Max(0, 1 - _sinceHit / SecondsToShake)) * (1 + 0.6f * _sinceDeath / SecondsToBurst);
        Transform.LocalScale = size * MathF.Max(0.001f, factor);
    }

    private static void Play(TimelinePlayer timeline)
    {
        if (timeline == null) return;
        // Rewinding makes the timeline start from its beginning even if it has been played before.
        timeline.Time = 0;
        timeline.SceneObject.SetActive(true);
        timeline.Play();
    }
}

/// <summary>Makes the wings of a unit transparent where other units stand behind them.</summary>
public sealed class UnitWingsView : Behaviour
{
    private const int MaxUnits = 8;
    /// <summary>
    /// The shader's names count from 1, so index 0 belongs to _UnitPosition_1 and index 7 to
    /// _UnitPosition_8.
    /// </summary>
    private static readonly int[] _positionIds = [.. Enumerable.Range(1, MaxUnits).Select(number => Shader.Id($"_UnitPosition_{number}"))];

    public SkinnedMeshRenderer WingsRenderer = null!;
    public Transform LeftWingCenter = null!, RightWingCenter = null!;
    private readonly List<(float Distance, Vector3 Chest)> _nearest = [];

    /// <summary>Has to be called once a frame.</summary>
    public void UpdateMaterial(IKalnGameViews views, AUnitView view, Camera camera)
    {
        if (WingsRenderer?.Material is not { } material) return;
        _nearest.Clear();
        foreach (var other in views.GetAllUnitViews())
        {
            if (other == view) continue;
            var at = other.Transform.Position;
            // The closer of the two wings counts, so a unit beside either one ranks as near.
            var distance = MathF.Min(Vector3.Distance(LeftWingCenter.Position, at), Vector3.Distance(RightWingCenter.Position, at));
            // The distance uses the unit's own position, but the shader gets the chest, or that
            // same position if the unit has no chest point.
            _nearest.Add((distance, other.GetPivotPoint(UnitViewPivotPoint.Chest)?.Position ?? at));
        }
        // Sorting puts the nearest units first, so with more than eight the farthest are dropped.
        _nearest.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        for (var i = 0; i < MaxUnits; i++)
        {
            // Slots without a unit are overwritten with -1 in each call, otherwise a unit that has
            // gone would keep its transparent spot.
            var place = new Vector4(-1);
            if (i < _nearest.Count && camera.WorldToViewport(_nearest[i].Chest) is var seen) place = new(seen.X, seen.Y, 0, 0);
            material.Set(_positionIds[i], place);
        }
    }
}
