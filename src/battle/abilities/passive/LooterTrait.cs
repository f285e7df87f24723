namespace KalnBattle;

/// <summary>Enemies that die beside the owner leave more.</summary>
public sealed class LooterTraitAbility : BaseTriggeredAbility
{
    // The dying unit still lies there, but is no longer alive.
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any) & !DSL.HasTrait(DSL.Target, UnitTrait.Object)
        & !DSL.HasTrait(DSL.Target, UnitTrait.Summon);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.IncreaseLootMultiplier(DSL.Owner, DSL.Target, Constant(Const.lootMultiplierIncreasePct));
}
