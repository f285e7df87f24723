/*
 * The same selector of damageable adjacent enemies decides whether the ability fires and supplies
 * the pool from which the target is drawn, so it fires only with somebody to strike.
 */
namespace KalnBattle;

/// <summary>After its move, the owner strikes an adjacent enemy.</summary>
public sealed class LivingLightningAbility : BaseTriggeredAbility
{
    private TargetsSelector PossibleTargets => DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, unique: true));

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(PossibleTargets);

    /// <summary>
    /// The single random pick sends all nrOfHits hits at one enemy.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Caster, DSL.PickRandomly(PossibleTargets, 1), MinMaxDamage(abilityState), DSL.DamageProfileFromConfig(Config), Constant(Const.nrOfHits),
        AbilityType);
}
