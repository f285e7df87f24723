/*
 * Plays the animations of abilities that send out several objects, start several attacks at once,
 * or seize and move units. The moves are coroutines that read the open targets from Left, or the
 * unit moves from RootGroup, animate by a share that rises to 1, and time the hits to it. Swarm,
 * Storm and PassAlong release their objects in finally blocks. Dig and SwapInArc finish with
 * Arrive, which marks the steps as executed and updates the tiles. Assault and SlashQuickly differ
 * in the filter that they give to FallUpon. Swallow ends with PewPewSharedVisuals, a component
 * that remembers the unit's usual size.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// Moves with several objects, and moves that seize a unit.
public abstract partial class AbilityMoves
{
    /// <summary>
    /// The seconds of a whole flight, whatever its length. PassOver puts its place in the middle of
    /// the route, so the craft is above it halfway.
    /// </summary>
    protected const float PassTimeOfShip = 1.3f;
    /// <summary>
    /// Paces are distances per second, because routes are divided by them to get a duration.
    /// BetweenBlades is a distance along the route, while BetweenAttackers is a time. ArcOfSwap is
    /// a divisor, so a larger value makes the arcs flatter.
    /// </summary>
    private const float SwarmPace = 11, SwarmSize = 0.5f, LeastReach = 6.5f, StormSize = 0.95f, StormRadius = 2.4f, StormPace = 24, BetweenBlades = 0.9f, WhirlTime = 0.5f, PassHeight = 8,
        PassReach = 18,
        SwallowTime = 0.3f, DigTime = 0.2f, DigDepth = 5, BesideWeapon = 1.1f, ArcOfSwap = 0.5f, SwapTime = 0.25f, BetweenAttackers = 0.1f;
    /// <summary>
    /// An even InStorm fills both rows equally, because object i flies in row i % 2; 8 objects make
    /// four pairs.
    /// </summary>
    private const int InSwarm = 18, InStorm = 8;

    /// <summary>Lets many of the ability's objects run over the ground in all directions and hit the targets that they reach.</summary>
    protected IEnumerator Swarm(int count = InSwarm, float pace = SwarmPace)
    {
        if (Caster.IsNullOrDisposed()) yield break;
        var start = Caster.Position;
        // Nearest first, because the loop below looks only at the first entry and stops when that
        // one is out of reach.
        var open = Left.Where(target => PlaceOf(target) != null).OrderBy(target => Vector3.Distance(start, PlaceOf(target).Position)).ToList();
        // The run goes 1 beyond the farthest target, so that this one is hit shortly before the
        // end. With the farthest at 10 the reach is 11, which takes 1 second at pace 11. Without
        // targets the objects still run 6.5.
        var reach = MathF.Max(LeastReach, open.Count > 0 ? Vector3.Distance(start, PlaceOf(open[^1]).Position) + 1 : 0);
        // One of the objects runs straight to the first target.
        var first = open.Count > 0 ? Vector3.UnitZ.AngleTo(PlaceOf(open[0]).Position - start) : 0;
        var ways = Enumerable.Range(0, count).Select(i => Vector3.Transform(Vector3.UnitZ, Turn.About(Vector3.UnitY, first + i * 360f / count))).ToArray();
        var bodies = Array.ConvertAll(ways, way => Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.Towards(way), true, SwarmSize * this.Closeness));
        ShowAt(Caster, "dust", 1.4f);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(reach / pace, share =>
            {
                // The term i * 7 % 5 gives 0, 2, 4, 1, 3 and then repeats, so the objects end at
                // 100, 78, 56, 89 and 67 percent of the reach. Object 0 has the full speed and
                // keeps level with the front that triggers the hits.
                for (var i = 0; i < count; i++)
                {
                    // The objects run at different speeds and in curves.
                    var (at, sway) = (reach * share * (1 - i * 7 % 5 * 0.11f), MathF.Sin(share * 22 + i * 2));
                    bodies[i].Transform.Position = start + ways[i] * at + Vector3.Cross(Vector3.UnitY, ways[i]) * (0.25f * sway) + new Vector3(0, 0.6f + 0.2f * MathF.Abs(sway), 0);
                    bodies[i].Transform.Rotation = Turn.About(Vector3.UnitY, 14 * sway) * Turn.Towards(ways[i]);
                }
                // Hits what the front at reach * share has passed. A target whose place has gone
                // meanwhile counts as distance 0, so it does not hold up those behind it. At share
                // 1 all the rest are hit, whatever their distance.
                while (open.Count > 0 && (share >= 1 || Vector3.Distance(start, PlaceOf(open[0])?.Position ?? start) <= reach * share))
                {
                    Strike(open[0], "burst", 0.75f);
                    open.RemoveAt(0);
                }
            });
        }
        finally
        {
            foreach (var body in bodies) EffectPool.Release(body);
        }
    }

    /// <summary>Lets all new units attack together. Other actions that follow from an attack are played before the next one.</summary>
    protected IEnumerator Assault()
    {
        HashSet<EntityId> newcomers = [.. RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Select(arrival => arrival.EntityId)];
        // The filter accepts both types, but only for the new units, because "or" belongs to the
        // type pattern and not to the whole condition.
        return FallUpon(group => newcomers.Contains(group.EntityId) && group.Type is GroupType.Ability_Power or GroupType.User_UseAbility);
    }

    /// <summary>Lets all units that react to the approach of an enemy attack at the same time.</summary>
    protected IEnumerator SlashQuickly() => FallUpon(group => group.Source == nameof(TriggeredAbilityType.QuickSlash));

    private IEnumerator FallUpon(Func<GroupMessage, bool> isAttack)
    {
        // The attacks started here, which may still be running. They must not count as pending
        // messages when the next attack is checked.
        List<IMessage> begun = [];
        foreach (var attack in RootGroup.GetGroupMessages(group => !group.WasExecuted && isAttack(group)).ToArray())
        {
            // An attack may overlap the earlier ones only if nothing but changes of stats or
            // abilities is pending before it. For attack A, a death, attack B, the death makes B
            // wait until A is done; for attack A, a change of stats, attack B, there is no such
            // wait. A pending group has no step, so it also forces the wait.
            if (RootGroup.Messages.TakeWhile(message => message != attack).Any(message => !message.WasExecuted && !begun.Contains(message) && message.Step?.Type is not (StepType.ChangeStats or StepType.ChangeAbility)))
                yield return Utils.Flow.Wait.WaitForMessagesDoneExecuting(begun);
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesBefore(RootGroup, attack, begun);
            begun.Add(attack);
            Utils.Flow.Execute.ExecuteMessage(attack);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenAttackers);
        }
        // The loop only starts the attacks, so without this wait the move would end while they are
        // still running.
        if (begun.Count > 0) yield return Utils.Flow.Wait.WaitForMessagesDoneExecuting(begun);
    }

    /// <summary>Lets many of the ability's objects circle around the caster and then fly in two rows from target to target.</summary>
    /// <param name="size">The size of each object. Large ones would hide the units.</param>
    protected IEnumerator Storm(float size = StormSize)
    {
        if (Caster.IsNullOrDisposed()) yield break;
        var middle = StyledVisualsExtensions.MiddleOf(Caster);
        var bodies = Enumerable.Range(0, InStorm).Select(_ => Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), middle, Quaternion.Identity, true, size * this.Closeness))
            .ToArray();
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(WhirlTime, share =>
            {
                // The objects circle one and a half times, 45 degrees apart, and reach the full
                // radius after a third of the time.
                for (var i = 0; i < InStorm; i++)
                {
                    var turn = Turn.About(Vector3.UnitY, 540 * share + i * 360f / InStorm);
                    bodies[i].Transform.Position = middle + Vector3.Transform(Vector3.UnitZ, turn) * (StormRadius * MathF.Min(1, share * 3));
                    bodies[i].Transform.Rotation = turn;
                }
            });
            // The rows follow the chains of hits in the stream. Without chains the targets are divided evenly.
            var chains = RootGroup.GetGroupMessagesRecursively(GroupType.DamageChain).Select(chain => Left.Where(target => IsWithin(target, chain)).ToList()).Where(chain => chain.Count > 0).ToList();
            // Even and odd positions form the two chains: five targets give 0, 2, 4 and 1, 3.
            if (chains.Count == 0) chains = [.. Left.Select((target, i) => (target, i)).GroupBy(pair => pair.i % 2, pair => pair.target).Select(chain => chain.ToList())];
            if (chains.Count == 0) yield break;
            // A second, empty chain keeps the index i % 2 valid below. Its row flies the way of
            // the first chain but hits nothing.
            if (chains.Count == 1) chains.Add([]);
            var rows = chains.Take(2).Select(chain => (Targets: chain, Way: WayOver(chain.Count > 0 ? chain : chains[0], middle))).ToArray();
            // The extra 3.6 lets the last pair, which flies 2.7 behind the first, also get to the
            // end of the longest way.
            var longest = rows.Max(row => row.Way[^1].At) + BetweenBlades * InStorm / 2;
            yield return AbilityVisualsUtils.MoveActions.Over(longest / StormPace, share =>
            {
                for (var i = 0; i < InStorm; i++)
                {
                    // Integer division puts the objects in pairs, one for each row: objects 4 and
                    // 5 both fly 1.8 behind the first pair. The value is negative until a pair may
                    // start, and the clamp below keeps it at the start until then.
                    var at = longest * share - i / 2 * BetweenBlades;
                    var way = rows[i % 2].Way;
                    // Beyond the end of its way an object is hidden. FindIndex then returns -1 and
                    // the position falls back to the first leg, which nobody sees.
                    bodies[i].SetActive(at < way[^1].At);
                    var next = Math.Max(1, way.FindIndex(point => point.At > at));
                    var (from, to) = (way[next - 1], way[next]);
                    // The division needs two points with different At values, which WayOver
                    // guarantees. The second row flies 0.5 higher, so that the rows stay apart
                    // even on the same way.
                    bodies[i].Transform.Position = Vector3.Lerp(from.Place, to.Place, float.Clamp((at - from.At) / (to.At - from.At), 0, 1)) + new Vector3(0, i % 2 * 0.5f, 0);
                    if (to.Place != from.Place) bodies[i].Transform.Rotation = Turn.Towards(to.Place - from.Place);
                }
                // The targets of a row are hit strictly in order. One without a place has no point
                // on the way, so it and those after it are hit at share 1. Several hits on one
                // unit share a point and come together.
                foreach (var (targets, way) in rows)
                    while (targets.Count > 0 && (share >= 1 || way.Exists(point => point.Target == targets[0].EntityId && point.At <= longest * share)))
                    {
                        // Read before the hit is played. With nested chains a target can be in
                        // both rows, and the crash is meant for the first hit only.
                        var (target, isFirst) = (targets[0], IsLeft(targets[0]));
                        if (isFirst) Crash(PlaceOf(target), 0.55f);
                        Strike(target, "slash", 0.85f);
                        targets.RemoveAt(0);
                    }
            });
        }
        finally
        {
            foreach (var body in bodies) EffectPool.Release(body);
        }
    }

    /// <summary>The route through the middle of all targets, and on behind the last one.</summary>
    private List<(Vector3 Place, float At, EntityId Target)> WayOver(List<GroupMessage> targets, Vector3 start)
    {
        // At is the length of the route up to each point. Targets at 5 and then 4 further on give
        // 0, 5, 9, and about 13.2 for the end point.
        List<(Vector3 Place, float At, EntityId Target)> way = [(start, 0, default)];
        foreach (var target in targets.DistinctBy(target => target.EntityId))
            if (PlaceOf(target) is { } place) Add(StyledVisualsExtensions.MiddleOf(place), target.EntityId);
        // The last leg gives the direction of the exit. Without any leg, or with one of length
        // zero, a fixed direction is used so that the end point still lies ahead.
        var ahead = way.Count > 1 ? (way[^1].Place - way[^2].Place).NormalizedOrZero() : Vector3.UnitZ;
        Add(way[^1].Place + (ahead == default ? Vector3.UnitZ : ahead) * 3 + new Vector3(0, 3, 0), default);
        return way;

        // The minimum of 0.01 makes At rise strictly even when two points coincide, because Storm
        // divides by the difference.
        void Add(Vector3 place, EntityId target) => way.Add((place, way[^1].At + MathF.Max(0.01f, Vector3.Distance(way[^1].Place, place)), target));
    }

    /// <summary>Keeps two rays from both sides of the caster on the first target until all have been hit.</summary>
    protected IEnumerator Hold(float seconds)
    {
        var targets = Left.ToArray();
        if (targets.Length == 0 || Caster.IsNullOrDisposed() || PlaceOf(targets[0]) is not { } aim) yield break;
        // Runs beside the hits instead of delaying them. The count is cut to a whole number: 1.5
        // seconds give 7.
        Utils.Flow.Wait.StartManagedCoroutine(Utils.Effects.Camera.PlayRepeatedCameraShakes(AbilityVisualsUtils.CameraShake.Minor, 0.2f, (int)(seconds / 0.2f)));
        var pause = seconds / targets.Length;
        // Kept across the targets, so that the rays have a steady rhythm however short the pause
        // between two hits is.
        var untilRay = 0f;
        Crash(aim, 0.9f);
        foreach (var target in targets)
        {
            Strike(target, "burst", 0.85f);
            // Both counters run down by the battle's frame time. If the caster disappears, the
            // rays stop, but the remaining hits are still played.
            for (var left = pause; left > 0; left -= BattleTime.DeltaTime, untilRay -= BattleTime.DeltaTime)
            {
                if (untilRay <= 0 && !Caster.IsNullOrDisposed())
                {
                    var side = Vector3.Cross(Vector3.UnitY, ((aim.Position - Caster.Position) with { Y = 0 }).NormalizedOrZero()) * BesideWeapon;
                    var from = StyledVisualsExtensions.MiddleOf(Caster);
                    Shine(from + side, aim, 1.2f);
                    Shine(from - side, aim, 1.2f);
                    untilRay = RayTime;
                }
                yield return null;
            }
        }
    }

    /// <summary>Fires at all targets at the same time, and repeats that until all hits have been played.</summary>
    protected IEnumerator Volleys(float pause = PulseTime)
    {
        var units = Left.GroupBy(target => target.EntityId).Select(unit => unit.ToArray()).ToArray();
        // Counts all shots in advance, including those not fired yet, and each one is subtracted
        // when its projectile finishes.
        var flying = units.Sum(unit => unit.Length);
        // Each round fires one shot at every unit that has hits left. With three hits on one unit
        // and one on another, the rounds have 2, 1 and 1 shots. Without targets the test of flying
        // comes first, because Max fails on an empty array.
        for (var round = 0; flying > 0 && round < units.Max(unit => unit.Length); round++)
        {
            Muzzle(1);
            foreach (var unit in units)
            {
                if (round >= unit.Length) continue;
                var (target, isLast) = (unit[round], round == unit.Length - 1);
                Utils.Effects.Projectiles.SpawnProjectile(
                    AbilityArt.Projectile(Element, isHeavy: isLast, IsHurled ? Thing : ""), Caster, target, true, new() { ObjectToInstantiateOnImpactScale = this.Closeness }, _ =>
                    {
                        // The hit is entered here by hand, because this move does not go through
                        // Strike.
                        TargetsHit.Add(target);
                        if (isLast) Crash(PlaceOf(target), 0.7f);
                        PlayGround(PlaceOf(target));
                    }, () => flying--);
            }
            yield return Utils.Flow.Wait.WaitForSeconds(pause);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    /// <summary>Lets splinters fly from an explosion to other places and take effect there.</summary>
    protected IEnumerator Splinter(IBoardElementView from, IEnumerable<IBoardElementView> to)
    {
        var flying = 0;
        foreach (var place in to.Where(place => place is not (null or AUnitView { IsDisposed: true })).Distinct().ToArray())
        {
            // Counted before the launch, so that the wait below cannot end while a splinter is
            // under way.
            flying++;
            _told.Add(place);
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), from.Position, StyledVisualsExtensions.MiddleOf(place), onHit: _ =>
            {
                ShowAt(place, "cloud", 0.8f);
                PlayGround(place);
            }, onFinish: () => flying--);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    /// <summary>Lets units turn to their destination, sink into the ground and come up there. A trace in the ground shows their way.</summary>
    protected IEnumerator Dig()
    {
        foreach (var (unit, moves, _) in GetMoves(all: true))
        {
            yield return PlayWhatLeadsTo(moves[0]);
            // Playing what comes before, and each later wait, gives the unit time to disappear, so
            // this is checked again after them.
            if (unit.IsNullOrDisposed()) continue;
            yield return Utils.Actions.Rotate.WaitForUnitRotation(unit, EndOf(unit, moves));
            if (unit.IsNullOrDisposed()) continue;
            _told.Add(unit);
            var (from, to, below) = (unit.Position, EndOf(unit, moves), new Vector3(0, -DigDepth, 0));
            ShowAt(unit, "dust", 1.3f);
            yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(unit, from, from + below, DigTime);
            var isMoving = true;
            // The light sets the time of the way underground: the unit stays below its old place
            // until the light has arrived.
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), from, to, onFinish: () => isMoving = false);
            yield return Utils.Flow.Wait.WaitWhile(() => isMoving);
            if (unit.IsNullOrDisposed()) continue;
            // A missing tag counts as 1, the last tile, so the unit then comes up as usual.
            if (unit.Traits.Contains(UnitTrait.Burrow) && moves[^1].Tags.GetValueOrDefault(TagKey.Is_Last_Tile, 1) != 1)
            {
                // The unit comes up only at the end of its way, not at each stop.
                Arrive(unit, moves);
                // Has to follow Arrive, which updates the unit's position along with its tiles and
                // would lift it out of the ground.
                unit.UpdatePosition(to + below);
                continue;
            }
            // Moves the unit to its destination first, so that the dust appears there and not at
            // the place that it left.
            unit.UpdatePosition(to);
            ShowAt(unit, "dust", 1.3f);
            yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(unit, to + below, to, DigTime);
            Arrive(unit, moves);
        }
    }

    /// <summary>Lets a craft cross the board and drop something on its way.</summary>
    protected IEnumerator PassOver(Vector3 place, string thing, float size = 1.4f)
    {
        // The route reaches 18 to each side of the place, 36 in all.
        var way = Vector3.Transform(Vector3.UnitX, BattleShape.ToPlayer) * PassReach;
        place += new Vector3(0, PassHeight, 0);
        return PassAlong(new(place - way, place + way), thing, size);
    }

    /// <summary>
    /// The flight time is fixed, so a longer line makes the craft faster.
    /// </summary>
    protected IEnumerator PassAlong(AbilityVisualsUtils.Line way, string thing, float size = 1.4f)
    {
        var craft = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(thing, Element, Gesture.Fly), way.Start, Turn.Towards(way.End - way.Start), true, size * this.Closeness);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(PassTimeOfShip, share => craft.Transform.Position = Vector3.Lerp(way.Start, way.End, share));
        }
        finally
        {
            EffectPool.Release(craft);
        }
    }

    /// <summary>Pulls a dying target into the caster's mouth, which makes him grow.</summary>
    protected IEnumerator Swallow(GroupMessage target)
    {
        if (!IsLeft(target) || Caster.IsNullOrDisposed()) yield break;
        // A target that survives or has no view any more gets an ordinary hit instead.
        if (Utils.Board.Units.Get(target) is not { IsDisposed: false } prey || !Kills(target))
        {
            Strike(target);
            yield break;
        }
        var (from, size) = (prey.Position, prey.ObjectTransform.LocalScale);
        yield return AbilityVisualsUtils.MoveActions.Over(SwallowTime, share =>
        {
            if (prey.IsDisposed || Caster.IsNullOrDisposed()) return;
            // The squared share makes the pull start slowly and end fast. The mouth is looked up
            // in each frame, because the caster may move.
            prey.UpdatePosition(Vector3.Lerp(from, Caster.GetPivotPoint(UnitViewPivotPoint.Head).Position, share * share));
            prey.ObjectTransform.LocalScale = size * (1 - 0.85f * share);
        });
        // Played only now, so that the target dies at the mouth and not where it stood.
        Strike(target, "burst", 0.6f);
        PewPewSharedVisuals.Of(Caster)?.Enlarge();
    }

    /// <summary>
    /// True only if the damage step states a remaining health of 0. A missing step or tag counts as
    /// survival.
    /// </summary>
    protected bool Kills(GroupMessage target) => target.GetStepMessage(StepType.UnitDamaged)?.Tags.GetValueOrDefault(TagKey.UnitStats_RemainingHealth, 1) == 0;

    /// <summary>Lets two units change places, each in an arc of its own.</summary>
    protected IEnumerator SwapInArc()
    {
        var ways = GetMoves(all: true);
        if (ways.Length != 2)
        {
            yield return Swap();
            yield break;
        }
        yield return PlayWhatLeadsTo(ways[0].Moves[0]);
        // Read only after the earlier messages have been played, as these may still move the
        // units.
        var (starts, ends) = (ways.Select(way => way.Unit.Position).ToArray(), ways.Select(way => EndOf(way.Unit, way.Moves)).ToArray());
        foreach (var (unit, _, _) in ways) _told.Add(unit);
        var wakes = Array.ConvertAll(ways, way => Wake(way.Unit));
        yield return AbilityVisualsUtils.MoveActions.Over(SwapTime, share =>
        {
            for (var i = 0; i < ways.Length; i++)
            {
                if (ways[i].Unit.IsNullOrDisposed()) continue;
                var way = ends[i] - starts[i];
                // The sideways part is greatest at share 0.5, where 0.25 / 0.5 gives half the
                // distance: units 4 apart swing out by 2. Their ways are opposite, so they swing
                // to opposite sides and do not collide.
                ways[i].Unit.UpdatePosition(starts[i] + way * share + Vector3.Cross(way, Vector3.UnitY) * (share * (1 - share) / ArcOfSwap));
            }
        });
        for (var i = 0; i < ways.Length; i++)
        {
            // Done for units that have disappeared too, because Arrive still has to mark their
            // steps as executed.
            EndWake(wakes[i]);
            Arrive(ways[i].Unit, ways[i].Moves);
        }
    }
}

/// <summary>The scale of a unit that grows or shrinks. It grows with each unit that it eats.</summary>
public sealed class PewPewSharedVisuals : Behaviour
{
    /// <summary>
    /// Both are shares of the usual size: it grows from 1 to 1.05, 1.1 and 1.15, and then no
    /// further.
    /// </summary>
    public float EnlargeMaxScale = 1.15f, EnlargeScaleStep = 0.05f;
    private const float JumpTime = 0.6f, Jump = 1.3f;
    /// <summary>
    /// The scale at the first call of Of, on which all later sizes are based.
    /// </summary>
    private Vector3 _usual;
    private Tween? _jump;

    /// <summary>Null if the unit is gone.</summary>
    public static PewPewSharedVisuals? Of(AUnitView? unit)
    {
        if (unit!.IsNullOrDisposed()) return null;
        // An existing component is reused, since a new one would take the already enlarged scale
        // for the usual one.
        if (unit!.ObjectTransform.SceneObject.Get<PewPewSharedVisuals>() is { } known) return known;
        var made = unit.ObjectTransform.SceneObject.Add<PewPewSharedVisuals>();
        made._usual = unit.ObjectTransform.LocalScale;
        return made;
    }

    /// <param name="share">The share of the usual size.</param>
    public void Resize(float share)
    {
        // A running jump would overwrite the new size in its next frame.
        _jump?.Finish();
        Transform.LocalScale = _usual * share;
    }

    /// <summary>Enlarges the unit with a noticeable jump. The model gets its usual size again when another unit uses it.</summary>
    public void Enlarge()
    {
        // The current scale is the basis of the next step, so it must not be read in the middle of
        // a jump.
        _jump?.Finish();
        var grown = _usual * MathF.Min(EnlargeMaxScale, Transform.LocalScale.X / _usual.X + EnlargeScaleStep);
        // The jump goes for 1.3 times the new size, and the end sets that size exactly, whatever
        // value the tween stops at.
        _jump = Tween.To(Transform, () => Transform.LocalScale, size => Transform.LocalScale = size, grown * Jump, JumpTime, Ease.Punch).OnBattleTime().OnDone(() => Transform.LocalScale = grown);
    }

    /// <summary>
    /// Ends the jump with the component, so that it does not go on scaling a model that is no
    /// longer shown.
    /// </summary>
    protected override void OnDisabled() => _jump?.Finish();
}
