/*
 * At MatchInit, with early priority, repeats one attack on the first team's flying units while
 * reactions are suppressed for that whole team.
 */
namespace KalnBattle;

/// <summary>Damages the flying units of the first team several times before the battle, without killing any.</summary>
public sealed class EnvFlakFireAbility : BattlefieldModifier
{
    public override AbilityPriority Priority => AbilityPriority.Early;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchInit);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.Cache(UnitsOf(TeamId.Team1_Default), matchAbilityEntities: false);
        // The share is rounded down: at 30 percent, a unit with 100 health loses 30, and one with
        // 1 health loses nothing.
        var damage = EnvArtillerySupportAbility.GetHarmlessDamage(DSL, Variable(Var.hpPct, abilityState));
        return WithoutReactions(
            units,
            DSL.Repeat(
                DSL.DirectDamage(DSL.Owner, DSL.UnitsWithTrait(units, UnitTrait.Flying), damage, AbilityType), Variable(Var.nrOfAttacks, abilityState)));
    }
}
