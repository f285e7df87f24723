/*
 * Shows a summoning in which the caster faces the player, sends sparks to the places of arrival,
 * and lets the units grow there. The same list of arrival messages guides the sparks beforehand
 * and finds the finished units afterwards.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Sparks gather where a new unit will appear, which then turns to the nearest enemy.</summary>
[Shows(ActiveAbilityType.BreathOfSilence)]
public sealed class BreathOfSilenceVisuals : StyledAbilityVisuals
{
    private const float AttractedParticleFlyTime = 0.7f;

    protected override IEnumerator TurnToAim() => Utils.Actions.Rotate.WaitForCasterRotationTowardsPlayer();

    protected override IEnumerator Show()
    {
        var arrivals = GetGroupMessagesRecursively(GroupType.AddUnit);
        Utils.Effects.Particles.ShowParticle(Caster, UnitViewPivotPoint.Head, AbilityArt.Effect("burst", Element, 0.5f), doParent: false);
        foreach (var arrival in arrivals) Utils.Effects.Particles.CreateAttractedParticles(AbilityArt.Sparks(Element), Caster.GetPivotPoint(UnitViewPivotPoint.Head), arrival);
        // Gives the sparks their flight time before anybody appears.
        yield return Utils.Flow.Wait.WaitForSeconds(AttractedParticleFlyTime);
        yield return Summon(Arrival.Growing, apart: 0);
        // Has to follow Summon, since only then are there units to turn. Without an enemy a unit
        // keeps its direction.
        foreach (var unit in Utils.Board.Units.GetUnitsFromMessages(arrivals))
            if (Utils.Board.Units.GetClosestEnemyToUnit(unit) is { } enemy) unit.LookAt(enemy);
    }
}
