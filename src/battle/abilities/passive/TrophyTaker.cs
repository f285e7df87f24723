/*
 * Grants the critical damage effect once when the owner's abilities start, and recalculates the
 * critical chance bonus after each defeat.
 */
namespace KalnBattle;

/// <summary>Raises the damage of critical hits, and their chance with every unit that the owner defeats.</summary>
public sealed class TrophyTakerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnOwnerAbilityInit | (DSL.On(EventTriggerType.UnitDefeated) & DSL.OwnerIsActor & !DSL.HasTrait(DSL.Target, UnitTrait.Object));

    /// <summary>
    /// The bonus is computed from the total of defeats and replaces the former value. At 5 per
    /// defeat, the third gives 15; adding a new effect each time would give 5 + 10 + 15 = 30.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitDefeated
            ? DSL.AddOrUpdateStaticStatModifierEffect(
                DSL.Owner, EffectType.TrophyTaker_ExtraCritChance, StatType.CriticalChance,
                DSL.Multiply(Variable(Var.extraCritChance, abilityState), DSL.UnitsDefeated(DSL.Owner)))
            : AddToOwner(EffectType.TrophyTaker_ExtraCritDamage);

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [new(AbilityLocaParamType.nrOfKillsCurrent)] = DSL.UnitsDefeated(DSL.Owner).Calculate(entities) };
}
