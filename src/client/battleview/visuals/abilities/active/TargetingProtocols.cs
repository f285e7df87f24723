using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.TargetingProtocols_Attack)]
public sealed class TargetingProtocols_AttackVisuals : DelayedAbilityVisuals
{
    [FromView] public float DelayBetweenShots = 0.15f;
    protected override IEnumerator Show() => Salvo(DelayBetweenShots);
}

[Shows(ActiveAbilityType.TargetingProtocols)]
public sealed class TargetingProtocolsVisuals() : AddressingVisuals(Move.Aim);
