namespace KalnBattle;

/// <summary>Does nothing by itself: others look whether it is there.</summary>
public class NoneEffect(AbilityOrEffect? sourceAbility = null, bool keepOnRevive = true) : BaseEffect(sourceAbility)
{
    public override bool KeepOnRevive => keepOnRevive;
}

/// <summary>Ends with the phase, or when its owner attacks.</summary>
public sealed class TemporaryEffect : BaseEffect
{
    public override bool KeepOnRevive => false;

    protected override AbilityTrigger EndsWhen =>
        DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false) | (DSL.On(EventTriggerType.Attack) & DSL.OwnerIsActor);
}

public sealed class TestPositiveUnitEffect() : BaseEffect(unitEffectType: UnitEffectType.Positive);

public sealed class TestNegativeUnitEffect() : BaseEffect(unitEffectType: UnitEffectType.Negative);
