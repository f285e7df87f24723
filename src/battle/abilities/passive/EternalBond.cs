namespace KalnBattle;

/// <summary>After its move, the owner is healed by each adjacent companion with the configured id.</summary>
public sealed class EternalBondAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.AdjacentFriends(DSL.Caster, unique: true) & DSL.WithEntityId(Config.GetStringConstant(Const.unitId)),
        companion => DSL.Heal(companion, DSL.Owner, Variable(Var.hpToHeal, abilityState)));
}
