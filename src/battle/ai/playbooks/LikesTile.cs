using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of playbooks for owners that prefer tiles with an effect, even an inactive one.</summary>
/// <param name="weight">The name of the weight for such a tile.</param>
public abstract class LikesTileEffectPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, EffectType effectType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.MovementTile.HasEffect(State, effectType, onlyActive: false) ? utilityConfig.Get(weight) : 0;
}
