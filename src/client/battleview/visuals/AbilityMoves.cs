using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The ways in which new units arrive.</summary>
/// <remarks>The units of a flock come from the same place, while other flying units each come from their own.</remarks>
public enum Arrival { FromGround, OnFoot, FromAround, FromSky, FromFar, Growing, FromCaster, Thrown, FromSide, OutOfCaster, OverLand, OnWings, InFlock }

/// <summary>The moves that an ability can use by name alone, without further settings.</summary>
public enum Move { None, Blow, Charge, Shot, Splash, Salvo, Beam, Chain, Bombard, Smite, Flyby, Pulse, Spread, Ricochet, Breathe, Reel, Bless, Curse, Aim }

/// <summary>
/// The animations from which the visuals of active and passive abilities are composed. Each one plays the hits or messages that are still left when it begins, and uses the ability's <see cref="Thing"/> in its own way. Times are in seconds of the battle.
/// </summary>
public abstract partial class AbilityMoves : AbilityVisualsBase, IStyledVisuals
{
    private const float BetweenBlows = 0.1f, BetweenShots = 0.07f, FallTime = 0.3f, BetweenShells = 0.12f, WaveTime = 0.09f, SweepTime = 0.24f, RayTime = 0.16f, ArrivalTime = 0.28f,
        LeapTime = 0.42f, LeapHeight = 7, ChargeTime = 0.075f, SpreadTime = 0.12f, LinkTime = 0.13f, WalkTime = 0.3f, FlightTime = 0.55f, FlightHeight = 6, BetweenFlights = 0.15f, HopTime = 0.25f, HopHeight = 1.5f, SkyHeight = 12,
        PulseTime = 0.16f, CrouchTime = 0.2f, VanishTime = 0.2f,
        DeathTime = 0.9f, FlybyTime = 0.8f, FlybyHeight = 6, FlybyReach = 14, FlyerSize = 1.2f, LowFlyerSize = 0.8f, HighFlyerSize = 1.5f;

    /// <summary>The size of signs for abilities that work by themselves.</summary>
    protected const float SlightSign = 0.9f;

    /// <summary>The places at which a move has already shown an effect.</summary>
    private readonly HashSet<IBoardElementView> _told = [];

    /// <summary>The place where the ability's object has landed.</summary>
    private IBoardElementView? _thrownAt;

    private IEnumerable<GroupMessage> Left => HitTargets.Where(IsLeft);

    protected bool IsTold(IBoardElementView place) => _told.Contains(place);
    protected bool IsLeft(GroupMessage target) => !target.WasExecuted && !TargetsHit.Contains(target);

