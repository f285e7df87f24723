/*
 * Aims with one ability, and with the other bombards the targets and then sends a craft over the
 * first place.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The rockets arrive before the craft that has fired them.</summary>
[Shows(TriggeredAbilityType.ValkyrieStrike_Attack)]
public sealed class ValkyrieStrike_AttackVisuals : OutlivingVisuals
{
    public float RocketStaggerDelay = 0.1f;

    protected override IEnumerator Show()
    {
        // Hit targets come before missed tiles, so the craft flies over a victim if there is one.
        // Without any place it does not appear.
        var first = HitTargets.Select(PlaceOf).Concat(GetMissed()).FirstOrDefault(place => place != null);
        yield return Bombard(RocketStaggerDelay);
        if (first != null) Utils.Flow.Wait.StartManagedCoroutine(PassOver(first.Position, "ship"));
    }
}

[Shows(ActiveAbilityType.ValkyrieStrike)]
public sealed class ValkyrieStrikeVisuals : AimAbilityVisuals;
