/*
 * Values an attack by the additional units that it strikes, and binds the related normal attack to
 * the shared Brem scoring.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class RighteousRepugnancePlaybook() : TriggeredAbilityPlaybook<RighteousRepugnanceAbility>(TriggeredAbilityType.RighteousRepugnance)
{
    /// <summary>
    /// Three additional targets add three times the configured weight; none add 0. Unique units
    /// keep a large unit from counting twice.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        RighteousRepugnanceAbility.GetAdditionalTargets(DSL)
            .SelectUniqueUnits(new AbilityEntities(caster: utilityCase.Caster, target: utilityCase.Target)).Count
        * utilityConfig.Get("RIGHTEOUSREPUGNANCE_AdjacentEnemy");
}

public sealed class RighteousRepugnance_NormalAttackPlaybook()
    : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.RighteousRepugnance_NormalAttack);
