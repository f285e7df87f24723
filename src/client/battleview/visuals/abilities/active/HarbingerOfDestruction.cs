using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Embers go ahead to all whom the blast will reach.</summary>
[Shows(ActiveAbilityType.HarbingerOfDestruction)]
public sealed class HarbingerOfDestructionVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        Radiate([.. Utils.Board.Units.GetUnitsFromMessages(HitTargets)]);
        return Splash();
    }
}
