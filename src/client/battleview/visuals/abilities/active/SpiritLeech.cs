using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The bite gives the lost health to the caster.</summary>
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
