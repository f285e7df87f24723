namespace KalnBattle;

public sealed class OverwhelmingWrath_PendingAttackEffect() : PendingAttack(
    ActiveAbilityType.OverwhelmingWrath, TriggeredAbilityType.OverwhelmingWrath_Attack, PendingAttacker.BondedEntity, priority: -100);

/// <summary>Marks the tiles around the unit that is going to strike. Like the attack, the marks follow the unit.</summary>
public sealed class OverwhelmingWrath_PendingTargetEffect() : BaseEffect(ActiveAbilityType.OverwhelmingWrath)
{
    protected override TargetsSelector Targets => DSL.SurroundingTiles(DSL.Owner, includeCenter: false);
}

public sealed class OverwhelmingWrath_RangeDmgReductionEffect() : BonusEffect(ActiveAbilityType.OverwhelmingWrath)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked & DSL.IsRangedAttack());
}
