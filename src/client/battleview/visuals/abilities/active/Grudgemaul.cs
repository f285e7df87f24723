using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>A heavy weapon is thrown at the target.</summary>
[Shows(ActiveAbilityType.Grudgemaul)]
public sealed class GrudgemaulVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Throw(PlaceOf(HitTargets[0]));
        // The stun is shown before the damage.
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInParallel(GetEffectMessages(EffectType.Stunned));
        yield return Blow(Gesture.Lie);
    }
}
