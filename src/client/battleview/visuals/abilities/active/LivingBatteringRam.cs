using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The target is rammed and then thrown onto the unit behind it.</summary>
[Shows(ActiveAbilityType.LivingBatteringRam)]
public sealed class LivingBatteringRamVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow(within: RootGroup.GetGroupMessage(GroupType.Ability_CustomGroup));
        yield return Toss();
    }
}
