namespace KalnBattle;

/// <summary>Ends with the phase, or when the owner attacks.</summary>
public sealed class TemporaryEffect : BaseEffect
{
    public override bool KeepOnRevive => false;

    protected override AbilityTrigger EndsWhen =>
        DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false) | (DSL.On(EventTriggerType.Attack) & DSL.OwnerIsActor);
}
