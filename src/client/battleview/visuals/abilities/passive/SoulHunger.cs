using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fragments of souls fly to one target after the other.</summary>
[Shows(TriggeredAbilityType.SoulHunger)]
public sealed class SoulHungerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Salvo(0, waitsForEach: true);
}
