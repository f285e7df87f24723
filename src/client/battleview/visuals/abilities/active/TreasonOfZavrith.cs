using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The victim finds itself elsewhere, and its double fights for the other side.</summary>
[Shows(ActiveAbilityType.TreasonOfZavrith)]
public sealed class TreasonOfZavrithVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Banish(Summon(Arrival.Growing));
}
