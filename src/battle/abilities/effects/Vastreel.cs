namespace KalnBattle;

/// <summary>Hits harder and takes less, each time it levels up; twice as much against Chaos or beside its own.</summary>
public sealed class VastreelEffect() : BonusEffect(TriggeredAbilityType.Vastreel)
{
    protected override EffectBonus? AttackDamage =>
        Plus(GetEffectAmount(Variable(Var.extraDmg), DSL.Effect, isDefense: false), DSL.OwnerIsActor & (DSL.IsMeleeAttack() | !IsNormalAttack), by: DSL.Caster);

    protected override EffectBonus? DefenceDamage =>
        Minus(GetEffectAmount(Variable(Var.dmgReduction), DSL.Effect, isDefense: true), OwnerIsAttacked, by: DSL.Caster);

    /// <param name="isDefense">For what is taken less, not for what is dealt more.</param>
    public IAmountFormula GetEffectAmount(IAmountFormula baseAmount, ITargetsSelector effect, bool isDefense)
    {
        var amount = DSL.Multiply(baseAmount, DSL.EffectLevel(effect));
        return DSL.If(GetDoubleEffectCondition(isDefense), DSL.Double(amount), amount);
    }

    /// <inheritdoc cref="GetEffectAmount"/>
    public AbilityTrigger GetDoubleEffectCondition(bool isDefense)
    {
        var other = isDefense ? DSL.Actor : DSL.Target;
        return (DSL.HasTrait(other, UnitTrait.Chaos) & DSL.AreEnemies(other, DSL.Owner)) |
            DSL.AmountIsGreaterThanZero(DSL.UnitsFromFaction(AdjacentFriends, UnitFaction.Umbrathi));
    }
}
