using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Each victory adds a head to the unit's belt.</summary>
[Shows(TriggeredAbilityType.HeadClaimer)]
public sealed class HeadClaimerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        Caster?.SetVisualStat(VisualUnitStat.HeadClaimerActivations, Caster.GetVisualStat(VisualUnitStat.HeadClaimerActivations) + 1);
        return base.Show();
    }
}
