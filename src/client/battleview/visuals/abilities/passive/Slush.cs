using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The water around it freezes, and it grows with that.</summary>
[Shows(TriggeredAbilityType.Slush)]
public sealed class SlushVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Draw(GetEffectRefreshingTiles(EffectType.Ice));
    }
}
