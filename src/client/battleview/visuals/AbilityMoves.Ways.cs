using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// Moves past other units, back to the caster, or from one place to the next.
public abstract partial class AbilityMoves
{
    private const int Puffs = 5;
    private const float PassTime = 0.06f, ShortestPass = 0.25f, ShortestThrow = 0.2f, ThrownSize = 0.8f, TossTime = 0.5f, TossHeight = 4, DiveTime = 0.3f, BesideVictim = 2, BreathTime = 0.16f, DrawTime = 0.03f, RushTime = 0.3f,
        ThrowTime = 0.2f, PullTime = 0.3f, TurnOfPulled = 40, LinkLength = 2.1f, LinkSize = 0.55f, LinkHeight = 1.6f, HookSize = 0.85f, AppearTime = 0.2f, TwinStrikes = 0.15f,
        AreaOfAvoidance = 2, HorizontalSpread = 3, BeforeBody = 1, SizeAbove = 1.75f;
    private const int MostDrawn = 12;

    /// <summary>Lets the caster run or fly his whole way at once, and hit each target as he passes it.</summary>
    /// <param name="shines">Whether rays hit the targets from above. Further hits on the same target follow one by one when he lands.</param>
    /// <param name="follows">Whether the ability's object flies ahead of him.</param>
    /// <param name="around">A unit or tile that he has to pass at its side.</param>
    /// <param name="tramples">Whether other events on his way, such as deaths, pushes and stuns, are also played when he gets there.</param>
    protected IEnumerator Pass(float height = 0, string effect = "slash", bool shines = false, bool follows = false, IBoardElementView? around = null, bool tramples = false)
    {
        if (OwnMoves() is not { Count: > 0 } moves || Utils.Board.Tiles.GetTileFromMoveMessage(moves[^1]) == null)
        {
            if (RunsFirst) yield return LetGo();
            yield break;
        }
        // If the caster is hit on his way, that has to be played before his own hits.
        List<IMessage> met = IsAnswered ? [] : tramples ? FindOnWay(moves[0]) : [.. Left.Where(target => PlaceOf(target) != null)];
        if (shines) met = [.. met.DistinctBy(FindPlace)];
        yield return tramples ? PlayWhatComesBefore(moves[0].Parent!) : PlayWhatLeadsTo(moves[0]);
        if (HasFallen) yield break;
        var (start, end) = (Caster.Position, EndOf(Caster, moves));
        var (way, length) = (((end - start) with { Y = 0 }).NormalizedOrZero(), Vector3.Distance(start, end));
        var aside = Vector3.Cross(Vector3.UnitY, way);
        var besides = around == null || around == Caster ? AreaOfAvoidance : Vector3.Dot(around.Position - start, aside);
        aside *= MathF.Abs(besides) >= AreaOfAvoidance ? 0 : besides > 0 ? -HorizontalSpread : HorizontalSpread;
        ShowAt(Caster, "dust", 1.3f);
        var wake = Wake(Caster);
        var leader = follows && way != default ? Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.Towards(way), true, this.Closeness) : null;
        yield return AbilityVisualsUtils.MoveActions.Over(Math.Max(follows ? 2 * ShortestPass : ShortestPass, length * PassTime), share =>
        {
            Utils.Effects.General.SetWorldPosition(leader, Vector3.Lerp(start, end, MathF.Min(1, share + 0.1f)) + way * 2 + new Vector3(0, 3 + 5 * MathF.Abs(0.5f - share), 0));
            if (Caster.IsNullOrDisposed()) return;
            Caster.UpdatePosition(Vector3.Lerp(start, end, share) + 4 * share * (1 - share) * (new Vector3(0, height, 0) + aside));
            if (way != default) Caster.Transform.Rotation = Turn.Towards(way);
            // High above the board the caster looks larger, because he is near the camera.
            if (shines) Caster.UpdateScale(1 + (SizeAbove - 1) * 4 * share * (1 - share));
            for (var i = 0; i < met.Count; i++)
            {
                if (share < 1 && FindPlace(met[i]) is { } place && Vector3.Dot(place.Position - start, way) > share * length + (tramples ? BeforeBody : 0)) continue;
                Meet(met[i]);
                met.RemoveAt(i--);
            }
        });
        EffectPool.Release(leader);
        EndWake(wake);
        Arrive(Caster, moves);
        yield return PlayAnswersToWay();
        foreach (var target in Left.ToArray())
        {
            Meet(target);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenBlows);
        }

        void Meet(IMessage message)
        {
            var place = FindPlace(message);
            if (message.Group is not { } blow || !HitTargets.Contains(blow))
            {
                Trample(message, place);
                return;
            }
            if (shines && place != null && !Caster.IsNullOrDisposed())
            {
                Shine(StyledVisualsExtensions.MiddleOf(Caster), place, 1.5f);
                ShowAt(place, "glare");
            }
            Crash(place, 0.7f);
            Strike(blow, effect, 0.9f);
        }
    }

    /// <summary>The messages about other units and the ground that come before the caster's move, in their order. Reactions of other units are played afterwards.</summary>
    private List<IMessage> FindOnWay(StepMessage move) =>
        [.. move.Parent!.Messages.TakeWhile(message => message != move).Where(message => !message.WasExecuted && message.Group?.Type != GroupType.Ability_Power && FindPlace(message) != null)];

    private void Trample(IMessage message, IBoardElementView? place)
    {
        if (message.WasExecuted) return;
        if (place != null) _told.Add(place);
        if (message.Step is { Type: StepType.ChangePosition } step && place is AUnitView pushed) Push(pushed, [step]);
        else Utils.Flow.Execute.ExecuteMessage(message);
    }

    /// <summary>The place of a message. For a group it is that of its first step.</summary>
    private IBoardElementView? FindPlace(IMessage message)
    {
        if (message.Group is { } group && HitTargets.Contains(group)) return PlaceOf(group);
        while (message.Group is { } outer)
        {
            if (outer.Messages.Count == 0) return null;
            message = outer.Messages[0];
        }
        return (IBoardElementView?)Utils.Board.Units.GetActor(message.EntityId, skipPendingUnits: true) ?? Views.GetTileView(message.EntityId);
    }

    /// <summary>Moves the caster tile by tile and plays all events on his way.</summary>
    /// <param name="pose">The animator's flag that is set while he moves.</param>
    protected IEnumerator Rampage(string pose = "")
    {
        ShowAt(Caster, "dust", 1.3f);
        if (OwnMoves().Count == 0)
        {
            // The caster has no way to go, so he only runs into his target and back.
            yield return Dive(0);
            yield break;
        }
        var wake = Wake(Caster);
        Caster.SetMoveDuration(ChargeTime);
        Pose(true);
        try
        {
            yield return Go(RootGroup);
        }
        finally
        {
            Pose(false);
            Caster.ResetMoveDuration();
            EndWake(wake);
        }

        void Pose(bool isOn)
        {
            if (pose != "" && !Caster.IsNullOrDisposed()) Caster.SetAnimatorParameter(pose, isOn);
        }

        IEnumerator Go(GroupMessage group)
        {
            foreach (var message in group.Messages.ToArray())
            {
                if (message.WasExecuted) continue;
                if (message.Step is { Type: StepType.ChangePosition } step && IsOwn(step))
                {
                    if (step.EntityId == Caster.EntityId) yield return Utils.Actions.Move.MoveUnit([step]);
                    else Utils.Actions.Attack.DisplaceUnit(step);
                }
                else if (message.Group is { } blow && HitTargets.Contains(blow))
                {
                    Crash(PlaceOf(blow), 0.8f);
                    Strike(blow, "slash");
                    yield return Utils.Flow.Wait.WaitForSeconds(BetweenBlows);
                }
                else if (message.Group is { } inner && inner.Type != GroupType.Ability_Power && HitTargets.Exists(target => IsWithin(target, inner))) yield return Go(inner);
                else if (message.Group is { } answer && (answer.Type == GroupType.Ability_Power || answer.GetGroupMessage(GroupType.Ability_Power) != null))
                {
                    // The caster stops while another unit acts.
                    EndWake(wake);
                    wake = default;
                    Pose(false);
                    yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(message);
                    if (!OwnMoves().Exists(step => !step.WasExecuted)) continue;
                    wake = Wake(Caster);
                    Pose(true);
                }
                else yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(message);
            }
        }
    }

    /// <summary>Lets the caster fly to the target and back again.</summary>
    protected IEnumerator Dive(float height = TossHeight)
    {
        if (Left.FirstOrDefault() is not { } first || PlaceOf(first) is not { } place || Caster.IsNullOrDisposed()) yield break;
        var home = Caster.Position;
        // He stops beside the target, not inside it.
        var way = home - place.Position;
        // The clip starts on the way, so that the hit comes when he arrives.
        if (RunsFirst) Animate();
        yield return Utils.Actions.Move.MoveInArcCoroutine(Caster, home, place.Position + way * MathF.Min(1, BesideVictim / way.Length()), DiveTime, height, 1.25f);
        yield return Blow();
        if (Caster.IsNullOrDisposed()) yield break;
        if (OwnMoves().Count > 0) yield return Fly(DiveTime, height);
        else yield return Utils.Actions.Move.MoveInArcCoroutine(Caster, Caster.Position, home, DiveTime, height, 1.25f, place);
    }

    /// <summary>Shows a double of the caster made of light, which attacks the targets with his weapon and disappears.</summary>
    protected IEnumerator Haunt()
    {
        if (Left.FirstOrDefault() is not { } first) yield break;
        var twin = SpawnTwin(first);
        if (twin != null) yield return Utils.Flow.Wait.WaitForSeconds(AppearTime);
        twin?.StartAttack(startTimeline: false);
        yield return Chain();
        yield return Dismiss(twin);
    }

    /// <summary>Does the same as <see cref="Haunt"/>, but the double turns to each target and attacks it separately. The next target may be hit only because the previous one has died.</summary>
    protected IEnumerator HauntInTurn(Gesture gesture)
    {
        if (Left.FirstOrDefault() is not { } first) yield break;
        var twin = SpawnTwin(first);
        if (twin != null) yield return Utils.Flow.Wait.WaitForSeconds(AppearTime);
        foreach (var victim in Left.Select(target => target.EntityId).Distinct().ToArray())
        {
            if (twin != null && victim != first.EntityId && Utils.Board.Units.Get(victim) is { } next) yield return twin.LookAt(next.Position, AbilityVisualsUtils.RotateActions.ROTATION_SPEED);
            twin?.StartAttack(startTimeline: false);
            yield return Blow(gesture, victim: victim);
        }
        yield return Dismiss(twin);
    }

    /// <summary>Does the same as <see cref="Haunt"/>, but with a separate double beside each target.</summary>
    /// <param name="sign">A symbol that appears over each target together with the double; empty for none.</param>
    protected IEnumerator HauntEach(string sign = "")
    {
        foreach (var unit in Left.GroupBy(target => target.EntityId).Select(unit => unit.ToArray()).ToArray())
        {
            ShowThing(sign, PlaceOf(unit[0]), Gesture.Sink, 0.7f);
            var twin = SpawnTwin(unit[0]);
            if (twin != null) yield return Utils.Flow.Wait.WaitForSeconds(AppearTime);
            twin?.StartAttack(startTimeline: false);
            yield return Utils.Flow.Wait.WaitForSeconds(TwinStrikes);
            Crash(PlaceOf(unit[0]), 0.8f);
            foreach (var target in unit)
            {
                Strike(target, "slash");
                yield return Utils.Flow.Wait.WaitForSeconds(BetweenBlows);
            }
            Utils.Flow.Wait.StartManagedCoroutine(Dismiss(twin));
        }
    }

    private PlaceholderUnitView? SpawnTwin(GroupMessage target)
    {
        if (Caster.IsNullOrDisposed() || PlaceOf(target) is not { } victim) return null;
        // The place is the one in the stream, or a free tile between two targets, or the one behind a single target, where it is visible. If all are occupied, the double appears at the target itself.
        var other = Left.FirstOrDefault(other => other.EntityId != target.EntityId);
        var place = Utils.Stream.Info.GetTile(TagKey.Custom_Tile_Id) ?? (other == null ? null : Utils.Board.Tiles.GetRandomFreeTileAdjacentToTwoEntities(target.EntityId, other.EntityId)) ?? Utils.Board.Tiles.GetSurroundingTiles(target.EntityId).Where(tile => !tile.HasUnitId()).MaxBy(tile => Vector3.Distance(tile.Position, Caster.Position))
            ?? Utils.Board.Tiles.Get(target);
        if (place == null || Utils.Actions.Spawn.SpawnTemporaryUnit(Caster.UnitModel.Id, place, victim, Caster.PlayerId) is not { } twin) return null;
        twin.PooledView.ReplaceMaterialOnMesh(Materials.Spirit(Element == Element.Steel ? Element.Psychic : Element), keepsSide: false);
        ShowAt(place, "column");
        twin.PooledView.GetFadeEffect()?.FadeIn(AppearTime);
        return twin;
    }

    private IEnumerator Dismiss(PlaceholderUnitView? twin)
    {
        if (twin == null) yield break;
        twin.PooledView.GetFadeEffect()?.FadeOut(AppearTime);
        yield return Utils.Flow.Wait.WaitForSeconds(AppearTime);
        twin.Dispose();
    }

    /// <summary>Moves all units, including the caster, to their places at the same time.</summary>
    protected IEnumerator Rush()
    {
        var ways = GetMoves(all: true);
        if (ways.Length == 0) yield break;
        ExecuteRemoveUnitMessages();
        yield return PlayWhatLeadsTo(ways[0].Moves[0]);
        var running = ways.Length;
        foreach (var (unit, moves, tile) in ways) Utils.Flow.Wait.StartManagedCoroutine(Go(unit, moves, tile));
        yield return Utils.Flow.Wait.WaitWhile(() => running > 0);

        IEnumerator Go(AUnitView unit, List<StepMessage> moves, TileView tile)
        {
            ShowAt(unit, "burst");
            unit.HideHealthAndArmorBar(1);
            var wake = Wake(unit);
            yield return Utils.Actions.Move.MoveInArcCoroutine(unit, unit.Position, EndOf(unit, moves), RushTime);
            EndWake(wake);
            Crash(tile, 0.7f);
            Arrive(unit, moves);
            if (!unit.IsNullOrDisposed()) unit.ShowHealthAndArmorBar();
            running--;
        }
    }

    /// <summary>Throws all moved units except the caster in a high arc, and hits them where they land. Units in the way move aside then.</summary>
    protected IEnumerator Toss()
    {
        var ways = GetMoves(all: false);
        var aimedAt = ways.Where(way => way.Unit == GetInitialTarget()).ToArray();
        var thrown = aimedAt.Length > 0 ? aimedAt : ways;
        foreach (var (unit, moves, tile) in thrown)
        {
            ShowAt(unit, "dust", 1.2f);
            yield return Utils.Actions.Move.MoveInArcCoroutine(unit, unit.Position, EndOf(unit, moves), TossTime, TossHeight, 1.25f);
            Crash(tile);
            foreach (var other in ways.Except(thrown)) Push(other.Unit, other.Moves);
            Arrive(unit, moves);
        }
        yield return Blow(thrown.Length > 0 ? Gesture.Lie : null);
    }

    /// <summary>Pushes all moved units except the caster back at the same time, together with the hit and without waiting for the caster.</summary>
    protected void Push()
    {
        foreach (var (unit, moves, _) in GetMoves(all: false)) Push(unit, moves);
    }

    private void Push(AUnitView unit, List<StepMessage> moves)
    {
        if (moves.TrueForAll(step => step.WasExecuted)) return;
        _told.Add(unit);
        ShowAt(unit, "dust");
        Utils.Actions.Attack.DisplaceUnit(moves);
    }

    /// <summary>Throws a chain to the target and pulls it to the caster. If the caster is the one who moves, he pulls himself to the target.</summary>
    /// <param name="piece">The object of which the chain consists.</param>
    /// <param name="swallows">Whether a dying target ends in the caster's mouth.</param>
    protected IEnumerator Reel(string piece = "chain", bool swallows = false)
    {
        if (Left.FirstOrDefault() is not { } first || PlaceOf(first) is not { } victim || Caster.IsNullOrDisposed()) yield break;
        List<SceneObject> links = [];
        var hook = Thing == "" ? null : Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Stay), Caster.Position, Quaternion.Identity, true, HookSize);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(ThrowTime, share => Span(victim.Position, share));
            ShowAt(victim, "burst", 0.6f);
            foreach (var (unit, moves, _) in GetMoves(all: false))
            {
                yield return PlayWhatLeadsTo(moves[0]);
                // Some targets are hurt when the chain reaches them, others only at the end.
                if (Left.Where(blow => ComesBefore(blow, moves[0])).ToArray() is { Length: > 0 } blows)
                {
                    Crash(victim, 0.85f);
                    foreach (var blow in blows) Strike(blow, "slash");
                    yield return PlayWhatLeadsTo(moves[0]);
                }
                yield return Pull(unit, moves, () => unit.Position);
                yield return Utils.Actions.Rotate.WaitForUnitRotation(unit, Caster, TurnOfPulled);
            }
            if (OwnMoves() is [var step, ..] way)
            {
                var hold = victim.Position;
                yield return Blow(Gesture.Lie);
                yield return PlayWhatLeadsTo(step);
                yield return Pull(Caster, way, () => hold);
            }
        }
        finally
        {
            foreach (var link in links) EffectPool.Release(link);
            EffectPool.Release(hook);
        }
        if (swallows && Left.FirstOrDefault(Kills) is { } eaten) yield return Swallow(eaten);
        yield return Blow(Gesture.Lie);

        IEnumerator Pull(AUnitView unit, List<StepMessage> moves, Func<Vector3> end)
        {
            if (unit.IsNullOrDisposed()) yield break;
            var (from, to) = (unit.Position, EndOf(unit, moves));
            yield return AbilityVisualsUtils.MoveActions.Over(PullTime, share =>
            {
                if (unit.IsDisposed) return;
                unit.UpdatePosition(Vector3.Lerp(from, to, share * share));
                Span(end(), 1);
            });
            Arrive(unit, moves);
        }

        void Span(Vector3 to, float share)
        {
            if (Caster.IsNullOrDisposed()) return;
            var way = (to - Caster.Position) with { Y = 0 };
            var count = (int)MathF.Ceiling(way.Length() * share / LinkLength);
            while (links.Count < count) links.Add(Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(piece, Element, Gesture.Stay), Caster.Position, Quaternion.Identity, true, LinkSize));
            for (var i = 0; i < links.Count; i++)
            {
                links[i].SetActive(i < count);
                links[i].Transform.Position = Caster.Position + way.NormalizedOrZero() * (i + 0.5f) * LinkLength + new Vector3(0, LinkHeight, 0);
                if (way != default) links[i].Transform.Rotation = Turn.Towards(way);
            }
            if (hook == null) return;
            hook.Transform.Position = Caster.Position + way * share + new Vector3(0, LinkHeight + 0.3f, 0);
            if (way != default) hook.Transform.Rotation = Turn.Towards(way);
        }
    }

    /// <summary>Lets all moved units except the caster disappear, and appear again after another animation.</summary>
    protected IEnumerator Banish(IEnumerator meanwhile)
    {
        var ways = GetMoves(all: false);
        foreach (var (unit, _, _) in ways)
        {
            ShowAt(unit, "warp");
            Utils.Actions.Move.StartTeleportUnit(unit, VanishTime);
            // The movement itself is invisible, so it takes no time.
            unit.SetMoveDuration(0);
        }
        try
        {
            if (ways.Length > 0) yield return Utils.Flow.Wait.WaitForSeconds(VanishTime);
            yield return meanwhile;
            foreach (var (unit, moves, _) in ways)
                if (!unit.IsNullOrDisposed()) yield return Utils.Actions.Move.CompleteTeleportUnit(unit, moves.FindAll(step => !step.WasExecuted), VanishTime, () => Materialize(unit));
        }
        finally
        {
            foreach (var (unit, _, _) in ways) unit.ResetMoveDuration();
        }
    }

    /// <summary>Lets the ability's object, or a light, fly from target to target.</summary>
    /// <param name="returns">Whether it returns to the caster.</param>
    protected IEnumerator Ricochet(bool returns = false)
    {
        var units = Left.GroupBy(target => target.EntityId).Select(unit => unit.ToArray()).Where(unit => PlaceOf(unit[0]) != null).ToArray();
        if (units.Length == 0 || Caster.IsNullOrDisposed()) yield break;
        var at = Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position;
        var light = Utils.Effects.Instantiate.InstantiateEffect(AbilityArt.LastingEffect("trail", Element, 0.6f), at);
        var body = Thing == "" ? null : Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), at, Quaternion.Identity, true, ThrownSize * this.Closeness);
        Muzzle(1.3f);
        try
        {
            foreach (var unit in units)
            {
                yield return Go(StyledVisualsExtensions.MiddleOf(PlaceOf(unit[0])));
                Crash(PlaceOf(unit[0]), 0.6f);
                foreach (var target in unit) Strike(target, "slash", 0.85f);
            }
            if (returns && !Caster.IsNullOrDisposed()) yield return Go(StyledVisualsExtensions.MiddleOf(Caster));
        }
        finally
        {
            EffectPool.Release(body);
            Utils.Effects.Fade.FadeOutAndDestroy(light);
        }

        IEnumerator Go(Vector3 to)
        {
            var (from, way) = (at, ((to - at) with { Y = 0 }).NormalizedOrZero());
            at = to;
            return AbilityVisualsUtils.MoveActions.Over(Math.Max(ShortestThrow, Vector3.Distance(from, to) * PassTime / 2), share =>
            {
                light.Transform.Position = Vector3.Lerp(from, to, share);
                Utils.Effects.General.SetWorldPosition(body, light.Transform.Position);
                // Arrows point in the direction of their flight, while blades spin.
                if (way != default) Utils.Effects.General.SetWorldRotation(body, IsHurled ? Turn.Towards(way) : Turn.About(Vector3.UnitY, 360 * share) * Turn.Towards(way));
            });
        }
    }

    /// <summary>Lets the caster breathe over the ground up to the farthest place that is reached.</summary>
    /// <param name="effect">The effect that covers each place.</param>
    /// <param name="order">The order of the places with lasting effects; null if places at the same distance are reached together.</param>
    protected IEnumerator Breathe(string effect = "burst", int[]? order = null)
    {
        var places = GetPlaces(withGround: true, alongGround: order != null);
        if (places.Count == 0 || Caster.IsNullOrDisposed()) yield break;
        Muzzle(1.3f);
        var mouth = Caster.GetPivotPoint(UnitViewPivotPoint.Head).Position;
        var isFirst = true;
        var steps = order == null
            ? places.GroupBy(place => Utils.Board.Geometry.GetDistance(Caster, place.Place)).OrderBy(ring => ring.Key).Select(ring => ring.ToArray())
            : places.Index().OrderBy(it => (uint)Array.IndexOf(order, it.Index)).Select(it => new[] { it.Item });
        foreach (var ring in steps.ToArray())
        {
            // The lights are so many that they look like a stream.
            for (var i = 0; i < Puffs; i++)
            {
                foreach (var (place, _) in ring) Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), mouth, place.Position, onHit: null);
                yield return Utils.Flow.Wait.WaitForSeconds(BreathTime / Puffs);
            }
            if (isFirst) Crash(ring[0].Place, 0.9f);
            isFirst = false;
            foreach (var (place, targets) in ring)
            {
                ShowAt(place, effect, 1.2f);
                foreach (var target in targets) Strike(target, "burst", 0.8f);
                PlayGround(place);
            }
        }
    }

    /// <summary>Lets lights fly from these places to the caster. The place below him needs none.</summary>
    protected IEnumerator Draw(IEnumerable<IBoardElementView> places)
    {
        var flying = 0;
        foreach (var place in places.Where(place => place != null && place != Caster && (place as TileView)?.GetUnit(Views) != Caster).ToArray())
        {
            if (Caster.IsNullOrDisposed()) break;
            ShowAt(place, "motes", 0.8f);
            if (flying >= MostDrawn) continue;
            flying++;
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), StyledVisualsExtensions.MiddleOf(place), StyledVisualsExtensions.MiddleOf(Caster), onFinish: () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(DrawTime);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
        ShowAt(Caster, "bless");
    }

    /// <summary>Updates the board after a unit was moved by other means. Its running animations continue.</summary>
    protected void Arrive(AUnitView unit, List<StepMessage> moves)
    {
        foreach (var step in moves) step.SetExecuted();
        if (unit.IsNullOrDisposed() || unit.IsDead()) return;
        unit.UpdateCurrentFeetTiles(Views.GetTileViews(moves[^1].ParseUnitFeetTileIds()), logically: true, updatePosition: true, playTileSounds: true);
    }

    protected Vector3 EndOf(AUnitView unit, List<StepMessage> moves) => unit.CalculatePositionBasedOnTiles(Views.GetTileViews(moves[^1].ParseUnitFeetTileIds()));

    private (AUnitView Unit, List<StepMessage> Moves, TileView End)[] GetMoves(bool all) =>
    [
        .. AbilityVisualsUtils.StreamMessages.GetMoves(RootGroup).Where(step => all || step.EntityId != RootGroup.EntityId)
            .GroupBy(step => step.EntityId).Select(way => ((AUnitView)Utils.Board.Units.Get(way.Key)!, way.ToList(), Utils.Board.Tiles.GetTileFromMoveMessage(way.Last())!))
            .Where(way => way.Item1 is { IsDisposed: false, State: not (UnitState.Dying or UnitState.Dead) } && way.Item3 != null),
    ];

    private static bool IsWithin(IMessage message, GroupMessage group)
    {
        for (IMessage? at = message.Parent; at != null; at = at.Parent)
            if (at == group) return true;
        return false;
    }
}
