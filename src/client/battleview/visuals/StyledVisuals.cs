using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The visuals of an active ability, which are determined by the content and the events: hits, shots, rays, waves and attacks from above in the colours of the element.</summary>
/// <remarks>Subclasses add special animations in <see cref="AbilityMoves.Show"/>, mostly with one of the moves.</remarks>
public class StyledAbilityVisuals : AActiveAbilityVisualsBase
{
    public StyledAbilityVisuals() { }

    /// <summary>For subclasses that need no code of their own.</summary>
    protected StyledAbilityVisuals(Move move) => _move = move;

    protected override GroupMessage GetMainGroup() => FindBlows();
    protected override bool StrikesInnerGroups => true;
    protected override IEnumerator ExecuteInternal() => Act();
}

/// <summary>
/// The visuals of a passive ability. Usually no unit acts, but its effects on other units are shown. The ability's object lies below the caster for a moment to show where they come from.
/// </summary>
public class StyledPassiveVisuals : APassiveAbilityVisualsBase
{
    private const float BetweenHits = 0.08f;
    private readonly bool _acts;

    public StyledPassiveVisuals() { }

    /// <param name="acts">Whether the caster plays an animation for the ability.</param>
    protected StyledPassiveVisuals(bool acts) => _acts = acts;

    protected override AbilityVisualsConfig Config => new(
        AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit
        | AbilityVisualsOption.DoesntWaitForIdleCasterBeforeExecution | AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    /// <summary>Passive abilities are frequent, so they don't shake the camera.</summary>
    protected override bool Shakes => false;
    protected override bool StrikesInnerGroups => true;

    /// <summary>Whether the ability is shown even if it affects no unit at the moment.</summary>
    protected virtual bool IsAlwaysSeen => false;

    /// <summary>Whether the ability isn't shown, because it is a part of another one or because its effect is obvious.</summary>
    protected virtual bool IsHidden => false;

    protected override void Announce()
    {
        if (!IsHidden) base.Announce();
    }

    /// <summary>Prepares the caster before the effects.</summary>
    protected virtual IEnumerator MakeReady()
    {
        if (_acts) yield return TurnAndLetGo();
    }

    /// <summary>The unit to which the caster turns while he prepares.</summary>
    protected virtual IBoardElementView? FindAim() => GetConcerned().Find(other => other.Element != Caster).Element ?? GetInitialTarget();

    /// <summary>Turns the caster to the affected unit and waits for the right moment of his clip. A dead caster is skipped.</summary>
    private IEnumerator TurnAndLetGo()
    {
        var aim = FindAim();
        yield return Utils.Flow.Wait.WaitWhile(() => !Caster.IsNullOrDisposed() && Caster.State is not (UnitState.Idle or UnitState.Dying or UnitState.Dead));
        if (Caster.IsNullOrDisposed() || Caster.State != UnitState.Idle) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(aim);
        Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment, delay1Frame: true);
    }

    protected override IEnumerator ExecuteInternal()
    {
        var concerned = GetConcerned();
        if (IsHidden || HitTargets.Count == 0 && !IsAlwaysSeen && !BringsAttacks && (concerned.Count == 0 || IsHabit) && GetShotsAtNobody().Count == 0) yield break;
        ShowSign(SlightSign);
        yield return MakeReady();
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(SoundName, Element, HitTargets.Count > 0));
        yield return Show();
        // The attack with the caster's own weapon has already played these hits.
        HitTargets.RemoveAll(target => !IsLeft(target) || target.WasExecuted);
        foreach (var target in HitTargets.ToArray())
        {
            Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect("burst", Element), false, hitEffectScale: 0.8f * this.Closeness);
            if (Utils.Board.Tiles.Get(target) is { } place) BattleFeel.LightUp(Views, place.Position, Element, 5);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenHits);
        }
        concerned.RemoveAll(other => IsTold(other.Element));
        yield return this.Reach(concerned, Element);
    }
}

/// <summary>The visuals of an ability that was prepared earlier and takes effect now. They are like those of an active ability.</summary>
public class DelayedAbilityVisuals : StyledPassiveVisuals
{
    public DelayedAbilityVisuals() { }

    /// <summary>For subclasses that need no code of their own.</summary>
    protected DelayedAbilityVisuals(Move move) => _move = move;

