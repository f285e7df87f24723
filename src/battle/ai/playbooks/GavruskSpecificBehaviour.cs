using KalnCore;

namespace KalnBattle.AI;

public sealed class GavruskSpecificBehaviourPlaybook : AUnitSpecificBehaviourPlaybook
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!utilityCase.IsNormalAttack() || !utilityCase.Target.HasTrait(UnitTrait.Thessik)) return 0;
        return utilityCase.DamagePrediction is { } prediction
            ? (Fix64)prediction.TotalDamage.Avg * utilityConfig.Get("Gavrusk_DamageToThessiksBonusPct") / 100
            : 1;
    }
}
