#nullable disable annotations // a view may have no pooled model yet, or no more
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>A unit's model on the board, of the battle or of the deployment before it.</summary>
public abstract partial class ABaseUnitView : IBaseUnitView
{
    /// <summary>What an attack or ability looks like; the values are those of the controller's "AbilityID".</summary>
    public enum AbilityAnimationType { Attack = 0, ActiveAbility = 1, PassiveAbility = 2, Attack2 = 3, Attack3 = 4, ThirdAbility = 5, AuxiliaryAbility = 6 }

    public const int ANIMATOR_ABILITY_ID_ATTACK = 0, ANIMATOR_ABILITY_ID_ACTIVE_ABILITY = 1, ANIMATOR_ABILITY_ID_PASSIVE_ABILITY = 2,
        ANIMATOR_ABILITY_ID_ATTACK_2 = 3, ANIMATOR_ABILITY_ID_ATTACK_3 = 4, ANIMATOR_ABILITY_ID_THIRD_ABILITY = 5, ANIMATOR_ABILITY_ID_AUX_ABILITY = 6;

    protected NullableRef<KalnPooledUnitView> _pooledView = NullableRef<KalnPooledUnitView>.Null;

    /// <summary>0 for a placeholder.</summary>
    public EntityId Id { get; protected set; }
    public EntityId EntityId => Id;

    /// <summary>The entity that this unit is a part of.</summary>
    public EntityId ParentId { get; protected set; }
    public string UnitId { get; protected set; }
    public string FactionId { get; protected set; }

    /// <summary>Requests to play the normal attack's timeline are ignored meanwhile.</summary>
    public bool PreventAttackTimeline { get; private set; }

    /// <summary>Names of the events that the unit's clips have sent; ability visuals fill and read it.</summary>
    public List<string> CachedAnimationEvents { get; } = [];

    public abstract Transform Transform { get; }
    public abstract Vector3 Position { get; }
    public abstract AxialCoordinate VisualPosition { get; }
    public abstract AxialCoordinate LogicalPosition { get; }
    protected abstract bool HasHealthBar { get; }
    public abstract void Dispose();

    // The parts of the pooled view
    public KalnPooledUnitView PooledView => _pooledView.Value;
    public SceneObject UnitSceneObject => PooledView?.unitObject;
    public NullableRef<KalnUnitHud> Hud => PooledView?.unitStatus ?? NullableRef<KalnUnitHud>.Null;
    public UnitViewAnimationEventReceiver AnimationEventReceiver => PooledView.EventReceiver;
    public EffectsToParentRedirector EffectsRedirector => PooledView.EffectsRedirector;
    public Animator Animator => PooledView.animator;
    public List<SkinnedMeshRenderer> SkinnedMeshRenderers => PooledView.SkinnedMeshRenderers;

    public void SetPreventAttackTimeline(bool prevent) => PreventAttackTimeline = prevent;

    protected void Init(KalnPooledUnitView pooledUnitView)
    {
        _pooledView = new(pooledUnitView);
        UpdateSceneObjectName();
    }

    protected virtual void UpdateSceneObjectName() { }

    public void StartAbilityAnimation(AbilityAnimationType abilityAnimationType) { }
    public void StartAbilityAnimationWithTimeline(AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null) { }
    public void StartAttack(bool startTimeline, bool isImpostor = false) { }
    public void StartAttackTimeline() { }
    public void StartPassiveAbility(bool startTimeline) { }
    public void StartPassiveAbilityTimeline() { }
    public void StartThirdAbility(bool startTimeline) { }
    public void StartAbility(bool startTimeline, bool isImpostor = false, int? range = null, int? abilityId = null) { }
    public void StartAbilityTimeline(int? range = null, int? abilityId = null) { }

    public void PlayTimeline(UnitTimelines.Type timelineType) { }
    public void StopTimeline(UnitTimelines.Type timelineType) { }
    public bool IsPlayingTimeline(UnitTimelines.Type timelineType) => false;
    public bool HasTimeline(UnitTimelines.Type timelineType) => false;

    public void SetAnimatorParameter(string parameterName, int value) { }
    public void SetAnimatorParameter(string parameterName, bool value) { }
    public void SetAnimatorTrigger(int triggerHash, bool skipMembers = false, bool applyMemberOffset = true) { }
    public void SetMemberAnimatorTrigger(int memberIndex, int triggerHash) { }
    public void SetAliveMembers(int num) { }
}

/// <summary>A unit that is placed but not in the battle yet.</summary>
public sealed partial class PlaceholderUnitView : ABaseUnitView
{
    private KalnUnitViewPool _unitViewPool;

    public PlayerId PlayerId { get; private set; }
    public AxialCoordinate CoordinatePosition { get; private set; }
    public bool IsMachineOfWar { get; private set; }

    public override Transform Transform => PooledView.Transform;
    public override Vector3 Position => Transform.Position;
    public override AxialCoordinate VisualPosition => CoordinatePosition;
    public override AxialCoordinate LogicalPosition => CoordinatePosition;
    protected override bool HasHealthBar => !IsMachineOfWar;

    public void Create(
        string unitId, KalnUnitViewPool unitViewPool, SceneObject modelTemplate, PlayerId playerId, TeamId teamIndex, float outlineMultiplier,
        float unitHudYOffset, bool isMachineOfWar) => _unitViewPool = unitViewPool;
    public void Place(AxialCoordinate logicalPosition, Vector3 position, int rotation) { }
    public void PlaceMachine(MachinePlatformView platform) { }
    public IEnumerator LookAt(IBoardElementView boardElementView, float speed) { yield break; }
    public IEnumerator LookAt(Vector3 targetPosition, float speed) { yield break; }
    public IEnumerator AnimateRotation(Vector3 vector, float speed) { yield break; }
    public override void Dispose() => _unitViewPool = null;
}
