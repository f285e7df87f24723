namespace KalnBattle;

/// <summary>Nobody can aim at a unit that has just come, until it acts or the phase is over.</summary>
public sealed class JustSummonedEffect : UntargetableEffect
{
    protected override bool CanTargetSteppables => true;

    protected override AbilityTrigger EndsWhen =>
        DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false)
        | (DSL.On(EventTriggerType.PreUnitMove) | DSL.On(EventTriggerType.PreUnitAbility)) & DSL.OwnerIsActor;
}
