using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// An active ability that is shown by what its content says and by what happens: blows, shots, beams, waves and strikes from above, in the colours of its element.
/// </summary>
/// <remarks>A class derived from it adds what is particular in <see cref="AbilityMoves.Show"/>, mostly with one of the moves.</remarks>
public class StyledAbilityVisuals : AActiveAbilityVisualsBase
{
    public StyledAbilityVisuals() { }

    /// <summary>For classes of a single line.</summary>
    protected StyledAbilityVisuals(Move move) => _move = move;

    protected override GroupMessage GetMainGroup() => FindBlows();
    protected override bool StrikesInnerGroups => true;
    protected override IEnumerator ExecuteInternal() => Act();
}

/// <summary>A passive ability: mostly nobody acts, but whom it hits or helps is seen to be, and by whom: its thing lies below the caster for a moment.</summary>
public class StyledPassiveVisuals : APassiveAbilityVisualsBase
{
    private const float BetweenHits = 0.08f;
    private readonly bool _acts;

    public StyledPassiveVisuals() { }

    /// <param name="acts">It does not just happen: the caster is seen to do it.</param>
    protected StyledPassiveVisuals(bool acts) => _acts = acts;

    protected override AbilityVisualsConfig Config => new(
        AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit
        | AbilityVisualsOption.DoesntWaitForIdleCasterBeforeExecution | AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    /// <summary>What comes all the time must not wear the players out.</summary>
    protected override bool Shakes => false;
    protected override bool StrikesInnerGroups => true;

    /// <summary>Most abilities that concern nobody just now are not shown at all.</summary>
    protected virtual bool IsAlwaysSeen => false;

    /// <summary>What is only one part of something that was shown already, or no news for anybody.</summary>
    protected virtual bool IsHidden => false;

    protected override void Announce()
    {
        if (!IsHidden) base.Announce();
    }

    /// <summary>What the caster does before anything happens.</summary>
    protected virtual IEnumerator MakeReady()
    {
        if (_acts) yield return TurnAndLetGo();
    }

    /// <summary>Whom the caster looks at meanwhile.</summary>
    protected virtual IBoardElementView? FindAim() => GetConcerned().Find(other => other.Element != Caster).Element ?? GetInitialTarget();

    /// <summary>He turns to whom it concerns, and all waits until his clip lets go. Whoever has fallen only has it happen.</summary>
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
        // An attack with the caster's own weapon hits by itself.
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

/// <summary>
/// What an ability has prepared earlier, and now lets go: it is shown like an ability that somebody uses just now.
/// </summary>
public class DelayedAbilityVisuals : StyledPassiveVisuals
{
    public DelayedAbilityVisuals() { }

    /// <summary>For classes of a single line.</summary>
    protected DelayedAbilityVisuals(Move move) => _move = move;

    /// <summary>The flag of the animator by which the caster has waited.</summary>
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

/// <summary>It comes even when whoever has prepared it has fallen meanwhile: from the sky then.</summary>
public abstract class OutlivingVisuals : DelayedAbilityVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit);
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
        // What somebody gives himself has no way to go.
        if (!visuals.Caster.IsNullOrDisposed() && open.Exists(other => other.Element != visuals.Caster)) yield return visuals.Utils.Flow.Wait.WaitForSeconds(ArrivalTime);
    }

    /// <summary>Ends when all have arrived.</summary>
    /// <param name="places">With what is seen there; nothing but the light that arrives without it.</param>
    /// <param name="onArrival">What it brings there.</param>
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
                AbilityArt.Light(element), caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, MiddleOf(place), onHit: _ =>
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
        // Much white light would hide whom it stands for.
        if (element == Element.Steel && kind is "column" or "motes" or "aura" or "ward" or "warp" or "bless" or "gather") element = Element.Energy;
        visuals.Utils.Effects.Instantiate.CreateObject(
            AbilityArt.Effect(kind, element), place is TileView tile ? tile.PositionWithOffset : place.Position, BattleShape.ToPlayer, true, size * visuals.Closeness);
    }

    /// <summary>A small sign that comes over somebody.</summary>
    public static void ShowThingAt(this AbilityVisualsActions visuals, IBoardElementView? place, string? thing, Element element, float size = 0.42f)
    {
        if (string.IsNullOrEmpty(thing) || place is null or AUnitView { IsDisposed: true }) return;
        visuals.Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(thing, element, Gesture.Sink), place.Position, BattleShape.ToPlayer, true, size * visuals.Closeness);
    }

    extension(AbilityVisualsActions visuals)
    {
        /// <summary>From far away all is shown larger than it is, or nobody would see it.</summary>
        public float Closeness => visuals.Views?.GameCamera?.MainCamera is { } camera && camera != null ? Math.Clamp(camera.Size / NearestView, 1, LargestFactor) : 1;
    }

    public static Vector3 MiddleOf(IBoardElementView? place) =>
        place is AUnitView { IsDisposed: false } unit ? unit.GetPivotPoint(UnitViewPivotPoint.Chest).Position : place is TileView tile ? tile.PositionWithOffset : place!.Position;

    private static string KindOf(Concern how) => how switch { Concern.Help => "motes", Concern.Harm => "shadow", Concern.Arrival => "warp", _ => "dust" };
}

/// <summary>
/// An effect that is told to the player is seen when somebody gets it: light for what helps, darkness for what harms. What lies on the ground covers it in the
/// colour of its element as long as it is there.
/// </summary>
public class StyledEffectVisuals : DefaultTriggeredEffectVisuals, IStyledVisuals
{
    private const float BetweenHits = 0.1f;

    [FromView] private string _name = "";
    [FromView] private Element _element;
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
        // The sign that stays says what it is; here only something arrives.
        var isShield = UnitStates.StateOf(EffectType) == State.Shielded;
        // Red plates would look like a blow.
        this.ShowAt(TargetActor, isHarm ? "shadow" : isShield ? "ward" : "aura", isShield && Element == Element.Blood ? Element.Plasma : Element, 0.8f);
        this.ShowThingAt(TargetActor, Thing, Element);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(isHarm ? "debuff" : "buff"));
    }

    /// <summary>Hits that it adds to an attack are seen to be its own.</summary>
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

    /// <summary>They come when the attack itself is over.</summary>
    protected virtual IEnumerator WaitForAttack() => Utils.Flow.Wait.WaitForIdle(TargetUnit);

    /// <summary>The same sign lies below whoever is bound to the one who gets the effect.</summary>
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
        _onGround = Utils.Effects.Instantiate.InstantiateEffectOn(isThreat ? AbilityArt.LastingEffect("threat", Element, 1) : AbilityArt.Overlays(Element).GetPrefab(tile.IdWithVariation)!, tile);
        // Many tiles at once sound like one.
        Utils.Effects.Sound.PlaySfx(isThreat ? AbilityArt.Sound("debuff") : AbilityArt.Sound(Name, Element, strikes: false));
        if (!string.IsNullOrEmpty(Thing) && Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.Thing(Thing, Element, Gesture.Stay), tile)?.Transform is { } sign)
        {
            sign.SetParent(_onGround!.Transform);
            sign.Rotation = BattleShape.ToPlayer;
            // The ground and its marks stay visible around it.
            sign.LocalScale *= 0.6f;
        }
        Utils.Effects.Fade.FadeIn(_onGround);
    }
}
