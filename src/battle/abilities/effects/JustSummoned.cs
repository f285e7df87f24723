namespace KalnBattle;

/// <summary>A unit that has just been spawned can't be targeted until it acts or the phase ends.</summary>
public sealed class JustSummonedEffect : UntargetableEffect
{
    protected override bool CanTargetSteppables => true;

    protected override AbilityTrigger EndsWhen =>
        DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false)
        | (DSL.On(EventTriggerType.PreUnitMove) | DSL.On(EventTriggerType.PreUnitAbility)) & DSL.OwnerIsActor;
}
