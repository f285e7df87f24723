using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A blow out of the ground, and somebody comes after it.</summary>
[Shows(ActiveAbilityType.MightFromBelow)]
public sealed class MightFromBelowVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        if (HasFallen || RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Count == 0) yield break;
        // A sign of his own calls them.
        Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment, delay1Frame: true);
        yield return Summon(Arrival.OnFoot, apart: 0);
    }
}
