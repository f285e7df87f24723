/*
 * Turns chosen enhancements into effects, healing or extra units. The hit boost and the life steal
 * react to AbilityInit and touch just the actor, provided that it is a target of the enhancement.
 * The regeneration and the summons run at MatchStart for the first team as a whole, and scale
 * their result by the enhancement's stack.
 */
namespace KalnBattle;

// Enhancements that the player chooses before the battle. The owner is the enhancement, which may count several times.

public sealed class EnhancementHitBoostAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AbilityInit) & DSL.IsEnhancementTarget(DSL.Actor, DSL.Owner);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffect(DSL.Actor, EffectType.EnhancementHitBoost_Effect, StatType.ExtraHits, Constant(Const.extraHits));

    /// <summary>
    /// Reads the same effect, stat and constant as CreateBehaviour, so that the amount reported for
    /// the deployment equals the one granted in battle. Change both together.
    /// </summary>
    public override EffectForDeploymentData GetEffectForDeploymentData() => new()
    {
        Effect = EffectType.EnhancementHitBoost_Effect,
        StatType = StatType.ExtraHits,
        Amount = Config.GetNumberConstant(Const.extraHits),
    };
}

public sealed class EnhancementLifeStealAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AbilityInit) & DSL.IsEnhancementTarget(DSL.Actor, DSL.Owner);

    /// <summary>
    /// The stack that applies to this actor becomes the start level of the effect, so several
    /// copies are expressed by one higher level.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddEffect(
        EffectType.EnhancementLifeSteal_Effect, AbilityStateReference, DSL.Owner, DSL.Actor,
        new AddEffectBehaviourOptions { StartLevel = DSL.EnhancementStackForTarget(DSL.Owner, DSL.Actor) });

    public override EffectForDeploymentData GetEffectForDeploymentData() => new() { Effect = EffectType.EnhancementLifeSteal_Effect };
}

/// <summary>Raises the health of the first team's heroes at the start of the match.</summary>
public sealed class EnhancementRegenerationAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchStart);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        const UnitSelectionType alive = UnitSelectionType.OnlyAlive;
        return DSL.Foreach(
            DSL.HeroUnits(DSL.UnitsFromTeam(DSL.AllAliveUnits(), TeamId.Team1_Default, alive), alive),
            hero =>
            {
                // The percentage is taken first and then multiplied by the stack. With a maximum
                // health of 250, hpPct 10 and a stack of 2, the hero gets 25 * 2 = 50.
                var amount = DSL.Multiply(
                    DSL.PercentageOf(DSL.StatAmount(hero, StatType.Health, StatPart.Maximum, selectionType: alive), Constant(Const.hpPct)),
                    DSL.EnhancementStack(DSL.Owner));
                // A hero is either repaired or healed, never both. The check and the repair use
                // the same scope and selection, so they must be changed together.
                return DSL.If(
                    DSL.Repairable(hero, HealScope.UnitMember, alive),
                    DSL.Repair(
                        FirstPlayer, hero, amount, AbilityType,
                        new() { Scope = HealScope.UnitMember, HealerIsPlayer = true, RemoveEffects = false, UnitsToTarget = alive }),
                    DSL.Heal(FirstPlayer, hero, amount, new() { HealerIsPlayer = true, UnitsToTarget = alive }));
            });
    }
}

/// <summary>Spawns additional units for the first player, at the average level of the enemy's units.</summary>
public sealed class EnhancementSummonAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchStart);

    /// <summary>
    /// The number of tiles is nrOfSummons times the stack: 2 summons with a stack of 3 ask for 6
    /// tiles. The units belong to the first player, but their stats and ability level come from the
    /// enemy's side, with an ability level of at least 1.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        FirstPlayer,
        DSL.FreeTilesNearUnits(UnitsOf(TeamId.Team1_Default), DSL.Multiply(Constant(Const.nrOfSummons), DSL.EnhancementStack(DSL.Owner))),
        Config.GetStringConstant(Const.unitId),
        SpawnUnitOptions.WithStatsFromConfig(Config, GetSummonState(EnemyPlayer), abilitiesLevel: DSL.Max(DSL.One, DSL.PlayerAverageUnitLevel(EnemyPlayer))) with
        {
            OverrideType = UnitOverrideType.Summon,
        });
}
