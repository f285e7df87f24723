/*
 * Turns requests for attacks and abilities into animator parameters, triggers and timelines, on a
 * pooled model as well as on the other members of its squad. The base class reaches all of that
 * through one reference to the pooled view, which Init sets. An attack sets the ability's number,
 * then fires the trigger, then may play a timeline. PlaceholderUnitView borrows its view from a
 * pool in Create, is positioned by Place or PlaceMachine, and gives the view back in Dispose.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The view of a unit's model on the board, during the battle or the preparation.</summary>
public abstract partial class ABaseUnitView : IBaseUnitView
{
    /// <summary>The kinds of attacks and abilities. The values are those of the animator's parameter "AbilityID".</summary>
    public enum AbilityAnimationType { Attack = 0, ActiveAbility = 1, PassiveAbility = 2, Attack2 = 3, Attack3 = 4, ThirdAbility = 5, AuxiliaryAbility = 6 }

    /// <summary>
    /// These have to stay equal to the values of AbilityAnimationType, because both end up in the
    /// same animator parameter: the enum through a cast, the constants directly.
    /// </summary>
    public const int ANIMATOR_ABILITY_ID_ATTACK = 0, ANIMATOR_ABILITY_ID_ACTIVE_ABILITY = 1, ANIMATOR_ABILITY_ID_PASSIVE_ABILITY = 2,
        ANIMATOR_ABILITY_ID_ATTACK_2 = 3, ANIMATOR_ABILITY_ID_ATTACK_3 = 4, ANIMATOR_ABILITY_ID_THIRD_ABILITY = 5, ANIMATOR_ABILITY_ID_AUX_ABILITY = 6;

    private static readonly int _attackTrigger = Animator.Hash("Attack");

    /// <summary>
    /// Empty before Init and again after a placeholder's Dispose. PooledView can therefore be null
    /// despite its type, which is why many methods below check it.
    /// </summary>
    protected NullableRef<KalnPooledUnitView> _pooledView = NullableRef<KalnPooledUnitView>.Null;

    /// <summary>0 for a placeholder.</summary>
    public EntityId Id { get; protected set; }
    public EntityId EntityId => Id;

    /// <summary>The entity to which this unit belongs as a part.</summary>
    public EntityId ParentId { get; protected set; }
    public string UnitId { get; protected set; } = null!;
    public string FactionId { get; protected set; } = null!;

    /// <summary>Whether requests to play the timeline of the normal attack are ignored.</summary>
    public bool PreventAttackTimeline { get; private set; }
    public void SetPreventAttackTimeline(bool prevent) => PreventAttackTimeline = prevent;

    /// <summary>The names of the events that the unit's clips have sent. The visuals of abilities fill and read the list.</summary>
    public List<string> CachedAnimationEvents { get; } = [];

    public abstract Transform Transform { get; }
    public abstract Vector3 Position { get; }
    public abstract AxialCoordinate VisualPosition { get; }
    public abstract AxialCoordinate LogicalPosition { get; }
    protected abstract bool HasHealthBar { get; }
    public abstract void Dispose();

    // The parts of the pooled view
    public KalnPooledUnitView PooledView => _pooledView.Value!;
    public SceneObject? UnitSceneObject => PooledView?.unitObject;
    public NullableRef<KalnUnitHud> Hud => PooledView?.unitStatus ?? NullableRef<KalnUnitHud>.Null;
    /// <summary>
    /// This and the next properties read the view without a check, so they need one that is set,
    /// unlike UnitSceneObject and Hud.
    /// </summary>
    public UnitViewAnimationEventReceiver AnimationEventReceiver => PooledView.EventReceiver;
    public EffectsToParentRedirector EffectsRedirector => PooledView.EffectsRedirector;
    public Animator? Animator => PooledView.animator;
    public List<SkinnedMeshRenderer> SkinnedMeshRenderers => PooledView.SkinnedMeshRenderers;

    protected void Init(KalnPooledUnitView? pooledUnitView)
    {
        // Null is allowed and leaves the unit without a model. UnitId should be set before,
        // because the scene object is named after it in the next step.
        _pooledView = new(pooledUnitView);
        UpdateSceneObjectName();
    }

    protected virtual void UpdateSceneObjectName()
    {
        if (UnitSceneObject is { } model) model.Name = $"{Id} {UnitId}";
    }

    // Animations, each with its timeline
    public void StartAbilityAnimation(AbilityAnimationType abilityAnimationType)
    {
        // A cast can produce a number outside the enum, such as 7, which would otherwise reach the
        // animator unnoticed.
        if (!Enum.IsDefined(abilityAnimationType)) throw new ArgumentOutOfRangeException(nameof(abilityAnimationType));
        SetAnimatorAttack((int)abilityAnimationType);
    }

    public void StartAbilityAnimationWithTimeline(AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null)
    {
        StartAbilityAnimation(abilityAnimationType);
        if (timeline is { } type) PlayTimeline(type);
    }

    public void StartAttack(bool startTimeline, bool isImpostor = false)
    {
        SetAnimatorAttack(ANIMATOR_ABILITY_ID_ATTACK);
        // Only ever switches the parameter on. With isImpostor false it keeps the value it had.
        if (isImpostor) SetAnimatorParameter("Impostor", true);
        if (startTimeline) StartAttackTimeline();
    }

    /// <summary>
    /// PreventAttackTimeline can suppress this, while the attack's animation still plays.
    /// </summary>
    public void StartAttackTimeline() => PlayTimeline(UnitTimelines.Type.NormalAttack);

    public void StartPassiveAbility(bool startTimeline)
    {
        SetAnimatorAttack(ANIMATOR_ABILITY_ID_PASSIVE_ABILITY);
        if (startTimeline) StartPassiveAbilityTimeline();
    }

    public void StartPassiveAbilityTimeline() => PlayTimeline(UnitTimelines.Type.Ability2);

    public void StartThirdAbility(bool startTimeline)
    {
        SetAnimatorAttack(ANIMATOR_ABILITY_ID_THIRD_ABILITY);
        if (startTimeline) PlayTimeline(UnitTimelines.Type.Ability3);
    }

    public void StartAbility(bool startTimeline, bool isImpostor = false, int? range = null, int? abilityId = null)
    {
        // If startTimeline is set, abilityId has to be null, 1, 2 or 3. Other numbers reach the
        // animator first and then throw when the timeline is chosen.
        SetAnimatorAttack(abilityId ?? ANIMATOR_ABILITY_ID_ACTIVE_ABILITY);
        if (isImpostor) SetAnimatorParameter("Impostor", true);
        if (startTimeline) StartAbilityTimeline(range, abilityId);
    }

    /// <summary>
    /// The range matters only for ability 1, which is also the default. Null with range 2 gives
    /// Ability1_2, null with range 4 falls through to Ability1, and ability 2 gives Ability2 at any
    /// range. The arms with a range have to stay above the general one for 1.
    /// </summary>
    public void StartAbilityTimeline(int? range = null, int? abilityId = null) => PlayTimeline((abilityId ?? 1, range) switch
    {
        (3, _) => UnitTimelines.Type.Ability3,
        (2, _) => UnitTimelines.Type.Ability2,
        (1, 2) => UnitTimelines.Type.Ability1_2,
        (1, 3) => UnitTimelines.Type.Ability1_3,
        (1, _) => UnitTimelines.Type.Ability1,
        _ => throw new NotImplementedException($"No timeline for abilityId {abilityId}"),
    });

    // Timelines
    public void PlayTimeline(UnitTimelines.Type timelineType)
    {
        // Checked here and not in StartAttackTimeline, so that direct requests for the normal
        // attack are covered too. StopTimeline ignores the flag.
        if (timelineType == UnitTimelines.Type.NormalAttack && PreventAttackTimeline) return;
        PooledView?.Timelines?.PlayTimeline(timelineType);
        PooledView?.UnitMembers?.PlayTimeline(timelineType);
    }

    public void StopTimeline(UnitTimelines.Type timelineType)
    {
        PooledView?.Timelines?.StopTimeline(timelineType);
        PooledView?.UnitMembers?.StopTimeline(timelineType);
    }

    /// <summary>Whether the model itself plays the timeline. The other members of its squad don't count.</summary>
    public bool IsPlayingTimeline(UnitTimelines.Type timelineType) => PooledView?.Timelines?.IsPlaying(timelineType) == true;
    /// <summary>
    /// True if just the squad has the timeline, so IsPlayingTimeline can stay false for a timeline
    /// that exists here and was started.
    /// </summary>
    public bool HasTimeline(UnitTimelines.Type timelineType) =>
        PooledView?.Timelines?.HasTimeline(timelineType) == true || PooledView?.UnitMembers?.HasTimeline(timelineType) == true;

    // Parameters are set on the model and a little later on the other members of its squad.
    public void SetAnimatorParameter(string parameterName, int value)
    {
        if (PooledView is not { } view) return;
        // The check concerns the model alone. The members get the value in any case, even if the
        // model's animator lacks the parameter.
        if (view.HasAnimatorParameter(parameterName)) view.animator?.Set(parameterName, value);
        view.UnitMembers?.SetAnimatorParameter(parameterName, value);
    }

    /// <inheritdoc cref="SetAnimatorParameter(string, int)"/>
    public void SetAnimatorParameter(string parameterName, bool value)
    {
        if (PooledView is not { } view) return;
        if (view.HasAnimatorParameter(parameterName)) view.animator?.Set(parameterName, value);
        view.UnitMembers?.SetAnimatorParameter(parameterName, value);
    }

    public void SetAnimatorTrigger(int triggerHash, bool skipMembers = false, bool applyMemberOffset = true)
    {
        if (PooledView is not { } view) return;
        view.animator?.Trigger(triggerHash);
        // With skipMembers only the model reacts, and applyMemberOffset then has no effect.
        if (!skipMembers) view.UnitMembers?.SetAnimatorTrigger(triggerHash, applyMemberOffset);
    }

    public void SetMemberAnimatorTrigger(int memberIndex, int triggerHash) => PooledView?.UnitMembers?.SetAnimatorTriggerForOne(memberIndex, triggerHash);
    public void SetAliveMembers(int num) => PooledView?.UnitMembers?.SetAliveMembers(num);

    private void SetAnimatorAttack(int abilityId)
    {
        // The number has to be in place before the trigger fires, or the animator could start the
        // animation of the previous ability.
        SetAnimatorParameter("AbilityID", abilityId);
        SetAnimatorTrigger(_attackTrigger);
    }
}

/// <summary>A unit that was placed but is not in the battle yet.</summary>
public sealed partial class PlaceholderUnitView : ABaseUnitView
{
    /// <summary>
    /// Kept so that Dispose can return the view to the pool it came from. Null before Create and
    /// after Dispose.
    /// </summary>
    private KalnUnitViewPool? _unitViewPool;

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
        float unitHudYOffset, bool isMachineOfWar)
    {
        _unitViewPool = unitViewPool;
        (UnitId, PlayerId, IsMachineOfWar) = (unitId, playerId, isMachineOfWar);
        // Follows the assignment of UnitId, because Init puts it into the name of the scene
        // object.
        Init(unitViewPool.Get(modelTemplate, unitHudYOffset, unitId));
        PooledView.SelectionVisualization.SetPlayerIndex(teamIndex.ToOldPlayerIndex());
        PooledView.ChangeOutline(outlineMultiplier);
        // Shown as a friend whatever playerId and teamIndex are.
        PooledView.ShowSide(isFriend: true);
    }

    /// <param name="rotation">The rotation in degrees.</param>
    public void Place(AxialCoordinate logicalPosition, Vector3 position, int rotation)
    {
        CoordinatePosition = logicalPosition;
        PooledView.SelectionVisualization.SetNumFeet(1);
        // The position goes to the container and the rotation to the unit's own transform, so
        // turning the unit leaves the container as it is.
        PooledView.ContainerTransform.Position = position;
        Transform.LocalRotation = Turn.About(Vector3.UnitY, rotation);
    }

    public void PlaceMachine(MachinePlatformView platform)
    {
        // A mark for a machine that stands on its platform and not on a tile. Don't calculate with
        // it: subtracting even 1 from int.MinValue overflows.
        CoordinatePosition = new(int.MinValue, int.MinValue);
        PooledView.SelectionVisualization.SetNumFeet(1);
        PooledView.SelectionVisualization.SetMachine();
        // The body must have a FigureCollider, or this throws.
        PooledView.Body.Get<FigureCollider>()!.StandsAside = true;
        PooledView.ContainerTransform.Position = platform.GetPosition();
        Transform.LocalRotation = platform.GetRotation();
    }

    /// <summary>Does nothing, because the unit stays as it was placed until the battle begins.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "For views that turn.")]
    public IEnumerator LookAt(IBoardElementView boardElementView, float speed) { yield break; }

    /// <summary>
    /// Drops the difference in height so that the unit doesn't tilt: (3, 2, 4) becomes (3, 0, 4).
    /// </summary>
    public IEnumerator LookAt(Vector3 targetPosition, float speed) =>
        AnimateRotation((targetPosition - PooledView.ObjectTransform.Position) with { Y = 0 }, speed);

    public IEnumerator AnimateRotation(Vector3 vector, float speed)
    {
        var target = Turn.Towards(vector);
        // Counts progress and not seconds. The turn takes about 1 / speed seconds of battle time,
        // so 0.5 at speed 2, and it doesn't end while speed or battle time stands at 0.
        for (var elapsed = 0f; elapsed < 1;)
        {
            var step = speed * BattleTime.DeltaTime;
            // Each step covers a share of what is left, so the turn slows down towards its end.
            // With steps of 0.4 the rest is 60%, 36% and 21.6%, and the loop ends at 1.2. The
            // clamp keeps a long frame from turning past the target.
            Transform.Rotation = Quaternion.Slerp(Transform.Rotation, target, Math.Clamp(step, 0, 1));
            elapsed += step;
            yield return null;
        }
        // Closes the gap that the shrinking steps leave, 21.6% in that example.
        Transform.Rotation = target;
    }

    public override void Dispose()
    {
        // Has to come before the fields are cleared, because PooledView reads one of them. A
        // second call finds no pool and releases nothing, so a view isn't returned twice.
        _unitViewPool?.Release(PooledView);
        (_unitViewPool, _pooledView) = (null, NullableRef<KalnPooledUnitView>.Null);
    }
}
