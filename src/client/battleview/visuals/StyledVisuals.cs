#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>How much an ability weighs: the mightier, the more of the picture belongs to it.</summary>
public enum Power { Slight, Strong, Mighty }

/// <summary>
/// An active ability whose look follows from its name and from what happens: blows, shots, beams, waves and strikes from above, in the colours of its element.
/// It has four parts: rings and gathered light show who acts and who is concerned, the caster lets go, the blows land, and something of them stays for a while.
/// </summary>
/// <remarks>A class derived from it adds what is particular in <see cref="Show"/>, mostly with one of the moves.</remarks>
public partial class StyledAbilityVisuals : AActiveAbilityVisualsBase, IStyledVisuals
{
    private const float MightyShare = 0.25f;
    private const int Crowd = 3;

    protected virtual string Moment => AWeaponAttackAbilityVisualsBase.FIRE_EVENT;

    [FromView] private string _name = "";
    [FromView] private Element _element;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => Own ?? _element; set => _element = value; }

    /// <summary>For abilities that are of another element than their name or their unit.</summary>
    protected virtual Element? Own => null;
    protected Power Power { get; private set; }

    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup) ?? RootGroup;

    public override void Init(
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews views, IVisualBattleQuery query,
        Effects effects, GroupMessage groupQueue, Dictionary<VisualsInputType, object> input, IStateMachineActions stateMachineAction)
    {
        base.Init(stepHandlerFactory, groupHandlerFactory, views, query, effects, groupQueue, input, stateMachineAction);
        AddBlowsOfInnerGroups();
    }

    protected override IEnumerator ExecuteInternal()
    {
        var concerned = GetConcerned();
        Power = Weigh(concerned.Count);
        Mark(concerned);
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        var isMoment = Power == Power.Mighty && BattleFeel.IsMoment();
        if (isMoment) ShowAt(Caster, "dusk");
        ShowAt(Caster, "gather", Power == Power.Mighty ? 1.15f : 0.85f);
        Utils.Actions.Animate.PlayCasterActiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment, delay1Frame: true);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(_name, Element));
        if (isMoment && GetInitialTarget() is { } aim) Utils.Effects.Camera.LeanTo(Vector3.Lerp(Caster.IsNullOrDisposed() ? aim.Position : Caster.Position, aim.Position, 0.7f));
        yield return Show();
        HitTargets.RemoveAll(TargetsHit.Contains);
        if (HitTargets.Count > 0)
        {
            var blow = HitTargets[0];
            ShineOnMoved(concerned.FindAll(other => Utils.Stream.Messages.IsBefore(CommonSibling(blow, other.Message), CommonSibling(other.Message, blow))));
            yield return PlayWhatComesBefore(blow);
            yield return Hit(EffectArt.KindOf(_name));
        }
        ShineOnMoved(concerned);
        yield return this.Reach(concerned, Element);
        yield return Utils.Flow.Wait.WaitForCasterAbilityAnimationToFinish();
    }

    /// <summary>What is particular about an ability. Whom it does not strike is struck afterwards as the ability's name says.</summary>
    protected virtual IEnumerator Show() { yield break; }

    /// <summary>By what it will do, which is known already: mighty is what kills, takes a quarter of somebody's health, or reaches many.</summary>
    private Power Weigh(int concerned)
    {
        if (HitTargets.Count == 0) return concerned >= Crowd ? Power.Strong : Power.Slight;
        HashSet<EntityId> struck = [];
        foreach (var target in HitTargets)
        {
            struck.Add(target.EntityId);
            if (target.GetStepMessage(StepType.UnitDamaged) is not { } step || Utils.Board.Units.Get(target) is not { } unit) continue;
            var left = step.Tags.GetValueOrDefault(TagKey.UnitStats_RemainingHealth, unit.Health);
            if (left == 0 || unit.Health - left >= MightyShare * unit.InitialHealth) return Power.Mighty;
        }
        return struck.Count >= Crowd ? Power.Mighty : Power.Strong;
    }

    /// <summary>Where the eye should go while the caster makes ready: red rings close around those who will suffer, green ones around those whom it helps.</summary>
    private void Mark(List<(IBoardElementView Element, Concern How, IMessage Message)> concerned)
    {
        if (Caster.IsNullOrDisposed()) return;
        HashSet<Vector3> known = [Caster.Position];
        foreach (var target in HitTargets) Aim(Utils.Board.Tiles.Get(target), Element.Blood);
        foreach (var (place, how, _) in concerned) Aim(place, how switch { Concern.Help => Element.Nature, Concern.Harm => Element.Blood, _ => Element });
        Aim(InitialTarget, Element);

        void Aim(IBoardElementView place, Element color)
        {
            if (place != null && known.Add(place.Position)) this.ShowAt(place, "aim", color);
        }
    }

    /// <summary>Some abilities strike several times, each in a group of its own.</summary>
    private void AddBlowsOfInnerGroups()
    {
        List<GroupMessage> all = [];
        Visit(MainGroup);
        if (all.Count > HitTargets.Count && HitTargets.TrueForAll(all.Contains))
        {
            HitTargets.Clear();
            HitTargets.AddRange(all);
        }

        void Visit(GroupMessage group)
        {
            foreach (var message in group.Messages)
            {
                if (message.Group is not { } inner) continue;
                if (inner.Type is GroupType.Damage or GroupType.TileDamage) all.Add(inner);
                else if (inner.Type is not (GroupType.Ability_Power or GroupType.EffectAdditionalHits or GroupType.Effect_Refresh)) Visit(inner);
            }
        }
    }

    private IEnumerator Hit(string kind)
    {
        var isNear = HitTargets.TrueForAll(target => Utils.Board.Geometry.GetDistance(Caster, Utils.Board.Tiles.Get(target)) <= 1);
        return kind switch
        {
            "beam" => Beam(),
            "rain" or "flyer" or "column" or "shadow" => Bombard(),
            "ring" or "dome" or "dust" or "aura" or "motes" => Wave(),
            _ when isNear => HitTargets.DistinctBy(target => target.EntityId).Count() > 2 ? Sweep() : Blow(),
            _ when HitTargets.Count == 1 => Shot(),
            _ => Salvo(),
        };
    }

    /// <summary>What begins far from the caster still comes from him.</summary>
    private IEnumerator SendTo(IBoardElementView place)
    {
        if (place != null && Utils.Board.Geometry.GetDistance(Caster, place) > 1) yield return this.Send([(place, null)], Element);
    }

    private void Shine(IBoardElementView target, float size = 0.7f)
    {
        if (Caster.IsNullOrDisposed() || target == null) return;
        var ray = Utils.Effects.Instantiate.InstantiateEffect(AbilityArt.Effect("beam", Element, size), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position);
        if (ray.Transform.Find("End") is { } end) end.Position = StyledVisualsExtensions.MiddleOf(target);
    }

    protected void ShowAt(IBoardElementView place, string kind, float size = 1) => this.ShowAt(place, kind, Element, size);

    /// <summary>Who is pulled or pushed is seen to be so by the caster.</summary>
    private void ShineOnMoved(List<(IBoardElementView Element, Concern How, IMessage Message)> concerned)
    {
        foreach (var (element, how, message) in concerned)
        {
            if (how == Concern.Move && !message.WasExecuted) Shine(element);
        }
    }

    /// <summary>Steps to the target and the like come before the blows, the outer ones first.</summary>
    private IEnumerator PlayWhatComesBefore(IMessage message)
    {
        if (message == MainGroup || message == RootGroup || message.Parent is not { } group) yield break;
        yield return PlayWhatComesBefore(group);
        // Within these some have begun already, when the visuals were made ready.
        if (group.Type != GroupType.NormalAttack_AtomicDamage) yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesBefore(group, message);
    }

    /// <summary>The message, or the group around it, that stands beside one around the other.</summary>
    private static IMessage CommonSibling(IMessage message, IMessage other)
    {
        HashSet<IMessage> aroundOther = [];
        for (IMessage at = other.Parent; at != null; at = at.Parent) aroundOther.Add(at);
        while (message.Parent is { } parent && !aroundOther.Contains(parent)) message = parent;
        return message;
    }
}

