using KalnCore;

namespace KalnBattle.AI;

/// <summary>Whom it repairs with pleasure, and whom it does not.</summary>
public sealed class SerathonsBlessingPlaybook() : TriggeredAbilityPlaybook<SerathonsBlessingAbility>(TriggeredAbilityType.SerathonsBlessing)
{
    public override Fix64 CalculateRepairUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasTriggeredAbility(TriggeredAbilityType.PreCalibratedPurgeSolution)
            ? utilityConfig.Get("SerathonsBlessing_LikePreCalibratedPurgeSolution")
            : utilityCase.Target.HasTriggeredAbility(TriggeredAbilityType) ? utilityConfig.Get("SerathonsBlessing_DislikesRiggomant") : 0;
}
