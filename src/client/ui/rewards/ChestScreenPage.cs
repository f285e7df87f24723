using KalnMeta;

namespace KalnClient;

public sealed class ChestScreenPage : MenuPage
{
    public const string Falls = "Falls", Opened = "Opened", Last = "Last", All = "All", Many = "Many", Contents = "Contents", Choice = "Choice";

    private static readonly Reward[] _inChest =
        [Reward.ForResource(ResourceType.gold, 2500), Reward.ForResource(ResourceType.gems, 30), Reward.ForResource(ResourceCategory.Shards, "sarmaAlmoric", 12), Reward.ForUpgrade("upgDmgL015", 1),
            Reward.ForXpBook("xpBookEpic", 2)];

    /// <summary>All of them differ: what is the same would be summed up.</summary>
    private static readonly Reward[] _inLargeChest =
    [
        .. _inChest,
        .. from category in Enum.GetValues<ResourceCategory>() where category.IsAbilityToken() || category.IsHeroAscensionOrb()
           from alliance in new[] { "Dominion", "Tharix", "Chaos" } select Reward.ForResource(category, alliance, 2),
    ];

    private int _kind, _style, _rewards = 5;

    public override string Name => "chestscreen";

    private static List<string> Kinds => [.. Content.Config.loot.chests.Values.SelectMany(it => it).Select(it => it.type).OfType<string>().Where(it => it != "").Distinct()];

    protected override DebugElement[] Controls =>
    [
        new DebugChoice("Chest", Kinds, () => _kind, to => _kind = to), new DebugChoice("Way in which it opens", Enum.GetNames<KalnChestScreen.Style>(), () => _style, to => _style = to),
        new DebugNumber("Things in it", 0, _inLargeChest.Length, () => _rewards, to => _rewards = to),
        new DebugButton("Open it", () => Open(MadeUp.Menus, (KalnChestScreen.Style)_style, _rewards, 0, Kinds[_kind])),
    ];

    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        (Falls, menus => Open(menus, KalnChestScreen.Style.FlyInChestAndWaitForOpening, _inChest.Length, 0)),
        (Opened, menus => Open(menus, KalnChestScreen.Style.FlyInChestAndWaitForOpening, _inChest.Length, 4)),
        (Last, menus => Open(menus, KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically, 10, 9)),
        (All, menus => Open(menus, KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically, _inChest.Length, 5)),
        (Many, menus => Open(menus, KalnChestScreen.Style.NoChestShowRewardsOnly, 25, 3)),
        (Contents, menus =>
        {
            menus.viewCommandExecutor.ToHome(true);
            menus.viewCommandExecutor.ShowGenericChestContentPopup(new ChestId("chestStar"));
        }),
        (Choice, menus =>
        {
            menus.viewCommandExecutor.ToHome(true);
            menus.draftRewardsScreen.Get()!.Show([.. _inChest.Skip(2)], _ => { });
        }),
    ];

    /// <param name="seen">So many have been tapped away.</param>
    private static void Open(MenuSystems menus, KalnChestScreen.Style style, int count, int seen, string kind = "star")
    {
        menus.viewCommandExecutor.ToHome(true);
        List<LootReward> rewards = [.. Enumerable.Range(0, count).Select(i => new LootReward { Reward = _inLargeChest[i] })];
        menus.viewCommandExecutor.ShowChestUnlock(kind, "Chests/chestStar", 0, rewards, style);
        var screen = menus.chestScreen.Get()!;
        // The first of two taps ends the movement.
        for (var i = 0; i < seen * 2 - (style == KalnChestScreen.Style.FlyInChestAndWaitForOpening ? 1 : 0); i++) screen.HandleOnBlockerTapped();
    }
}