/// <summary>A passive ability: nobody acts, but whom it hits or helps is seen to be, and by whom.</summary>
public class StyledPassiveVisuals : APassiveAbilityVisualsBase, IStyledVisuals
{
    private const float BetweenHits = 0.08f;

    [FromView] private string _name = "";
    [FromView] private Element _element;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => _element; set => _element = value; }

    protected override AbilityVisualsConfig Config => new(
        AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit
        | AbilityVisualsOption.DoesntWaitForIdleCasterBeforeExecution | AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    protected virtual IEnumerator Show() { yield break; }

    protected override IEnumerator ExecuteInternal()
    {
        var concerned = Caster == null ? [] : GetConcerned();
        if (HitTargets.Count == 0 && concerned.Count == 0) yield break;
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(_name, _element));
        yield return Show();
        HitTargets.RemoveAll(TargetsHit.Contains);
        foreach (var target in HitTargets.ToArray())
        {
            Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect("burst", _element), false, hitEffectScale: 0.8f * this.Closeness);
            if (Utils.Board.Tiles.Get(target) is { } place) BattleFeel.LightUp(Views, place.Position, _element, 5);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenHits);
        }
        yield return this.Reach(concerned, _element);
    }
}

/// <summary>What the looks have in common.</summary>
internal static class StyledVisualsExtensions
{
    private const float BetweenGifts = 0.06f, MostLinks = 8, ArrivalTime = 0.2f, NearestView = 17, LargestFactor = 1.35f;

