namespace KalnBattle;

/// <summary>A step that changes the battle.</summary>
public interface IAbilityBehaviour
{
    /// <summary>Hands over what the step before did.</summary>
    void SetResult(OperationResult previousResult);

    /// <returns>What it did. A set <see cref="OperationResult.Stop"/> keeps what follows from running.</returns>
    OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor);
}
