using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Plays the attack, and then the health that it costs or gives.</summary>
[Shows(ActiveAbilityType.Ulcrath)]
public sealed class UlcrathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Suffer();
    }
}
