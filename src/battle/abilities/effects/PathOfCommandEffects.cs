namespace KalnBattle;

/// <summary>A commander's friends around it fight better. Which stat that is, the ability says.</summary>
public abstract class PathOfCommandEffect() : ADynamicStatModifierEffect(TriggeredAbilityType.PathOfCommand)
{
    protected TargetsSelector FriendsInRange => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);

    protected override AbilityTrigger ActiveWhen => DSL.IsTargetable(DSL.Owner);
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMoveOrEffectsChange;
}

public sealed class PathOfCommandExtraCritEffect : PathOfCommandEffect
{
    /// <summary>Those who can hit critically at all.</summary>
    protected override TargetsSelector Targets =>
        DSL.UnitsWithStatBiggerThan(FriendsInRange, StatType.CriticalChance, StatPart.Initial, DSL.Zero);

    protected override IAmountFormula Amount => DSL.ConfigVar(TriggeredAbilityType.PathOfCommand, SourceUnit, Var.extraCritChance);
}

/// <summary>More for the commander's own faction.</summary>
public sealed class PathOfCommandExtraDmgEffect : PathOfCommandEffect
{
    protected override TargetsSelector Targets => FriendsInRange;

    protected override IAmountFormula Amount => DSL.Sum(
        DSL.ConfigVar(TriggeredAbilityType.PathOfCommand, DSL.Owner, Var.extraDmg),
        DSL.ConditionalAmount(
            DSL.IsSameFaction(DSL.Owner, DSL.Target), DSL.ConfigVar(TriggeredAbilityType.PathOfCommand, DSL.Owner, Var.extraDmg_2)));
}
