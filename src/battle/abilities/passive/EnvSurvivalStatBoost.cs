/*
 * Adds attack and health modifiers to units with the configured visual id when they enter the
 * initial match, and recalculates them when a unit's configuration changes. Both amounts are
 * percentages of the unit's initial stats.
 */
namespace KalnBattle;

/// <summary>Gives units with the configured id more health and damage.</summary>
public sealed class EnvSurvivalStatBoostAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.InitialMatchUnitAdded) | DSL.On(EventTriggerType.UnitConfigChanged)) &
        DSL.IsUnitWithVisualId(DSL.Actor, Config.GetStringConstant(Const.unitId));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var damage = PartOfInitial(StatType.Attack, Const.dmgPct);
        var health = PartOfInitial(StatType.Health, Const.healthPct);
        var moreDamage = DSL.AddOrUpdateStaticStatModifierEffect(DSL.Actor, EffectType.EnvSurvivalStatBoost_Damage, StatType.Attack, damage);
        var moreHealth = DSL.AddOrUpdateStaticStatModifierEffect(DSL.Actor, EffectType.EnvSurvivalStatBoost_Health, StatType.Health, health);
        // After a configuration change, the modifiers are updated even if an amount is now zero,
        // so that no outdated value remains. The method returns before the fill-up, which belongs
        // to the unit's first appearance.
        if (triggerType == EventTriggerType.UnitConfigChanged) return moreDamage & moreHealth;

        var greatestHealth = DSL.StatAmount(DSL.Actor, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.OnlyAlive);
        var fillUp = DSL.ChangeStat(
            DSL.Actor, new(StatType.Health, StatPart.Current), ChangeStatMode.FillUp, DSL.PercentageOf(greatestHealth, health),
            selectionType: UnitSelectionType.OnlyAlive);
        return DSL.If(damage, moreDamage) & DSL.If(health, moreHealth & fillUp);
    }

    /// <summary>
    /// With an initial attack of 40 and a percentage of 25, the result is 10.
    /// </summary>
    private IAmountFormula PartOfInitial(StatType stat, AbilityConstantType percentage) =>
        DSL.PercentageOf(DSL.StatAmount(DSL.Actor, stat, StatPart.Initial), Constant(percentage));
}
