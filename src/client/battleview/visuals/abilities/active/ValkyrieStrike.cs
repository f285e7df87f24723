using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Rockets of a craft that nobody sees.</summary>
[Shows(TriggeredAbilityType.ValkyrieStrike_Attack)]
public sealed class ValkyrieStrike_AttackVisuals : DelayedAbilityVisuals
{
    [FromView] public float RocketStaggerDelay = 0.1f;
    protected override IEnumerator Show() => Bombard(RocketStaggerDelay);
}

[Shows(ActiveAbilityType.ValkyrieStrike)]
public sealed class ValkyrieStrikeVisuals : AimAbilityVisuals;
