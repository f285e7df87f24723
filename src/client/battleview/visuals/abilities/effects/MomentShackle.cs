/*
 * Shows nothing when one of these effects arrives and plays the unit's timeline when it ends;
 * neither step runs the inherited visuals.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.MomentShackle_ExtraBlockChance, EffectType.MomentShackle_ExtraBlockDamage, EffectType.MomentShackle_Attack)]
public sealed class MomentShackleEffectVisuals : DefaultUnitEffectVisuals
{
    protected override IEnumerator ReceiveEffectInternal() { yield break; }

    protected override IEnumerator LoseEffectInternal()
    {
        TargetUnit?.PlayTimeline(UnitTimelines.Type.Ability1_2);
        yield break;
    }
}
