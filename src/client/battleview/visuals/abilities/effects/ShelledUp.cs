/*
 * Stops the target from turning when it is hit for as long as it holds the shell pose. Neither
 * method is an iterator, so the flag changes at the call itself, before the returned base
 * coroutine is stepped.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A unit in its shell doesn't turn to attackers.</summary>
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
        // While HasAnotherEffect is true the unit stays in its shell, so the flag must stay too.
        if (!TargetUnit.IsNullOrDisposed() && !HasAnotherEffect) TargetUnit.PreventOnHitRotation = false;
        return base.LoseEffectInternal();
    }
}
