namespace KalnBattle;

/// <summary>
/// Base of all behaviours, the steps of abilities. <c>+</c> runs two behaviours one after the other; <c>&amp;</c> also passes the result of the first to the second. The rest is skipped when a behaviour asks to stop.
/// </summary>
public abstract class AbilityBehaviour : IAbilityBehaviour
{
    /// <summary>The result of the behaviour before, if this one is chained to it with <c>&amp;</c>.</summary>
    protected OperationResult PreviousResult;

    public void SetResult(OperationResult previousResult) => PreviousResult = previousResult;

    public abstract OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor);

    public static AbilityBehaviour operator +(IAbilityBehaviour left, AbilityBehaviour right) => new CombinedBehaviour(left, right);
    public static AbilityBehaviour operator &(IAbilityBehaviour left, AbilityBehaviour right) => new ChainedBehaviour(left, right);
}

public sealed class CombinedBehaviour(IAbilityBehaviour leftBehaviour, IAbilityBehaviour rightBehaviour) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        result.Combine(leftBehaviour.Execute(entities, processor));
        if (!result.Stop) result.Combine(rightBehaviour.Execute(entities, processor));
        return result;
    }
}

public sealed class ChainedBehaviour(IAbilityBehaviour initial, IAbilityBehaviour next) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        result.Combine(initial.Execute(entities, processor));
        if (result.Stop) return result;
        next.SetResult(result);
        result.Combine(next.Execute(entities, processor));
        return result;
    }
}
