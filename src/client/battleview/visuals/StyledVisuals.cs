#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// An active ability whose look follows from its name and from what happens: blows, shots, beams, waves and strikes from above, in the colours of its element.
/// Light gathers around the caster and below those whom it is about to concern, and then goes from the one to the others.
/// </summary>
internal sealed class StyledAbilityVisuals : AActiveAbilityVisualsBase, IStyledVisuals
{
    private const float BetweenBlows = 0.1f, FallTime = 0.35f, WaveTime = 0.09f;

    [FromView] private string _name = "";
    [FromView] private Element _element;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => _element; set => _element = value; }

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
        var kind = EffectArt.KindOf(_name);
        var concerned = GetConcerned();
        Mark(concerned);
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        Utils.Actions.Animate.PlayCasterActiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, AWeaponAttackAbilityVisualsBase.FIRE_EVENT, delay1Frame: true);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(_name, _element));
        if (HitTargets.Count > 0)
        {
            var blow = HitTargets[0];
            ShineOnMoved(concerned.FindAll(other => Utils.Stream.Messages.IsBefore(CommonSibling(blow, other.Message), CommonSibling(other.Message, blow))));
            yield return PlayWhatComesBefore(blow);
            yield return Hit(kind);
        }
        ShineOnMoved(concerned);
        yield return this.Reach(concerned, _element);
        yield return Utils.Flow.Wait.WaitForCasterAbilityAnimationToFinish();
    }

    /// <summary>Where the eye should go while the caster makes ready: red rings close around those who will suffer, green ones around those whom it helps.</summary>
    private void Mark(List<(IBoardElementView Element, Concern How, IMessage Message)> concerned)
    {
        if (Caster.IsNullOrDisposed()) return;
        ShowAt(Caster, "aura", 1.2f);
        HashSet<Vector3> known = [Caster.Position];
        foreach (var target in HitTargets) Aim(Utils.Board.Tiles.Get(target), Element.Blood);
        foreach (var (place, how, _) in concerned) Aim(place, how switch { Concern.Help => Element.Nature, Concern.Harm => Element.Blood, _ => _element });
        Aim(InitialTarget, _element);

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
            "beam" => HitEach(BetweenBlows, "burst", target => Shine(Utils.Board.Units.GetActor(target))),
            "rain" or "flyer" or "column" or "shadow" => StrikeFromAbove(kind),
            "ring" or "dome" or "dust" or "aura" or "motes" => SendWave(),
            _ when isNear => HitEach(BetweenBlows, "slash", null),
            _ => Shoot(),
        };
    }

    private IEnumerator HitEach(float seconds, string effect, Action<GroupMessage> before)
    {
        foreach (var target in HitTargets.ToArray())
        {
            before?.Invoke(target);
            HitNow(target, effect);
            yield return Utils.Flow.Wait.WaitForSeconds(seconds);
        }
    }

    private IEnumerator Shoot()
    {
        var flying = HitTargets.Count;
        ProjectileInfo info = new() { ObjectToInstantiateOnImpactScale = 1.3f };
        foreach (var target in HitTargets.ToArray())
        {
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Projectile(_element, isHeavy: HitTargets.Count == 1), Caster, target, true, info, onFinish: () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenBlows);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    private IEnumerator StrikeFromAbove(string kind)
    {
        var places = HitTargets.ConvertAll(target => Utils.Board.Tiles.Get(target)).Distinct().ToArray();
        yield return SendTo(GetInitialTarget() ?? places.FirstOrDefault());
        foreach (var place in places) ShowAt(place, kind);
        yield return Utils.Flow.Wait.WaitForSeconds(FallTime);
        Utils.Effects.Camera.PlayDefaultCameraShake();
        yield return HitEach(places.Length > 1 ? BetweenBlows / 2 : 0, "burst", null);
    }

    /// <summary>It starts at the caster, or where the ability was aimed, and reaches the near ones first.</summary>
    private IEnumerator SendWave()
    {
        var center = GetInitialTarget() ?? Caster;
        yield return SendTo(center);
        Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect("ring", _element, 1.8f), center.Position, Quaternion.Identity, true);
        Utils.Effects.Camera.PlayMinorCameraShake();
        var reached = 0;
        foreach (var ring in HitTargets.GroupBy(target => Utils.Board.Geometry.GetDistance(center, Utils.Board.Tiles.Get(target))).OrderBy(ring => ring.Key).ToArray())
        {
            yield return Utils.Flow.Wait.WaitForSeconds((ring.Key - reached) * WaveTime);
            reached = ring.Key;
            foreach (var target in ring) HitNow(target, "burst");
        }
    }

    /// <summary>What begins far from the caster still comes from him.</summary>
    private IEnumerator SendTo(IBoardElementView place)
    {
        if (place != null && Utils.Board.Geometry.GetDistance(Caster, place) > 1) yield return this.Send([(place, null)], _element);
    }

    private void Shine(IBoardElementView target)
    {
        if (Caster.IsNullOrDisposed() || target == null) return;
        var ray = Utils.Effects.Instantiate.InstantiateEffect(AbilityArt.Effect("beam", _element, 0.7f), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position);
        if (ray.Transform.Find("End") is { } end) end.Position = StyledVisualsExtensions.MiddleOf(target);
    }

    private void HitNow(GroupMessage target, string effect) =>
        Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect(effect, _element, 0.8f), false, CreateObjectPosition.TargetBase);

    private void ShowAt(IBoardElementView place, string kind, float size = 1) => this.ShowAt(place, kind, _element, size);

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
        if (message == MainGroup || message.Parent is not { } group) yield break;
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
internal sealed class StyledPassiveVisuals : APassiveAbilityVisualsBase, IStyledVisuals
{
    private const float BetweenHits = 0.08f;

