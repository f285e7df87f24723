/*
 * Specialises overwatch reactivation with a hit reduction read from the ability's variables and no
 * extra damage, and adds a reaction to the end of a turn.
 */
namespace KalnBattle;

/// <summary>Lets the owner keep overwatch after each of its turns, and shoot again after a kill.</summary>
public sealed class CorranditeGreatsword_StrikeOverwatchingEffect() : AReactivateOverwatchEffect(ActiveAbilityType.CorranditeGreatsword)
{
    protected override EffectType GetHitReductionEffectType() => EffectType.CorranditeGreatsword_StrikeHitReduction;
    protected override IAmountFormula GetOverwatchExtraDamage(AbilityState abilityState) => DSL.Zero;
    protected override IAmountFormula HitReductionValue() => DSL.ConfigVar(ActiveAbilityType.CorranditeGreatsword, DSL.Owner, Var.nrOfHits);

    /// <summary>
    /// The end of a turn is handled here without a call to the base, which gets the other triggers.
    /// OwnerIsActor keeps other units' turns from activating the automatic overwatch.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitFinishedTurn
            ? React(DSL.OwnerIsActor, DSL.ActivateEffect(DSL.Owner, EffectType.Overwatch_AutoAttack))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}
