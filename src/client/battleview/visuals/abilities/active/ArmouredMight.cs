/*
 * Plays a charge as a turn, a drive and a second turn, each only if the messages hold it. During
 * the drive two coroutines run side by side: CustomMovement carries the caster from tile to tile,
 * while ExecuteMovement sorts the messages of the other units and plays them in a fixed order.
 * They meet through _finishedMove, which the first sets and the second waits for at the end. The
 * tracks are looked up before the first turn, because turning and driving both scroll them.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// A tracked vehicle charges over several tiles and rams everything in its way. Events of other units are shown while it drives, in this order: arrivals, escapes, damage, deaths, pushes, all others, and the deaths of units that react to something before they die.
/// </summary>
[Shows(ActiveAbilityType.ArmouredMight_Move)]
public sealed class ArmouredMight_MoveVisual : AActiveAbilityVisualsBase
{
    /// <summary>
    /// Directions count in steps of 60 degrees, so direction 2 means 120.
    /// </summary>
    private const float Step = 60, LongestWait = 2, BetweenPushes = 0.03f, AsGoodAsEqual = 0.999999f;
    private const string Exhaust = "Scorvs";

    /// <summary>The position of the exhaust behind the vehicle.</summary>
    private static readonly Vector3 _pipe = new(0, 0.8f, -0.9f);
    private static readonly int _window = Shader.Id("_MainTex_ST");

    /// <summary>The seconds for turning by one degree.</summary>
    public float RotationDurationPerAngle = 0.01f;
    public Curve RotationCurve = Curve.Linear(0, 1), MovementEaseIn = Curve.Linear(0, 1), MovementEaseOut = Curve.Linear(0, 1);

    /// <summary>The movement of the tracks for one degree, and for one tile.</summary>
    public float TrackRotationSpeed, TrackSpeed;

    /// <summary>The seconds for each tile. The first and the last one have their own value.</summary>
    public float MoveDurationPerTile = 0.2f, EaseMoveDurationPerTile = 0.2f;
    public SceneObject DamageEffectPrefab = null!;

    /// <summary>The seconds of exhaust smoke for each tile.</summary>
    public float DisableScorvsAfter = 1;
    public float DelayBeforePush = 0.2f;

    /// <summary>The exhaust smoke for models without one.</summary>
    public SceneObject? ExhaustSmoke;

    private readonly Curve _straight = Curve.Linear(0, 1);
    /// <summary>
    /// The first two renderers found under the caster. Index 0 scrolls against the other one in a
    /// turn.
    /// </summary>
    private List<Renderer> _tracks = [];
    /// <summary>
    /// Stays false if the caster is disposed in the middle of a tile; then LongestWait ends the
    /// waiting.
    /// </summary>
    private bool _finishedMove;

    internal override void SetArt(Element element) => (DamageEffectPrefab, ExhaustSmoke) = (AbilityArt.Effect("burst", element), AbilityArt.BackpackSmoke(Element.Steel, Transform.Parent!));

    protected override IEnumerator ExecuteInternal()
    {
        // The first rotation belongs before the drive and the second after it. A missing one
        // arrives as null and is skipped.
        var rotations = GetStepMessages(StepType.RotateUnit);
        _tracks = [.. Caster.ObjectTransform.GetInChildren<Renderer>(inactive: true).Take(2)];
        ShowSign();
        yield return CustomRotate(rotations.FirstOrDefault());
        // This check keeps an empty way out of the drive, which reads way[^1] without testing.
        if (GetStepMessages(StepType.ChangePosition, Caster.EntityId) is { Count: > 0 } way) yield return ExecuteMovement(way);
        yield return CustomRotate(rotations.ElementAtOrDefault(1));
    }

    /// <summary>Returns the remaining messages of the group that concern neither the vehicle nor effects.</summary>
    public List<IMessage> GetOtherUnitMessagesToExecuteWhileMovingInOrder(ICollection<IMessage>? exceptions = null) =>
        MainGroup.GetAllRemaining(exceptions).FindAll(message => message.EntityId != Caster.EntityId && message.Group?.Type != GroupType.Effect_Refresh);

    private IEnumerator CustomRotate(StepMessage? rotationMessage)
    {
        if (rotationMessage == null) yield break;
        if (rotationMessage.Tags.TryGetValue(TagKey.Direction, out var direction))
        {
            // A quaternion and its negative are the same orientation, so the sign of the dot
            // product is dropped.
            var likeness = MathF.Abs(Quaternion.Dot(Caster.Transform.Rotation, Turn.About(Vector3.UnitY, direction * Step)));
            // The dot product is the cosine of half the angle. For 60 degrees it is 0.866, Acos
            // gives 30 degrees, doubled 60, and at 0.01 seconds each the turn lasts 0.6 seconds.
            // The threshold also keeps a value rounded above 1 away from Acos, which would return
            // NaN.
            var duration = likeness > AsGoodAsEqual ? 0 : RotationDurationPerAngle * 2 * MathF.Acos(likeness) * 180 / MathF.PI;
            Run(TrackRotation(duration));
            yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsAngle(direction * Step, duration, RotationCurve);
        }
        // Runs after the turn, and also for a message without a direction.
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(rotationMessage);
    }

    /// <summary>The tracks move in opposite directions.</summary>
    private IEnumerator TrackRotation(float duration)
    {
        var previous = Caster.Transform.Angles.Y;
        for (float time = 0; time < duration && !Caster.IsNullOrDisposed(); time += BattleTime.DeltaTime)
        {
            yield return null;
            if (Caster.IsNullOrDisposed()) yield break;
            var now = Caster.Transform.Angles.Y;
            // Only the change since the last frame counts: from 10 to 13 degrees, track 0 gets -3
            // and the other +3, times the speed.
            for (var i = 0; i < _tracks.Count; i++) MoveTrack(_tracks[i], TrackRotationSpeed * (i == 0 ? previous - now : now - previous));
            previous = now;
        }
    }

    private IEnumerator ExecuteMovement(List<StepMessage> way)
    {
        var (execute, wait) = (Utils.Flow.Execute, Utils.Flow.Wait);
        Caster.SetAnimatorTrigger(Animator.Hash("Charging"));
        SetStatus(() => "WaitingForInitialChargeTime");
        yield return wait.WaitForGenericAnimationEvent(Caster, "fire", delay1Frame: true);
        Run(ShowExhaust(DisableScorvsAfter * way.Count));
        yield return wait.WaitForGenericAnimationEvent(Caster, "StartMoving");
        SetMoving(true);
        // Must come before the drive starts, since the drive sets it to true.
        _finishedMove = false;
        Run(CustomMovement(way));

        var pushes = GetStepMessages(StepType.ChangePosition, constraint: step => step.EntityId != Caster.EntityId);
        List<IMessage> kills = [.. GetStepMessages(StepType.DirectlyKillUnit), .. GetStepMessages(StepType.RemoveUnit), .. GetStepMessages(StepType.RemoveUnitFromTiles)];
        List<IMessage> damages = [.. GetGroupMessages(GroupType.Damage)];
        List<IMessage> fleeing = [.. GetGroupMessages(TriggeredAbilityType.BattleFatigue)], revives = [.. GetGroupMessages(GroupType.ReviveUnit)];
        // Takes what the lists above have left over. A new list must be added to these exceptions
        // too, or its messages would turn up twice.
        var others = GetOtherUnitMessagesToExecuteWhileMovingInOrder([.. damages, .. kills, .. pushes, .. fleeing, .. revives]);
        // Units that still have something to play among the others. Their deaths are held back
        // until that is over.
        var affected = others.Select(message => message.EntityId).ToHashSet();
        var killsAfterPassives = kills.FindAll(kill => affected.Contains(kill.EntityId));
        kills.RemoveAll(killsAfterPassives.Contains);
        var deadly = damages.FindAll(IsDeadly);
        // Each insertion at index 0 turns the order round, so the list is reversed first: A, B
        // becomes B, A and ends as A, B ahead of the held-back kills.
        deadly.Reverse();
        foreach (var damage in deadly.FindAll(damage => affected.Contains(damage.EntityId)))
        {
            // Leaves damages only. It stays in deadly, so the abilities due before this death are
            // still played below.
            damages.Remove(damage);
            killsAfterPassives.Insert(0, damage);
        }
        // A revived unit stands up right after the hit that has killed it.
        foreach (var revive in revives)
        {
            var blow = damages.FindIndex(damage => damage.EntityId == revive.EntityId && Utils.Stream.Messages.IsAfter(damage, revive));
            if (blow >= 0) damages.Insert(blow + 1, revive);
        }

        yield return wait.WaitForSeconds(DelayBeforePush);
        yield return execute.ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities(MainGroup, recursive: true);
        execute.ExecuteMessagesInParallel(fleeing);
        execute.ExecuteMessagesInParallel(damages);
        if (damages.Count > 0) Utils.Effects.Camera.PlayDefaultCameraShake();
        // Before each death, the abilities of that unit which precede its message get their turn,
        // also for deaths that are held back.
        foreach (var death in deadly.Concat(kills).ToArray()) yield return execute.ExecuteAndWaitAbilityBeforeMessage(MainGroup, death.EntityId, death);
        execute.ExecuteMessagesInParallel(kills);
        Utils.Actions.Attack.DisplaceUnits(pushes);
        for (var i = 0; i < others.Count; i++)
        {
            var next = others.ElementAtOrDefault(i + 1);
            yield return ExecuteMessageInternal(others[i], next);
            if (next != null) yield return execute.ExecuteAndWaitAbilityBeforeMessage(MainGroup, others[i].EntityId, next);
        }
        // Checked only now, because a held-back message may have been executed along with the
        // others.
        yield return execute.ExecuteAndWaitForMessagesInParallel(killsAfterPassives.FindAll(message => !message.WasExecuted));
        SetStatus(() => "WaitingForFinish");
        yield return wait.WaitWhile(() => !_finishedMove, LongestWait);
        SetMoving(false);
    }

    private IEnumerator CustomMovement(List<StepMessage> way)
    {
        var start = Caster.Position;
        var height = start.Y;
        for (var i = 0; i < way.Count && !Caster.IsNullOrDisposed(); i++)
        {
            // A message without a tile is passed over, and the next stretch begins at the last
            // tile reached.
            if (Utils.Board.Tiles.GetTileFromMoveMessage(way[i]) is not { } tile) continue;
            var (from, to, done) = (start, tile.PositionWithOffset, 0f);
            // With four tiles, 0 eases in, 1 and 2 run straight and 3 eases out. A single tile
            // counts as the first and eases in.
            var (duration, ease) = i == 0 ? (EaseMoveDurationPerTile, MovementEaseIn) : i == way.Count - 1 ? (EaseMoveDurationPerTile, MovementEaseOut) : (MoveDurationPerTile, _straight);
            if (duration > 0) yield return AbilityVisualsUtils.MoveActions.Over(duration, share =>
            {
                if (Caster.IsNullOrDisposed()) return;
                var eased = ease.At(share);
                // Tracks get the progress since the last call, so a curve from 0 to 1 adds up to
                // one TrackSpeed per tile. Only the position is clamped: a curve beyond 1 still
                // scrolls the tracks.
                foreach (var track in _tracks) MoveTrack(track, (eased - done) * TrackSpeed);
                done = eased;
                Caster.UpdatePosition(Vector3.Lerp(from, to, float.Clamp(eased, 0, 1)) with { Y = height });
            });
            if (Caster.IsNullOrDisposed()) yield break;
            // Sets the exact end, with the tile's own height, which the interpolation replaces by
            // the starting height. With a duration of 0 this is the whole move.
            Caster.UpdatePosition(to);
            way[i].SetExecuted();
            start = to;
        }
        _finishedMove = true;
        // The feet tiles change once, from the last message, and not on the tiles between.
        if (!Caster.IsNullOrDisposed() && Views.GetTileViews(way[^1].ParseUnitFeetTileIds()) is { Count: > 0 } feet)
            Caster.UpdateCurrentFeetTiles(feet, logically: true, updatePosition: false, playTileSounds: false);
    }

    private IEnumerator ExecuteMessageInternal(IMessage message, IMessage? nextMessage)
    {
        if (message.Step is { Type: StepType.ChangePosition } push)
        {
            Utils.Actions.Attack.DisplaceUnit(push);
            // Pushes of different units start at the same time.
            if (nextMessage?.Step?.Type != StepType.ChangePosition || nextMessage.EntityId == message.EntityId) yield return new WaitSeconds(BetweenPushes, realTime: true);
            yield break;
        }
        var group = message.Group;
        // True for a power ability, or a group containing one whose initial target is the caster.
        var isInterruption = group != null
            && (group.Type == GroupType.Ability_Power || group.GetGroupMessage(inner => inner.Type == GroupType.Ability_Power && inner.InitialTarget == Caster.EntityId) != null);
        if (group?.GetStepMessage(StepType.UnitDamaged) is { } blow)
        {
            Utils.Flow.Execute.HitTarget(group, DamageEffectPrefab, false, CreateObjectPosition.TargetChest);
            Utils.Effects.Camera.PlayDefaultCameraShake();
            // The wait for this hit is only started here; the check for running coroutines below
            // lets it finish before the message itself is considered.
            Utils.Flow.Wait.StartManagedCoroutine(Utils.Flow.Wait.WaitForMessagesDoneExecuting([blow]));
        }
        // Changes the animation only; CustomMovement keeps moving the caster meanwhile.
        if (isInterruption) SetMoving(false);
        SetStatus(() => $"WaitingForMessageExecution({message})");
        if (Utils.Flow.Wait.AreCoroutinesStillRunning()) yield return Utils.Flow.Wait.WaitForManagedCoroutines();
        if (!message.WasExecuted) yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(message);
        if (isInterruption) SetMoving(true);
    }

    private IEnumerator ShowExhaust(float seconds)
    {
        // Smoke made here is registered under the same name, so a later call finds it and makes no
        // second one.
        if (Caster.GetVisualElement(Exhaust) == null && Utils.Effects.Instantiate.InstantiateEffectOn(ExhaustSmoke, Caster, UnitViewPivotPoint.Base) is { } made)
        {
            // The offset is rotated with the model, so the smoke sits behind it whichever way it
            // faces.
            made.Transform.Position += Vector3.Transform(_pipe, Caster.ObjectTransform.Rotation);
            Caster.AddVisualElement(Exhaust, made);
        }
        var exhaust = Caster.GetVisualElement(Exhaust)?.GetInChildren<ParticleSystem>(inactive: true) ?? [];
        foreach (var particles in exhaust)
        {
            particles.SceneObject.SetActive(true);
            particles.Emitting = true;
            if (!particles.Playing) particles.Play();
        }
        yield return Utils.Flow.Wait.WaitForSeconds(seconds);
        foreach (var particles in exhaust) particles.Emitting = false;
    }

    private void SetMoving(bool isMoving) => Caster.SetAnimatorParameter("Move", isMoving);

    /// <summary>
    /// Remaining health of 0 or less is deadly. Without a step that carries the tag, the damage
    /// counts as survived. The message must have a group.
    /// </summary>
    private static bool IsDeadly(IMessage damage) => damage.Group!.GetStepMessage(step => step.Tags.ContainsKey(TagKey.UnitStats_RemainingHealth)) is { } hit
        && hit.Tags[TagKey.UnitStats_RemainingHealth] < 1;

    private static void MoveTrack(Renderer track, float by)
    {
        if (track?.SharedMaterial?.Has(_window) != true) return;
        // The renderer's own value comes first, and the material's serves as the start until there
        // is one. Writing to the block leaves the shared material as it is for other renderers.
        var window = track.Block.GetValueOrDefault(_window) is Vector4 own ? own : track.SharedMaterial.Get<Vector4>(_window);
        track.Block[_window] = window with { W = window.W + by };
    }
}
