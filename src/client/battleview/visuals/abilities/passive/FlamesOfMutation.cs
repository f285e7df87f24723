using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fire remains where the unit has died.</summary>
[Shows(TriggeredAbilityType.FlamesOfMutation)]
public sealed class FlamesOfMutationVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        ShowAt(Caster, "column");
        yield return Wave(Caster);
    }
}
