namespace KalnBattle;

/// <summary>Some fight harder after an execution, and do not tire.</summary>
public sealed class SummaryExecutionEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.SummaryExecution, Var.extraDmg_2, TriggeredAbilityType.SummaryExecution)
{
    protected override TargetsSelector Targets => Witnesses(DSL);

    internal static TargetsSelector Witnesses(DSLFactory dsl) =>
        dsl.UnitsWithTrait(dsl.Friends(dsl.Owner, dsl.AllAliveUnits()), UnitTrait.BattleFatigue);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        base.ApplyInternal(owner, target, effect);
        AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
    }
}

public sealed class SummaryExecution_AlwaysEffectEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.SummaryExecution, Var.extraDmg, TriggeredAbilityType.SummaryExecution)
{
    protected override TargetsSelector Targets => SummaryExecutionEffect.Witnesses(DSL);
}
