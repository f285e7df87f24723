namespace KalnBattle;

public sealed class PathOfCommandExtraCritEffect : PathOfCommandEffect
{
    /// <summary>The friends that have a chance of critical hits at all.</summary>
    protected override TargetsSelector Targets =>
        DSL.UnitsWithStatBiggerThan(FriendsInRange, StatType.CriticalChance, StatPart.Initial, DSL.Zero);

    protected override IAmountFormula Amount => DSL.ConfigVar(TriggeredAbilityType.PathOfCommand, SourceUnit, Var.extraCritChance);
}
