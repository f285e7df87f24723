namespace KalnBattle;

/// <summary>Shells damage random units of the first team before the battle, without killing any.</summary>
public sealed class EnvArtillerySupportAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchInit);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.Cache(UnitsOf(TeamId.Team1_Default), matchAbilityEntities: false);
        return WithoutReactions(
            units, Bombard(DSL.PickRandomly(units, Number(Var.nrOfProjectiles, abilityState), allowDuplicates: true), Variable(Var.hpPct, abilityState)));
    }

    private AbilityBehaviour Bombard(TargetsSelector targets, IAmountFormula percentage) =>
        DSL.DirectDamage(DSL.Owner, targets, GetHarmlessDamage(DSL, percentage), AbilityType);

    /// <summary>A share of the target's current health that leaves at least 1.</summary>
    internal static IAmountFormula GetHarmlessDamage(DSLFactory dsl, IAmountFormula percentage) => dsl.NonLethalDamage(
        dsl.ActiveTarget, dsl.PercentageOf(dsl.StatAmount(dsl.ActiveTarget, StatType.Health), percentage, RoundingRule.Floor));
}
