using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>What it bites off, it keeps.</summary>
[Shows(ActiveAbilityType.SpiritLeech)]
public sealed class SpiritLeechVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        IBoardElementView[] bitten = [.. HitTargets.Select(PlaceOf)];
        yield return Blow();
        yield return Draw(bitten);
    }
}
