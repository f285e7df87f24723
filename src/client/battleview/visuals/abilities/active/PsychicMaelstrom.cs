using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A light flies to the target and then spreads around it in several waves.</summary>
[Shows(ActiveAbilityType.PsychicMaelstrom)]
public sealed class PsychicMaelstromVisuals : StyledAbilityVisuals
{
    public float DelayBetweenDamages = 0.1f;

    protected override IEnumerator Show()
    {
        if (GetInitialTarget() is not { } victim) yield break;
        yield return this.Send([(victim, "glare")], Element);
        yield return Pulse(victim, DelayBetweenDamages);
    }
}
