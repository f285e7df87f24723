namespace KalnBattle;

public sealed class OverwhelmingWrath_PendingAttackEffect() : PendingAttack(
    ActiveAbilityType.OverwhelmingWrath, TriggeredAbilityType.OverwhelmingWrath_Attack, PendingAttacker.BondedEntity, priority: -100);

/// <summary>On whoever will strike all around. Like the blow, it covers the tiles around him wherever he stands by then.</summary>
public sealed class OverwhelmingWrath_PendingTargetEffect() : BaseEffect(ActiveAbilityType.OverwhelmingWrath)
{
    protected override TargetsSelector Targets => DSL.SurroundingTiles(DSL.Owner, includeCenter: false);
}

public sealed class OverwhelmingWrath_RangeDmgReductionEffect() : BonusEffect(ActiveAbilityType.OverwhelmingWrath)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked & DSL.IsRangedAttack());
}
