using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to move next to enemies, above all next to those in darkness. Staying on the tile adds nothing.</summary>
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
