using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>It strikes out of its own shadow.</summary>
[Shows(TriggeredAbilityType.Phantasm), Shows(EffectType.Phantasm)]
public sealed class PhantasmVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        yield return Teleport();
        yield return Smite();
    }
}
