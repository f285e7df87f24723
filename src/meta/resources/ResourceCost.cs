namespace KalnMeta;

/// <summary>What is needed of a resource, and what the player had of it when the cost was made.</summary>
public readonly record struct ResourceCost(ResourceAmount ResourceAmount, int OwnedAmount)
{
    public bool HasAmount => OwnedAmount >= ResourceAmount.Amount;
}
