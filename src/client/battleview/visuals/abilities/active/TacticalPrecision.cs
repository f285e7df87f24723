using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Whoever comes running strikes one, all others strike everybody around.</summary>
[Shows(ActiveAbilityType.TacticalPrecision)]
public sealed class TacticalPrecisionVisuals : StyledAbilityVisuals
{
    [FromView] public float ArcTime = 0.3f;
    private bool IsCharging => Utils.Stream.Info.GetBoolean(TagKey.Is_Charging);

    /// <summary>Who strikes at all around him need not look at anybody.</summary>
    protected override IEnumerator TurnToAim() => IsCharging ? base.TurnToAim() : Enumerable.Empty<object>().GetEnumerator();
    protected override IEnumerator Show() => IsCharging ? Blow(Gesture.Fall) : Sweep(ArcTime);
}
