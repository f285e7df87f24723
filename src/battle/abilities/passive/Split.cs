namespace KalnBattle;

/// <summary>Two others take the place of the owner when it dies, and fight on if it is their turn.</summary>
public sealed class SplitAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.PickRandomly(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), 2), Config.GetStringConstant(Const.unitId),
        SummonOptions(abilityState) with { Behaviour = DSL.If(DSL.IsOwnersTurn(), DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget)) });
}
