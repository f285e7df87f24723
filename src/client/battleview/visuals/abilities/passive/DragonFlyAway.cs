using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>When all is over it flies home.</summary>
[Shows(TriggeredAbilityType.DragonFlyAway)]
public sealed class DragonFlyAwayVisuals : StyledPassiveVisuals
{
    private const float FlightTime = 1.5f, FadeTime = 0.4f, MaxDragonScale = 3;
    protected override bool IsAlwaysSeen => true;

    protected override IEnumerator Show()
    {
        if (Caster.IsNullOrDisposed() || Caster.IsDead()) yield break;
        Caster.HideHealthAndArmorBar(1);
        ShowAt(Caster, "dust", 1.6f);
        Grow(MaxDragonScale, FlightTime);
        yield return FlyAway(FlightTime, FadeTime);
    }
}
