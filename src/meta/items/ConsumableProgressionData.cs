/*
 * Holds the saved amounts of consumables, first by type and then by id. Entries come into being
 * when something is first added, and reading or using up an unknown one creates nothing. Saving is
 * left to the caller.
 */
namespace KalnMeta;

/// <summary>The consumables of the player, such as experience books.</summary>
public interface IConsumableProgressionData
{
    void Add(ConsumableType type, string consumableId, int amount);

    /// <summary>Uses up an amount; what is left is never negative.</summary>
    void Consume(ConsumableType type, string consumableId, int amount);
    int GetAmount(ConsumableType type, string consumableId);

    /// <summary>The amounts themselves, not a copy; null when there are none.</summary>
    Dictionary<string, int> GetAllAmount(ConsumableType type);
    void Reset();
}

public class ConsumableProgressionData : IConsumableProgressionData, ISavedRecord
{
    public Dictionary<ConsumableType, Dictionary<string, int>> consumableAmount = [];

    public void Add(ConsumableType type, string consumableId, int amount)
    {
        if (!consumableAmount.TryGetValue(type, out var amounts)) consumableAmount[type] = amounts = [];
        // The sum is made as a long, because an int would wrap around: 2147483647 plus 1 stays
        // 2147483647.
        amounts[consumableId] = (int)Math.Clamp((long)amounts.GetValueOrDefault(consumableId) + amount, int.MinValue, int.MaxValue);
    }

    public void Consume(ConsumableType type, string consumableId, int amount)
    {
        if (consumableAmount.GetValueOrDefault(type) is { } amounts && amounts.TryGetValue(consumableId, out int held))
        {
            // Holding 3 and using 5 leaves 0. The entry stays in the dictionary with that 0.
            amounts[consumableId] = (int)Math.Clamp((long)held - amount, 0, int.MaxValue);
        }
    }

    public int GetAmount(ConsumableType type, string consumableId) => consumableAmount.GetValueOrDefault(type)?.GetValueOrDefault(consumableId) ?? 0;

    /// <summary>
    /// For a type without an entry this is a new dictionary that is not stored.
    /// </summary>
    public Dictionary<string, int> GetAllAmount(ConsumableType type) => consumableAmount.GetValueOrDefault(type) ?? [];
    public void Reset() => consumableAmount.Clear();
}
