using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>New units fly in from far away to the target and attack where they land.</summary>
[Shows(ActiveAbilityType.DeathFromAbove)]
public sealed class DeathFromAboveVisuals() : AssaultVisuals(Arrival.OnWings, apart: 0)
{
    private const float BeforeEdge = 0.1f;

    protected override Vector3 BeyondBoard(AUnitView unit) => FindFarSide(unit, -BeforeEdge);

    protected override IEnumerator Show()
    {
        ExecuteRemoveUnitMessages();
        return base.Show();
    }
}
