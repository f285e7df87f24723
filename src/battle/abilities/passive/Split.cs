namespace KalnBattle;

/// <summary>Two other units take the owner's place when it dies. They attack at once if it is the owner's turn.</summary>
public sealed class SplitAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.PickRandomly(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), 2), Config.GetStringConstant(Const.unitId),
        SummonOptions(abilityState) with { Behaviour = DSL.If(DSL.IsOwnersTurn(), DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget)) });
}