    /// <summary>The flag of the animator that is set while the caster waits.</summary>
    protected virtual string Pose => "";
    protected override AbilityVisualsConfig Config => new();
    protected override bool Shakes => true;
    protected override GroupMessage GetMainGroup() => FindBlows();
    protected override IEnumerator ExecuteInternal() => Act();

    protected override void Animate()
    {
        if (Pose != "") Caster.SetAnimatorParameter(Pose, false);
        base.Animate();
    }
}

/// <summary>The visuals of a prepared ability that takes effect even if the caster has died. It comes from the sky then.</summary>
public abstract class OutlivingVisuals : DelayedAbilityVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit);
}

/// <summary>Methods for all visuals whose art comes from the content.</summary>
internal static class StyledVisualsExtensions
{
    private const float BetweenGifts = 0.06f, MostLinks = 8, ArrivalTime = 0.2f, NearestView = 17, LargestFactor = 1.35f;

    /// <summary>Lets lights fly from the caster to all affected units and tiles, and shows the kind of effect there. The effects themselves are played afterwards.</summary>
    public static IEnumerator Reach(this AbilityVisualsBase visuals, List<(IBoardElementView Element, Concern How, IMessage Message)> concerned, Element element)
    {
        var open = concerned.FindAll(other => other.How != Concern.Move && !other.Message.WasExecuted);
        if (open.Count == 0) yield break;
        yield return visuals.Send([.. open.Select(other => (other.Element, KindOf(other.How)))], element);
        // The caster himself needs no light that flies to him.
        if (!visuals.Caster.IsNullOrDisposed() && open.Exists(other => other.Element != visuals.Caster)) yield return visuals.Utils.Flow.Wait.WaitForSeconds(ArrivalTime);
    }

    /// <summary>Sends lights to the places, and ends when all of them have arrived.</summary>
    /// <param name="places">The places with the effect that is shown at each of them; null for the light alone.</param>
    /// <param name="onArrival">Called at the arrival of each light.</param>
    public static IEnumerator Send(this AbilityVisualsBase visuals, List<(IBoardElementView Place, string? Kind)> places, Element element, Action<IBoardElementView>? onArrival = null)
    {
        var (caster, utils, flying) = (visuals.Caster, visuals.Utils, 0);
        foreach (var (place, kind) in places)
        {
            if (caster.IsNullOrDisposed() || place == caster || places.Count > MostLinks)
            {
                if (kind != null) visuals.ShowAt(place, kind, element);
                onArrival?.Invoke(place);
                continue;
            }
            flying++;
            utils.Effects.Projectiles.SpawnProjectile(
                AbilityArt.Glint(element), caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, MiddleOf(place), onHit: _ =>
                {
                    if (kind != null) visuals.ShowAt(place, kind, element);
                    onArrival?.Invoke(place);
                }, onFinish: () => flying--);
            yield return utils.Flow.Wait.WaitForSeconds(BetweenGifts);
        }
        yield return utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    public static void ShowAt(this AbilityVisualsActions visuals, IBoardElementView? place, string kind, Element element, float size = 1)
    {
        if (place is null or AUnitView { IsDisposed: true }) return;
        // Too much white light would hide the unit.
        if (element == Element.Steel && kind is "column" or "motes" or "aura" or "ward" or "warp" or "bless" or "gather") element = Element.Energy;
        visuals.Utils.Effects.Instantiate.CreateObject(
            AbilityArt.Effect(kind, element), place is TileView tile ? tile.PositionWithOffset : place.Position, BattleShape.ToPlayer, true, size * visuals.Closeness);
    }

    /// <summary>Shows a small symbol over a unit or a tile.</summary>
    public static void ShowThingAt(this AbilityVisualsActions visuals, IBoardElementView? place, string? thing, Element element, float size = 0.42f)
    {
        if (string.IsNullOrEmpty(thing) || place is null or AUnitView { IsDisposed: true }) return;
        visuals.Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(thing, element, Gesture.Sink), place.Position, BattleShape.ToPlayer, true, size * visuals.Closeness);
    }

    extension(AbilityVisualsActions visuals)
    {
        /// <summary>The factor by which effects are enlarged when the camera is far away.</summary>
        public float Closeness => visuals.Views?.GameCamera?.MainCamera is { } camera && camera != null ? Math.Clamp(camera.Size / NearestView, 1, LargestFactor) : 1;
    }

