using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The saw hits all units around, including its owner.</summary>
[Shows(ActiveAbilityType.SkarvelVrazz)]
public sealed class SkarvelVrazzVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Suffer();
        yield return Sweep();
    }
}
