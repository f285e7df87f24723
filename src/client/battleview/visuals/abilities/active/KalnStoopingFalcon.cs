/*
 * Flies a bird along a line from the caster and strikes each target as the bird passes it. Show
 * collects the targets, waits for TakeOff, and then moves the bird by a share of the way. The
 * flight's callback takes each struck target off the list, so none is struck twice.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster's bird flies over a whole line.</summary>
[Shows(ActiveAbilityType.Kaln_StoopingFalcon)]
public sealed class Kaln_StoopingFalconVisuals : FalconryVisuals
{
    private const float Height = 4, Beyond = 9, FlightTime = 0.6f, Size = 0.85f;

    /// <summary>Returns the target by its distance in tiles from the first one.</summary>
    protected override GroupMessage? GetTargetForNumberInternal(int number) => (number, HitTargets.Count) switch
    {
        (0, > 0) => HitTargets[0],
        (1 or 2, 3) => HitTargets[number],
        (1 or 2, 2) when Distance(PlaceOf(HitTargets[0]), PlaceOf(HitTargets[1])) == number => HitTargets[1],
        _ => null,
    };

    protected override IEnumerator Show()
    {
        var way = Way;
        var targets = HitTargets.Where(target => IsLeft(target) && PlaceOf(target) != null).ToList();
        if (way == default || targets.Count == 0) yield break;
        var (start, size) = (Caster.Position + way + new Vector3(0, Height, 0), Size * this.Closeness);
        // Dot measures along the way: if way has length 1 and the last target is 6 ahead of the
        // start, the flight is 6 + 9 = 15 long.
        var end = start + way * (targets.Max(target => Vector3.Dot(PlaceOf(target).Position - start, way)) + Beyond);
        yield return TakeOff(start, way, size);
        var bird = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.Towards(way), true, size);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(FlightTime, share =>
            {
                var at = Vector3.Lerp(start, end, share);
                if (bird != null) bird.Transform.Position = at;
                // FindAll returns a new list, so targets may shrink inside the loop. At share 1
                // whatever is left is struck, passed or not.
                foreach (var target in targets.FindAll(target => share >= 1 || Vector3.Dot(at - PlaceOf(target).Position, way) >= 0))
                {
                    Crash(PlaceOf(target), 0.85f);
                    Strike(target, "burst", 0.8f);
                    targets.Remove(target);
                }
            });
        }
        finally
        {
            EffectPool.Release(bird);
        }
    }
}
