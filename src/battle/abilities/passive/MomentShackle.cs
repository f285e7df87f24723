/*
 * While the owner has the MomentShackle_Attack effect, it strikes an adjacent enemy before that
 * enemy's move begins.
 */
namespace KalnBattle;

/// <summary>Strikes enemies that move away from the owner.</summary>
public sealed class MomentShackle_AttackAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The last condition ignores moves whose target tiles are the ones the mover already stands
    /// on.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.HasEffect(DSL.Owner, EffectType.MomentShackle_Attack) & DSL.AreEnemies(DSL.Owner, DSL.Actor)
        & DSL.IsAdjacent(DSL.Owner, DSL.Actor) & !DSL.AreEquivalent(DSL.TargetTiles, DSL.Tiles(DSL.Actor));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, DSL.Target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Piercing), GetHits(), AbilityType);
}
