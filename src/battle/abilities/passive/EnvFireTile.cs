/*
 * In the environment phase of a turn, burns the units whose turn it is if they stand on a tile
 * with Fire. The trigger skips boards without a burning tile.
 */
namespace KalnBattle;

/// <summary>Damages units that start their turn on a burning tile.</summary>
public sealed class EnvFireTileAbility : BaseTriggeredAbility
{
    private TargetsSelector BurningTiles => DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.Fire]);

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & DSL.AmountIsGreaterThanZero(BurningTiles);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.UnitsWithoutTraits(DSL.CurrentTurnUnits(), [UnitTrait.Steppable, UnitTrait.Immune]);
        // The percentage is read from the configuration of EnvFireTileDamage, not of this ability.
        // With 10 percent and a maximum health of 200, the damage is 20.
        var damage = DSL.PercentageOf(
            DSL.StatAmount(DSL.ActiveTarget, StatType.Health, StatPart.Maximum), DSL.ConfigConst(TriggeredAbilityType.EnvFireTileDamage, Const.hpPct));
        // Only units in both sets are hit, and a unit that covers several burning tiles is hit
        // once.
        return DSL.Foreach(
            units & DSL.Units(BurningTiles, unique: true),
            DSL.AttackWithAbilityDamage(
                DSL.Tiles(DSL.ActiveTarget), DSL.ActiveTarget, damage, EffectType.Fire,
                new AbilityDamageBehaviourOptions { DamageProfile = DSL.Direct(DamageProfileType.Flame) }));
    }
}
