using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit attacks from its own shadow.</summary>
[Shows(TriggeredAbilityType.Phantasm), Shows(EffectType.Phantasm)]
public sealed class PhantasmVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        yield return Teleport();
        yield return Smite();
    }
}
