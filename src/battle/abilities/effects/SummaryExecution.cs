/*
 * Two stat modifiers of the same ability share one target rule, the living friends of the owner
 * with battle fatigue. They read different variables, extraDmg_2 for the first and extraDmg for
 * the second.
 */
namespace KalnBattle;

/// <summary>After an execution, friends with battle fatigue deal more damage and ignore the fatigue.</summary>
public sealed class SummaryExecutionEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.SummaryExecution, Var.extraDmg_2, TriggeredAbilityType.SummaryExecution)
{
    protected override TargetsSelector Targets => Witnesses(DSL);

    internal static TargetsSelector Witnesses(DSLFactory dsl) =>
        dsl.UnitsWithTrait(dsl.Friends(dsl.Owner, dsl.AllAliveUnits()), UnitTrait.BattleFatigue);

    /// <summary>
    /// The stat change comes from the base class, so the base call must stay; the sub-effect only
    /// adds the part about fatigue.
    /// </summary>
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
