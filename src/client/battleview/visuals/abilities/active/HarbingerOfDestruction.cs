using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Embers fly to all targets before the explosion reaches them.</summary>
[Shows(ActiveAbilityType.HarbingerOfDestruction)]
public sealed class HarbingerOfDestructionVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        Radiate([.. Utils.Board.Units.GetUnitsFromMessages(HitTargets)]);
        return Splash();
    }
}
