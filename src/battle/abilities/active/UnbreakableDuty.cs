/*
 * Adds the damage reduction in every case, and appends the stronger part when at least two
 * matching friends are dead.
 */
namespace KalnBattle;

/// <summary>Protects the friends around for a round. When heroes have fallen, the caster also gets stronger and attacks.</summary>
public sealed class UnbreakableDutyAbility() : AActiveAbility(
    new(true, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget), AbilityAttackType.Others)
{
    /// <summary>
    /// The number is compared with two and doesn't scale the bonus: one fallen unit gives nothing
    /// more, and five give the same as two.
    /// </summary>
    public IAmountFormula GetAmountOfDeadDominionUnits() => DSL.Count(DSL.UnitsWithTraits(
        DSL.Friends(DSL.Owner, DSL.AllDeadUnits(), UnitSelectionType.Any), [UnitTrait.Dominion, UnitTrait.Hero], UnitSelectionType.Any));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var extraHealth = Variable(Var.extraHp, abilityState);
        var attack = DSL.UseActiveAbility(DSL.Owner, DSL.PickRandomly(AdjacentAttackTargets(), 1), ActiveAbilityType.Brem_NormalAttack, AbilityType);
        // The attack stands last so that it profits from the extra damage, and it is left out when
        // no target is adjacent. The extra health goes into the modifier and into current health.
        var rage = DSL.AddStaticStatModifierEffectToOwner(EffectType.UnbreakableDuty_Health, StatType.Health, extraHealth)
            + DSL.ChangeStat(DSL.Owner, new(StatType.Health, StatPart.Current), ChangeStatMode.Add, extraHealth)
            + DSL.AddStaticStatModifierEffectToOwner(EffectType.UnbreakableDuty_Damage, StatType.Attack, Variable(Var.extraDmg, abilityState))
            + DSL.If(AdjacentAttackTargets(), attack);
        Execute(
            DSL.AddEffect(EffectType.UnbreakableDuty_DamageReduction, AbilityStateReference, DSL.Owner, DSL.TurnsFromRounds(1))
            + DSL.If(DSL.AmountIsEqualOrGreater(GetAmountOfDeadDominionUnits(), DSL.Two), rage),
            entities);
    }
}
