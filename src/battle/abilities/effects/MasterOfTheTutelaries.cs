namespace KalnBattle;

/// <summary>Gives its target an additional ability for as long as the effect lasts.</summary>
public sealed class MasterOfTheTutelariesEffect() : BaseEffect(ActiveAbilityType.MasterOfTheTutelaries)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddTriggeredAbility(target, TriggeredAbilityType.MasterOfTheTutelaries_Summon, GetAbilityState(effect));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.RemoveTriggeredAbility(target, TriggeredAbilityType.MasterOfTheTutelaries_Summon);
}
