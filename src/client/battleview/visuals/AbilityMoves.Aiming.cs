using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// Moves in which the caster's weapon sweeps over several targets, and shots that pass from one target to the next.
public abstract partial class AbilityMoves
{
    private const float AllAround = 2, FlightSway = 3, FlightPace = 0.6f, WaveringTime = 0.9f, LargestInAir = 4;
    private const string Turret = "Turret", TurretParent = "TurretParent";

    /// <summary>The value for the direction straight ahead in the order of a sweep. Targets on the left have lower values, those on the right higher ones.</summary>
    private const float Ahead = 1;

    /// <summary>A turret is heavy, so it starts and stops slowly.</summary>
    protected static readonly Curve TurretPace = new((0, 0), (0.2f, 0.08f), (0.8f, 0.92f), (1, 1));

    /// <summary>The tips of the first and the second weapon.</summary>
    private static readonly List<UnitViewPivotPoint> _barrels = [UnitViewPivotPoint.WeaponTip, UnitViewPivotPoint.Chest];

    /// <summary>Turns the caster once around. The blade hits each target as it passes.</summary>
    protected IEnumerator Swing(List<IMessage> targets, float seconds, bool leftToRight = true)
    {
        ShowBlade();
        return Utils.Effects.Instantiate.InstantiateEffectsOnArc(
            null, targets, seconds, AllAround, 0, leftToRight, onHit: target => Strike((GroupMessage)target, "burst", 0.85f), executeMessage: false);
    }

    /// <summary>Sweeps only over the targets before the caster, from left to right.</summary>
    /// <param name="within">The group to which the hits are limited; null for all hits.</param>
    /// <param name="isBack">Whether the sweep goes from right to left.</param>
    protected IEnumerator Reap(float seconds = SweepTime, GroupMessage? within = null, bool isBack = false)
    {
        ShowBlade();
        return Utils.Actions.Attack.HitTargetsInArc(
            Left.Where(target => within == null || IsWithin(target, within)).ToList(), seconds, reverseDirection: isBack, onFacingTarget: target => Strike(target.DamageMessage, "slash", 0.9f));
    }

    private void ShowBlade()
    {
        ShowAt(Caster, "sweep");
        if (PropArt.GestureOf(Thing) != Gesture.Lie) ShowThing(Caster, Gesture.Round);
        if (Shakes) Utils.Effects.Camera.PlayDefaultCameraShake(0.8f);
    }

    /// <summary>Sweeps the barrels over all targets and over the empty tiles of missed shots, and fires at each of them.</summary>
    /// <param name="returns">Whether half of the shots are left for the way back.</param>
    /// <param name="around">The distance in tiles from the target within which additional shots miss.</param>
    /// <param name="leftToRight">Whether the sweep starts on the left.</param>
    /// <param name="closes">Whether one barrel starts on the left and the other on the right, until they meet.</param>
    /// <param name="shakes">Whether the board shakes with each impact.</param>
    protected IEnumerator Rake(float seconds, bool returns = false, int around = 0, bool leftToRight = true, bool closes = false, bool shakes = false)
    {
        var (targets, missed) = (Left.ToList(), GetMissed());
        var aim = GetInitialTarget();
        if (around > 0 && (aim as TileView ?? (aim as AUnitView)?.MainTile) is { } middle)
            missed = [.. missed.Union(Utils.Board.Tiles.GetSurroundingTiles(middle.EntityId, distance: around).Where((_, i) => i % 2 == 0))];
        var all = Utils.Stream.Messages.CombineMessages(targets, Utils.Stream.Messages.CreateEmptyAttackStepMessagesAgainstTiles(missed));
        var shot = AbilityArt.Projectile(Element, thing: IsHurled ? Thing : "");
        ProjectileInfo info = new() { ObjectToInstantiateOnImpactScale = 0.95f * this.Closeness, Spread = new(default, new(1.2f, 0, 1.2f)) };
        var shots = Utils.Effects.Projectiles;
        if (closes)
        {
            var facing = Utils.Board.Geometry.GetFacingValuesForArcSingleSide(all);
            var sides = all.ToLookup(message => facing.GetValueOrDefault(message) > Ahead);
            Utils.Flow.Wait.StartManagedCoroutine(shots.SpawnProjectilesInArc([.. sides[true]], shot, seconds, [_barrels[1]], info, waitAtLeastFrame: true));
            yield return shots.SpawnProjectilesInArc([.. sides[false]], shot, seconds, [_barrels[0]], info, leftToRight: true, waitAtLeastFrame: true);
        }
        else
            yield return returns
                ? shots.SpawnProjectilesInDoubleArc(all, shot, seconds, _barrels, info, leftToRight)
                : shots.SpawnProjectilesInArc(
                    all, shot, seconds, _barrels, info, leftToRight, onHit: shakes ? _ => Utils.Effects.Camera.PlayMinorCameraShake() : null, waitAtLeastFrame: true);
        yield return Land(targets);
    }

