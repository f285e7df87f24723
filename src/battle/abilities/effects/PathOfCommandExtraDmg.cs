namespace KalnBattle;

/// <summary>Gives extra damage, and more of it to friends of the commander's faction.</summary>
public sealed class PathOfCommandExtraDmgEffect : PathOfCommandEffect
{
    protected override TargetsSelector Targets => FriendsInRange;

    protected override IAmountFormula Amount => DSL.Sum(
        DSL.ConfigVar(TriggeredAbilityType.PathOfCommand, DSL.Owner, Var.extraDmg),
        DSL.ConditionalAmount(
            DSL.IsSameFaction(DSL.Owner, DSL.Target), DSL.ConfigVar(TriggeredAbilityType.PathOfCommand, DSL.Owner, Var.extraDmg_2)));
}
