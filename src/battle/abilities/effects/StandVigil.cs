namespace KalnBattle;

/// <summary>Gives extra damage to abilities, but not to normal attacks, of friends in the range that the ability has reached.</summary>
public sealed class StandVigil_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.StandVigil)
{
    protected override TargetsSelector Targets => DSL.NormalUnits(
        DSL.SurroundingFriends(DSL.Owner, DSL.GetPersistentData(TriggeredAbilityType.StandVigil, SourceUnit, "RANGE"), unique: true));

    protected override EffectBonus? AttackDamage => PercentMore(Variable(Var.extraDmgPct), OwnerAttacks & !IsNormalAttack & DSL.IsAttackAbility());
}

public sealed class StandVigil_ExtraArmorEffect() : DynamicStatModifierEffect(TriggeredAbilityType.StandVigil, Var.extraArmor, TriggeredAbilityType.StandVigil)
{
    protected override TargetsSelector Targets => DSL.NormalUnits(
        DSL.SurroundingFriends(DSL.Owner, DSL.GetPersistentData(TriggeredAbilityType.StandVigil, SourceUnit, "RANGE"), unique: true));
}
