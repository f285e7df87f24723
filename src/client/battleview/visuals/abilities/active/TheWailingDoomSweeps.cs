/*
 * Marks the tiles in order of their angle with one ability, and sweeps over them with the delayed
 * one.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.TheWailingDoomSweeps_DelayedAttack)]
public sealed class TheWailingDoomSweeps_DelayedAttackVisuals : DelayedAbilityVisuals
{
    protected override string Pose => "Sweeps";
    protected override IEnumerator Show() => Sweep(alsoThroughAir: true);
}

/// <summary>Marks the tiles from the caster's right to his left.</summary>
[Shows(ActiveAbilityType.TheWailingDoomSweeps)]
public sealed class TheWailingDoomSweepsVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// The minus turns the order around: angles 30 and -30 become -30 and 30, so the place at 30 is
    /// marked first.
    /// </summary>
    protected override IEnumerator Show() => Aim(place => -AngleOf(place));
}
