/*
 * Reacts to a kill by overwatch in two steps. Before the death completes, it activates the owner's
 * overwatch again and lowers its ExtraHits; after a death or damage, it removes that reduction
 * once no active overwatch is left. The extra damage is a separate bonus, tied to attacks that the
 * overwatch effect triggers.
 */
namespace KalnBattle;

/// <summary>Lets the owner shoot again after an overwatch shot that killed. The further shots have fewer hits until its next turn, and may deal extra damage.</summary>
public abstract class AReactivateOverwatchEffect(AbilityOrEffect sourceAbility) : DamageModifierAbilityEffect(sourceAbility)
{
    protected override AbilityTrigger ActiveWhen => !DSL.IsOwnersTurn();

    /// <summary>
    /// Limits the reaction to deaths caused by the overwatch attack; other kills by the owner don't
    /// reactivate it.
    /// </summary>
    protected virtual AbilityTrigger LegitDeathReasons() => DSL.HasDeathReason(DSL.Target, DamageReason.Ability, EffectType.Overwatch_AutoAttack);
    protected virtual IAmountFormula HitReductionValue() => Constant(AbilityConstantType.hitsReduction);

    /// <summary>The effect that lowers the number of hits.</summary>
    protected abstract EffectType GetHitReductionEffectType();

    protected virtual AbilityTrigger GetAdditionalExtraDamageTrigger() => DSL.Yes;

    /// <summary>The extra damage of further shots; null for none.</summary>
    protected abstract IAmountFormula? GetOverwatchExtraDamage(AbilityState abilityState);

    /// <summary>
    /// The larger of the ranged and melee hit counts must exceed the reduction, so that at least
    /// one hit remains: with a reduction of 2, 3 hits allow another shot and 2 don't.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.PreUnitDeath => React(
                DSL.OwnerIsActor & !DSL.IsOwnersTurn()
                & DSL.AmountIsGreater(DSL.Max(DSL.RangedAttackHits(DSL.Owner), DSL.MeleeAttackHits(DSL.Owner)), HitReductionValue()) & LegitDeathReasons(),
                DSL.ActivateEffect(DSL.Owner, EffectType.Overwatch_AutoAttack) & DSL.AddStaticStatModifierEffect(
                    DSL.Owner, GetHitReductionEffectType(), StatType.ExtraHits, DSL.Negative(HitReductionValue()), DSL.TurnsUntilUnitOwnerTurn(DSL.Owner))),
            EventTriggerType.UnitDeath or EventTriggerType.PostDamageTaken => React(
                !DSL.HasEffect(DSL.Owner, EffectType.Overwatch_AutoAttack, onlyActive: true), DSL.RemoveEffect(DSL.Owner, GetHitReductionEffectType())),
            _ => null,
        };

    /// <summary>
    /// This condition doesn't look for an earlier kill; a subclass narrows it through
    /// GetAdditionalExtraDamageTrigger. A null amount yields no bonus at all.
    /// </summary>
    protected override EffectBonus? CreateDamageModifier(AbilityState abilityState, IEntity effect) =>
        GetOverwatchExtraDamage(abilityState) is { } extraDamage
            ? EffectBonus.ForAddition(
                DSL.OwnerIsCaster & DSL.TriggeringEffectIs(EffectType.Overwatch_AutoAttack) & GetAdditionalExtraDamageTrigger(), extraDamage, null, SourceAbility)
            : null;
}
