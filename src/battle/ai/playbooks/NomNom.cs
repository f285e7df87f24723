using KalnCore;

namespace KalnBattle.AI;

/// <summary>Goes to summons that it can devour, to the enemies' first.</summary>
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
