/*
 * Adds utility to normal attacks on Thessik targets.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class GavruskSpecificBehaviourPlaybook : AUnitSpecificBehaviourPlaybook
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!utilityCase.IsNormalAttack() || !utilityCase.Target.HasTrait(UnitTrait.Thessik)) return 0;
        // Takes a percentage of the mean damage: 20 to 40 at a weight of 50 gives 15. Without a
        // prediction, the bonus is 1.
        return utilityCase.DamagePrediction is { TotalDamage: var damage }
            ? ((Fix64)damage.Min + damage.Max) / 2 * utilityConfig.Get("Gavrusk_DamageToThessiksBonusPct") / 100
            : 1;
    }
}
