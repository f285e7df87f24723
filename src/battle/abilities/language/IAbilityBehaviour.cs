namespace KalnBattle;

/// <summary>A step of an ability, which changes the battle.</summary>
public interface IAbilityBehaviour
{
    /// <summary>Passes the result of the previous behaviour to this one.</summary>
    void SetResult(OperationResult previousResult);

    /// <returns>The result. If <see cref="OperationResult.Stop"/> is set, the behaviours that follow are skipped.</returns>
    OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor);
}