    public static Vector3 MiddleOf(IBoardElementView? place) =>
        place is AUnitView { IsDisposed: false } unit ? unit.GetPivotPoint(UnitViewPivotPoint.Chest).Position : place is TileView tile ? tile.PositionWithOffset : place!.Position;

    private static string KindOf(Concern how) => how switch { Concern.Help => "motes", Concern.Harm => "shadow", Concern.Arrival => "warp", _ => "dust" };
}

/// <summary>
/// The visuals of an effect that players are told about. They show its start: a light for a helpful effect, darkness for a harmful one. An effect on the ground covers it in the colour of its element for as long as it lasts.
/// </summary>
public class StyledEffectVisuals : DefaultTriggeredEffectVisuals, IStyledVisuals
{
    private const float BetweenHits = 0.1f;

    [Setting] private string _name = "";
    [Setting] private Element _element;
    private SceneObject? _onGround;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => SeenAs?.Element ?? _element; set => _element = value; }
    private string? Thing => SeenAs?.Thing;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (TargetActor == null && TargetTile is { } tile && AbilityArt.StaysOnGround(Step, EffectType)) ShowOnGround(tile);
        if (TargetActor is not { IsDisposed: false } || TargetActor.IsDead()) yield break;
        var isHarm = UnitStates.IsHarm(EffectType);
        if (!isHarm && Thing == null && !StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(EffectType) && !StaticBattleRules.Effect.HasUniqueIcon(EffectType)) yield break;
        // The lasting mark on the unit explains the effect, so only its arrival is shown here.
        var isShield = UnitStates.StateOf(EffectType) == State.Shielded;
        // Red plates would look like a hit.
        this.ShowAt(TargetActor, isHarm ? "shadow" : isShield ? "ward" : "aura", isShield && Element == Element.Blood ? Element.Plasma : Element, 0.8f);
        this.ShowThingAt(TargetActor, Thing, Element);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(isHarm ? "debuff" : "buff"));
    }

    /// <summary>Shows that the additional hits of an attack come from the effect.</summary>
    protected override IEnumerator ExecuteAdditionalHitsInternal(GroupMessage groupMessage)
    {
        yield return WaitForAttack();
        foreach (var hit in groupMessage.GetGroupMessages(GroupType.Damage).ToArray())
        {
            this.ShowAt(Utils.Board.Units.Get(hit), "burst", Element, 0.75f);
            Utils.Flow.Execute.ExecuteMessage(hit);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenHits);
        }
    }

    /// <summary>Waits until the attack itself is over.</summary>
    protected virtual IEnumerator WaitForAttack() => Utils.Flow.Wait.WaitForIdle(TargetUnit);

    /// <summary>Shows the same symbol below the unit that is bound to the target.</summary>
    protected void ShowBond()
    {
        if (Utils.Stream.Info.GetUnit(Step, TagKey.BondEffect_BondedId) is { } other) this.ShowThingAt(other, Thing, Element);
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
        var isThreat = AbilityArt.IsThreat(EffectType);
        _onGround = Utils.Effects.Instantiate.InstantiateEffectOn(isThreat ? IsOfOwnSide ? AbilityArt.OwnStrike : AbilityArt.LastingEffect("threat", Element, 1) : AbilityArt.Overlays(Element).GetPrefab(tile.IdWithVariation)!, tile);
        if (isThreat) LeaveSignToUnit(_onGround, tile);
        // For many tiles at once there is a single sound.
        Utils.Effects.Sound.PlaySfx(isThreat ? AbilityArt.Sound("debuff") : AbilityArt.Sound(Name, Element, strikes: false));
        // The bubbles of a puddle say enough.
        if (!isThreat && Element != Element.Toxic && !string.IsNullOrEmpty(Thing) && Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.Thing(Thing, Element, Gesture.Stay), tile)?.Transform is { } sign)
        {
            sign.SetParent(_onGround!.Transform);
            sign.Rotation = BattleShape.ToPlayer;
            // The symbol is smaller than the tile, so that the ground and its marks stay visible.
            sign.LocalScale *= 0.6f;
        }
        if (Element == Element.Fire && !isThreat && _onGround != null) tile.CharPlants(_onGround);
        Utils.Effects.Fade.FadeIn(_onGround);
    }
}
