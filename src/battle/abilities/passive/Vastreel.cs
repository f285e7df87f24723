/*
 * Answers blocked attacks on the owner by building up a single effect instead of adding further
 * copies of it.
 */
namespace KalnBattle;

/// <summary>Each block makes the owner stronger for a round.</summary>
public sealed class VastreelAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & DSL.WasBlock();

    /// <summary>
    /// The first block adds the effect for one round; a block while it is present takes the other
    /// branch and raises its level.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.HasEffect(DSL.Owner, EffectType.Vastreel), DSL.IncreaseEffectLevel(DSL.Owner, EffectType.Vastreel),
        DSL.AddEffect(EffectType.Vastreel, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.TurnsFromRounds(1)));
}
