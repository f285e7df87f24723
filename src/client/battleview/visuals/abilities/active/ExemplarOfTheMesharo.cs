using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>High through the air to the victim, and a helper stays where it came from.</summary>
[Shows(ActiveAbilityType.ExemplarOfTheMesharo)]
public sealed class ExemplarOfTheMesharoVisuals : StyledAbilityVisuals
{
    private const float Time = 0.7f;

    protected override IEnumerator Show()
    {
        yield return Fly(Time);
        if (RootGroup.GetGroupMessage(GroupType.User_UseAbility) is { } attack)
        {
            // What adds hits to the attack has to be there before.
            yield return Utils.Flow.Execute.ExecuteAndWaitForEffectRefreshMessagesBefore(RootGroup, attack);
            yield return Utils.Flow.Execute.ExecuteNormalAttackWithCustomAnimation(attack, ABaseUnitView.AbilityAnimationType.ActiveAbility);
        }
        yield return Summon();
    }
}
