namespace KalnBattle;

/// <summary>Each level gives more damage and protection. Both are doubled against units of chaos or next to friends of the same kind.</summary>
public sealed class VastreelEffect() : BonusEffect(TriggeredAbilityType.Vastreel)
{
    protected override EffectBonus? AttackDamage =>
        Plus(GetEffectAmount(Variable(Var.extraDmg), DSL.Effect, isDefense: false), DSL.OwnerIsActor & (DSL.IsMeleeAttack() | !IsNormalAttack), by: DSL.Caster);

    protected override EffectBonus? DefenceDamage =>
        Minus(GetEffectAmount(Variable(Var.dmgReduction), DSL.Effect, isDefense: true), OwnerIsAttacked, by: DSL.Caster);

    /// <param name="isDefense">Whether the amount lowers damage taken instead of raising damage dealt.</param>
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
