using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of playbooks for owners that leave something on each tile from which they move, so they should not stay.</summary>
/// <param name="weight">The name of the weight for staying.</param>
public abstract class DislikesStayingPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.StaysOnTile(State) ? utilityConfig.Get(weight) : 0;
}
