/*
 * Closes a tile in two stages: at match init it adds an effect that blocks entering units, and
 * once the unit has gone it adds BrokenIceBlocker.
 */
namespace KalnBattle;

/// <summary>The ice on the tile breaks when the unit on it leaves or dies.</summary>
public sealed class BrokenIceAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger()
    {
        var hasDied = DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false);
        // A position change caused by TheQuickening does not count as leaving.
        var hasLeft = DSL.On(EventTriggerType.UnitPositionChanged_2) & !DSL.TriggeringAbilityIs(ActiveAbilityType.TheQuickening);
        return DSL.On(EventTriggerType.MatchInit) |
            ((hasDied | hasLeft) & DSL.IsOwnerEmpty & !DSL.HasTrait(DSL.Target, UnitTrait.Steppable) & DSL.OwnerIsCasterTile);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.MatchInit ? DSL.AddBlockEnteringUnitsEffect() : AddToOwner(EffectType.BrokenIceBlocker);
}
