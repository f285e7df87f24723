/*
 * Values a movement tile by the number of units around it that the extra damage effect would apply
 * to, times a configured weight.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class SpotterPlaybook() : TriggeredAbilityPlaybook<SpotterAbility>(TriggeredAbilityType.Spotter)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        // The range comes from the effect itself, so both change together.
        var near = DSL.SurroundingUnits(
            DSL.Entity(utilityCase.MovementTile), Spotter_ExtraDmg_Effect.GetRange(Ability.Config), unique: true, includeCenter: false);
        return DSL.Filter(near, Spotter_ExtraDmg_Effect.UnitIsAffected(DSL, DSL.ActiveTarget)).Count(new AbilityEntities(owner: utilityCase.Mover))
            * utilityConfig.Get("SPOTTER_FriendlyAffectedUnitInRange");
    }
}
