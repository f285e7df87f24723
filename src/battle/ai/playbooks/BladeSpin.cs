using KalnCore;

namespace KalnBattle.AI;

/// <summary>Likes enemies beside it, above all in darkness, but not those that it has beside it anyway.</summary>
public sealed class BladeSpinPlaybook() : TriggeredAbilityPlaybook<BladeSpinAbility>(TriggeredAbilityType.BladeSpin)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        if (utilityCase.StaysOnTile(State)) return 0;
        var (tile, context) = (DSL.Entity(utilityCase.MovementTile), new AbilityEntities(caster: utilityCase.Mover));
        return Ability.AdjacentEnemies(tile).Count(context) * utilityConfig.Get("BLADESPIN_LikesAdjacentEnemy")
            + Ability.AdjacentEnemiesInDarkness(tile).Count(context) * utilityConfig.Get("BLADESPIN_LikesAdjacentEnemyInDarknessAdditionally");
    }
}
