/*
 * Aims with one ability and fires with the other, whose shots go through Bombard when HasFallen is
 * set and through Salvo otherwise, with the same delay.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.TargetingProtocols_Attack)]
public sealed class TargetingProtocols_AttackVisuals : OutlivingVisuals
{
    public float DelayBetweenShots = 0.15f;
    protected override IEnumerator Show() => HasFallen ? Bombard(DelayBetweenShots) : Salvo(DelayBetweenShots);
}

[Shows(ActiveAbilityType.TargetingProtocols)]
public sealed class TargetingProtocolsVisuals() : AddressingVisuals(Move.Aim);
