using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>What is left of it goes on burning.</summary>
[Shows(TriggeredAbilityType.FlamesOfMutation)]
public sealed class FlamesOfMutationVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        ShowAt(Caster, "column");
        yield return Wave(Caster);
    }
}
