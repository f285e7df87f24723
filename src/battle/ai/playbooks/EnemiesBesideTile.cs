using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of playbooks for owners that prefer, or avoid, enemies next to their main tile.</summary>
/// <param name="weight">The name of the weight for each adjacent enemy.</param>
public abstract class EnemiesBesideTilePlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentEnemies(utilityCase.MovementTile, utilityCase.Mover).Count * utilityConfig.Get(weight);
}
