namespace KalnBattle;

/// <summary>Raises the loot that the player gets for the owner when an enemy dies next to the owner.</summary>
public sealed class LooterTraitAbility : BaseTriggeredAbility
{
    // The selection type includes dead units, because the dying unit no longer counts as alive.
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any) & !DSL.HasTrait(DSL.Target, UnitTrait.Object)
        & !DSL.HasTrait(DSL.Target, UnitTrait.Summon);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.IncreaseLootMultiplier(DSL.Owner, DSL.Target, Constant(Const.lootMultiplierIncreasePct));
}