    /// <summary>Plays a hit: its effect, its number, and its light on the units around.</summary>
    protected void Strike(GroupMessage target, string effect = "burst", float size = 0.9f)
    {
        if (!IsLeft(target)) return;
        if (effect == "slash") effect = AbilityArt.BlowOf(Caster.UnitId);
        Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect(effect, Element), false, CreateObjectPosition.TargetBase, size * this.Closeness);
        if (PlaceOf(target) is not { } place) return;
        BattleFeel.LightUp(Views, place.Position, Element);
        PlayGround(place);
    }

    /// <summary>Whether lasting effects start with each hit instead of after the last one.</summary>
    protected virtual bool LeavesEffectsAtOnce => false;

    /// <summary>Plays new effects on the ground together with the hit, not at the end of the ability.</summary>
    protected void PlayGround(IBoardElementView? place)
    {
        if ((place as TileView ?? (place as AUnitView)?.MainTile) is not { } tile) return;
        foreach (var group in RootGroup.GetGroupMessagesRecursively(GroupType.Effect_Refresh))
        {
            if (group.WasExecuted || !IsOwn(group)) continue;
            // Some effects cover several tiles. They are played with the hit on the last one.
            var covered = group.GetStepMessages(StepType.ReceiveEffect).Select(PlaceOfEffect).OfType<TileView>().Distinct().ToList();
            if (covered.Count == 1 && covered[0] == tile) Utils.Flow.Execute.ExecuteMessage(group);
        }

        TileView? PlaceOfEffect(StepMessage step) =>
            Views.GetTileView(step.EntityId) ?? (LeavesEffectsAtOnce ? Utils.Board.Units.Get(step.EntityId, skipPendingUnits: true)?.MainTile : null);
    }

    /// <summary>Breaks the ground. It is meant for the hardest hit of an ability.</summary>
    protected void Crash(IBoardElementView? place, float size = 1)
    {
        if (place == null) return;
        var isMighty = Might == Power.Mighty;
        Utils.Effects.Instantiate.CreateObject(
            AbilityArt.Effect("crash", Element, 1, isMighty ? 0.8f : 0.6f), place is TileView tile ? tile.PositionWithOffset : place.Position, Quaternion.Identity, true,
            size * (isMighty ? 1.2f : 0.85f) * this.Closeness);
        BattleFeel.LightUp(Views, place.Position, Element, 9, 0.4f);
        if (!Shakes) return;
        if (isMighty) Utils.Effects.Camera.PlayDefaultCameraShake();
        else Utils.Effects.Camera.PlayMinorCameraShake();
    }

    /// <summary>Shows a single movement of the ability's object.</summary>
    /// <returns>The seconds until the object hits; 0 without one.</returns>
    protected float ShowThing(IBoardElementView? place, Gesture gesture, float size = 1) => ShowThing(Thing, place, gesture, size);

    protected void ShowSign(float size = 1) => ShowSign(Sign, Caster, size);

    /// <summary>Shows a sign beside a unit, or at the place where the unit will appear.</summary>
    protected void ShowSign(string thing, IBoardElementView? whose, float size = SlightSign) => AbilitySigns.Show(Views, whose, thing, Element, size, Name.Split('_')[0]);

    protected float ShowThing(string thing, IBoardElementView? place, Gesture gesture, float size = 1)
    {
        if (thing == "" || place is null or AUnitView { IsDisposed: true }) return 0;
        Utils.Effects.Instantiate.CreateObject(
            AbilityArt.Thing(thing, Element, gesture), place is TileView tile ? tile.PositionWithOffset : place.Position, BattleShape.ToPlayer, true, size * this.Closeness);
        return PropMotion.TimesOf(gesture).Strikes;
    }

    /// <summary>Lets the ability's object hit in its own way. One that usually flies falls down.</summary>
    protected float ShowStroke(IBoardElementView? place, Gesture? gesture = null, float size = 1) => (gesture ?? PropArt.GestureOf(Thing)) switch
    {
        Gesture.Lie => 0, Gesture.Fly => ShowThing(place, Gesture.Fall, size), var own => ShowThing(place, own, size),
    };

    /// <summary>Shows the ability's object at a place that is being hit.</summary>
    protected void ShowStruck(IBoardElementView? place, float size = 1)
    {
        if (Thing == "" || PropArt.GestureOf(Thing) is Gesture.Lie || place is null or AUnitView { IsDisposed: true }) return;
        var own = PropArt.GestureOf(Thing);
        Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, own == Gesture.Fly ? Gesture.Fall : own), place.Position, BattleShape.ToPlayer, true, size * this.Closeness).Get<PropMotion>()?.Strike();
    }

    /// <summary>The seconds until the ability's object hits in its own way.</summary>
    private float TimeOfStroke => Thing == "" ? 0 : PropArt.GestureOf(Thing) switch { Gesture.Lie => 0, Gesture.Fly => PropMotion.TimesOf(Gesture.Fall).Strikes, var own => PropMotion.TimesOf(own).Strikes };

    /// <summary>Plays a hit at close range. The damage is shown when the ability's object has come down on the first target. Without an object the last hit on each target is the hardest.</summary>
    /// <param name="gesture">The object's movement; null for its own.</param>
    /// <param name="within">The group to which the hits are limited; null for all hits.</param>
    /// <param name="victim">The target to which the hits are limited; null for all targets.</param>
    protected IEnumerator Blow(Gesture? gesture = null, GroupMessage? within = null, EntityId? victim = null)
    {
        var targets = Left.Where(target => (within == null || IsWithin(target, within)) && (victim == null || target.EntityId == victim)).ToArray();
        // The object is shown only once, because several would hide the targets.
        var untilStruck = targets.Length > 0 ? ShowStroke(PlaceOf(targets[0]), gesture) : 0;
        if (untilStruck > 0) yield return Utils.Flow.Wait.WaitForSeconds(untilStruck);
        foreach (var unit in targets.GroupBy(target => target.EntityId).ToArray())
        {
            var blows = unit.ToArray();
            for (var i = 0; i < blows.Length; i++)
            {
                var isHeaviest = i == (untilStruck > 0 ? 0 : blows.Length - 1);
                if (isHeaviest) Crash(PlaceOf(blows[i]), 0.85f);
                Strike(blows[i], "slash", isHeaviest ? 1 : 0.75f);
                yield return Utils.Flow.Wait.WaitForSeconds(BetweenBlows);
            }
        }
    }

    /// <summary>Hits the targets around the caster one after the other, as the blade passes them.</summary>
    protected IEnumerator Sweep(float seconds = SweepTime, bool alsoThroughAir = false)
    {
        if (alsoThroughAir || Left.Any()) yield return Swing([.. Left], seconds);
    }

    /// <summary>The angle at which the caster's blade passes this place.</summary>
    protected float AngleOf(IBoardElementView? place) => Caster.IsNullOrDisposed() || place == null ? 0 : Caster.Transform.Forward.AngleTo(place.Position - Caster.Position);

    /// <summary>Moves the caster his whole way at once and hits the target at its end.</summary>
    /// <param name="rams">Whether he hits with his body, so that he raises no weapon before.</param>
    protected IEnumerator Charge(bool rams = false)
    {
        yield return Run(rams);
        yield return Blow(rams ? Gesture.Lie : null);
    }

    /// <summary>Moves the caster his whole way at once, with a trace of light behind him.</summary>
    /// <inheritdoc cref="Charge"/>
    protected IEnumerator Run(bool rams = false)
    {
        if (OwnMoves() is not [var first, ..] moves)
        {
            if (RunsFirst) yield return LetGo();
            yield break;
        }
        yield return PlayWhatLeadsTo(first);
        // The movement has to wait for the end of the caster's clip.
        yield return Utils.Flow.Wait.WaitForCasterIsIdle();
        var wake = Wake(Caster);
        ShowAt(Caster, "dust", 1.3f);
        Caster.SetMoveDuration(ChargeTime);
        try
        {
            yield return Utils.Actions.Move.MoveUnit(moves);
        }
        finally
        {
            Caster.ResetMoveDuration();
            EndWake(wake);
        }
        yield return PlayAnswersToWay();
        if (!Left.Any()) Crash(Caster, 0.8f);
        else if (rams) Animate();
        else if (RunsFirst) yield return LetGo();
    }

    /// <summary>Adds a trace of light and afterimages to a very fast unit.</summary>
    protected (SceneObject? Light, SpawnAfterImage? Images) Wake(AUnitView? unit)
    {
        var images = SpawnAfterImage.Of(unit, Element);
        if (images != null) images.Enabled = true;
        return (Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("trail", Element, 1.1f), unit, UnitViewPivotPoint.Chest), images);
    }

    protected void EndWake((SceneObject? Light, SpawnAfterImage? Images) wake)
    {
        if (wake.Images != null) wake.Images.Enabled = false;
        Utils.Effects.Fade.FadeOutAndDestroy(wake.Light);
    }

    /// <summary>Lets the caster jump high over the others to his destination, and hit the target when he lands.</summary>
    protected IEnumerator Leap(float seconds = LeapTime, float height = LeapHeight)
    {
        var gesture = (Gesture?)null;
        if (OwnMoves() is [var first, ..])
        {
            yield return PlayWhatLeadsTo(first);
            if (RunsFirst && !Caster.IsNullOrDisposed())
            {
                Animate();
                yield return Utils.Flow.Wait.WaitForSeconds(CrouchTime);
            }
            var isAnswered = IsAnswered;
            if (!isAnswered)
            {
                Utils.Flow.Wait.StartManagedCoroutine(StrikeInFlight());
                gesture = Gesture.Lie;
            }
            yield return Fly(seconds, height);
            if (RunsFirst) yield return isAnswered ? LetGo() : Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment);
        }
        else if (RunsFirst) yield return LetGo();
        yield return Blow(gesture);

        // The object is released early, because it needs time to fall.
        IEnumerator StrikeInFlight()
        {
            if (Left.FirstOrDefault() is not { } victim) yield break;
            yield return Utils.Flow.Wait.WaitForSeconds(seconds - TimeOfStroke);
            ShowStroke(PlaceOf(victim));
        }
    }

    /// <summary>Lets the caster fly high over the others to his destination.</summary>
    protected IEnumerator Fly(float seconds = LeapTime, float height = LeapHeight)
    {
        if (OwnMoves() is not [var first, ..] moves || Utils.Board.Tiles.GetTileFromMoveMessage(moves[^1]) is not { } tile) yield break;
        yield return PlayWhatLeadsTo(first);
        if (Caster.IsNullOrDisposed()) yield break;
        ShowAt(Caster, "dust", 1.3f);
        yield return Utils.Actions.Move.MoveInArcCoroutine(Caster, Caster.Position, EndOf(Caster, moves), seconds, height, 1.25f, GetInitialTarget());
        Crash(tile);
        Arrive(Caster, moves);
        yield return PlayAnswersToWay();
    }

    /// <summary>Lets the caster disappear and appear at his destination.</summary>
    protected IEnumerator Teleport()
    {
        if (OwnMoves() is not [var first, ..] moves) yield break;
        yield return PlayWhatLeadsTo(first);
        ShowAt(Caster, "warp");
        SpawnAfterImage.Of(Caster, Element)?.SpawnSingleAfterImage();
        yield return Utils.Actions.Move.TeleportUnit(Caster, moves, VanishTime, 0.1f, () => Materialize(Caster));
    }

    /// <summary>Lets the caster disappear until another animation has ended. He appears again at his destination, or where he was.</summary>
    protected IEnumerator Vanish(IEnumerator meanwhile)
    {
        if (Caster.IsNullOrDisposed()) yield break;
        _told.Add(Caster);
        ShowAt(Caster, "warp");
        SpawnAfterImage.Of(Caster, Element)?.SpawnSingleAfterImage();
        Utils.Actions.Move.StartTeleportUnit(Caster, VanishTime);
        yield return Utils.Flow.Wait.WaitForSeconds(VanishTime);
        yield return meanwhile;
        if (Caster.IsNullOrDisposed()) yield break;
        yield return Utils.Actions.Move.CompleteTeleportUnit(Caster, OwnMoves(), VanishTime, () => Materialize(Caster));
    }

    /// <summary>Lets a unit appear in light.</summary>
    private void Materialize(AUnitView? unit)
    {
        ShowAt(unit, "warp");
        BattleFeel.Mended(unit!, Element);
    }

    /// <summary>Plays a single shot with all hits.</summary>
    /// <param name="isDouble">Whether there are two shots side by side.</param>
    protected IEnumerator Shot(bool isDouble = false)
    {
        var targets = Left.ToArray();
        if (targets.Length == 0 || Caster.IsNullOrDisposed()) yield break;
        yield return Hurl(targets[0], isDouble);
        foreach (var target in targets.Skip(1))
        {
            Strike(target, "burst", 0.75f);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenShots);
        }
    }

    /// <summary>Plays a shot that misses the target.</summary>
    /// <param name="isDouble">Whether there are two shots side by side.</param>
    protected IEnumerator Miss(UnitView target, bool isDouble = false)
    {
        if (target.IsNullOrDisposed() || Caster.IsNullOrDisposed()) yield break;
        var past = target.Position + (target.Position - Caster.Position).NormalizedOrZero() * 2 + new Vector3(Rng.Range(-1f, 1f), 0, 0);
        yield return Loose(past, isDouble, () =>
        {
            ShowAt(target, "dust");
            if (!target.IsDisposed) target.ShowMissedFlyout();
        });
    }

    /// <summary>Plays a shot that hits without damage.</summary>
    /// <inheritdoc cref="Miss"/>
    protected IEnumerator Jolt(AUnitView target, bool isDouble = false)
    {
        if (target.IsNullOrDisposed() || Caster.IsNullOrDisposed()) yield break;
        yield return Loose(StyledVisualsExtensions.MiddleOf(target), isDouble, () => Crash(target));
    }

    /// <summary>Fires, and ends when the shot has arrived.</summary>
    private IEnumerator Loose(Vector3 to, bool isDouble, Action land)
    {
        var isFlying = true;
        Muzzle(1.5f);
        if (isDouble) ShootBeside(to);
        Utils.Effects.Projectiles.SpawnProjectile(
            AbilityArt.Light(Element, IsHurled ? Thing : ""), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, to, null, _ => land(), () => isFlying = false);
        yield return Utils.Flow.Wait.WaitWhile(() => isFlying);
    }

    /// <summary>Plays shots that miss, all around a place.</summary>
    protected IEnumerator Spray(IBoardElementView? around, int count, float pause = BetweenShots)
    {
        for (var i = 0; i < count && around != null && !Caster.IsNullOrDisposed(); i++)
        {
            Muzzle(0.6f);
            var ground = around.Position + new Vector3(Rng.Range(-2f, 2f), 0, Rng.Range(-2f, 2f));
            Utils.Effects.Projectiles.SpawnProjectile(
                AbilityArt.Light(Element, IsHurled ? Thing : ""), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, ground, null,
                _ => Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect("dust", Element), ground, Quaternion.Identity, true, 0.6f));
            yield return Utils.Flow.Wait.WaitForSeconds(pause);
        }
    }

    /// <summary>Plays a shot at the first target, from which splinters fly to all others.</summary>
    protected IEnumerator Splash()
    {
        var targets = Left.ToArray();
        if (targets.Length == 0 || Caster.IsNullOrDisposed()) yield break;
        yield return Hurl(targets[0]);
        var from = StyledVisualsExtensions.MiddleOf(PlaceOf(targets[0]));
        var flying = 0;
        foreach (var unit in targets.Skip(1).GroupBy(target => target.EntityId).ToArray())
        {
            if (unit.Key == targets[0].EntityId || PlaceOf(unit.First()) is not { } place)
            {
                foreach (var target in unit) Strike(target, "burst", 0.75f);
                continue;
            }
            flying++;
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), from, StyledVisualsExtensions.MiddleOf(place), onHit: _ =>
            {
                foreach (var target in unit) Strike(target, "burst", 0.75f);
            }, onFinish: () => flying--);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    /// <summary>Plays many fast shots. The last one that hits is the hardest.</summary>
    /// <param name="inPairs">Whether two shots are fired at the same time, one on each side of the caster.</param>
    /// <param name="waitsForEach">Whether each shot waits for the impact of the previous one.</param>
    /// <param name="actsForEach">Whether the caster plays his clip for each shot.</param>
    /// <param name="fromBothSides">Whether the shots leave from the two sides of the caster in turn.</param>
    protected IEnumerator Salvo(float pause = BetweenShots, bool inPairs = false, bool waitsForEach = false, bool actsForEach = false, bool fromBothSides = false)
    {
        var targets = Left.ToArray();
        var missed = GetMissed();
        var flying = targets.Length + missed.Count;
        for (var i = 0; i < targets.Length; i++)
        {
            var (target, isLast) = (targets[i], i == targets.Length - 1);
            if (i > 0 && target.EntityId != targets[i - 1].EntityId && !Caster.IsNullOrDisposed() && PlaceOf(target) is { } next && next != Caster) Caster.LookAt(next);
            if (i > 0 && actsForEach && !Caster.IsNullOrDisposed()) yield return LetGo();
            Muzzle(isLast ? 1.1f : 0.6f);
            ProjectileInfo info = new() { ObjectToInstantiateOnImpactScale = (isLast ? 1.3f : 0.95f) * this.Closeness, Spread = new(default, new(1.4f, 1, 1.4f)) };
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Projectile(Element, isHeavy: isLast, IsHurled ? Thing : ""), StartOf(i), target, true, info, _ =>
            {
                TargetsHit.Add(target);
                if (isLast) Crash(PlaceOf(target), 0.8f);
                else if (PlaceOf(target) is { } place) BattleFeel.LightUp(Views, place.Position, Element, 5);
                PlayGround(PlaceOf(target));
            }, () => flying--);
            if (!inPairs || i % 2 == 1) yield return Utils.Flow.Wait.WaitForSeconds(pause);
            var landed = targets.Length + missed.Count - i - 1;
            if (waitsForEach) yield return Utils.Flow.Wait.WaitWhile(() => flying > landed);
        }
        for (var i = 0; i < missed.Count; i++)
        {
            var (tile, shot) = (missed[i], targets.Length + i);
            Muzzle(0.6f);
            Utils.Effects.Projectiles.SpawnProjectile(
                AbilityArt.Light(Element, IsHurled ? Thing : ""), StartOf(shot), tile, new() { Spread = new(default, new(1.4f, 0, 1.4f)) }, _ => ShowAt(tile, "burst", 0.7f), () => flying--);
            if (!inPairs || shot % 2 == 1) yield return Utils.Flow.Wait.WaitForSeconds(pause);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);

        Vector3 StartOf(int shot)
        {
            var start = Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position;
            return (inPairs || fromBothSides) && shot % 2 == 1 ? start + 2 * Vector3.Dot(Caster.Position - start, Caster.ObjectTransform.Right) * Caster.ObjectTransform.Right : start;
        }
    }

    /// <summary>Plays a ray that stays on each target for a moment.</summary>
    protected IEnumerator Beam()
    {
        var missed = GetMissed();
        foreach (var unit in Left.GroupBy(target => target.EntityId).ToArray())
        {
            var blows = unit.ToArray();
            Muzzle(1);
            Shine((IBoardElementView?)Utils.Board.Units.GetActor(blows[0]) ?? PlaceOf(blows[0]), Might == Power.Mighty ? 1.9f : 1.3f);
            ShowAt(PlaceOf(blows[0]), "glare");
            for (var i = 0; i < blows.Length; i++)
            {
                if (i == blows.Length - 1) Crash(PlaceOf(blows[i]), 0.8f);
                Strike(blows[i], "burst", 0.8f);
                yield return Utils.Flow.Wait.WaitForSeconds(blows.Length > 1 ? BetweenBlows : RayTime);
            }
        }
        foreach (var tile in missed)
        {
            Shine(tile);
            ShowAt(tile, "glare", 0.7f);
        }
        if (missed.Count > 0) yield return Utils.Flow.Wait.WaitForSeconds(RayTime);
    }

    /// <summary>Plays a ray that jumps from the caster to the nearest target, and from there to the next nearest one.</summary>
    /// <param name="spared">Units without damage over which the ray can pass if no target is near. Their order is kept.</param>
    protected IEnumerator Chain(List<UnitView>? spared = null)
    {
        var open = Left.GroupBy(target => target.EntityId).Select(unit => unit.ToArray()).Where(unit => PlaceOf(unit[0]) != null).ToList();
        IBoardElementView? from = Caster;
        while (open.Count > 0)
        {
            var next = spared != null ? open[0] : open.MinBy(unit => Utils.Board.Geometry.GetRealDistance(from, PlaceOf(unit[0])))!;
            if (from != Caster && !Utils.Board.Geometry.AreAdjacent(from, PlaceOf(next[0])) && spared?.FindLast(unit => Utils.Board.Geometry.AreAdjacent(from, unit)) is { } bridge)
            {
                spared.Remove(bridge);
                Shine(StyledVisualsExtensions.MiddleOf(from), bridge, 0.8f);
                yield return Utils.Flow.Wait.WaitForSeconds(LinkTime);
                from = bridge;
                continue;
            }
            open.Remove(next);
            var place = PlaceOf(next[0]);
            if (from == Caster) Shine(place, 1.3f);
            else if (from != null) Shine(StyledVisualsExtensions.MiddleOf(from), place, 1.1f);
            for (var i = 0; i < next.Length; i++)
            {
                if (open.Count == 0 && i == next.Length - 1) Crash(place, 0.8f);
                Strike(next[i], "burst", 0.8f);
                yield return Utils.Flow.Wait.WaitForSeconds(i == next.Length - 1 ? LinkTime : BetweenBlows / 2);
            }
            from = place;
        }
    }

    /// <summary>Plays impacts from the sky, place by place.</summary>
    /// <param name="withGround">Whether empty tiles with a new effect are included.</param>
    /// <param name="hitsOfShell">The number of hits that each shell brings; null if a single shell brings all of them.</param>
    /// <param name="alongGround">Whether the order is that of the new effects on the ground, for instance along a line.</param>
    protected IEnumerator Bombard(float pause = BetweenShells, bool withGround = false, int? hitsOfShell = null, bool alongGround = false)
    {
        var places = GetPlaces(withGround, alongGround);
        if (hitsOfShell is { } hits) places = [.. places.SelectMany(place => ToShells(place.Targets, hits).Select(targets => (place.Place, targets)))];
        if (places.Count == 0) yield break;
        var own = PropArt.GestureOf(Thing);
        yield return SendTo(GetInitialTarget() ?? places[0].Place);
        var falling = places.Count;
        foreach (var (place, targets) in places)
        {
            Utils.Flow.Wait.StartManagedCoroutine(Fall(place, targets));
            yield return Utils.Flow.Wait.WaitForSeconds(pause);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => falling > 0);

        // The last shell also brings the remaining hits.
        static IEnumerable<GroupMessage[]> ToShells(GroupMessage[] targets, int hits)
        {
            var shells = Math.Max(1, targets.Length / hits);
            return Enumerable.Range(0, shells).Select(i => targets[(i * hits)..(i == shells - 1 ? targets.Length : (i + 1) * hits)]);
        }

        IEnumerator Fall(IBoardElementView place, GroupMessage[] targets)
        {
            if (own == Gesture.Lie || ShowThing(place, own == Gesture.Spring ? own : Gesture.Fall, places.Count > Crowd ? 0.75f : 1) == 0) ShowAt(place, "shell");
            yield return Utils.Flow.Wait.WaitForSeconds(FallTime);
            Crash(place, places.Count > Crowd ? 0.65f : places.Count > 1 ? 0.85f : 1.1f);
            if (targets.Length == 0) PlayGround(place);
            foreach (var target in targets)
            {
                Strike(target, "burst", 0.8f);
                yield return Utils.Flow.Wait.WaitForSeconds(BetweenBlows / 2);
            }
            falling--;
        }
    }

    /// <summary>Plays a column of light from the sky on each place.</summary>
    /// <param name="pause">The seconds between two columns; 0 for all at once.</param>
    protected IEnumerator Smite(float pause = 0)
    {
        var places = GetPlaces();
        var left = places.Count;
        if (left == 0) yield break;
        foreach (var (place, targets) in places)
        {
            Utils.Flow.Wait.StartManagedCoroutine(Burn(place, targets));
            if (pause > 0) yield return Utils.Flow.Wait.WaitForSeconds(pause);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => left > 0);
        yield return Utils.Flow.Wait.WaitForSeconds(RayTime);

        IEnumerator Burn(IBoardElementView place, GroupMessage[] targets)
        {
            ShowStroke(place);
            ShowAt(place, "column", 1.4f);
            ShowAt(place, "glare");
            yield return Utils.Flow.Wait.WaitForSeconds(RayTime);
            if (place == places[0].Place) Crash(place);
            foreach (var target in targets) Strike(target, "burst", 0.8f);
            left--;
        }
    }

    /// <summary>Lets the ability's object fly over the board and hit all targets below it.</summary>
    /// <param name="from">The start of the flight for a single target, because several ones define the route; null for behind the caster.</param>
    /// <param name="swoops">Whether it comes down to the first target and rises again.</param>
    protected IEnumerator Flyby(float seconds = FlybyTime, Vector3? from = null, bool swoops = false) => Flyby(GetPlaces(), seconds, from, swoops);

    /// <summary>A random corner of the board, from which an attack comes as a surprise.</summary>
    protected Vector3 AnyCorner => Views.GetBoardCorners().RandomElementWithEngineRandom();

    /// <summary>Lets the object start behind the caster again for each target.</summary>
    protected IEnumerator FlyOverEach(float seconds)
    {
        foreach (var place in GetPlaces()) yield return Flyby([place], seconds);
    }

    private IEnumerator Flyby(List<(IBoardElementView Place, GroupMessage[] Targets)> places, float seconds, Vector3? from = null, bool swoops = false)
    {
        if (places.Count == 0) yield break;
        var (first, last) = (places[0].Place.Position, places[^1].Place.Position);
        var way = ((first == last ? first - (from ?? Caster?.Position ?? default) : last - first) with { Y = 0 }).NormalizedOrZero();
        if (way == default) way = Vector3.UnitZ;
        var (start, end) = (first - way * FlybyReach + new Vector3(0, FlybyHeight, 0), last + way * FlybyReach + new Vector3(0, FlybyHeight, 0));
        var flyer = Thing == "" ? null : Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.Towards(way), true, FlyerSize * this.Closeness);
        var next = 0;
        var lowest = FlybyReach / Vector3.Distance(start, end);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(seconds, share =>
            {
                var at = Vector3.Lerp(start, end, share);
                Utils.Effects.General.SetWorldPosition(flyer, at);
                if (swoops && flyer != null)
                    flyer.Transform.LocalScale = new(this.Closeness * (share < lowest ? float.Lerp(FlyerSize, LowFlyerSize, share / lowest) : float.Lerp(LowFlyerSize, HighFlyerSize, (share - lowest) / (1 - lowest))));
                while (next < places.Count && (share >= 1 || Vector3.Dot(at - places[next].Place.Position, way) >= 0))
                {
                    var (place, targets) = places[next++];
                    Crash(place, 0.85f);
                    foreach (var target in targets) Strike(target, "burst", 0.8f);
                }
            });
        }
        finally
        {
            EffectPool.Release(flyer);
        }
    }

    /// <summary>Hits all targets at the same time, hit after hit.</summary>
    /// <param name="center">The centre of the rings; null for the caster.</param>
    protected IEnumerator Pulse(IBoardElementView? center = null, float pause = PulseTime)
    {
        center ??= Caster;
        var units = Left.GroupBy(target => target.EntityId).Select(unit => unit.ToArray()).ToArray();
        var rounds = units.Length == 0 ? 0 : units.Max(unit => unit.Length);
        for (var round = 0; round < rounds; round++)
        {
            ShowAt(center, "ring", 1.6f);
            if (round == rounds - 1) Crash(center, 0.9f);
            foreach (var unit in units)
            {
                if (round < unit.Length) Strike(unit[round], "burst", 0.75f);
            }
            yield return Utils.Flow.Wait.WaitForSeconds(pause);
        }
    }

    /// <summary>Plays a wave from the caster or from the target of the ability, which reaches near places first.</summary>
    /// <param name="center">Another centre; null for the usual one.</param>
    protected IEnumerator Wave(IBoardElementView? center = null)
    {
        center ??= GetInitialTarget() ?? Caster;
        yield return SendTo(center);
        Crash(center, 0.9f);
        ShowAt(center, "ring", 2);
        var reached = 0;
        foreach (var ring in GetPlaces().GroupBy(place => Utils.Board.Geometry.GetDistance(center, place.Place)).OrderBy(ring => ring.Key).ToArray())
        {
            yield return Utils.Flow.Wait.WaitForSeconds((ring.Key - reached) * WaveTime);
            reached = ring.Key;
            foreach (var (place, targets) in ring)
            {
                if (targets.Length == 0) ShowAt(place, "burst", 0.7f);
                foreach (var target in targets) Strike(target);
            }
        }
    }

    /// <summary>Spreads from target to target. Each one passes it on to its nearest neighbours.</summary>
    protected IEnumerator Spread()
    {
        var targets = Left.ToArray();
        if (targets.Length == 0) yield break;
        var from = PlaceOf(targets[0]);
        yield return this.Send([(from, "cloud")], Element);
        List<Vector3> reached = [];
        foreach (var ring in targets.GroupBy(target => Utils.Board.Geometry.GetDistance(from, PlaceOf(target))).OrderBy(ring => ring.Key).ToArray())
        {
            IBoardElementView[] next = [.. ring.Select(PlaceOf).Distinct().Where(place => place != null)];
            if (reached.Count > 0)
            {
                yield return GoOn(next);
                if (Shakes) Utils.Effects.Camera.PlayMinorCameraShake();
            }
            reached.AddRange(next.Select(StyledVisualsExtensions.MiddleOf));
            foreach (var target in ring)
            {
                Strike(target, "burst", 0.7f);
                yield return Utils.Flow.Wait.WaitForSeconds(BetweenBlows / 2);
            }
            yield return Utils.Flow.Wait.WaitForSeconds(SpreadTime);
        }

        IEnumerator GoOn(IBoardElementView[] places)
        {
            var flying = places.Length;
            foreach (var place in places)
            {
                var to = StyledVisualsExtensions.MiddleOf(place);
                Utils.Effects.Projectiles.SpawnProjectile(
                    AbilityArt.Light(Element), reached.MinBy(other => Vector3.Distance(other, to)), to, onHit: _ => ShowAt(place, "cloud", 0.9f), onFinish: () => flying--);
            }
            return Utils.Flow.Wait.WaitWhile(() => flying > 0);
        }
    }

    /// <summary>Lets a light fly to all units that are helped, which brings them the effect. There are no shakes or hard sounds.</summary>
    protected IEnumerator Bless()
    {
        var helped = GetConcerned().FindAll(other => other.How is Concern.Help or Concern.Arrival && !other.Message.WasExecuted);
        // Light also flies to units that will act on the caster's order.
        foreach (var call in RootGroup.GetGroupMessages(GroupType.User_UseAbility))
        {
            if (Utils.Board.Units.Get(call.EntityId, skipPendingUnits: true) is { } called && called != Caster && !helped.Exists(other => other.Element == called))
                helped.Add((called, Concern.Help, call));
        }
        if (!helped.Exists(other => other.Element == Caster)) ShowAt(Caster, "bless", 0.8f);
        yield return this.Send([.. helped.Select(other => (other.Element, "bless"))], Element);
        foreach (var (place, _, message) in helped)
        {
            _told.Add(place);
            BattleFeel.LightUp(Views, place.Position, Element, 3, 0.5f);
            Heal(message);
        }
        yield return Utils.Flow.Wait.WaitForSeconds(ArrivalTime);
    }

    /// <summary>Plays the healing when the light arrives. Effects are in a group and come afterwards.</summary>
    protected virtual void Heal(IMessage message)
    {
        if (!message.WasExecuted && message.Step?.Type is StepType.HealInfo or StepType.RepairInfo or StepType.RestoreArmorInfo) Utils.Flow.Execute.ExecuteMessage(message);
    }

    /// <summary>Harms all targets without a hit. The ability's object appears over each of them.</summary>
    protected IEnumerator Curse()
    {
        var harmed = GetConcerned().FindAll(other => other.How == Concern.Harm && !other.Message.WasExecuted);
        yield return this.Send([.. harmed.Select(other => (other.Element, "shadow"))], Element);
        foreach (var (place, _, _) in harmed)
        {
            _told.Add(place);
            ShowThing(place, Gesture.Sink, 0.45f);
            BattleFeel.LightUp(Views, place.Position, Element, 3, 0.5f);
        }
        yield return Utils.Flow.Wait.WaitForSeconds(ArrivalTime);
    }

    /// <summary>Lets a light rise from all units that are helped, after a pause that delays nothing else.</summary>
    protected IEnumerator Arouse(float after)
    {
        foreach (var (place, how, _) in GetConcerned())
            if (how == Concern.Help && _told.Add(place)) Run(Rise(place));
        yield break;

        IEnumerator Rise(IBoardElementView place)
        {
            yield return Utils.Flow.Wait.WaitForSeconds(after);
            ShowAt(place, "bless", 0.8f);
        }
    }

    /// <summary>Plays a shout that reaches all units at the same time. It has rings and no light, which would look like a shot.</summary>
    protected IEnumerator Resound()
    {
        var heard = GetConcerned().FindAll(other => other.How != Concern.Move && !other.Message.WasExecuted);
        for (var i = 0; i < 3; i++)
        {
            ShowAt(Caster, "ring", 1.2f + i * 0.7f);
            yield return Utils.Flow.Wait.WaitForSeconds(PulseTime);
        }
        foreach (var (place, how, message) in heard)
        {
            _told.Add(place);
            ShowAt(place, how switch { Concern.Help => "bless", Concern.Harm => "shadow", _ => "cloud" });
            if (how == Concern.Ground) PlayGround(place);
            Heal(message);
        }
        yield return Utils.Flow.Wait.WaitForSeconds(ArrivalTime);
    }

    /// <summary>Marks the units or places of a later attack with the ability's object.</summary>
    /// <param name="order">Returns a value for each place, if the marks appear in an order. Places with the same value are marked together.</param>
    protected IEnumerator Aim(Func<IBoardElementView, float>? order = null)
    {
        var marked = GetConcerned().FindAll(other => other.How is Concern.Harm or Concern.Ground && !other.Message.WasExecuted);
        if (order == null) yield return this.Send([.. marked.Select(other => (other.Element, other.Element is AUnitView ? "aim" : null))], Element);
        foreach (var together in marked.GroupBy(other => order?.Invoke(other.Element) ?? 0).OrderBy(group => group.Key).ToArray())
        {
            foreach (var (place, _, _) in together)
            {
                _told.Add(place);
                if (order != null)
                {
                    ShowAt(place, "aim");
                    PlayGround(place);
                }
                // A place has the lasting mark of the attack, and needs no second one.
                if (place is AUnitView) ShowThing(place, Gesture.Sink, 0.55f);
            }
            if (order != null) yield return Utils.Flow.Wait.WaitForSeconds(WaveTime);
        }
        yield return Utils.Flow.Wait.WaitForSeconds(ArrivalTime);
    }

    /// <summary>Throws effects on the ground, where they stay.</summary>
    /// <param name="fromFirst">Whether the nearest one bursts and throws the others.</param>
    /// <param name="source">The place from which all of them are thrown; null for the caster.</param>
    /// <param name="startles">Whether units react when one lands on their tile.</param>
    protected IEnumerator Lay(string effect = "glare", bool fromFirst = false, IBoardElementView? source = null, bool startles = false)
    {
        var (flying, from) = (0, source?.Position);
        var places = GetConcerned();
        foreach (var (place, how, message) in fromFirst ? [.. places.OrderBy(other => Utils.Board.Geometry.GetRealDistance(Caster, other.Element))] : places)
        {
            if (how is not (Concern.Ground or Concern.Arrival) || message.WasExecuted || Caster.IsNullOrDisposed()) continue;
            flying++;
            _told.Add(place);
            if (from == null) Muzzle(0.6f);
            Utils.Effects.Projectiles.SpawnProjectile(
                AbilityArt.Light(Element, IsHurled && from == null ? Thing : ""), from ?? Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, place.Position, null, _ =>
                {
                    ShowAt(place, effect);
                    if (effect != "ring") ShowAt(place, "ring", 0.8f);
                    PlayGround(place);
                    if (startles && from != null) (place as AUnitView ?? (place as TileView)?.GetUnit(Views))?.PlayOnlyHitAnimation();
                    if (Shakes) Utils.Effects.Camera.PlayMinorCameraShake();
                }, () => flying--);
            if (fromFirst && from == null)
            {
                yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
                from = place.Position;
            }
            else if (from == null) yield return Utils.Flow.Wait.WaitForSeconds(BetweenShells);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    protected void ShowAt(IBoardElementView? place, string kind, float size = 1) => this.ShowAt(place, kind, Element, size);

    /// <summary>Throws the ability's object to a place without a hit.</summary>
    protected IEnumerator Throw(IBoardElementView? place)
    {
        if (place is null or AUnitView { IsDisposed: true } || Caster.IsNullOrDisposed()) yield break;
        _thrownAt = place;
        var isFlying = true;
        Muzzle(0.6f);
        Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element, Thing), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, place.Position, onFinish: () => isFlying = false);
        yield return Utils.Flow.Wait.WaitWhile(() => isFlying);
    }

    /// <summary>Plays the health that the ability costs or returns to the caster.</summary>
    protected IEnumerator Suffer()
    {
        if (Caster.IsNullOrDisposed() || Caster.IsDead()) yield break;
        var health = RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.ChangeStats && step.EntityId == Caster.EntityId && !step.WasExecuted
            && step.Tags.ContainsKey(TagKey.UnitStats_RemainingHealth) && IsOwn(step));
        if (health.Count == 0) yield break;
        if (health[0].Tags[TagKey.UnitStats_RemainingHealth] > Caster.Health) Caster.PlayHealEffect();
        else
        {
            // The caster pays with health, so there is no attacker.
            Caster.PlayOnlyHitAnimation();
            this.ShowThingAt(Caster, "drop", Element.Blood, 0.6f);
            ShowAt(Caster, "slash", 0.8f);
        }
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(health);
    }

    /// <summary>Fires at a target, and ends when the shot has arrived.</summary>
    /// <param name="isDouble">Whether a second shot flies beside it.</param>
    private IEnumerator Hurl(GroupMessage target, bool isDouble = false)
    {
        var isFlying = true;
        // An object that falls from above has to land together with the shot.
        if (!IsHurled && PlaceOf(target) is { } aim && ShowStroke(aim) is > 0 and var untilStruck)
            yield return Utils.Flow.Wait.WaitForSeconds(MathF.Max(0, untilStruck - Vector3.Distance(Caster.Position, aim.Position) / AbilityArt.HeavySpeed));
        if (Caster.IsNullOrDisposed()) yield break;
        Muzzle(1.5f);
        if (isDouble && PlaceOf(target) is { } place) ShootBeside(StyledVisualsExtensions.MiddleOf(place));
        Utils.Effects.Projectiles.SpawnProjectile(
            AbilityArt.Projectile(Element, isHeavy: true, IsHurled ? Thing : ""), Caster, target, true, new() { ObjectToInstantiateOnImpactScale = 1.2f * this.Closeness }, _ =>
            {
                TargetsHit.Add(target);
                Crash(PlaceOf(target));
                PlayGround(PlaceOf(target));
            }, () => isFlying = false);
        yield return Utils.Flow.Wait.WaitWhile(() => isFlying);
    }

    /// <summary>Plays the second of two parallel shots, which has no hit.</summary>
    private void ShootBeside(Vector3 to)
    {
        var from = Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position;
        var beside = Vector3.Cross(Vector3.UnitY, (to - from) with { Y = 0 }).NormalizedOrZero() * 0.9f;
        Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element, IsHurled ? Thing : ""), from + beside, to + beside);
    }

    /// <summary>Whether the ability's object flies with each shot.</summary>
    protected virtual bool IsHurled => PropArt.GestureOf(Thing) == Gesture.Fly;

    private void Muzzle(float size)
    {
        if (!Caster.IsNullOrDisposed())
            Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect("burst", Element, 0.5f, 0.3f), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position - new Vector3(0, 0.75f * size, 0), Quaternion.Identity, true,
                size);
    }

    /// <summary>Lets a light fly from the caster to a distant place where the effect begins. This is left out near the place where he has thrown something.</summary>
    private IEnumerator SendTo(IBoardElementView? place)
    {
        if (_thrownAt != null && Utils.Board.Geometry.GetDistance(_thrownAt, place) <= 1) yield break;
        if (place != null && !HasFallen && Utils.Board.Geometry.GetDistance(Caster, place) > 1) yield return this.Send([(place, null)], Element);
    }

    private void Shine(IBoardElementView? target, float size = 0.7f)
    {
        if (!Caster.IsNullOrDisposed() && target != null) Shine(Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, target, size);
    }

    protected void Shine(Vector3 from, IBoardElementView? target, float size)
    {
        var ray = Utils.Effects.Instantiate.InstantiateEffect(AbilityArt.Effect("beam", Element, size), from);
        if (ray.Transform.Find("End") is { } end) end.Position = StyledVisualsExtensions.MiddleOf(target);
    }

    /// <summary>Shows light on the units that the caster pulls or pushes.</summary>
    private void ShineOnMoved(List<(IBoardElementView Element, Concern How, IMessage Message)> concerned)
    {
        foreach (var (element, how, message) in concerned)
        {
            if (how == Concern.Move && !message.WasExecuted) Shine(element);
        }
    }

    /// <summary>Plays messages that come before this one, such as steps to the target. Those of outer groups come first.</summary>
    protected IEnumerator PlayWhatComesBefore(IMessage message)
    {
        if (message == MainGroup || message == RootGroup || message.Parent is not { } group) yield break;
        yield return PlayWhatComesBefore(group);
        // In such groups some messages were already played while the visuals were prepared.
        if (group.Type != GroupType.NormalAttack_AtomicDamage) yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesBefore(group, message);
    }

    /// <summary>Plays the messages before a move, except hits. These are played on the way or at its end, because they would seem to come from afar otherwise.</summary>
    private IEnumerator PlayWhatLeadsTo(StepMessage move) => PlayWhatComesBefore(Left.FirstOrDefault(target => ComesBefore(target, move)) ?? (IMessage)move);

    /// <summary>Whether the caster is hit on his way, by enemies or by something on the ground, before his own hits.</summary>
    private bool IsAnswered => !Caster.IsNullOrDisposed() && Left.FirstOrDefault() is { } blow && RootGroup.GetGroupMessagesRecursively(GroupType.Damage)
        .Exists(shot => shot.EntityId == Caster.Id && !shot.WasExecuted && ComesBefore(shot, blow));

    /// <summary>Plays the shots of enemies at the moving caster before his hits at the end of his way.</summary>
    protected IEnumerator PlayAnswersToWay()
    {
        if (Left.FirstOrDefault() is { } blow) yield return PlayWhatComesBefore(blow);
    }

    private bool ComesBefore(IMessage message, IMessage other) => Utils.Stream.Messages.IsBefore(CommonSibling(other, message), CommonSibling(message, other));

    /// <summary>Returns the message, or the group around it, that is on the same level as one around the other message.</summary>
    private static IMessage CommonSibling(IMessage message, IMessage other)
    {
        HashSet<IMessage> aroundOther = [];
        for (IMessage? at = other.Parent; at != null; at = at.Parent) aroundOther.Add(at);
        while (message.Parent is { } parent && !aroundOther.Contains(parent)) message = parent;
        return message;
    }

    /// <summary>The tiles of shots without a target, including marked tiles that a unit has left in time.</summary>
    protected List<TileView> GetMissed()
    {
        var missed = Utils.Stream.Info.GetTileList(GetShotsAtNobody(), TagKey.Damage_Empty_Target_Tile_Id);
        foreach (var step in RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.LoseEffect && !step.WasExecuted && IsOwn(step)))
        {
            if (AbilityArt.IsThreat(step.Parent?.Group?.Source ?? "") && Views.GetTileView(step.EntityId) is { } tile && !tile.HasUnitId() && !missed.Contains(tile)) missed.Add(tile);
        }
        return missed;
    }

    protected List<StepMessage> GetShotsAtNobody() => RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.Info && step.Tags.ContainsKey(TagKey.Damage_Empty_Target_Tile_Id) && IsOwn(step));

    /// <summary>All places of hits, followed by those of missed shots.</summary>
    /// <param name="withGround">Whether places with new effects on the ground are included.</param>
    /// <param name="alongGround">Whether the places have the order of these effects.</param>
    private List<(IBoardElementView Place, GroupMessage[] Targets)> GetPlaces(bool withGround = false, bool alongGround = false)
    {
        List<(IBoardElementView Place, GroupMessage[] Targets)> places = [.. Left.GroupBy(PlaceOf).Where(place => place.Key != null).Select(place => (place.Key, place.ToArray()))];
        foreach (var tile in GetMissed()) places.Add((tile, []));
        if (!withGround) return places;
        List<IBoardElementView> ground = [];
        foreach (var (place, how, message) in GetConcerned())
        {
            if (how != Concern.Ground || message.WasExecuted) continue;
            _told.Add(place);
            ground.Add(place);
            if (!places.Exists(other => Utils.Board.Geometry.GetDistance(other.Place, place) == 0)) places.Add((place, []));
        }
        return !alongGround ? places : [.. places.OrderBy(other => (uint)ground.FindIndex(place => Utils.Board.Geometry.GetDistance(other.Place, place) == 0))];
    }

    protected IBoardElementView PlaceOf(GroupMessage target) => Utils.Board.Units.GetActorOrTileFromEntityID(Utils.Stream.Messages.GetUnitOrTileIdFromMessage(target))!;
    protected List<StepMessage> OwnMoves() => Caster.IsNullOrDisposed()
        ? []
        : AbilityVisualsUtils.StreamMessages.GetMoves(RootGroup).FindAll(step => step.EntityId == Caster.EntityId);

    /// <summary>Whether the message belongs to this ability. Messages of other abilities are played by their own visuals.</summary>
    protected bool IsOwn(IMessage message)
    {
        for (IMessage? at = message.Parent; at != null && at != RootGroup; at = at.Parent)
            if (at.Group?.Type == GroupType.Ability_Power) return false;
        return true;
    }
}
