/*
 * Listens to the target's hits between activation and deactivation. Each hit shows a ward, and the
 * larger sign with the plates is held back for 1.5 seconds after it was last shown.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Armour plates appear at each hit that they weaken.</summary>
[Shows(EffectType.ReinforcedHiveNode_ExtraArmor)]
public sealed class ReinforcedHiveNodeEffectVisuals : StyledEffectVisuals
{
    private const float BetweenSigns = 1.5f;
    /// <summary>
    /// Lies one interval in the past, so a first hit at time 0 gives 0 + 1.5 = 1.5 and already
    /// shows the plates.
    /// </summary>
    private float _shownAt = -BetweenSigns;

    protected override IEnumerator ActivateEffectInternal()
    {
        TargetUnit?.RegisterOnHit(ShowPlates);
        yield break;
    }

    protected override IEnumerator DeactivateEffectInternal()
    {
        TargetUnit?.DeregisterOnHit(ShowPlates);
        yield break;
    }

    private void ShowPlates(AUnitView unit, Vector3? from)
    {
        this.ShowAt(unit, "ward", Element, 0.8f);
        // A hit 1 second after the last plates gets the ward alone. A negative difference, when
        // the clock has gone back, doesn't hold the plates back.
        if (Clock.Now - _shownAt is >= 0 and < BetweenSigns) return;
        _shownAt = Clock.Now;
        this.ShowThingAt(unit, "hive", Element, 0.6f);
    }
}
