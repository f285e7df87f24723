/*
 * Rewards tiles next to the mover's own summoned units.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class ShockAssaultPlaybook() : TriggeredAbilityPlaybook<ShockAssaultAbility>(TriggeredAbilityType.ShockAssault)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        // The intersection keeps adjacent units that are also children of the caster, so other
        // friends add nothing.
        var summons = DSL.AdjacentUnits(DSL.Entity(utilityCase.MovementTile), unique: true) & DSL.Children(DSL.Caster);
        return summons.SelectUniqueUnits(new AbilityEntities(caster: utilityCase.Mover, actor: utilityCase.Mover)).Count
            * utilityConfig.Get("SHOCKASSAULT_AdjacentSummon");
    }
}
