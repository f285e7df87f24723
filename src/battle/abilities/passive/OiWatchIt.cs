/*
 * A hit on the owner spawns a unit, whose id depends on the ability's level, on a random adjacent
 * tile that can take a steppable unit.
 */
namespace KalnBattle;

/// <summary>Spawns a small unit next to the owner whenever it is hit.</summary>
public sealed class OiWatchItAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.AttackHit) & DSL.OwnerIsTarget;

    /// <summary>
    /// JustSummoned is added before the spawn's triggers run, so they can already see it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.PickRandomly(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner), isSteppable: DSL.True), DSL.One),
        Config.GetStringVariableForLevel(Var.unitToSpawn, abilityState),
        new() { BehaviourBeforeTriggers = DSL.AddEffect(EffectType.JustSummoned, AbilityStateReference, DSL.Target) });
}
