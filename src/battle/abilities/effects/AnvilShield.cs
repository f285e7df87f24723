/*
 * Defines two stat modifiers of one ability that differ in how they stop. The first is active
 * while the owner's health percentage is at or below the configured one; the second removes itself
 * after an ability whose target is SourceUnit.
 */
namespace KalnBattle;

public sealed class AnvilShield_BlockChanceBelowHealthCapEffect() : StaticStatModifierEffect(TriggeredAbilityType.AnvilShield)
{
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsEqualOrGreater(Constant(Const.healthPct), DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.CurrentPct));
}

/// <summary>Helps the owner against an attacker on ice. The effect ends with the attack.</summary>
public sealed class AnvilShield_FrozenAttackerAdvantageEffect() : StaticStatModifierEffect(TriggeredAbilityType.AnvilShield)
{
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.UnitPostAbility) & DSL.AreEqual(DSL.Target, SourceUnit);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}
