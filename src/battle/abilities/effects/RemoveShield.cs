namespace KalnBattle;

/// <summary>Removes the owner's shield when the effect ends. If the shield breaks before, the effect ends too.</summary>
public sealed class RemoveShieldEffect : BaseEffect
{
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.DestroyShield(target, null);

    protected override AbilityTrigger EndsWhen =>
        DSL.On(EventTriggerType.ShieldChanged, ownerNeedsToBeAlive: false) & DSL.OwnerIsActor
        & DSL.IsUnitWithStatAmount(DSL.Owner, StatType.Shield, StatPart.Current, DSL.Zero);
}