    /// <summary>Light goes from the caster to everybody concerned, and shows there what it brings. What it does is played afterwards.</summary>
    public static IEnumerator Reach(this AbilityVisualsBase visuals, List<(IBoardElementView Element, Concern How, IMessage Message)> concerned, Element element)
    {
        var open = concerned.FindAll(other => other.How != Concern.Move && !other.Message.WasExecuted);
        if (open.Count == 0) yield break;
        yield return visuals.Send([.. open.Select(other => (other.Element, KindOf(other.How)))], element);
        yield return visuals.Utils.Flow.Wait.WaitForSeconds(ArrivalTime);
    }

    /// <summary>Ends when all have arrived.</summary>
    /// <param name="places">With what is seen there; nothing but the light that arrives without it.</param>
    public static IEnumerator Send(this AbilityVisualsBase visuals, List<(IBoardElementView Place, string Kind)> places, Element element)
    {
        var (caster, utils, flying) = (visuals.Caster, visuals.Utils, 0);
        foreach (var (place, kind) in places)
        {
            if (caster.IsNullOrDisposed() || place == caster || places.Count > MostLinks)
            {
                if (kind != null) visuals.ShowAt(place, kind, element);
                continue;
            }
            flying++;
            utils.Effects.Projectiles.SpawnProjectile(
                AbilityArt.Light(element), caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, MiddleOf(place), onHit: _ =>
                {
                    if (kind != null) visuals.ShowAt(place, kind, element);
                }, onFinish: () => flying--);
            yield return utils.Flow.Wait.WaitForSeconds(BetweenGifts);
        }
        yield return utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    public static void ShowAt(this AbilityVisualsBase visuals, IBoardElementView place, string kind, Element element, float size = 1)
    {
        if (place is null or AUnitView { IsDisposed: true }) return;
        // Much white light would hide whom it stands for.
        if (element == Element.Steel && kind is "column" or "motes" or "aura" or "warp" or "bless" or "gather") element = Element.Energy;
        visuals.Utils.Effects.Instantiate.CreateObject(
            AbilityArt.Effect(kind, element), place is TileView tile ? tile.PositionWithOffset : place.Position, Quaternion.Identity, true, size * visuals.Closeness);
    }

    extension(AbilityVisualsActions visuals)
    {
        /// <summary>From far away all is shown larger than it is, or nobody would see it.</summary>
        public float Closeness => visuals.Views?.GameCamera?.MainCamera is { } camera && camera != null ? Math.Clamp(camera.Size / NearestView, 1, LargestFactor) : 1;
    }

    public static Vector3 MiddleOf(IBoardElementView place) =>
        place is AUnitView { IsDisposed: false } unit ? unit.GetPivotPoint(UnitViewPivotPoint.Chest).Position : place is TileView tile ? tile.PositionWithOffset : place.Position;

    private static string KindOf(Concern how) => how switch { Concern.Help => "motes", Concern.Harm => "shadow", Concern.Arrival => "warp", _ => "dust" };
}

/// <summary>
/// An effect that is told to the player is seen when somebody gets it: light for what helps, darkness for what harms. What lies on the ground covers it in the
/// colour of its element as long as it is there.
/// </summary>
public class StyledEffectVisuals : DefaultTriggeredEffectVisuals, IStyledVisuals
{
    [FromView] private string _name = "";
    [FromView] private Element _element;
    private SceneObject _onGround;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => _element; set => _element = value; }

    protected override IEnumerator ReceiveEffectInternal()
    {
        // What belongs to the land for good is part of the tile's model.
        if (TargetActor == null && TargetTile is { } tile && Step.Tags.ContainsKey(TagKey.Effect_RemainingTurns) && !StaticBattleRules.Effect.IsInvisible(EffectType))
            ShowOnGround(tile);
        if (TargetActor is not { IsDisposed: false } || TargetActor.IsDead()) yield break;
        var isHarm = StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(EffectType);
        if (!isHarm && !StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(EffectType) && !StaticBattleRules.Effect.HasUniqueIcon(EffectType)) yield break;
        // The sign that stays says what it is; here only something arrives.
        var isShield = UnitStates.StateOf(EffectType) == State.Shielded;
        Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect(isHarm ? "shadow" : isShield ? "ward" : "aura", _element), TargetActor.Position, Quaternion.Identity, true, 0.8f * this.Closeness);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(isHarm ? "debuff" : "buff"));
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (HasAnotherEffect) yield break;
        Utils.Effects.Fade.FadeOutAndDestroy(_onGround);
        _onGround = null;
    }

    private void ShowOnGround(TileView tile)
    {
        if (_onGround != null) return;
        _onGround = Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("pool", _element, 1), tile);
        Utils.Effects.Fade.FadeIn(_onGround);
    }
}
