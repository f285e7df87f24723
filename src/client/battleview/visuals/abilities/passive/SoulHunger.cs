using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>It bites, and what it has bitten off comes to it.</summary>
[Shows(TriggeredAbilityType.SoulHunger)]
public sealed class SoulHungerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        IBoardElementView[] bitten = [.. HitTargets.Select(PlaceOf).Distinct()];
        yield return Blow();
        yield return Draw(bitten);
    }
}
