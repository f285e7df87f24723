namespace KalnBattle;

/// <summary>The owner hides as long as it stands among bushes.</summary>
public sealed class KalnConcealAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => (DSL.On(EventTriggerType.UnitPositionChanged_1) | DSL.OnOwnerAbilityInit) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.Tiles(DSL.Owner);
        var cover = DSL.EntitiesWithEffects(tiles, [EffectType.DryBush_DefenseBonus, EffectType.Shrub_BonusDefense]);
        var hidden = DSL.EntitiesWithEffects(DSL.Owner, [EffectType.Kaln_Concealed]);
        return DSL.AddEffect(EffectType.Kaln_Concealed, AbilityStateReference, DSL.Units(cover, unique: true) & (DSL.Owner - hidden))
            & DSL.RemoveEffect(DSL.Units(tiles - cover, unique: true) & hidden, EffectType.Kaln_Concealed);
    }
}
