/*
 * Lets the caster take off, grow and fade, after the messages still open have been carried out and
 * a short delay has passed.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The dragon flies away at the end.</summary>
[Shows(TriggeredAbilityType.DragonFlyAway)]
public sealed class DragonFlyAwayVisuals : StyledPassiveVisuals
{
    private const float DelayBeforeTakeoff = 0.7f, FlightTime = 1.5f, FadeTime = 0.4f, MaxDragonScale = 3;
    protected override bool IsAlwaysSeen => true;

    protected override IEnumerator Show()
    {
        if (Caster.IsNullOrDisposed() || Caster.IsDead()) yield break;
        // The fire below the dragon goes out before it leaves.
        ExecuteRemainingMessages();
        yield return Utils.Flow.Wait.WaitForSeconds(DelayBeforeTakeoff);
        // Tested again, because the dragon may be disposed during the 0.7 seconds of delay.
        if (Caster.IsNullOrDisposed()) yield break;
        Caster.HideHealthAndArmorBar(1);
        Caster.PlayTimeline(UnitTimelines.Type.Generic2);
        ShowAt(Caster, "dust", 1.6f);
        // Not yielded, so the growing runs alongside the flight, over the same 1.5 seconds.
        Grow(MaxDragonScale, FlightTime);
        yield return FlyAway(FlightTime, FadeTime);
    }
}
