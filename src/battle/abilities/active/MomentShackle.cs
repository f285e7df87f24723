/*
 * Heals the caster and puts three effects on it, two for block chance and block damage and one for
 * attacks. They share one duration, nrOfRounds converted to turns, and so run equally long.
 */
namespace KalnBattle;

/// <summary>Heals the caster, and improves its blocks for some rounds.</summary>
public sealed class MomentShackleAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// A single config variable for the state of the ability, not a range from minimum to maximum
    /// as damage is.
    /// </summary>
    public IAmountFormula GetHealAmount(AbilityState abilityState) => DSL.ConfigVar(Var.hpToHeal, abilityState, Config);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var turns = DSL.TurnsFromRounds(Constant(Const.nrOfRounds));
        Execute(
            DSL.Heal(DSL.Caster, DSL.Caster, GetHealAmount(abilityState))
            & DSL.AddDynamicStatModifierEffect(DSL.Owner, EffectType.MomentShackle_ExtraBlockChance, StatType.BlockChance, turns)
            & DSL.AddDynamicStatModifierEffect(DSL.Owner, EffectType.MomentShackle_ExtraBlockDamage, StatType.BlockDamage, turns)
            & AddEffect(EffectType.MomentShackle_Attack, DSL.Owner, turns),
            entities);
    }
}
