/*
 * Sets up critical hits when the owner's abilities are initialized: damage and chance rise by
 * amounts read from the ability's variables, while the hits override is added as an effect without
 * a number.
 */
namespace KalnBattle;

public sealed class InescapableAccuracyAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(
            EffectType.InescapableAccuracy_extraCritDmg, StatType.CriticalDamage, Variable(Var.extraCritDmg, abilityState))
        + DSL.AddStaticStatModifierEffectToOwner(
            EffectType.InescapableAccuracy_extraCritChance, StatType.CriticalChance, Variable(Var.extraCritChance, abilityState))
        + AddToOwner(EffectType.InescapableAccuracy_overrideHits);
}
