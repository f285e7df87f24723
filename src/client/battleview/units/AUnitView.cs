#nullable disable annotations // a view may lack its model, its HUD or tiles
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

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

/// <summary>
/// A unit or machine on the board. It computes nothing: all that it shows comes from the steps of the stream, and from
/// ability visuals.
/// </summary>
public abstract partial class AUnitView : ABaseUnitView, IUnitView, IViewEntity, IVisualUnitData
{
    // Set once and not owned
    private protected KalnUnitType _unitType;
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
    private protected readonly float _outlineMultiplier;
    private protected IVisualBattleQuery _visualBattleQuery;
    private protected IVisualUnitQuery _visualUnitQuery;
    private protected IUnitModel _unitModel;

    private protected bool _isDisposed;

    // Each list is taken, cleared and then called
    private protected List<Action> _onFinishedMovement = [];
    private protected List<Action<AUnitView>> _onFinishedSpawning = [], _onFinishedDying = [], _onFinishedAttacking = [], _onStartedIdle = [];
    private protected List<Action<AUnitView, Vector3?>> _onHit = [];
    public Action<Vector3?, UnitView> OnBlockAnimationPlay;

    protected AUnitView(
        KalnUnitViewPool unitViewPool, IUnitModel unitModel, Camera gameCamera, GameViewSetup gameViewSetup, SoundPlayer soundPlayer, Effects effects,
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
    }

    public string ShortNameLocalizationKey { get; private set; }
    public Sprite Sprite { get; private set; }
    public UnitClass Class { get; private set; }

    /// <summary>Whether the unit is on the side of the player on this device.</summary>
    public bool IsFriend { get; private set; }
    public PlayerId PlayerId { get; private set; }
    public EntityId PlayerEntityId { get; private set; }
    public bool IsPvpEnemyUnit { get; }
    public bool IsBoss { get; private set; }
    public bool HideHealthInUnitBar { get; }
    public IReadOnlyList<WeaponProfile> Weapons { get; private set; } = [];
    public IQMSet<UnitTrait> Traits { get; private set; } = new QMHashSet<UnitTrait>();
    public IUnitModel UnitModel => _unitModel;
    public UnitState State { get; private set; }
    public bool IsDisposed => _isDisposed;

    public void Create(KalnUnitType unitType, string unitId, KalnPooledUnitView pooledUnitView, PlayerId playerId, TeamId teamIndex) { }
    public void Init(
        PlayerId playerId, bool isFriend, EntityId playerEntityId, EntityId entityId, string unitId, IVisualBattleQuery visualBattleQuery,
        IVisualUnitQuery visualUnitQuery) { }

    /// <summary>Reads what does not change by steps; again after the unit's configuration has changed.</summary>
    public void InitEntityData(IEntity entity) { }
    public void UpdateModel(IUnitModel unitModel) => _unitModel = unitModel;

    public void InitState() => SetState(UnitState.Spawning);
    public void SetState(UnitState state) => State = state;
    public void SetDead() => SetState(UnitState.Dead);
    public bool IsInState(UnitState state) => State == state;
    public static bool IsEnteringState(UnitState possibleNew, UnitState newState) => possibleNew == newState;
    public static bool IsLeavingState(UnitState possibleCurrent, UnitState oldState, UnitState newState) =>
        possibleCurrent == oldState && possibleCurrent != newState;
    public bool IsInAnimatorState(int[] possibleStateHashes, bool needsToBeFinished) => false;
    public static bool IsAnimatorInState(Animator controller, int[] possibleStateHashes, bool needsToBeFinished) => false;

    // Each calls back at once when there is nothing to wait for
    public void RegisterOnFinishedMovement(Action callback, bool waitForNextMovement = false) => callback();
    public void DeregisterOnFinishedMovement(Action callback) { }
    public void RegisterOnFinishedAttack(Action<AUnitView> callback, bool waitForNextAttack = false) => callback(this);
    public void RegisterOnDeath(Action<AUnitView> callback) => callback(this);
    public void DeregisterOnDeath(Action<AUnitView> callback) { }
    public void RegisterOnIdle(Action<AUnitView> callback) => callback(this);
    public void RegisterOnFinishSpawning(Action<AUnitView> callback) => callback(this);
    public void DeregisterOnFinishedSpawning(Action<AUnitView> callback) { }

    /// <summary>The callback receives the attacker's position, if there is one.</summary>
    public void RegisterOnHit(Action<AUnitView, Vector3?> callback) { }
    public void DeregisterOnHit(Action<AUnitView, Vector3?> callback) { }
    public void CallAndRemoveOnFinishedDying() { }
    public void CallAndRemoveOnFinishedMovement() { }
    public void CallAndRemoveOnStartedIdle() { }

    /// <summary>Called once a frame.</summary>
    public void Update() { }

    /// <summary>Called once a fixed step.</summary>
    public void FixedUpdate() { }
    public void Pause(bool paused) { }

    public override void Dispose() => _isDisposed = true;
    public void DisposeShieldView() { }
    public void ChangeOwner(EntityId playerEntityId, bool isFriend) => (PlayerEntityId, IsFriend) = (playerEntityId, isFriend);

    public bool IsHumanControlled() => _views.IsPlayerHumanControlled(PlayerEntityId);
    public bool IsMachineOfWar() => Traits?.Contains(UnitTrait.MachineOfWar) == true;
    public bool HasRunningAbilityVisuals() => false;
    public UnitViewPivotPoints PivotPoints => PooledView?.PivotPoints;
    public Transform RootBone => PooledView?.RootBone;
    public UnitMembersReference UnitMembers => PooledView?.UnitMembers;
    public Transform GetPivotPoint(UnitViewPivotPoint pivotPoint) => PivotPoints?.GetPivotPoint(pivotPoint, true);
    public MeshAlphaAnimation GetFadeEffect() => PooledView?.GetFadeEffect();
    public override string ToString() => $"[UnitView {Id} {_unitModel?.Id} @ [{string.Join(", ", Tiles)}]";
}

public static class UnitViewExtensions
{
    /// <summary>To be asked of every view that was kept over frames.</summary>
    public static bool IsNullOrDisposed(this AUnitView unitView) => unitView == null || unitView.IsDisposed;
}
