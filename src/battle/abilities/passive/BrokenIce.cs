namespace KalnBattle;

/// <summary>Breaks as soon as the unit that stands on it has left or died.</summary>
public sealed class BrokenIceAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger()
    {
        var hasDied = DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false);
        var hasLeft = DSL.On(EventTriggerType.UnitPositionChanged_2) & !DSL.TriggeringAbilityIs(ActiveAbilityType.TheQuickening);
        return DSL.On(EventTriggerType.MatchInit) |
            ((hasDied | hasLeft) & DSL.IsOwnerEmpty & !DSL.HasTrait(DSL.Target, UnitTrait.Steppable) & DSL.OwnerIsCasterTile);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.MatchInit ? DSL.AddBlockEnteringUnitsEffect() : AddToOwner(EffectType.BrokenIceBlocker);
}
