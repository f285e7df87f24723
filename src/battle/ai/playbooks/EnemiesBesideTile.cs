using KalnCore;

namespace KalnBattle.AI;

/// <summary>For owners who like, or dislike, enemies beside their main tile.</summary>
/// <param name="weight">The name of what each of them is worth.</param>
public abstract class EnemiesBesideTilePlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentEnemies(utilityCase.MovementTile, utilityCase.Mover).Count * utilityConfig.Get(weight);
}
