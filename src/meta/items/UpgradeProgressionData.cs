namespace KalnMeta;

/// <summary>The upgrades that the player has. An upgrade with an amount of 0 has no entry.</summary>
public interface IUpgradeProgressionData
{
    void AddUpgrade(string upgradeId, int amount);

    /// <summary>Removes an amount; what is left is never negative.</summary>
    void RemoveUpgrade(string upgradeId, int amount);
    bool HasUpgrade(string upgradeId);

    /// <exception cref="KeyNotFoundException">The player holds none.</exception>
    int GetUpgradeAmount(string upgradeId);

    /// <summary>The amounts themselves, not a copy.</summary>
    Dictionary<string, int> GetUpgrades();
    void Reset();
}

public class UpgradeProgressionData : IUpgradeProgressionData, ISavedRecord
{
    public Dictionary<string, int> upgrades = [];

    public void AddUpgrade(string upgradeId, int amount) =>
        upgrades[upgradeId] = (int)Math.Clamp((long)upgrades.GetValueOrDefault(upgradeId) + amount, int.MinValue, int.MaxValue);

    public void RemoveUpgrade(string upgradeId, int amount)
    {
        if (!upgrades.TryGetValue(upgradeId, out int held)) return;
        if ((long)held - amount < 1) upgrades.Remove(upgradeId);
        else upgrades[upgradeId] = held - amount;
    }

    public bool HasUpgrade(string upgradeId) => upgrades.GetValueOrDefault(upgradeId) > 0;

    public int GetUpgradeAmount(string upgradeId) => upgrades[upgradeId];

    public Dictionary<string, int> GetUpgrades() => upgrades;
    public void Reset() => upgrades.Clear();
}
