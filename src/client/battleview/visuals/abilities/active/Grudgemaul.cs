using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Thrown, and heavy where it lands.</summary>
[Shows(ActiveAbilityType.Grudgemaul)]
public sealed class GrudgemaulVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Throw(PlaceOf(HitTargets[0]));
        // Whoever is hit so hard reels before he feels it.
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInParallel(GetEffectMessages(EffectType.Stunned));
        yield return Blow(Gesture.Lie);
    }
}
