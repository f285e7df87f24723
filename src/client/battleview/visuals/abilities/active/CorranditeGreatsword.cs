using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The blade shows for which kind of attack it is held from now on.</summary>
[Shows(ActiveAbilityType.CorranditeGreatsword)]
public sealed class CorranditeGreatswordVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var stance = RootGroup.GetGroupMessage(GroupType.Effect_Refresh)?.Source;
        var isStrike = stance == nameof(EffectType.CorranditeGreatswordStrike);
        // Whoever gets neither, as under an enemy's shield, holds it as before.
        if (!isStrike && stance != nameof(EffectType.CorranditeGreatswordSweep)) yield break;
        Utils.Actions.Animate.SetAnimatorAbilityBool(Caster, "Strike", isStrike);
        ShowThing(Caster, isStrike ? Gesture.Fall : Gesture.Round);
        yield return Utils.Flow.Wait.WaitForSeconds(PropMotion.TimesOf(Gesture.Round).Ends);
    }
}
