using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Whoever is in his shell does not look around for attackers.</summary>
[Shows(EffectType.ShelledUp)]
public sealed class ShelledUpEffectVisuals() : PosingEffectVisuals("ShelledUpIdle")
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        if (!TargetUnit.IsNullOrDisposed()) TargetUnit.PreventOnHitRotation = true;
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (!TargetUnit.IsNullOrDisposed() && !HasAnotherEffect) TargetUnit.PreventOnHitRotation = false;
        return base.LoseEffectInternal();
    }
}
