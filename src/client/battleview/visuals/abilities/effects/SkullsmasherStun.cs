using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit attacks with its heavy weapon for as long as it has this effect.</summary>
[Shows(EffectType.Skullsmasher_StunEffect)]
public sealed class SkullsmasherStunEffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        TargetUnit?.UseUseSpecialWeapon(true);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        TargetUnit?.ResetNormalAttackAnimation();
        TargetUnit?.UseUseSpecialWeapon(false);
        return base.LoseEffectInternal();
    }
}
