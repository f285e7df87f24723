using KalnCore;

namespace KalnBattle.AI;

/// <summary>For owners who like tiles with an effect, active or not.</summary>
/// <param name="weight">The name of what such a tile is worth.</param>
public abstract class LikesTileEffectPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, EffectType effectType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.MovementTile.HasEffect(State, effectType, onlyActive: false) ? utilityConfig.Get(weight) : 0;
}
