namespace KalnBattle;

// Behaviours that choose, repeat and group others.

public sealed class NoBehaviour : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) => default;
}

public sealed class IfBehaviour(IAbilityTrigger abilityTrigger, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) =>
        abilityTrigger.ShouldTrigger(entities, EventTriggerType.Custom) ? ifBehaviour.Execute(entities, processor)
        : elseBehaviour?.Execute(entities, processor) ?? default;
}
