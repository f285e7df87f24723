namespace KalnBattle;

/// <summary>Attacks on the owner with a low piercing ratio do not pierce its armour at all.</summary>
public sealed class AllIsDustEffect() : BonusEffect(TriggeredAbilityType.AllIsDust)
{
    public override int Priority => 1000;

    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(
        OwnerIsAttacked & !DSL.AmountIsGreater(EffectivePierce, Constant(Const.pierceRatio)), DSL.Negative(DSL.Subtract(EffectivePierce, DSL.One)));

    private IAmountFormula EffectivePierce => DSL.Sum(
        DSL.AttackPiercingRatio(),
        DSL.If(DSL.IsMeleeAttack(), PierceModification(StatType.ExtraPierceMelee), PierceModification(StatType.ExtraPierceRanged)));

    private IAmountFormula PierceModification(StatType stat) => DSL.StatAmount(DSL.Caster, stat, StatPart.Modification);
}
