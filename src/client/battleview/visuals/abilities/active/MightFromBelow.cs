using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A hit comes out of the ground, followed by a new unit.</summary>
[Shows(ActiveAbilityType.MightFromBelow)]
public sealed class MightFromBelowVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        if (HasFallen || RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Count == 0) yield break;
        // The caster has a separate clip for summoning.
        Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment, delay1Frame: true);
        yield return Summon(Arrival.OnFoot, apart: 0);
    }
}
