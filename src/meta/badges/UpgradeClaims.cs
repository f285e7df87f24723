using KalnCore;

namespace KalnMeta;

/// <summary>Who comes first where upgrades do not suffice for all: whoever lacks fewer for the next rank. A piece that is a small gain for most is a rank for somebody.</summary>
public sealed class UpgradeClaims
{
    private readonly IUpgradeProgression _upgrades;
    private readonly Dictionary<string, int> _missing = [];
    private readonly Dictionary<string, List<(int Missing, int Amount)>> _claims = [];
    private readonly Dictionary<string, int> _taken = [];

    /// <summary>As things are now.</summary>
    public UpgradeClaims(IPlayerFeatures player)
    {
        _upgrades = player.UpgradeProgression;
        List<string> units = player.UnitProgression.GetUnlockedUnitIds();
        foreach (string unitId in units)
        {
            List<UnitUpgrade> open = player.UnitProgression.GetUpgradesForUnit(unitId).FindAll(it => !it.Applied && it.UpgradeId != null);
            _missing[unitId] = open.Count;
            foreach (UnitUpgrade upgrade in open)
            {
                // Whoever must learn more first leaves it to others.
                if (player.UnitProgression.CanUpgradeBeApplied(unitId, upgrade.Index) == OperationRequirements.MissingExtraRequirements) continue;
                foreach (UpgradeIngredient part in PartsOf(upgrade.UpgradeId!))
                {
                    if (!_claims.TryGetValue(part.Id, out var claims)) _claims[part.Id] = claims = [];
                    claims.Add((open.Count, part.Amount));
                }
            }
        }
        units.ReturnToPool();
    }

    /// <summary>How many upgrades a hero lacks for the next rank.</summary>
    public int GetMissing(string unitId) => _missing.GetValueOrDefault(unitId);

    /// <summary>Heroes who are nearer to their next rank need all that there is of it, as it is or to make another.</summary>
    public bool IsKeptForOthers(string unitId, string upgradeId)
    {
        int missing = GetMissing(unitId);
        foreach (UpgradeIngredient part in PartsOf(upgradeId))
        {
            int claimed = _claims.GetValueOrDefault(part.Id)?.Where(it => it.Missing < missing).Sum(it => it.Amount) ?? 0;
            if (claimed > 0 && _upgrades.GetAmount(part.Id) - claimed < part.Amount) return true;
        }
        return false;
    }

    /// <summary>What one hero takes is gone for all who ask later.</summary>
    /// <returns>Whether there was enough.</returns>
    public bool TryTake(string upgradeId)
    {
        List<UpgradeIngredient> parts = PartsOf(upgradeId);
        if (parts.Exists(part => GetLeft(part.Id) < part.Amount)) return false;
        foreach (UpgradeIngredient part in parts) _taken[part.Id] = _taken.GetValueOrDefault(part.Id) + part.Amount;
        return true;
    }

    private int GetLeft(string upgradeId) => _upgrades.GetAmount(upgradeId) - _taken.GetValueOrDefault(upgradeId);

    /// <summary>What is not there is made.</summary>
    private List<UpgradeIngredient> PartsOf(string upgradeId) => GetLeft(upgradeId) == 0 && _upgrades.GetCraftableIngredients(upgradeId) is { Count: > 0 } parts ? parts : [new(upgradeId, 1)];
}
