namespace KalnBattle;

/// <summary>Gives enemy units something that they keep: whoever comes later or returns from the dead gets it, too.</summary>
/// <param name="buffs">Whoever has one of them needs none.</param>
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

    /// <summary>Raises a stat by a part of what the unit had at first.</summary>
    protected AbilityBehaviour Raise(TargetsSelector unit, StatType stat, EffectType buff, IAmountFormula percentage) =>
        DSL.AddStaticStatModifierEffect(unit, buff, stat, DSL.PercentageOf(DSL.StatAmount(unit, stat, StatPart.Initial), percentage));
}
