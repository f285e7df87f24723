/*
 * Grants bonuses through subclasses of APowerUpAbility, which differ in the member they override.
 * Plain stat boosts override PctBasedStatBoost or AbsoluteStatBoost and just name the stat and the
 * effect. Other bonuses for a unit return an AdditionalBehavior for the target they are given.
 * Those that serve the player or change the board override CreateBehaviour, which replaces the
 * inherited version, as none of them calls it.
 */
namespace KalnBattle;

public sealed class PowerUp_ArmorAbility : APowerUpAbility
{
    /// <summary>
    /// The call names the effect and the stat but no amount, so the size of the bonus is not set
    /// here.
    /// </summary>
    protected override AbilityBehaviour AdditionalBehavior(TargetsSelector target, AbilityState abilityState) =>
        DSL.AddDynamicStatModifierEffect(target, EffectType.PowerUp_Armor, StatType.FixedArmor);
}

/// <summary>Damages the enemies around the unit, if a human player owns it. The damage rises with the rarity of the player's units.</summary>
public sealed class PowerUp_BombAbility : APowerUpAbility
{
    protected override AbilityBehaviour AdditionalBehavior(TargetsSelector target, AbilityState abilityState)
    {
        // The unit's original owner decides both whether there is an explosion and how strong it
        // is. The condition has no alternative, so for a player who is not human nothing happens.
        var player = DSL.OriginalOwner(target);
        return DSL.If(
            DSL.IsHumanPlayer(player),
            DSL.AbilityAreaDamage(
                DSL.Owner, DSL.SurroundingEnemies(target, Constant(Const.range), unique: true),
                DSL.RandomAmount(GetDamage(Var.minDmg, player), GetDamage(Var.maxDmg, player)),
                DSL.Direct((DamageProfileType?)GetDamageProfileOrDefault(DamageProfileType.Blast)), AbilityType));
    }

    /// <summary>
    /// Goes from the player's current rarity to an ability level, from there to a state, and reads
    /// the variable for that state. The level of the power-up's own abilityState plays no part.
    /// </summary>
    private IAmountFormula GetDamage(AbilityVariableType variable, TargetsSelector player) =>
        DSL.ConfigVar(variable, DSL.AbilityStateFromLevel(DSL.AbilityLevelFromPlayerCurrentRarity(player)), Config);

    /// <summary>
    /// There is no target here to take an original owner from, so the range is worked out for the
    /// current player.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => new()
    {
        [Var.minDmg] = GetDamage(Var.minDmg, DSL.CurrentPlayer()).Calculate(entities),
        [Var.maxDmg] = GetDamage(Var.maxDmg, DSL.CurrentPlayer()).Calculate(entities),
    };
}

public sealed class PowerUp_DamageAbility : APowerUpAbility
{
    protected override PctBasedStatBoostType? PctBasedStatBoost => new(StatType.Attack, EffectType.PowerUp_Damage);
}

/// <summary>Heals the unit, or repairs it if it is mechanical.</summary>
public sealed class PowerUp_HealingAbility : APowerUpAbility
{
    protected override AbilityBehaviour AdditionalBehavior(TargetsSelector target, AbilityState abilityState)
    {
        // A share of maximum health, so earlier damage does not alter it: 25 percent of a maximum
        // of 200 is 50, whether the unit has 10 health left or 100.
        var amount = DSL.PercentageOf(DSL.StatAmount(target, StatType.Health, StatPart.Maximum), Constant(Const.HealPercentage));
        return DSL.If(
            DSL.IsMechanical(target), DSL.Repair(DSL.Owner, target, amount, AbilityType, new() { AllowDeadMechanic = true }),
            DSL.Heal(DSL.Owner, target, amount, new() { AllowDeadHealer = true }));
    }
}

public sealed class PowerUp_HealthAbility : APowerUpAbility
{
    protected override PctBasedStatBoostType? PctBasedStatBoost => new(StatType.Health, EffectType.PowerUp_Health);
}

/// <summary>Spawns a hero for the first team in the place of an enemy, which is killed.</summary>
public sealed class PowerUp_HeroSpawnAbility : APowerUpAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var victims = DSL.NormalUnits(DSL.Units(DSL.Enemies(DSL.Actor, DSL.AllUnits()), unique: true));
        // Cached so that the kill and the spawn mean the same tile. Evaluated anew after the kill,
        // the selector could yield the tile of another enemy.
        var victimsTile = DSL.Cache(DSL.First(DSL.Tiles(victims), 1));
        var nearestTile = DSL.First(DSL.SortByDistance(DSL.Randomize(DSL.CanAddUnit(DSL.AllTiles())), DSL.Actor), 1);
        // The kill has to come first, as it clears the tile that CanAddUnit then checks. If there
        // was no victim or the tile is still blocked, the hero goes to the free tile nearest to
        // the actor.
        return DSL.If(
            DSL.IsInTeam(DSL.Actor, TeamId.Team1_Default),
            DSL.Kill(DSL.Owner, victimsTile, KillUnitBehaviourOptions.ForClearTile()) &
                DSL.Spawn(
                    DSL.Player(TeamId.Team1_Default), DSL.CanAddUnit(victimsTile).Otherwise(nearestTile), Config.GetStringConstant(Const.heroId),
                    new() { TransformToCurrentRarity = true }));
    }
}

public sealed class PowerUp_HitsAbility : APowerUpAbility
{
    protected override AbsoluteStatBoostType? AbsoluteStatBoost => new(Const.extraHit, StatType.ExtraHits, EffectType.PowerUp_Hits);
}

public sealed class PowerUp_MeleeHitsAbility : APowerUpAbility
{
    protected override AbsoluteStatBoostType? AbsoluteStatBoost => new(Const.extraHit, StatType.ExtraHitsMelee, EffectType.PowerUp_MeleeHits);
}

public sealed class PowerUp_ReactivateAbilityAbility : APowerUpAbility
{
    protected override AbilityBehaviour AdditionalBehavior(TargetsSelector target, AbilityState abilityState) => DSL.ResetActiveAbility(target);
}

public sealed class PowerUp_ReinforcementAbility : APowerUpAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddReinforcementPoint(DSL.Actor);
}

/// <summary>Gives a draft of a fallen hero or, if there is none, a reinforcement point.</summary>
public sealed class PowerUp_ResurrectAbility : APowerUpAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        const UnitSelectionType any = UnitSelectionType.Any;
        // The selector serves as the condition, which holds if it finds at least one dead friendly
        // hero.
        return DSL.If(
            DSL.Friends(DSL.Actor, DSL.HeroUnits(DSL.AllDeadUnits(), any), any), DSL.AddResurrectDraftPoint(DSL.Actor),
            DSL.AddReinforcementPoint(DSL.Actor));
    }
}

public sealed class PowerUp_ReinforcementShieldAbility : APowerUpAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Do(_ =>
        {
            // Inside Do, the player is looked up when the behaviour runs, not when it is built.
            // Without a current player nothing happens.
            if (State.GetCurrentPlayer() is { } player) OperationProcessor.AddReinforcementShield(player, Config.GetNumberConstant(Const.shieldPct));
        });
}
