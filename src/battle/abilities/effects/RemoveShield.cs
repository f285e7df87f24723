namespace KalnBattle;

/// <summary>Takes a shield away when its time is over, and goes with it when it breaks before.</summary>
public sealed class RemoveShieldEffect : BaseEffect
{
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.DestroyShield(target, null);

    protected override AbilityTrigger EndsWhen =>
        DSL.On(EventTriggerType.ShieldChanged, ownerNeedsToBeAlive: false) & DSL.OwnerIsActor
        & DSL.IsUnitWithStatAmount(DSL.Owner, StatType.Shield, StatPart.Current, DSL.Zero);
}
