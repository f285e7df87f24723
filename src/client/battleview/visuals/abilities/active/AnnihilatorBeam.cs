using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Light from the sky, also where nobody stands any more.</summary>
[Shows(TriggeredAbilityType.AnnihilatorBeam_Attack)]
public sealed class AnnihilatorBeam_AttackVisuals : OutlivingVisuals
{
    protected override IEnumerator Show() => HasFallen ? Smite() : Beam();
}

/// <summary>Marks the places that will burn. No ray yet: it would seem to have missed.</summary>
[Shows(ActiveAbilityType.AnnihilatorBeam)]
public sealed class AnnihilatorBeamVisuals : AimAbilityVisuals
{
    /// <summary>The ray will come from above, where the player looks from.</summary>
    protected override IEnumerator TurnToAim() => Utils.Actions.Rotate.WaitForCasterRotationTowardsPlayer();
}
