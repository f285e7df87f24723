using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A block that hurts whoever struck.</summary>
[Shows(EffectType.AnvilShield_AdditionalBlock)]
public sealed class AnvilShieldEffectVisual : StyledEffectVisuals
{
    private UnitView? _watched;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (_watched == null && TargetUnit != null) (_watched = TargetUnit).OnBlockAnimationPlay += OnBlock;
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (_watched != null && !HasAnotherEffect)
        {
            _watched.OnBlockAnimationPlay -= OnBlock;
            _watched = null;
        }
        return base.LoseEffectInternal();
    }

    private void OnBlock(Vector3? from, UnitView attacker)
    {
        this.ShowAt(TargetUnit, "ward", Element, 0.8f);
        if (attacker.IsNullOrDisposed()) return;
        attacker.PlayOnlyHitAnimation();
        this.ShowAt(attacker, "slash", Element, 0.7f);
    }
}
