using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>After a charge the unit hits a single target, otherwise all enemies around.</summary>
[Shows(ActiveAbilityType.TacticalPrecision)]
public sealed class TacticalPrecisionVisuals : StyledAbilityVisuals
{
    public float ArcTime = 0.3f;
    private bool IsCharging => Utils.Stream.Info.GetBoolean(TagKey.Is_Charging);

    /// <summary>If the unit hits all enemies around, it need not turn to a target.</summary>
    protected override IEnumerator TurnToAim() => IsCharging ? base.TurnToAim() : Enumerable.Empty<object>().GetEnumerator();
    protected override IEnumerator Show() => IsCharging ? Blow(Gesture.Fall) : Sweep(ArcTime);
}
