using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Two claws close around the target and push its neighbours away.</summary>
[Shows(ActiveAbilityType.CrushingClaws)]
public sealed class CrushingClawsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        Push();
    }
}
