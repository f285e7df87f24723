using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Two claws close around the victim, and throw off all who stand near.</summary>
[Shows(ActiveAbilityType.CrushingClaws)]
public sealed class CrushingClawsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        Push();
    }
}
