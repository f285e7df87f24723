namespace KalnBattle;

/// <summary>
/// The base of all behaviours. <c>+</c> runs one after the other; <c>&amp;</c> also tells the second what the first did.
/// Either ends where a behaviour asks to stop.
/// </summary>
public abstract class AbilityBehaviour : IAbilityBehaviour
{
    /// <summary>What the step before did, if it is chained to this one.</summary>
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
