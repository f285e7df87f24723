using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>They fall on the victim from afar, and attack where they land.</summary>
[Shows(ActiveAbilityType.DeathFromAbove)]
public sealed class DeathFromAboveVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        ExecuteRemoveUnitMessages();
        yield return Summon(Arrival.OnWings);
    }
}
