using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Rays come from the sky, also on marked tiles that the units have left.</summary>
[Shows(TriggeredAbilityType.AnnihilatorBeam_Attack)]
public sealed class AnnihilatorBeam_AttackVisuals : OutlivingVisuals
{
    protected override IEnumerator Show() => HasFallen ? Smite() : Beam();
}

/// <summary>Marks the tiles that will burn. No ray is shown yet, because it would seem to have missed.</summary>
[Shows(ActiveAbilityType.AnnihilatorBeam)]
public sealed class AnnihilatorBeamVisuals : AimAbilityVisuals
{
    /// <summary>The caster turns to the player, because the ray will come from above.</summary>
    protected override IEnumerator TurnToAim() => Utils.Actions.Rotate.WaitForCasterRotationTowardsPlayer();
}
