/*
 * Adds a configured bonus to an attack when the tile it is made from holds a friendly unit with
 * the decoy trait; an empty tile or another unit gives 0.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to attack from the tile of a friendly decoy.</summary>
public sealed class CosmicHorrorPlaybook() : TriggeredAbilityPlaybook<CosmicHorror_OnMoveAbility>(TriggeredAbilityType.CosmicHorror)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.CasterTile.GetUnit(State) is { } unit && unit.HasTrait(UnitTrait.Decoy) && unit.IsFriend(utilityCase.Caster, State)
            ? utilityConfig.Get("COSMICHORROR_StepOnDecoyToAttack")
            : 0;
}
