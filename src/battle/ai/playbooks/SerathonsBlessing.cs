using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to repair units with PreCalibratedPurgeSolution, and avoids units with the owner's own ability.</summary>
public sealed class SerathonsBlessingPlaybook() : TriggeredAbilityPlaybook<SerathonsBlessingAbility>(TriggeredAbilityType.SerathonsBlessing)
{
    public override Fix64 CalculateRepairUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasTriggeredAbility(TriggeredAbilityType.PreCalibratedPurgeSolution)
            ? utilityConfig.Get("SerathonsBlessing_LikePreCalibratedPurgeSolution")
            : utilityCase.Target.HasTriggeredAbility(TriggeredAbilityType) ? utilityConfig.Get("SerathonsBlessing_DislikesRiggomant") : 0;
}
