namespace KalnBattle;

/// <summary>Marks a unit that is ramming. If it dies meanwhile, its explosion is stronger.</summary>
public sealed class RammingSpeed_ExtraExplodeEffect() : BaseEffect(ActiveAbilityType.RammingSpeed)
{
    /// <summary>The explosion reacts to the death and must still find the effect.</summary>
    public override KillUnitStep RemoveOnDeathStep => KillUnitStep.AfterDeathTrigger;

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}