    /// <summary>Plays a shot that jumps from target to target.</summary>
    protected IEnumerator Hop()
    {
        var targets = Left.ToList();
        if (Shakes && targets.Count > 0) Utils.Effects.Camera.PlayDefaultCameraShake();
        yield return Utils.Effects.Projectiles.WaitForJumpingArcToHitTargets([.. targets], AbilityArt.Projectile(Element, isHeavy: true), true, waitUntilProjectileHit: true);
        yield return Land(targets);
    }

    /// <summary>Fires rockets from both sides of the caster in turn.</summary>
    protected IEnumerator Launch(float pause)
    {
        const float shake = 0.4f;
        // The rockets leave from two rows with three tubes each.
        Vector3[] tubes = [.. Enumerable.Range(0, 6).Select(i => new Vector3(0.45f * (i % 3 - 1), 0.4f * (i / 3), 0))];
        var targets = Left.ToList();
        yield return Utils.Effects.Projectiles.SpawnProjectilesFromBattery(AbilityArt.Projectile(Element, isHeavy: true, Thing), targets, tubes, pause, shake, _barrels);
        yield return Land(targets);
    }

    /// <summary>Fires missiles upwards, each of which then turns to its target.</summary>
    protected IEnumerator Seek()
    {
        var (targets, seeker) = (Left.ToArray(), AbilityArt.Seeker(Element, Thing));
        var flying = targets.Length;
        for (var i = 0; i < targets.Length && !Caster.IsNullOrDisposed(); i++)
        {
            var (target, start) = (targets[i], Caster.GetPivotPoint(UnitViewPivotPoint.Chest).Position);
            if (PlaceOf(target) is not { } place || GetProjectile(seeker, start, Quaternion.Identity) is not { } missile)
            {
                flying--;
                continue;
            }
            Muzzle(0.9f);
            missile.Init(Vector3.Normalize(Vector3.Transform(new(i % 2 == 0 ? 0.5f : -0.5f, 1, 0), BattleShape.ToPlayer)), StyledVisualsExtensions.MiddleOf(place));
            missile.StartFlying(_ =>
            {
                Crash(place, 0.8f);
                Strike(target);
            }, () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenShells);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    /// <summary>Waits for the impact of shots that were fired already.</summary>
    private IEnumerator Land(List<GroupMessage> targets)
    {
        static StepMessage? BlowOf(GroupMessage target) => target.GetStepMessage(StepType.UnitDamaged);
        yield return Utils.Flow.Wait.WaitWhile(() => targets.Exists(target => BlowOf(target) is { WasExecuted: false }));
        TargetsHit.AddRange(targets.Where(target => BlowOf(target) is { WasExecuted: true }));
        foreach (var place in targets.Select(PlaceOf).Distinct().ToArray()) PlayGround(place);
    }

    /// <summary>The parent of the turret, because clips move the turret itself; null for units without one.</summary>
    protected Transform? GetTurretParent()
    {
        if (Caster.IsNullOrDisposed()) return null;
        if (Caster.GetVisualElement(TurretParent) is { } known) return known.Transform;
        if (Caster.GetVisualElement(Turret)?.Transform is not { } turret) return null;
        var made = new SceneObject(TurretParent);
        made.Transform.SetParent(turret.Parent, false);
        turret.SetParent(made.Transform, false);
        Caster.AddVisualElement(TurretParent, made);
        return made.Transform;
    }

    protected static float DegreesBetween(Quaternion one, Quaternion other) => float.RadiansToDegrees(2 * MathF.Acos(MathF.Min(1, MathF.Abs(Quaternion.Dot(one, other)))));

    /// <summary>Lets sparks leave the caster and fly to all these units.</summary>
    protected void Radiate(HashSet<UnitView> units)
    {
        const string element = "attracted_particles";
        if (Caster.IsNullOrDisposed() || units.Count == 0) return;
        Caster.AddVisualElement(element, Utils.Effects.Instantiate.InstantiateEffectAt(AbilityArt.Sparks(Element), Caster));
        Utils.Effects.Particles.SetAttractedParticlesGoals(element, units);
        Caster.RemoveVisualElement(element);
    }

    /// <summary>Scales the caster up over time, as if it came nearer to the camera.</summary>
    protected void Grow(float size, float seconds)
    {
        var body = PewPewSharedVisuals.Of(Caster);
        Utils.Flow.Wait.StartManagedCoroutine(AbilityVisualsUtils.MoveActions.Over(seconds, share =>
        {
            if (body != null) body.Resize(1 + (size - 1) * share);
        }));
    }

    /// <summary>Lets the caster fly off the board, on one of the routes of this land.</summary>
    protected IEnumerator FlyAway(float seconds, float fadeTime)
    {
        if (Caster.IsNullOrDisposed()) yield break;
        var (start, end) = (Caster.Position, Caster.Position + new Vector3(0, FlightHeight * 2, FlybyReach));
        var land = SceneObject.FindAll<DragonFlyAwayVisualsWaypointConfig>().FirstOrDefault();
        var over = land == null ? null : land.RandomWayPoints.RandomElementWithEngineRandom();
        if (land?.FinalWayPoint is { } last) end = last.Position;
        SplinePath way = new(over == null ? [start, end] : [start, over.Position, end]);
        Caster.SetAnimatorParameter("Move", true);
        var isFading = false;
        yield return AbilityVisualsUtils.MoveActions.Over(seconds, share =>
        {
            if (Caster.IsNullOrDisposed()) return;
            var (at, ahead) = (way.At(share), way.At(MathF.Min(1, share + 0.02f)));
            Caster.UpdatePosition(at);
            if (Vector3.Distance(at, ahead) > 0.01f) Caster.Transform.Rotation = Turn.Towards((ahead - at) with { Y = 0 });
            if (isFading || share * seconds < seconds - fadeTime) return;
            isFading = true;
            Caster.PlayFinalFade(null, fadeTime);
        });
    }

    /// <summary>Lets a unit fly down from far away in a curve. High above the board it looks larger, because it is near the camera.</summary>
    private IEnumerator FlyIn(UnitView unit, Vector3 from, Action onFinish)
    {
        var (start, end) = (from + new Vector3(0, FlightHeight, 0), unit.Position);
        SplinePath way = new([start, .. Utils.Board.Geometry.CreateNoisyWayPoints(start, end, 4, FlightSway, FlightPace, maxPoints: 4)]);
        return AbilityVisualsUtils.MoveActions.Over(WaveringTime, share =>
        {
            if (unit.IsNullOrDisposed()) return;
            var (at, ahead) = (way.At(share), way.At(MathF.Min(1, share + 0.02f)));
            unit.UpdatePosition(share < 1 ? at : end);
            unit.UpdateScale(float.Lerp(LargestInAir, 1, share));
            if (Vector3.Distance(at, ahead) > 0.01f) unit.Transform.Rotation = Turn.Towards((ahead - at) with { Y = 0 });
        }, onFinish);
    }
}
