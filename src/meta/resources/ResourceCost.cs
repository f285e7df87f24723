namespace KalnMeta;

/// <summary>The needed amount of a resource, with the amount that the player had when the cost was computed.</summary>
public readonly record struct ResourceCost(ResourceAmount ResourceAmount, int OwnedAmount)
{
    public bool HasAmount => OwnedAmount >= ResourceAmount.Amount;
}
