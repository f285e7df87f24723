/*
 * Sends sparks from the caster's weapon tip towards each AddUnit message, then lays the glare and
 * lets the units grow.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Lights fly to the places where the units will appear.</summary>
[Shows(ActiveAbilityType.ResurrectionOrb)]
public sealed class ResurrectionOrbVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        // The loop doesn't wait, so the sparks for all arrivals start together.
        foreach (var arrival in GetGroupMessagesRecursively(GroupType.AddUnit))
            Utils.Effects.Particles.CreateAttractedParticles(AbilityArt.Sparks(Element), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip), arrival);
        yield return Lay("glare");
        yield return Summon(Arrival.Growing, apart: 0);
    }
}
