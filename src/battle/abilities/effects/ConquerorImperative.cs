namespace KalnBattle;

/// <summary>Against those whose armour has been weakened; for the unit and the machines beside it.</summary>
public sealed class ConquerorImperativeEffect() : BonusEffect(ActiveAbilityType.PraxillaImperatives)
{
    protected override TargetsSelector Targets => DSL.Owner + DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Mechanical);

    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacks & DSL.HasNegativeModifier(DSL.Target, [StatType.Armor, StatType.FixedArmor]));
}
