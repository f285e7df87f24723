namespace KalnMeta;

/// <summary>Tells what has to be crafted, in order, to get all parts of an upgrade.</summary>
/// <param name="Steps">Upgrades to craft, each as often as it is needed.</param>
/// <param name="Gold">The cost of all steps.</param>
/// <param name="Missing">Parts that can't be crafted, with the amounts that the player lacks. The plan can be carried out when this is empty.</param>
public sealed record CraftingPlan(List<string> Steps, int Gold, Dictionary<string, int> Missing)
{
    public bool CanBeMade => Missing.Count == 0;

    /// <returns>Null when no upgrade of the hero could be completed by crafting now.</returns>
    public static CraftingPlan? ForHero(UserProgression player, string unitId)
    {
        foreach (var upgrade in player.UnitProgression.GetUpgradesForUnit(unitId))
        {
            if (upgrade.Applied || player.UnitProgression.CanUpgradeBeApplied(unitId, upgrade.Index) != OperationRequirements.MissingDependencies) continue;
            var plan = For(player.UpgradeProgression, upgrade.UpgradeId!, includeItself: false);
            if (plan.CanBeMade && player.resourceProgression.HasResourceAmount(ResourceType.gold, plan.Gold)) return plan;
        }
        return null;
    }

    public void CarryOut(IUpgradeProgression upgrades) => Steps.ForEach(upgrades.CraftUpgrade);

    /// <param name="includeItself">Whether to craft the upgrade itself. That is not needed where it is put in at once, because that makes it from its parts.</param>
    public static CraftingPlan For(IUpgradeProgression upgrades, string upgradeId, bool includeItself)
    {
        List<string> steps = [];
        Dictionary<string, int> used = [], missing = [];
        // Guards against a recipe that contains itself.
        HashSet<string> making = [];
        Make(upgradeId, includeItself);
        return new(steps, steps.Sum(upgrades.GetGoldNeeded), missing);

        void Make(string id, bool isStep)
        {
            making.Add(id);
            foreach (var part in upgrades.GetCraftableIngredients(id) ?? [])
            {
                var there = Math.Min(part.Amount, upgrades.GetAmount(part.Id) - used.GetValueOrDefault(part.Id));
                used[part.Id] = used.GetValueOrDefault(part.Id) + there;
                for (var i = there; i < part.Amount; i++)
                {
                    if (upgrades.IsCraftable(part.Id) && !making.Contains(part.Id)) Make(part.Id, true);
                    else missing[part.Id] = missing.GetValueOrDefault(part.Id) + 1;
                }
            }
            making.Remove(id);
            if (isStep) steps.Add(id);
        }
    }
}
