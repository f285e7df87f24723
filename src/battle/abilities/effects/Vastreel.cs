namespace KalnBattle;

/// <summary>Hits harder and takes less, each time it levels up; twice as much against Chaos or beside its own.</summary>
public sealed class VastreelEffect() : BonusEffect(TriggeredAbilityType.Vastreel)
{
    protected override EffectBonus? AttackDamage =>
        Plus(GetEffectAmount(Variable(Var.extraDmg), isDefense: false), DSL.OwnerIsActor & (DSL.IsMeleeAttack() | !IsNormalAttack), by: DSL.Caster);

    protected override EffectBonus? DefenceDamage =>
        Minus(GetEffectAmount(Variable(Var.dmgReduction), isDefense: true), OwnerIsAttacked, by: DSL.Caster);

    private IAmountFormula GetEffectAmount(IAmountFormula baseAmount, bool isDefense)
    {
        var amount = DSL.Multiply(baseAmount, DSL.EffectLevel(DSL.Effect));
        return DSL.If(GetDoubleEffectCondition(isDefense), DSL.Double(amount), amount);
    }

    private AbilityTrigger GetDoubleEffectCondition(bool isDefense)
    {
        var other = isDefense ? DSL.Actor : DSL.Target;
        return (DSL.HasTrait(other, UnitTrait.Chaos) & DSL.AreEnemies(other, DSL.Owner)) |
            DSL.AmountIsGreaterThanZero(DSL.UnitsFromFaction(AdjacentFriends, UnitFaction.Umbrathi));
    }
}
