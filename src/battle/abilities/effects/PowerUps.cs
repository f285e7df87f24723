
/*
 * Holds the stat effects of power-ups. One adds up pickups in a counter, which its description
 * multiplies out; the other derives fixed armour from the target's maximum health.
 */
namespace KalnBattle;

/// <summary>The bonus of a power-up. The description shows the sum of all that were picked up.</summary>
public sealed class PowerUp_Effect(TriggeredAbilityType source, AbilityConstantType locaConstant, bool isMultiply = false)
    : StaticStatModifierEffect(source, isMultiply: isMultiply)
{
    /// <summary>
    /// ApplyCounter holds the number of pickups, so a constant of 5 picked up three times is shown
    /// as 15.
    /// </summary>
    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) => new()
    {
        [new(locaConstant)] = Config.GetNumberConstant(locaConstant) * entities.Effect.GetComponent<StatModifierComponent>().ApplyCounter,
    };
}

/// <summary>Gives armour in proportion to the target's maximum health, computed again whenever its health changes.</summary>
public sealed class PowerUp_ArmorEffect() : ADynamicStatModifierEffect(TriggeredAbilityType.PowerUp_Armor)
{
    /// <summary>
    /// Takes the maximum, not the current health: 10 percent of 200 gives 20 armour, however
    /// wounded the target is.
    /// </summary>
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        DSL.PercentageOf(DSL.Direct(target.GetStat(StatType.Health, StatPart.Maximum)), Constant(AbilityConstantType.healthPct)).Calculate();

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // The old amount has to go before the new one is applied, or the two could add up.
        RevertInternal(owner, target, effect);
        ApplyInternal(owner, target, effect);
    }

    /// <summary>
    /// Replaces the whole effect by a new one on FixedArmor. The check for a living owner keeps a
    /// fatal health change from adding it again.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.HealthChanged
            ? React(
                DSL.OwnerIsTarget & DSL.OwnerIsAlive(),
                GetRemoveEffectBehaviour(effect) & DSL.AddDynamicStatModifierEffect(DSL.Owner, EffectType.PowerUp_Armor, StatType.FixedArmor))
            : null;

    /// <summary>
    /// Shows the percentage, not the armour that results from it.
    /// </summary>
    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [new(AbilityConstantType.healthPct)] = Config.GetNumberConstant(AbilityConstantType.healthPct) };
}
