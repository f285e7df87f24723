using KalnCore;

namespace KalnBattle.AI;

/// <summary>For owners who leave something on each tile that they come from.</summary>
/// <param name="weight">The name of what staying is worth.</param>
public abstract class DislikesStayingPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.StaysOnTile(State) ? utilityConfig.Get(weight) : 0;
}
