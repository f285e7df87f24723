using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The target is moved to another place, and its double fights for the caster's side.</summary>
[Shows(ActiveAbilityType.TreasonOfZavrith)]
public sealed class TreasonOfZavrithVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Banish(Summon(Arrival.Growing));
}
