namespace KalnBattle;

/// <summary>The owner and adjacent machines deal more damage to targets with lowered armour.</summary>
public sealed class ConquerorImperativeEffect() : BonusEffect(ActiveAbilityType.PraxillaImperatives)
{
    protected override TargetsSelector Targets => DSL.Owner + DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Mechanical);

    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacks & DSL.HasNegativeModifier(DSL.Target, [StatType.Armor, StatType.FixedArmor]));
}
