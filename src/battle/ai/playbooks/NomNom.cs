using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to move next to summoned units that the owner can devour, above all to those of the enemies.</summary>
public sealed class NomNomPlaybook() : TriggeredAbilityPlaybook<NomNomAbility>(TriggeredAbilityType.NomNom)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        if (utilityCase.StaysOnTile(State)) return 0;
        var (tile, context) = (DSL.Entity(utilityCase.MovementTile), new AbilityEntities(caster: utilityCase.Mover));
        if (Ability.AdjacentEnemySummons(tile).Count(context) > 0) return utilityConfig.Get("NOMNOM_LikesAdjacentEnemySummon");
        return Ability.AdjacentFriendlySummons(tile).Count(context) > 0 ? utilityConfig.Get("NOMNOM_LikesAdjacentFriendlySummon") : 0;
    }
}
