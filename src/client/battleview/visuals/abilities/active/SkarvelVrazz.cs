using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The saw spares nobody, not even its owner.</summary>
[Shows(ActiveAbilityType.SkarvelVrazz)]
public sealed class SkarvelVrazzVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Suffer();
        yield return Sweep();
    }
}
