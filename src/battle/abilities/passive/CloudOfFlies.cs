/*
 * Answers an attack on the owner with a chance to contaminate its tiles, and separately gives the
 * owner a damage reduction effect.
 */
namespace KalnBattle;

/// <summary>When the owner is attacked, the ground under it may become contaminated.</summary>
public sealed class CloudOfFlies_ContaminationAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Tiles that are already contaminated end it here, before any chance is rolled.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & !DSL.HasEffect(DSL.Tiles(DSL.Owner), EffectType.Contaminated);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Maybe(DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, DSL.Owner, DSL.Tiles(DSL.Owner)), Constant(Const.chance));
}

public sealed class CloudOfFlies_DamageReductionAbility() : OwnerEffect(EffectType.CloudOfFlies_DamageReduction);
