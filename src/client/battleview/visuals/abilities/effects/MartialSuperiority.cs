/*
 * Holds the unit in its guard pose for as long as the effect lasts, by switching one animator
 * parameter on and off; without a unit nothing happens.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.MartialSuperiority_Visual)]
public sealed class MartialSuperiorityEffectVisuals : AUnitEffectVisualsBase
{
    public string GuardPositionAnimatorParameterName = "GuardPosition";

    protected override IEnumerator ReceiveEffectInternal() => Guard(true);
    protected override IEnumerator LoseEffectInternal() => Guard(false);

    private IEnumerator Guard(bool isOn)
    {
        TargetUnit?.SetAnimatorParameter(GuardPositionAnimatorParameterName, isOn);
        yield break;
    }
}
