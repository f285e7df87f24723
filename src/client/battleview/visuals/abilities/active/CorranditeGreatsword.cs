using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster changes the stance of his blade, which decides the kind of his attacks.</summary>
[Shows(ActiveAbilityType.CorranditeGreatsword)]
public sealed class CorranditeGreatswordVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var stance = RootGroup.GetGroupMessage(GroupType.Effect_Refresh)?.Source;
        var isStrike = stance == nameof(EffectType.CorranditeGreatswordStrike);
        // Without a new stance, for instance under an enemy's shield, nothing changes.
        if (!isStrike && stance != nameof(EffectType.CorranditeGreatswordSweep)) yield break;
        Utils.Actions.Animate.SetAnimatorAbilityBool(Caster, "Strike", isStrike);
        ShowThing(Caster, isStrike ? Gesture.Fall : Gesture.Round);
        yield return Utils.Flow.Wait.WaitForSeconds(PropMotion.TimesOf(Gesture.Round).Ends);
    }
}
