using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A dragon flies over the line and breathes on it. Dark creatures replace the dead.</summary>
[Shows(ActiveAbilityType.DarkDragon)]
public sealed class DarkDragonVisuals : StyledAbilityVisuals
{
    public float DragonFlyTime = 1;

    protected override IEnumerator Show()
    {
        yield return Flyby(DragonFlyTime, AnyCorner, swoops: true);
        yield return Summon();
    }
}
