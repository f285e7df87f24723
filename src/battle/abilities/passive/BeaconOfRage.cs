/*
 * Refreshes effects with behaviours that the shared base supplies. An attack on the owner updates
 * the owner and its friends, while a kill made by the owner leaves its own effect alone and
 * updates just the friends.
 */
namespace KalnBattle;

public sealed class BeaconOfRage_AttackedAbility : ABeaconOfRageAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        GetUpdateSelfEffectBehaviour() & GetUpdateFriendEffectBehaviour();
}

public sealed class BeaconOfRage_KilledAbility : ABeaconOfRageAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        GetUpdateFriendEffectBehaviour();
}
