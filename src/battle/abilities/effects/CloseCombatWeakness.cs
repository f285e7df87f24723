/*
 * Evaluates one shared condition for both the active state and the damage bonus. Enemies adjacent
 * at the start of the turn make the effect add a marker to the owner, and the condition accepts
 * that marker in place of enemies who are adjacent now, so moving away does not lift the penalty.
 */
namespace KalnBattle;

/// <summary>The owner deals less damage while enemies are adjacent, or if they were at the start of its turn.</summary>
public sealed class CloseCombatWeakness_ReduceDmg_Effect() : BonusEffect(TriggeredAbilityType.CloseCombatWeakness)
{
    protected override AbilityTrigger ActiveWhen => NearbyEnemiesCondition();
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMoveOrEffectsChange;

    // The configured percentages are negative, so the bonus lowers the damage.
    protected override EffectBonus? AttackDamage => PercentMore(
        DSL.If(
            DSL.IsMeleeAttack(), Constant(Const.dmgPctReduction),
            DSL.If(DSL.HasEffect(DSL.Caster, EffectType.SuppressRangeCloseCombatWeakness), DSL.Zero, Constant(Const.dmgPctReduction_2))),
        DSL.OwnerIsActor & NearbyEnemiesCondition());

    /// <summary>
    /// The suppressing effect overrules both alternatives. Current adjacency is measured from the
    /// caster's tile, so AttackDamage also has to demand that the owner is the actor.
    /// </summary>
    public AbilityTrigger NearbyEnemiesCondition() =>
        !DSL.HasEffect(DSL.Owner, EffectType.SuppressCloseCombatWeakness, onlyActive: true) &
        (DSL.HasAdjacentEnemies(DSL.Caster, DSL.CasterTile, includeSteppableOrObjects: false) |
            DSL.HasEffect(DSL.Owner, EffectType.CloseCombatWeakness_StartedTurnAdjacentToEnemy, onlyActive: true));

    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.HasAdjacentEnemies(DSL.Owner, DSL.Owner, includeSteppableOrObjects: false);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddEffect(
            EffectType.CloseCombatWeakness_StartedTurnAdjacentToEnemy, DSL.Direct(GetAbilityStateReference(effect)), DSL.Owner, DSL.Owner, DSL.One);
}
