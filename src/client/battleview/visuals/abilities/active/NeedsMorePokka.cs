/*
 * Pairs the preparation of a delayed attack with the attack itself, a salvo with 0.03 seconds as
 * its pause.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.NeedsMorePokka_Attack)]
public sealed class NeedsMorePokka_AttackVisuals : DelayedAbilityVisuals
{
    private const float Pause = 0.03f;
    protected override string Pose => "LoadingIdle";
    protected override IEnumerator Show() => Salvo(Pause);
}

[Shows(ActiveAbilityType.NeedsMorePokka)]
public sealed class NeedsMorePokkaVisuals : PreparingVisuals;
