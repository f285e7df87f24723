using KalnCore;

namespace KalnMeta;

/// <summary>Decides which heroes get an upgrade first when there are too few for all: those who lack the fewest for their next rank.</summary>
public sealed class UpgradeClaims
{
    private readonly IUpgradeProgression _upgrades;
    private readonly Dictionary<string, int> _missing = [];
    private readonly Dictionary<string, List<(int Missing, int Amount)>> _claims = [];
    private readonly Dictionary<string, int> _taken = [];

    /// <summary>Counts what each hero lacks now.</summary>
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
                // A hero who first needs a higher level does not compete for the upgrade.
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

    /// <summary>Whether heroes who are nearer to their next rank need all there is of an upgrade, or of what it is made from.</summary>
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

    /// <summary>Takes an upgrade for a hero, so that fewer are left for the next ones who ask.</summary>
    /// <returns>Whether there was enough.</returns>
    public bool TryTake(string upgradeId)
    {
        List<UpgradeIngredient> parts = PartsOf(upgradeId);
        if (parts.Exists(part => GetLeft(part.Id) < part.Amount)) return false;
        foreach (UpgradeIngredient part in parts) _taken[part.Id] = _taken.GetValueOrDefault(part.Id) + part.Amount;
        return true;
    }

    private int GetLeft(string upgradeId) => _upgrades.GetAmount(upgradeId) - _taken.GetValueOrDefault(upgradeId);

    /// <summary>An upgrade that the player does not have counts as the parts from which it can be made.</summary>
    private List<UpgradeIngredient> PartsOf(string upgradeId) => GetLeft(upgradeId) == 0 && _upgrades.GetCraftableIngredients(upgradeId) is { Count: > 0 } parts ? parts : [new(upgradeId, 1)];
}
