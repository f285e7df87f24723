/*
 * Heals by the caster's attack times its hits, with no limit on the number of uses.
 */
namespace KalnBattle;

/// <summary>Heals as much as the caster's strongest weapon would damage.</summary>
public sealed class HealAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalHealingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// Attack 20 with 3 hits heals 60. The lower bound of one keeps 0 hits from healing nothing.
    /// </summary>
    public static IAmountFormula HealAmount(DSLFactory dsl) =>
        dsl.Multiply(dsl.StatAmount(dsl.Caster, StatType.Attack), dsl.Max(dsl.WeaponHighestHits(dsl.Caster), dsl.One));

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Heal(DSL.Caster, DSL.Target, HealAmount(DSL));
}
