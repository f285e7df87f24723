/*
 * Shows an ability from its message group alone, without executing the messages in it. Init stores
 * the views and the group, Execute looks up caster and target, and Play then waits for the caster,
 * turns it and runs Strike. Strike starts the animation and waits for its "Hit" event, which sets
 * _isReleased, before it shows projectile and impacts. The waits have upper limits, so a missing
 * event or a busy caster can't hold up the battle.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Plays any ability: the caster turns to its target and strikes, shoots or casts, and at that moment the blow lands. The colours are those of the
/// caster's weapon.
/// </summary>
public sealed class DefaultVisuals : AActiveAbilityVisualsBase
{
    private const float TurnSpeed = 8, LongestWindUp = 1.2f, LongestWait = 5, ProjectileSpeed = 38, ProjectileTime = 0.6f;

    /// <summary>Otherwise the outcome is shown at once.</summary>
    public bool ShowAnimation = true;

    private IKalnGameViews _views;
    private GroupMessage _group;
    private IBoardElementView _target;
    private bool _isExecuting, _isReleased;

    /// <summary>
    /// The base version isn't called, so the code here works with _views and _group instead of
    /// Utils.
    /// </summary>
    public override void Init(
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews views, IVisualBattleQuery query,
        Effects effects, GroupMessage groupQueue, Dictionary<VisualsInputType, object> input, IStateMachineActions stateMachineAction) =>
        (_views, _group) = (views, groupQueue);

    public override void Execute(Action onFinished)
    {
        DefaultUnit = Caster = _views.GetActor(_group.EntityId);
        _target = _group.InitialTarget is { } target ? _views.GetBoardElementView(target) : null;
        // In these cases onFinished is called before Execute returns, and IsExecuting never
        // becomes true.
        if (!ShowAnimation || Caster.IsNullOrDisposed() || Caster.IsDead() || Caster is MachineView)
        {
            onFinished();
            return;
        }
        _isExecuting = true;
        Run(Play(onFinished));
    }

    public override bool IsExecuting() => _isExecuting;

    public override void Stop()
    {
        _isExecuting = false;
        StopAll();
    }

    private IEnumerator Play(Action onFinished)
    {
        // After 5 seconds of battle time the ability goes on even if the caster isn't idle.
        for (var waited = 0f; Caster.State != UnitState.Idle && waited < LongestWait && !Caster.IsDisposed; waited += BattleTime.DeltaTime) yield return null;
        if (_target != null && _target != (IBoardElementView)Caster && !Caster.IsDisposed) yield return Caster.LookAt(_target, TurnSpeed);
        if (!Caster.IsDisposed) yield return Strike();
        _isExecuting = false;
        onFinished();
    }

    private IEnumerator Strike()
    {
        // A source that isn't an active ability fails to parse and is shown as a cast.
        var isAttack = EnumExt.TryParse(_group.Source, out ActiveAbilityType type) && StaticBattleRules.ActiveAbility.IsRegularAttack(type);
        // Neighbouring tiles have distance 1 and get a melee blow; from 2 on the attack is ranged.
        var isRanged = isAttack && _target != null && Caster.VisualPosition.ToCubeCoordinate().Distance(_target!.VisualPosition.ToCubeCoordinate()) > 1;
        var element = UnitArt.Look(Caster.UnitModel?.VisualId ?? Caster.UnitId).Element;
        var events = Caster.AnimationEventReceiver;
        // Subscribed before the animation starts, so that an early "Hit" isn't missed.
        events.OnGenericEventFired += OnCasterAnimationEvent;
        if (!isAttack) Caster.StartAbility(startTimeline: true);
        else Caster.StartAbility(isRanged ? ABaseUnitView.AbilityAnimationType.Attack2 : ABaseUnitView.AbilityAnimationType.Attack, UnitTimelines.Type.NormalAttack);
        for (var waited = 0f; !_isReleased && waited < LongestWindUp; waited += BattleTime.DeltaTime) yield return null;
        events.OnGenericEventFired -= OnCasterAnimationEvent;

        if (isRanged && !Caster.IsDisposed) yield return Fly(element);
        if (!isAttack && !Caster.IsDisposed) EffectArt.Get("ring", element).Transform.Position = Caster.Position;
        foreach (var place in FindPlacesOfImpact()) EffectArt.Get(isAttack && !isRanged ? "slash" : "burst", element).Transform.Position = place;
    }

    /// <summary>
    /// Once set, the flag stays set, whatever events follow.
    /// </summary>
    private void OnCasterAnimationEvent(ABaseUnitView unit, string name) => _isReleased |= name == "Hit";

    private IEnumerator Fly(Element element)
    {
        // Both ends are fixed at launch, so the projectile doesn't follow a target that moves.
        var (from, to) = (Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, GetChest(_target));
        var projectile = EffectArt.Get("trail", element, seconds: ProjectileTime).Transform;
        (projectile.Position, projectile.Rotation) = (from, Turn.Towards(to - from));
        // The flight time grows with the distance: 19 units take 19 / 38 = 0.5 seconds. The effect
        // has its own time of 0.6 seconds, so the loop also checks that it still exists.
        var duration = Vector3.Distance(from, to) / ProjectileSpeed;
        for (var time = 0f; time < duration && projectile != null; time += BattleTime.DeltaTime)
        {
            projectile.Position = Vector3.Lerp(from, to, time / duration);
            yield return null;
        }
        if (projectile != null) EngineObject.Destroy(projectile.SceneObject);
    }

    private IEnumerable<Vector3> FindPlacesOfImpact()
    {
        // Damage is also searched in nested groups, and a unit that is hit three times still gets
        // one impact.
        HashSet<EntityId> seen = [];
        foreach (var hit in _group.GetGroupMessagesRecursively(GroupType.Damage))
        {
            if (seen.Add(hit.EntityId) && _views.GetActor(hit.EntityId) is { } target) yield return GetChest(target);
        }
    }

    private static Vector3 GetChest(IBoardElementView target) => target is AUnitView unit ? unit.GetPivotPoint(UnitViewPivotPoint.Chest).Position : target.Position;
}
