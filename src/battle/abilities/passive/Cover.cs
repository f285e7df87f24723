namespace KalnBattle;

/// <summary>Base of terrain that gives an effect to units on its tile, except to those with certain traits, such as big ones.</summary>
public abstract class CoverAbility(EffectType cover, List<UnitTrait> blockingTraits) : BaseTriggeredAbility
{
    protected TargetsSelector UnitsThatNeedEffect() =>
        DSL.UnitsWithoutTraits(DSL.EntitiesWithoutEffects(DSL.Units(DSL.Owner, unique: true), [cover]), blockingTraits);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(
        EventTriggerType.MatchInit, EventTriggerType.UnitPositionChanged_1, EventTriggerType.UnitRevived, EventTriggerType.UnitResurrected);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(cover, AbilityStateReference, null, UnitsThatNeedEffect());

    protected static bool IsUnitAffected(IEnumerable<UnitTrait> traits, List<UnitTrait> blockingTraits)
    {
        foreach (var trait in traits)
            if (blockingTraits.Contains(trait))
                return false;
        return true;
    }
}
