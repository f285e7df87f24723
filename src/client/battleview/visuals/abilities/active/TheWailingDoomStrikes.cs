/*
 * Marks rings around the caster with one ability and strikes them with a later one. Both measure
 * by the board distance to the caster, so the marks and the hits spread outwards in the same
 * order. The attack merges hit targets and missed tiles by that distance and pauses after each
 * ring.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Hits come out of the ground, ring by ring.</summary>
[Shows(TriggeredAbilityType.TheWailingDoomStrikes_DelayedAttack)]
public sealed class TheWailingDoomStrikes_DelayedAttackVisuals : DelayedAbilityVisuals
{
    private const float TileDelay = 0.2f;
    protected override string Pose => "Strikes";

    protected override IEnumerator Show()
    {
        var rings = Utils.Stream.Messages.GroupByDistanceTo(HitTargets.Where(IsLeft), Caster);
        var missed = GetMissed().ToLookup(tile => Utils.Board.Geometry.GetDistance(tile, Caster));
        Crash(Caster, 0.9f);
        // A ring counts if it has targets, missed tiles or both. With targets at 1 and 3 and a
        // missed tile at 2, the loop runs 1, 2, 3.
        foreach (var distance in rings.Messages.Keys.Union(missed.Select(ring => ring.Key)).Order())
        {
            // A ring of missed tiles alone has no key here, so it needs the empty default. The
            // lookup below gives an empty sequence by itself.
            foreach (var target in rings.Messages.GetValueOrDefault(distance, [])) Strike((GroupMessage)target, "crash", 0.7f);
            foreach (var tile in missed[distance]) ShowAt(tile, "burst", 0.7f);
            yield return Utils.Flow.Wait.WaitForSeconds(TileDelay);
        }
    }
}

/// <summary>Marks the ground in rings, beginning near the caster.</summary>
[Shows(ActiveAbilityType.TheWailingDoomStrikes)]
public sealed class TheWailingDoomStrikesVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Aim(place => Utils.Board.Geometry.GetDistance(Caster, place));
}
