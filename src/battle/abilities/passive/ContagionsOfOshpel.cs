/*
 * Hands out a pair of armour reduction effects at two moments: to the living enemies when the
 * owner's ability is initialised, and later to enemies that are added, resurrected or revived.
 * Both classes use the same IsHealthy and Infect, so they agree on who still needs the effects.
 */
namespace KalnBattle;

// Gives all enemies the effects of the aura. The effects themselves check who is in its range.

public sealed class ContagionsOfOshpel_AddEffectInitially_Ability : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Cached because Infect uses the selection twice: once the first effect is added, these
        // units no longer pass IsHealthy, and a new evaluation would miss them for the second.
        var victims = DSL.Cache(DSL.FromTrigger(DSL.Enemies(DSL.Owner, DSL.AllAliveUnits(), UnitSelectionType.Any), IsHealthy(DSL, DSL.ActiveTarget)));
        return Infect(DSL, AbilityStateReference, victims);
    }

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [new(AbilityLocaParamType.rangeCurrent)] = DSL.ContagionsOfOshpelRange(DSL.Owner).Calculate(entities) };

    /// <summary>
    /// Looks only for the first effect, which stands for both as long as Infect adds them as a
    /// pair.
    /// </summary>
    internal static AbilityTrigger IsHealthy(DSLFactory dsl, TargetsSelector unit) => !dsl.HasEffect(unit, EffectType.ContagionsOfOshpel_ArmorReduction1);

    internal static AbilityBehaviour Infect(DSLFactory dsl, IAbilityStateSelector abilityState, TargetsSelector units) =>
        dsl.AddEffect(EffectType.ContagionsOfOshpel_ArmorReduction1, abilityState, dsl.Owner, units)
        & dsl.AddEffect(EffectType.ContagionsOfOshpel_ArmorReduction2, abilityState, dsl.Owner, units);
}

/// <summary>Gives the effects to enemies that come into the battle later.</summary>
public sealed class ContagionsOfOshpel_AddEffectToNewUnit_Ability : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitAdded) | DSL.On(EventTriggerType.UnitResurrected) | DSL.On(EventTriggerType.UnitRevived))
        & !DSL.OwnerIsTarget & DSL.AreEnemies(DSL.Target, DSL.Owner);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        ContagionsOfOshpel_AddEffectInitially_Ability.IsHealthy(DSL, DSL.Target),
        ContagionsOfOshpel_AddEffectInitially_Ability.Infect(DSL, AbilityStateReference, DSL.Target));
}
