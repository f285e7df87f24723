namespace KalnBattle;

/// <summary>Base of modifiers that give all enemy units an effect, including units that arrive later or return after their death.</summary>
/// <param name="buffs">The effects of the modifier. A unit that has one of them gets no other.</param>
public abstract class KeepBuffed(params EffectType[] buffs) : BattlefieldModifier
{
    protected virtual TargetsSelector Missing => DSL.EntitiesWithoutEffects(UnitsOf(TeamId.Team2_DefaultEnemy), buffs);

    protected abstract AbilityBehaviour Grant(TargetsSelector unit, AbilityState abilityState);

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(
            EventTriggerType.MatchSetup, EventTriggerType.MatchInit, EventTriggerType.InitialMatchUnitAdded, EventTriggerType.UnitAdded,
            EventTriggerType.UnitRevived, EventTriggerType.UnitResurrected) &
        DSL.AmountIsGreaterThanZero(Missing);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Foreach(Missing, unit => DSL.If(DSL.IsInTeam(unit, TeamId.Team2_DefaultEnemy), Grant(unit, abilityState)));

    /// <summary>Raises a stat of the unit by a percentage of its initial value.</summary>
    protected AbilityBehaviour Raise(TargetsSelector unit, StatType stat, EffectType buff, IAmountFormula percentage) =>
        DSL.AddStaticStatModifierEffect(unit, buff, stat, DSL.PercentageOf(DSL.StatAmount(unit, stat, StatPart.Initial), percentage));
}
