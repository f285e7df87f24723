namespace KalnBattle;

/// <summary>For abilities, not normal attacks, as far as the ability behind it has reached.</summary>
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
