namespace KalnBattle;

/// <summary>The owner's attacks deal their maximum damage for a turn.</summary>
public sealed class ZudedoRuDavaAbility : BaseTriggeredAbility
{
    private const int Victims = 3;

    /// <summary>Whether an attack took place after enough enemies have taken psychic damage this turn, and the owner does not have the effect yet.</summary>
    public static AbilityTrigger GetTrigger(DSLFactory dsl, EffectType effectType)
    {
        const UnitSelectionType any = UnitSelectionType.Any;
        var victims = dsl.Enemies(dsl.Owner, dsl.UnitsThatTakenDamageThisTurn(dsl.AllUnits(), DamageProfileType.Psychic, any), any);
        return dsl.On(EventTriggerType.Attack) & dsl.AmountIsEqualOrGreater(victims, dsl.Direct(Victims))
            & !dsl.HasEffect(dsl.Owner, effectType, onlyActive: true);
    }

    protected override IAbilityTrigger CreateTrigger() => GetTrigger(DSL, EffectType.ZudedoRuDava_MaxOutDamage);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.ZudedoRuDava_MaxOutDamage, AbilityStateReference, DSL.Owner, turns: 1);
}
