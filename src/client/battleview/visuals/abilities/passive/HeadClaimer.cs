using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Each head is one more on the belt.</summary>
[Shows(TriggeredAbilityType.HeadClaimer)]
public sealed class HeadClaimerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        Caster?.SetVisualStat(VisualUnitStat.HeadClaimerActivations, Caster.GetVisualStat(VisualUnitStat.HeadClaimerActivations) + 1);
        return base.Show();
    }
}
