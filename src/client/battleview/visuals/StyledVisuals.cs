#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// An active ability whose look follows from its name and from what happens: blows, shots, beams, waves and strikes from above, in the colours of its element.
/// </summary>
internal sealed class StyledAbilityVisuals : AActiveAbilityVisualsBase, IStyledVisuals
{
    private const float BetweenBlows = 0.1f, FallTime = 0.35f, WaveTime = 0.09f;

    [FromView] private string _name = "";
    [FromView] private Element _element;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => _element; set => _element = value; }

    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup) ?? RootGroup;

    protected override IEnumerator ExecuteInternal()
    {
        var kind = EffectArt.KindOf(_name);
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        Utils.Actions.Animate.PlayCasterActiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, AWeaponAttackAbilityVisualsBase.FIRE_EVENT, delay1Frame: true);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(_name, _element));
        foreach (var arrival in GetGroupMessages(GroupType.AddUnit)) ShowOn(Utils.Board.Tiles.GetSpawnTile(arrival), "column");
        if (HitTargets.Count > 0)
        {
            // Steps to the target and the like come before the blows.
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesBefore(MainGroup, GetChildOfMainGroup(HitTargets[0]));
            yield return Hit(kind);
        }
        else if (!Caster.IsNullOrDisposed())
        {
            Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect(kind is "burst" or "slash" or "trail" or "beam" ? "ring" : kind, _element), Caster.Position, Quaternion.Identity, true);
        }
        yield return Utils.Flow.Wait.WaitForCasterAbilityAnimationToFinish();
    }

    private IEnumerator Hit(string kind)
    {
        var isNear = HitTargets.TrueForAll(target => Utils.Board.Geometry.GetDistance(Caster, Utils.Board.Tiles.Get(target)) <= 1);
        return kind switch
        {
            "beam" => HitEach(BetweenBlows, "burst", Shine),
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
        foreach (var place in places) ShowOn(place, kind);
        yield return Utils.Flow.Wait.WaitForSeconds(FallTime);
        Utils.Effects.Camera.PlayDefaultCameraShake();
        yield return HitEach(places.Length > 1 ? BetweenBlows / 2 : 0, "burst", null);
    }

    /// <summary>It starts at the caster, or where the ability was aimed, and reaches the near ones first.</summary>
    private IEnumerator SendWave()
    {
        var center = GetInitialTarget() ?? Caster;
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

    private void Shine(GroupMessage target)
    {
        if (Caster.IsNullOrDisposed() || Utils.Board.Units.GetActor(target) is not { } unit) return;
        var (from, to) = (Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, unit.GetPivotPoint(UnitViewPivotPoint.Chest).Position);
        var ray = Utils.Effects.Instantiate.InstantiateEffect(AbilityArt.Effect("beam", _element, 0.7f), from);
        if (ray.Transform.Find("End") is { } end) end.Position = to;
    }

    private void HitNow(GroupMessage target, string effect) =>
        Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect(effect, _element, 0.8f), false, CreateObjectPosition.TargetBase);

    private void ShowOn(TileView tile, string kind)
    {
        if (tile != null) Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect(kind, _element), tile.PositionWithOffset, Quaternion.Identity, true);
    }

    private IMessage GetChildOfMainGroup(IMessage message)
    {
        while (message.Parent != null && message.Parent != MainGroup) message = message.Parent;
        return message;
    }
}

/// <summary>A passive ability: nobody acts, but whom it hits is seen to be hit.</summary>
internal sealed class StyledPassiveVisuals : APassiveAbilityVisualsBase, IStyledVisuals
{
    private const float BetweenHits = 0.08f;

    [FromView] private string _name = "";
    [FromView] private Element _element;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => _element; set => _element = value; }

    protected override AbilityVisualsConfig Config => new(
        AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit | AbilityVisualsOption.NeedsAtLeastOneHitTarget
        | AbilityVisualsOption.DoesntWaitForIdleCasterBeforeExecution | AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    protected override IEnumerator ExecuteInternal()
    {
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(_name, _element));
        foreach (var target in HitTargets.ToArray())
        {
            Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect("burst", _element, 0.7f), false);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenHits);
        }
    }
}

/// <summary>An effect that is told to the player is seen when somebody gets it: light for what helps, darkness for what harms.</summary>
internal sealed class StyledEffectVisuals : DefaultTriggeredEffectVisuals, IStyledVisuals
{
    [FromView] private string _name = "";
    [FromView] private Element _element;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => _element; set => _element = value; }

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (TargetActor.IsNullOrDisposed() || TargetActor.IsDead()) yield break;
        var isHarm = StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(EffectType);
        if (!isHarm && !StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(EffectType) && !StaticBattleRules.Effect.HasUniqueIcon(EffectType)) yield break;
        Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect(isHarm ? "shadow" : "aura", _element, 0.8f), TargetActor.Position, Quaternion.Identity, true);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(isHarm ? "debuff" : "buff"));
    }
}
