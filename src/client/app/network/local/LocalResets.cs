/*
 * Works out what a hero has cost and returns it through the inbox in two events. The preview
 * calculates an item from the hero's saved progress and stores it; the reset adds that stored item
 * to the inbox and marks it as promised. The reset doesn't calculate anything anew, because the
 * hero may have lost its progress by then. At the start, a promised item is withdrawn if the saved
 * hero isn't at its beginning.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Resets heroes and returns the resources that they have used. The client has already reset the hero when it sends the event, so the player gets what the preview has shown.</summary>
public sealed class LocalResets : ILocalFeature
{
    private const string Key = "reset", Reset = "RESET_UNIT", Preview = "RESET_UNIT_PREVIEW";

    /// <summary>The returned resources, which are in the inbox as soon as they are promised.</summary>
    private sealed record Shown(DelayedRewardsInboxItem item, bool isPromised = false);

    public IReadOnlyList<string> Events => [Reset, Preview];

    /// <summary>If the game has ended before it saved the reset, the hero still has everything, and nothing is returned.</summary>
    public void Start(LocalContext context)
    {
        // A missing preview, one that isn't promised yet and a completed reset need no correction.
        if (context.Get<Shown>(Key) is not { isPromised: true } shown || IsAtBeginning(context, shown)) return;
        // The stored item's ID finds its counterpart in the inbox. The key is cleared too, so
        // another reset needs a new preview.
        LocalInbox.Forget(context, item => item.id == shown.item.id);
        context.Set(Key, null);
    }

    public object? Answer(string type, JObject data, LocalContext context)
    {
        var unitId = (string?)data["unitId"];
        if (type == Preview)
        {
            var item = Prepare(context, unitId ?? "");
            // A new preview replaces the stored one, so only the hero previewed last can be reset.
            context.Set(Key, new Shown(item));
            return new UnitResetPreviewResponseDto { rewards = item.rewards, context = item.context };
        }
        // A preview that is already promised is refused here, so it can't be used for a second
        // reset.
        if (context.Get<Shown>(Key) is not { isPromised: false } shown || ContextOf(shown).unitId != unitId) throw new LocalRefusal("not_previewed");
        // In this case the save must already show the reset hero, or the player could keep the
        // progress and get its cost as well.
        if (context.IsFromEarlierStart && !IsAtBeginning(context, shown)) throw new LocalRefusal("not_reset");
        LocalInbox.Add(context, shown.item, tell: false);
        context.Set(Key, shown with { isPromised = true });
        return new DelayedUnitResetResponseDto { inboxItem = shown.item };
    }

    /// <summary>
    /// The cast relies on Prepare, which gives each item this type of context.
    /// </summary>
    private static DelayedRewardsInboxItemUnitResetContext ContextOf(Shown shown) => (DelayedRewardsInboxItemUnitResetContext)shown.item.context!;

    /// <summary>
    /// A hero missing from the save counts as not reset. The index is compared with the one stored
    /// by the preview, not with 0.
    /// </summary>
    private static bool IsAtBeginning(LocalContext context, Shown shown) =>
        context.Save.units.units.GetValueOrDefault(ContextOf(shown).unitId!) is { xp: 0, rank: 0, upgrades.Count: 0 } unit && unit.progressionIndex == ContextOf(shown).baseProgressionIndex;

    /// <summary>Raises a copy of the hero from its beginning, and records the resources for that.</summary>
    private static DelayedRewardsInboxItem Prepare(LocalContext context, string unitId)
    {
        if (context.Player is not { } player || !context.Save.units.units.TryGetValue(unitId, out var grown)) throw new LocalRefusal("no_such_unit");
        // The copy lives in a progression of its own, so raising it leaves the player's hero
        // untouched.
        UnitProgressionData owned = new();
        var unit = owned.AddUnit(unitId);
        unit.Initialize(unitId, 0, grown.progressionIndexDirectionAscension, 0, new(1), 0, Level.CreateLocked(), Level.CreateLocked(), null, null);
        var units = ContentBattles.CreateUnitProgression(context.Content, owned, player);
        units.ResetUnitInternally(unitId);
        // This has to be read after the reset and before the loop that raises the index.
        var beginning = unit.progressionIndex;
        List<Reward> used = [];

        // The cost is read before each step up, while the copy is still on the lower one. From
        // index 3 to 5, the costs at 3 and 4 are recorded.
        for (; unit.progressionIndex < grown.progressionIndex; unit.Evolve()) Use(units.GetUnitProgressionChangeCostsOrNull(unitId));
        for (; unit.primaryAbility < grown.primaryAbility; unit.UpgradePrimaryAbility()) UseForAbility(unit.primaryAbility, isPrimary: true);
        for (; unit.secondaryAbility < grown.secondaryAbility; unit.UpgradeSecondaryAbility()) UseForAbility(unit.secondaryAbility, isPrimary: false);
        // For a hero of rank 2, all upgrades of ranks 0 and 1 count, but those of rank 2 only
        // where the slot is filled.
        foreach (var (rank, upgrades) in (context.Config.units.lineup[unitId].upgrades ?? []).Take(grown.rank + 1).Index())
            foreach (var upgrade in upgrades.Where((_, slot) => rank < grown.rank || grown.HasUpgrade(slot))) UseUpgrade(upgrade, player.UpgradeProgression.GetGoldNeeded(upgrade));
        // Experience from battles is included, so the last book needn't be used up completely.
        var xp = grown.xp;
        // The largest books come first, and only the smallest one is rounded up.
        var books = context.Config.consumables.xpBooks.OrderByDescending(book => book.xpIncrease).ToList();
        foreach (var book in books)
        {
            // If books give 100 and 20, then 250 experience makes two large books, and the
            // remaining 50 makes (50 + 19) / 20 = 3 small ones.
            var amount = book == books[^1] ? (xp + book.xpIncrease - 1) / book.xpIncrease : xp / book.xpIncrease;
            xp -= amount * book.xpIncrease;
            if (amount <= 0) continue;
            used.Add(Reward.ForXpBook(book.id, amount));
            UseGold(amount * book.gold);
        }

        // Rewards with the same type, category and ID are merged into one: gold entries of 100, 50
        // and 25 become 175. Entries with amount 0 are left out.
        return new()
        {
            id = new(Guid.NewGuid().ToString()), type = nameof(InboxItemType.delayedRewards), source = DelayedRewardsSource.ResetUnit,
            rewards = [.. used.Where(it => it.Amount > 0).GroupBy(it => (it.Type, it.ResourceCategory, it.Id)).Select(same => same.First().WithAmount(same.Sum(it => it.Amount)).ToRewardDto())],
            context = new DelayedRewardsInboxItemUnitResetContext
            {
                type = nameof(DelayedRewardsInboxItemContextType.resetUnit), unitId = unitId, eventUnit = grown.progressionIndexDirectionAscension != null,
                rarity = units.GetRarityForProgressionIndex(beginning, unitId), baseProgressionIndex = beginning,
                unequippedItems = [.. grown.items.Values.Select(it => context.Save.items.items.GetValueOrDefault(it)).OfType<ItemProgressData>()
                    .Select(it => new ItemInventoryStateDto { itemId = it.itemConfigId, level = it.level.GetValue(), amount = 1 })],
            },
        };

        // Costs that are null add nothing.
        void Use(IEnumerable<ResourceAmount>? costs) => used.AddRange((costs ?? []).Select(cost => Reward.ForResource(cost.Category, cost.Id, cost.Amount)));
        void UseGold(int amount) => used.Add(Reward.ForResource(ResourceType.gold, amount));

        void UseUpgrade(string upgrade, int gold)
        {
            used.Add(Reward.ForUpgrade(upgrade, 1));
            UseGold(gold);
        }

        // Called before the ability is raised, so the costs are those for leaving the given level.
        void UseForAbility(Level level, bool isPrimary)
        {
            // The first level is free.
            if (level.IsLocked) return;
            var (resources, upgrades) = units.AbilityUpgradeCosts(unitId, isPrimary);
            Use(resources);
            // The zero gold entry made here disappears when the rewards are merged.
            foreach (var upgrade in upgrades) UseUpgrade(upgrade, gold: 0);
        }
    }
}