    [FromView] private string _name = "";
    [FromView] private Element _element;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => _element; set => _element = value; }

    protected override AbilityVisualsConfig Config => new(
        AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit
        | AbilityVisualsOption.DoesntWaitForIdleCasterBeforeExecution | AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    protected override IEnumerator ExecuteInternal()
    {
        var concerned = Caster == null ? [] : GetConcerned();
        if (HitTargets.Count == 0 && concerned.Count == 0) yield break;
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(_name, _element));
        foreach (var target in HitTargets.ToArray())
        {
            Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect("burst", _element, 0.7f), false);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenHits);
        }
        yield return this.Reach(concerned, _element);
    }
}

/// <summary>What the looks have in common.</summary>
internal static class StyledVisualsExtensions
{
    private const float BetweenGifts = 0.06f, MostLinks = 8, ArrivalTime = 0.2f;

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
        if (element == Element.Steel && kind is "column" or "motes" or "aura") element = Element.Energy;
        visuals.Utils.Effects.Instantiate.CreateObject(
            AbilityArt.Effect(kind, element, size), place is TileView tile ? tile.PositionWithOffset : place.Position, Quaternion.Identity, true);
    }

    public static Vector3 MiddleOf(IBoardElementView place) =>
        place is AUnitView { IsDisposed: false } unit ? unit.GetPivotPoint(UnitViewPivotPoint.Chest).Position : place is TileView tile ? tile.PositionWithOffset : place.Position;

    private static string KindOf(Concern how) => how switch { Concern.Help => "motes", Concern.Harm => "shadow", Concern.Arrival => "column", _ => "dust" };
}

/// <summary>
/// An effect that is told to the player is seen when somebody gets it: light for what helps, darkness for what harms. What lies on the ground covers it in the
/// colour of its element as long as it is there.
/// </summary>
internal sealed class StyledEffectVisuals : DefaultTriggeredEffectVisuals, IStyledVisuals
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
        Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect(isHarm ? "shadow" : "aura", _element, 0.8f), TargetActor.Position, Quaternion.Identity, true);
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
