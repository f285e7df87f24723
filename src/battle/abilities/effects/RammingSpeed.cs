namespace KalnBattle;

/// <summary>A unit that dies while it rams others explodes harder.</summary>
public sealed class RammingSpeed_ExtraExplodeEffect() : BaseEffect(ActiveAbilityType.RammingSpeed)
{
    /// <summary>The explosion still has to find it.</summary>
    public override KillUnitStep RemoveOnDeathStep => KillUnitStep.AfterDeathTrigger;

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}
