using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>A bite pushes all neighbours back, and a snake remains as a new unit.</summary>
[Shows(ActiveAbilityType.CobraPush)]
public sealed class CobraPushVisuals : StyledAbilityVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.IgnoreHitTiles);

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        yield return Summon();
    }
}
