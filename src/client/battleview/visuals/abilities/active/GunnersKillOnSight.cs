using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>All guns, there and back over everything in sight.</summary>
[Shows(TriggeredAbilityType.GunnersKillOnSight_Attack)]
public sealed class GunnersKillOnSight_AttackVisuals : DelayedAbilityVisuals
{
    [FromView] public float ArcTime = 0.6f;
    protected override IEnumerator Show() => Rake(ArcTime, returns: true);
}

[Shows(ActiveAbilityType.GunnersKillOnSight)]
public sealed class GunnersKillOnSightVisuals : AimAbilityVisuals;
