/*
 * Plays the shot and then the push, using the attack-and-push group as main group, or the root
 * group if there is none.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A single shot that pushes its target back.</summary>
[Shows(ActiveAbilityType.MortisRound)]
public sealed class MortisRoundVisuals : StyledAbilityVisuals
{
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.MortisRound_AttackAndPush) ?? RootGroup;

    protected override IEnumerator Show()
    {
        yield return Shot();
        Push();
    }
}
