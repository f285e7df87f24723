namespace KalnBattle;

/// <summary>Every other hit on an adjacent friend hits the owner instead.</summary>
public sealed class DrawFireAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override bool AllowInAtomicMode => true;

    /// <summary>The index of the first hit that the owner takes for the friend, counted from 0.</summary>
    private static int GetMinHitIndexToTransfer() => 1;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreAttackDamageHit, ownerNeedsToBeAlive: false) & !DSL.OwnerIsTarget & DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable) & DSL.AreEnemies(DSL.Caster, DSL.Target)
        & DSL.AmountIsOdd(DSL.CurrentHitIndex());

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Attack_Is_First_Hit, DSL.AmountIsEqual(DSL.CurrentHitIndex(), DSL.Direct(GetMinHitIndexToTransfer())))
        & DSL.TransferHit(DSL.Caster, DSL.Target, DSL.Owner, AbilityType);
}
