/*
 * Follows one unit through its activities, from spawning to death, and lets other code wait for
 * the end of each. SetState is the centre: it stores the state, switches animator parameters and
 * runs the callbacks that the Register methods have collected. FixedUpdate leads there too,
 * because it compares the animator's current state with lists of hashes and moves the unit on once
 * the animator has caught up. Create supplies the model, Init the entity and its side, and
 * InitEntityData the values from its components. Dispose ends the view and gives its model back to
 * the pool for destruction.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The numbers don't follow the course of a unit's life: Reviving is 11 and Dead is 8, so compare
/// for equality and not by size. A state whose name begins with "Starting" lasts until the animator
/// plays a matching animation.
/// </summary>
public enum UnitState
{
    Spawning = 0,
    Idle = 1,
    StartingMove = 2,
    Moving = 3,
    FinishingMove = 4,
    StartingAttack = 5,
    Attacking = 6,
    Dying = 7,
    Dead = 8,
    StartingHit = 9,
    Hit = 10,
    Reviving = 11,
}

/// <summary>The view of a unit or machine on the board. It calculates nothing, but shows the steps of the stream and what the visuals of abilities tell it.</summary>
public abstract partial class AUnitView : ABaseUnitView, IUnitView, IViewEntity, IVisualUnitData
{
    private const string AssetBundleGroup = "battle";

    // Set once, and owned by other objects
    private protected KalnUnitType _unitType = null!;
    private protected readonly KalnUnitViewPool _unitViewPool;
    private protected readonly GameViewSetup _gameViewSetup;
    private protected readonly Camera _gameCamera;
    private protected readonly Effects _effects;
    private protected readonly IKalnGameViews _views;
    private protected readonly IStateMachineActions _actions;
    private protected readonly IWidgetPool _widgetPool;
    private protected readonly IMatchView _matchView;
    private protected readonly IConfirmationCheckmark _confirmationCheckmark;
    private protected readonly SoundPlayer _soundPlayer;
    /// <summary>
    /// Kept from the constructor on, because the model to which it applies arrives later, with
    /// Create.
    /// </summary>
    private protected readonly float _outlineMultiplier;
    private protected IVisualBattleQuery _visualBattleQuery = null!;
    private protected IVisualUnitQuery _visualUnitQuery = null!;
    private protected IUnitModel? _unitModel;

    private protected bool _isDisposed, _finalFadeAlreadyHappened;

    // The animator's states for each activity
    private static readonly int[] _idleAnimationHashes = Hashes(UnitAnimationConstants.IdleAnimationStates), _moveAnimationHashes = Hashes(UnitAnimationConstants.MoveAnimationStates),
        _attackAnimationHashes = Hashes(UnitAnimationConstants.AttackAnimationStates), _deathAnimationHashes = Hashes(UnitAnimationConstants.DeathAnimationStates),
        _hitAnimationHashes = Hashes(UnitAnimationConstants.HitAnimationStates), _removedAnimationHashes = Hashes(UnitAnimationConstants.RemovedAnimationStates),
        _revivingAnimationHashes = Hashes(UnitAnimationConstants.RevivingAnimationStates);

    // Each list is emptied before its callbacks run
    private protected List<Action> _onFinishedMovement = [];
    private protected List<Action<AUnitView>> _onFinishedSpawning = [], _onFinishedDying = [], _onFinishedAttacking = [], _onStartedIdle = [];
    /// <summary>
    /// These listeners may be called for many hits. DeregisterOnHit removes a single one, and
    /// Dispose removes all that are left.
    /// </summary>
    private protected List<Action<AUnitView, Vector3?>> _onHit = [];
    public Action<Vector3?, UnitView>? OnBlockAnimationPlay;

    protected AUnitView(
        KalnUnitViewPool unitViewPool, IUnitModel? unitModel, Camera gameCamera, GameViewSetup gameViewSetup, SoundPlayer soundPlayer, Effects effects,
        float outlineMultiplier, IStateMachineActions actions, IConfirmationCheckmark confirmationCheckmark, IWidgetPool widgetPool, IKalnGameViews views,
        IMatchView matchView, bool isBoss, EntityId parentId, bool isPvpEnemyUnit)
    {
        (_unitViewPool, _unitModel, _gameCamera, _gameViewSetup, _soundPlayer, _effects, _outlineMultiplier) =
            (unitViewPool, unitModel, gameCamera, gameViewSetup, soundPlayer, effects, outlineMultiplier);
        (_actions, _confirmationCheckmark, _widgetPool, _views, _matchView) = (actions, confirmationCheckmark, widgetPool, views, matchView);
        IsBoss = isBoss;
        HideHealthInUnitBar = isBoss && views.HideBossHealthInUnitBar;
        ParentId = parentId;
        IsPvpEnemyUnit = isPvpEnemyUnit;
        // State begins with the value 0, which is Spawning already. Old and new state are
        // therefore equal, and no state counts as left.
        InitState();
        InitEffects();
    }

    public string ShortNameLocalizationKey { get; private set; } = null!;
    public Sprite? Sprite { get; private set; }
    public UnitClass Class { get; private set; }

    /// <summary>Whether the unit is on the side of the player on this device.</summary>
    public bool IsFriend { get; private set; }
    public PlayerId PlayerId { get; private set; }
    public EntityId PlayerEntityId { get; private set; }
    public bool IsPvpEnemyUnit { get; }
    public bool IsBoss { get; private set; }

    /// <summary>Whether the unit is shown as a boss. This includes leaders in campaigns, which have no special rules.</summary>
    public bool IsShownAsBoss => IsBoss || Art.UnitArt.Look(UnitId).IsBoss;

    /// <summary>Whether the unit carries the flag of the enemies.</summary>
    public bool IsLeader { get; internal set; }
    public bool HideHealthInUnitBar { get; }
    /// <summary>
    /// Empty until InitEntityData has run, and also for an entity without a weapons component.
    /// </summary>
    public IReadOnlyList<WeaponProfile> Weapons { get; private set; } = [];
    public IQMSet<UnitTrait> Traits { get; private set; } = new QMHashSet<UnitTrait>();
    /// <summary>
    /// Can be null in spite of its type, because the constructor and UpdateModel both accept null.
    /// </summary>
    public IUnitModel UnitModel => _unitModel!;
    /// <summary>
    /// Change it through SetState, since a plain assignment would leave the waiting callbacks, the
    /// animator and the touch object behind.
    /// </summary>
    public UnitState State { get; private set; }
    public bool IsDisposed => _isDisposed;

    /// <summary>Connects the view to its model.</summary>
    public void Create(KalnUnitType unitType, string unitId, KalnPooledUnitView pooledUnitView, PlayerId playerId, TeamId teamIndex)
    {
        (_unitType, PlayerId) = (unitType, playerId);
        Init(pooledUnitView);
        pooledUnitView.SelectionVisualization.SetPlayerIndex(teamIndex.ToOldPlayerIndex(), Art.UnitArt.Look(unitId).Floats);
        pooledUnitView.ChangeOutline(_outlineMultiplier);
        Sprite = KalnAssets.LoadAsset<Sprite>(unitType.Sprite, AssetBundleGroup);
        // The level is cut from the ID first, so units that differ only in their level share one
        // name.
        ShortNameLocalizationKey = KalnLocalization.Units.UnitShortNameTerm(UnitNamingConventions.GetUnitIdWithoutLevel(unitId));
    }

    /// <summary>Connects the view to its entity in the battle.</summary>
    public void Init(
        PlayerId playerId, bool isFriend, EntityId playerEntityId, EntityId entityId, string unitId, IVisualBattleQuery visualBattleQuery,
        IVisualUnitQuery visualUnitQuery)
    {
        (Id, UnitId, PlayerId, PlayerEntityId, IsFriend) = (entityId, unitId, playerId, playerEntityId, isFriend);
        (_visualBattleQuery, _visualUnitQuery) = (visualBattleQuery, visualUnitQuery);
        _finalFadeAlreadyHappened = false;
        PooledView?.ShowSide(isFriend);
        Abilities = [];
        RefreshLocalPosition();
    }

    /// <summary>Reads the values that no steps change. It is called again when the unit's configuration has changed.</summary>
    public void InitEntityData(IEntity? entity)
    {
        // Without a base component these three keep their earlier values. The values below fall
        // back to defaults instead: no weapons, no traits, one member and physical armour.
        if (entity!.GetBaseUnitComponent() is { } unit) (Class, DamageType, FactionId) = (unit.Class, unit.DamageType, unit.Faction);
        Weapons = entity!.TryGetComponent(out WeaponsComponent? weapons) ? weapons.Weapons : [];
        // Weapons has to be assigned before this, because the visuals get the new list from the
        // property.
        PooledView?.AbilityVisuals?.SetWeapons(Weapons, kicks: entity!.TryGetComponent(out TriggeredAbilityComponent? passive) && passive.HasAbility(TriggeredAbilityType.FlarretsStrike));
        Traits = new QMHashSet<UnitTrait>(entity!.GetBaseUnitComponent()?.Traits ?? []);
        InitUi(entity!.TryGetComponent(out NumberOfMembersComponent? members) ? members.InitialValue : 1);
        ArmorType = entity!.TryGetComponent(out ArmorComponent? armor) ? armor.Type : DamageType.Physical;
    }

    public void UpdateModel(IUnitModel? unitModel) => _unitModel = unitModel;

    public void InitState() => SetState(UnitState.Spawning);
    /// <summary>
    /// Dying may be skipped on the way here, which is why the case for Dead in SetState also
    /// releases those who wait for movement or idling.
    /// </summary>
    public void SetDead() => SetState(UnitState.Dead);
    public bool IsInState(UnitState state) => State == state;
    public static bool IsEnteringState(UnitState possibleNew, UnitState newState) => possibleNew == newState;
    /// <summary>
    /// Setting the same state again is not leaving it: from Attacking to Attacking gives false,
    /// from Attacking to Idle gives true.
    /// </summary>
    public static bool IsLeavingState(UnitState possibleCurrent, UnitState oldState, UnitState newState) =>
        possibleCurrent == oldState && possibleCurrent != newState;
    private bool IsDyingOrDead => State is UnitState.Dying or UnitState.Dead;

    /// <summary>Sets the state. The listeners are also called if the unit has this state already.</summary>
    public void SetState(UnitState state)
    {
        var oldState = State;
        // Changes before any callback runs, so a callback that asks for the state or registers
        // again sees the new one. The old one survives in the local variable, which stays right
        // even if a callback sets another state.
        State = state;
        // Switches touches off from the beginning of dying, while the model itself stays visible
        // for its animation. Any other state, such as Reviving, switches them on again.
        PooledView?.Body.SetActive(!IsDyingOrDead);
        UpdateSceneObjectName();
        switch (state)
        {
            case UnitState.Idle:
                // Runs before the checks for left states at the end of the method. From
                // FinishingMove to Idle, those who wait for idling are called first and those who
                // wait for the movement second.
                CallAndRemoveOnStartedIdle();
                break;
            case UnitState.StartingMove:
                SetAnimatorParameter("Move", true);
                MoveStep(isFirstStep: true);
                break;
            case UnitState.FinishingMove:
                // The unit stays in this state until the animator is idle again, and those who
                // wait for the movement are called when it is left.
                SetAnimatorParameter("Move", false);
                break;
            case UnitState.Dying:
                // A dying unit finishes no movement and doesn't become idle by itself, so whoever
                // waits for that is released now. Listeners for death still wait for Dead.
                CallAndRemoveOnFinishedMovement();
                CallAndRemoveOnStartedIdle();
                break;
            case UnitState.Dead:
                // Listeners for death come first here. The two calls after it find empty lists if
                // Dying has come before and nobody has registered since.
                CallAndRemoveOnFinishedDying();
                CallAndRemoveOnFinishedMovement();
                CallAndRemoveOnStartedIdle();
                break;
        }
        // Happens on Hit and not on StartingHit, so the parameter stays untouched while the
        // animator is still on its way to the hit animation.
        if (IsEnteringState(UnitState.Hit, state)) SetAnimatorParameter("Block", false);
        // A unit that is hit or dies at the beginning of its attack never reaches the state of attacking, so the attack ends here.
        if (IsLeavingState(UnitState.Attacking, oldState, state) || oldState == UnitState.StartingAttack && state is not (UnitState.StartingAttack or UnitState.Attacking))
            CallAndRemove(ref _onFinishedAttacking);
        else if (IsLeavingState(UnitState.FinishingMove, oldState, state)) CallAndRemoveOnFinishedMovement();
        else if (IsLeavingState(UnitState.Spawning, oldState, state)) CallAndRemove(ref _onFinishedSpawning);
    }

    public bool IsInAnimatorState(int[] possibleStateHashes, bool needsToBeFinished) => IsAnimatorInState(PooledView?.animator, possibleStateHashes, needsToBeFinished);

    /// <summary>
    /// Gives false without an animator. CheckAnimationStateUpdate then finds no match and leaves
    /// the state as it is, so such a unit needs SetState from elsewhere.
    /// </summary>
    public static bool IsAnimatorInState(Animator? controller, int[] possibleStateHashes, bool needsToBeFinished)
    {
        if (controller == null) return false;
        var current = controller.Current;
        // A normalized time of 1 means that the animation has been played through once. At 0.5 the
        // state matches only if it doesn't need to be finished.
        return possibleStateHashes.AsSpan().Contains(current.Hash) && (!needsToBeFinished || current.NormalizedTime >= 1);
    }

    // These callbacks come at once if there is nothing to wait for
    public void RegisterOnFinishedMovement(Action callback, bool waitForNextMovement = false)
    {
        // With waitForNextMovement the callback is stored even for a unit that stands still. If
        // the unit is moving already, the callback is stored in either case and comes at the end
        // of the current movement.
        if (!waitForNextMovement && State is not (UnitState.StartingMove or UnitState.Moving or UnitState.FinishingMove)) callback();
        else _onFinishedMovement.Add(callback);
    }

    /// <summary>
    /// Has no effect on a callback whose list is being called at the moment, because that list has
    /// already been replaced by a new one.
    /// </summary>
    public void DeregisterOnFinishedMovement(Action callback) => _onFinishedMovement.Remove(callback);

    public void RegisterOnFinishedAttack(Action<AUnitView> callback, bool waitForNextAttack = false)
    {
        // StartingAttack counts as attacking, so a callback registered before the animation begins
        // still waits for the end of the attack, or for its breaking off.
        if (!waitForNextAttack && State is not (UnitState.StartingAttack or UnitState.Attacking)) callback(this);
        else _onFinishedAttacking.Add(callback);
    }

    /// <summary>
    /// Dying is not enough for an immediate call. The callback then waits until the animation of
    /// death is over or SetDead is called.
    /// </summary>
    public void RegisterOnDeath(Action<AUnitView> callback) => CallOrAdd(callback, State == UnitState.Dead, _onFinishedDying);
    public void DeregisterOnDeath(Action<AUnitView> callback) => _onFinishedDying.Remove(callback);
    /// <summary>
    /// Dying and dead units count as idle here, in line with SetState, which releases the same
    /// listeners in both states. Otherwise a callback registered too late would wait for an idling
    /// that may not come.
    /// </summary>
    public void RegisterOnIdle(Action<AUnitView> callback) => CallOrAdd(callback, State is UnitState.Idle or UnitState.Dying or UnitState.Dead, _onStartedIdle);
    public void RegisterOnFinishSpawning(Action<AUnitView>? callback) => CallOrAdd(callback, State != UnitState.Spawning, _onFinishedSpawning);
    public void DeregisterOnFinishedSpawning(Action<AUnitView> callback) => _onFinishedSpawning.Remove(callback);

    /// <summary>The callback gets the attacker's position, or null without one.</summary>
    public void RegisterOnHit(Action<AUnitView, Vector3?> callback) => _onHit.Add(callback);
    public void DeregisterOnHit(Action<AUnitView, Vector3?> callback) => _onHit.Remove(callback);
    public void CallAndRemoveOnFinishedDying() => CallAndRemove(ref _onFinishedDying);
    public void CallAndRemoveOnStartedIdle() => CallAndRemove(ref _onStartedIdle);

    public void CallAndRemoveOnFinishedMovement()
    {
        if (_onFinishedMovement.Count == 0) return;
        var callbacks = _onFinishedMovement;
        // The new list takes what callbacks register while they run. Added to the old one, it
        // would break the loop with an exception, and it is meant for the next movement anyway.
        _onFinishedMovement = [];
        foreach (var callback in callbacks) callback();
    }

    /// <summary>Marks the unit as changed, because its data may be visible in the info bar.</summary>
    internal void MarkAsChanged() => _hasChanged = true;
    /// <summary>
    /// Collects the changes of a frame, so that ten of them lead to one notification in Update.
    /// </summary>
    private bool _hasChanged;

    /// <summary>Called once a frame.</summary>
    public void Update()
    {
        if (_hasChanged)
        {
            // Cleared before the listeners run, so a change that one of them marks is reported in
            // the next frame and not lost.
            _hasChanged = false;
            NotifyStatChangeListeners();
        }
        TurnGreyWhenDone();
        PassOthers();
        if (PooledView is { } view) view.StandsOut = IsInFocus;
        if (PooledView?.Wings is { } wings) wings.UpdateMaterial(_views, this, _views.GameCamera.MainCamera);
    }

    /// <summary>Called once a fixed step.</summary>
    public void FixedUpdate()
    {
        if (_isDisposed) return;
        UpdateMoveTween();
        CheckAnimationStateUpdate();
    }

    public void Pause(bool paused)
    {
        if (PooledView is not { } view) return;
        // At speed 0 the animations stand still, and with them the states that wait for their
        // progress. Resuming sets the speed to 1, whatever it was before.
        if (view.animator != null) view.animator.Speed = paused ? 0 : 1;
        foreach (var animator in view.otherAnimators) animator.Speed = paused ? 0 : 1;
        view.UnitMembers?.Pause(paused);
    }

    public override void Dispose()
    {
        if (_isDisposed) return;
        // Set first, so that a second call, even one from a step below, returns at once.
        _isDisposed = true;
        _onHit.Clear();
        Tread([]);
        RemoveFromTiles(clearFeetTiles: true);
        PooledView?.AbilityVisuals?.StopAbilityVisuals();
        DisposeShieldView();
        PooledView?.Dispose();
        // Comes last because it destroys the container together with the model, which the steps
        // above may still use. The pool ignores null, so a view without a model can be disposed of
        // too.
        _unitViewPool.Release(PooledView);
    }

    public void DisposeShieldView()
    {
        HoldShield(false);
        _currentShield?.Dispose();
        // Forgetting the shield makes repeated calls harmless, such as one during the battle and
        // another from Dispose.
        _currentShield = null;
    }

    /// <summary>
    /// PlayerId keeps the value from Init. IsHumanControlled asks by the entity ID of the player
    /// and therefore follows the new owner.
    /// </summary>
    public void ChangeOwner(EntityId playerEntityId, bool isFriend)
    {
        (PlayerEntityId, IsFriend) = (playerEntityId, isFriend);
        PooledView?.ShowSide(isFriend);
        Hud.Value?.ChangeOwner(isFriend);
        MarkAsChanged();
    }

    public bool IsHumanControlled() => _views.IsPlayerHumanControlled(PlayerEntityId);
    public bool IsMachineOfWar() => Traits.Contains(UnitTrait.MachineOfWar);
    /// <summary>
    /// A missing model or missing visuals give null, which the comparison with true turns into
    /// false.
    /// </summary>
    public bool HasRunningAbilityVisuals() => !_isDisposed && PooledView?.AbilityVisuals?.HasRunningAbilityVisuals() == true;
    public UnitViewPivotPoints? PivotPoints => PooledView?.PivotPoints;
    public Transform? RootBone => PooledView?.RootBone;
    public UnitMembersReference? UnitMembers => PooledView?.UnitMembers;
    /// <summary>
    /// The result is null for a view without pivot points, although the type doesn't say so.
    /// </summary>
    public Transform GetPivotPoint(UnitViewPivotPoint pivotPoint) => PivotPoints?.GetPivotPoint(pivotPoint, true)!;
    public MeshAlphaAnimation? GetFadeEffect() => PooledView?.GetFadeEffect();
    protected override void UpdateSceneObjectName()
    {
        // The name contains the state, so SetState has to refresh it with each change.
        if (UnitSceneObject is { } model) model.Name = $"{Id} {UnitId} {State}";
    }

    /// <summary>Updates the state from the animator's.</summary>
    private void CheckAnimationStateUpdate()
    {
        // An idle unit leaves this state through SetState alone. Even an animation of death is not
        // noticed before that.
        if (State == UnitState.Idle) return;
        // A revived unit is still in its animation of death until the animator changes.
        if (State != UnitState.Reviving && (IsInAnimatorState(_deathAnimationHashes, true) || IsInAnimatorState(_removedAnimationHashes, false)))
        {
            // Without this check, SetDead would run its switch again in each fixed step for as
            // long as the dead unit is shown.
            if (State != UnitState.Dead) SetDead();
            return;
        }
        switch (State)
        {
            // Moving and Dying have no case of their own here. The animator can't end a movement,
            // which lasts until SetState is called with FinishingMove or another state.
            case UnitState.StartingMove when IsInAnimatorState(_moveAnimationHashes, false): SetState(UnitState.Moving); break;
            case UnitState.StartingAttack when IsInAnimatorState(_attackAnimationHashes, false): SetState(UnitState.Attacking); break;
            case UnitState.StartingHit when IsInAnimatorState(_hitAnimationHashes, false): SetState(UnitState.Hit); break;
            // After a very short way the animator has only started to walk, and could not attack yet.
            case UnitState.FinishingMove when PooledView?.animator is { InTransition: true }: break;
            // Shares the step below: a reviving unit becomes idle as soon as its animation of
            // reviving begins, not when it ends. The idle animation has the same effect, in case
            // the other one was missed between two fixed steps.
            case UnitState.Reviving when IsInAnimatorState(_revivingAnimationHashes, false):
            case UnitState.Spawning or UnitState.FinishingMove or UnitState.Attacking or UnitState.Hit or UnitState.Reviving when IsInAnimatorState(_idleAnimationHashes, false):
                SetState(UnitState.Idle);
                break;
        }
    }

    private void CallOrAdd(Action<AUnitView>? callback, bool isDue, List<Action<AUnitView>> listeners)
    {
        // Null is accepted and ignored in both branches, which RegisterOnFinishSpawning relies on.
        if (isDue) callback?.Invoke(this);
        else if (callback != null) listeners.Add(callback);
    }

    private void CallAndRemove(ref List<Action<AUnitView>> listeners)
    {
        if (listeners.Count == 0) return;
        var callbacks = listeners;
        // The parameter is passed by reference so that this replaces the field itself. Callbacks
        // that register again end up in the new list and are not called in this round.
        listeners = [];
        foreach (var callback in callbacks) callback(this);
    }

    /// <summary>
    /// Hashing the names once for the class leaves mere comparisons of numbers for each fixed step.
    /// </summary>
    private static int[] Hashes(string[] states) => [.. states.Select(Animator.Hash)];

    public override string ToString() => $"[UnitView {Id} {_unitModel?.Id} @ [{string.Join(", ", Tiles)}]";
}

public static class UnitViewExtensions
{
    /// <summary>Whether the view can't be used any more. This has to be checked for every view that was stored over several frames.</summary>
    public static bool IsNullOrDisposed(this AUnitView unitView) => unitView == null || unitView.IsDisposed;

    /// <summary>
    /// Needs an existing view, unlike the method above, which may be called on null.
    /// </summary>
    public static bool HasCloak(this AUnitView unitView) => unitView.GetAbility(TriggeredAbilityType.CamoCloak) != null;
}
