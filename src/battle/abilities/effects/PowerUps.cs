
namespace KalnBattle;

/// <summary>What a power-up gives: the description tells the sum of all that were picked up.</summary>
public sealed class PowerUp_Effect(TriggeredAbilityType source, AbilityConstantType locaConstant, bool isMultiply = false)
    : StaticStatModifierEffect(source, isMultiply: isMultiply)
{
    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) => new()
    {
        [new(locaConstant)] = Config.GetNumberConstant(locaConstant) * entities.Effect.GetComponent<StatModifierComponent>().ApplyCounter,
    };
}

/// <summary>Armour in proportion to the owner's greatest health, renewed whenever its health changes.</summary>
public sealed class PowerUp_ArmorEffect() : ADynamicStatModifierEffect(TriggeredAbilityType.PowerUp_Armor)
{
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        DSL.PercentageOf(DSL.Direct(target.GetStat(StatType.Health, StatPart.Maximum)), Constant(AbilityConstantType.healthPct)).Calculate();

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect)
    {
        RevertInternal(owner, target, effect);
        ApplyInternal(owner, target, effect);
    }

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.HealthChanged
            ? React(
                DSL.OwnerIsTarget & DSL.OwnerIsAlive(),
                GetRemoveEffectBehaviour(effect) & DSL.AddDynamicStatModifierEffect(DSL.Owner, EffectType.PowerUp_Armor, StatType.FixedArmor))
            : null;

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [new(AbilityConstantType.healthPct)] = Config.GetNumberConstant(AbilityConstantType.healthPct) };
}
