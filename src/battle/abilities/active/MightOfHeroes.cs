/*
 * Puts three stat effects on the target, for attack, fixed armour and extra hits, and then lets
 * the AI attack with it from where it stands. The effects come first in the chain so that this
 * attack already profits from them.
 */
namespace KalnBattle;

/// <summary>Strengthens a friend for two turns, and makes it attack.</summary>
public sealed class MightOfHeroesAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget), AbilityAttackType.Others)
{
    /// <summary>
    /// Counted in turns and handed on as it is, without a conversion from rounds.
    /// </summary>
    private const int Turns = 2;

    public override bool LetsTargetAttack => true;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        Add(EffectType.MightOfHeroes_ExtraDamage, StatType.Attack, Variable(Var.extraDmg, abilityState))
        + Add(EffectType.MightOfHeroes_ExtraArmor, StatType.FixedArmor, Variable(Var.extraArmor, abilityState))
        + Add(EffectType.MightOfHeroes_ExtraHits, StatType.ExtraHits, Constant(Const.extraHit))
        + DSL.PerformAIAttackFromCurrentPosition(DSL.Target),
        entities);

    private AbilityBehaviour Add(EffectType effect, StatType stat, IAmountFormula amount) => DSL.AddStaticStatModifierEffect(DSL.Target, effect, stat, amount, Turns);
}
