/*
 * Puts the chest screen, the choice of rewards and the popup with a chest's contents into chosen
 * states, with made-up rewards. The controls keep their values in the fields below, and their
 * buttons pass these to Open or Choose; the named states call the same two helpers with fixed
 * values, except for the contents popup, which is opened directly. Both helpers go home first, so
 * that a state does not depend on what was shown before. Open then builds the list of rewards,
 * shows the chest and taps its way to the wanted reward.
 */
using KalnMeta;

namespace KalnClient;

public sealed class ChestScreenPage : MenuPage
{
    public const string Falls = "Falls", Opened = "Opened", Last = "Last", All = "All", Many = "Many", Contents = "Contents", Choice = "Choice";

    /// <summary>
    /// Open takes its rewards from the large chest, which starts with these five. A count of
    /// _inChest.Length therefore gives exactly these, in this order.
    /// </summary>
    private static readonly Reward[] _inChest =
        [Reward.ForResource(ResourceType.gold, 2500), Reward.ForResource(ResourceType.gems, 30), Reward.ForResource(ResourceCategory.Shards, "sarmaAlmoric", 12), Reward.ForUpgrade("upgDmgL015", 1),
            Reward.ForXpBook("xpBookEpic", 2)];

    /// <summary>The rewards all differ, as equal ones would be added up.</summary>
    private static readonly Reward[] _inLargeChest =
    [
        .. _inChest,
        .. from category in Enum.GetValues<ResourceCategory>() where category.IsAbilityToken() || category.IsHeroAscensionOrb()
           from alliance in new[] { "Dominion", "Tharix", "Chaos" } select Reward.ForResource(category, alliance, 2),
    ];

    /// <summary>
    /// The same key serves for the reward and for the pending unlock in Open, so both mean the same
    /// hero.
    /// </summary>
    private const string Hero = "mirelVindrel";
    private const int MostTiers = 11;

    /// <summary>
    /// Kind and style are positions in the lists of the controls. The style is also cast to its
    /// enum, which fits only while the enum's values run from 0 without gaps. The tier is counted
    /// from 1.
    /// </summary>
    private int _kind, _style, _rewards = 5, _tier = 1;
    private bool _hasHero, _hasItem, _hasUpgrades, _isByChance, _isAtOnce;

    public override string Name => "chestscreen";

    /// <summary>
    /// Built anew at each read, in the order of the config, without empty types and duplicates. The
    /// chosen position is looked up in it when the chest is opened.
    /// </summary>
    internal static List<string> Kinds => [.. Content.Config.loot.chests.Values.SelectMany(it => it).Select(it => it.type).OfType<string>().Where(it => it != "").Distinct()];

    /// <summary>
    /// The buttons read the fields when tapped, so a changed control has no effect on a chest that
    /// is already open. The number of things stops at the length of the large chest, as there is
    /// nothing more to take.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugChoice("Chest", Kinds, () => _kind, to => _kind = to), new DebugChoice("Way in which it opens", Enum.GetNames<KalnChestScreen.Style>(), () => _style, to => _style = to),
        new DebugNumber("Its tier", 1, MostTiers, () => _tier, to => _tier = to), new DebugNumber("Things in it", 0, _inLargeChest.Length, () => _rewards, to => _rewards = to),
        new DebugToggle("A hero as well", () => _hasHero, to => _hasHero = to), new DebugToggle("An item as well", () => _hasItem, to => _hasItem = to),
        new DebugToggle("An upgrade of each rarity as well", () => _hasUpgrades, to => _hasUpgrades = to),
        new DebugToggle("Things by chance", () => _isByChance, to => _isByChance = to),
        new DebugButton("Open it", () => Open(MadeUp.Menus, (KalnChestScreen.Style)_style, _rewards, 0, Kinds[_kind], _hasHero, _hasItem, _isByChance, _tier, _hasUpgrades)),
        new DebugToggle("What can be chosen is there at once", () => _isAtOnce, to => _isAtOnce = to),
        new DebugButton("Choose one of them", () => Choose(MadeUp.Menus, _inLargeChest.Take(_rewards), !_isAtOnce)),
    ];

    /// <summary>
    /// The last two numbers are how many rewards are taken and how many are already tapped away. A
    /// hero or an item comes on top: "Hero" takes 2 and shows 3 rewards.
    /// </summary>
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
        ("Hero", menus => Open(menus, KalnChestScreen.Style.NoChestShowRewardsOnlyAndUseHeroUnlockScreen, 2, 0, hasHero: true)),
        ("Item", menus => Open(menus, KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically, 2, 0, hasItem: true)),
        (Choice, menus => Choose(menus, _inChest.Skip(2))),
        ("ChoiceOfOne", menus => Choose(menus, _inChest.Take(1))),
        ("ChoiceOfMany", menus => Choose(menus, _inLargeChest.Take(12))),
    ];

    /// <summary>Closes the chest that was opened before.</summary>
    private static void GoHome(MenuSystems menus)
    {
        menus.chestScreen.Try(static it => it.ImmediatelyHide());
        menus.viewCommandExecutor.ToHome(true);
    }

    /// <summary>
    /// The callback is empty, so a choice closes the screen and gives the player nothing. Without
    /// timelines a reward can be chosen without waiting for the last one to appear.
    /// </summary>
    private static void Choose(MenuSystems menus, IEnumerable<Reward> rewards, bool useTimelines = true)
    {
        GoHome(menus);
        menus.draftRewardsScreen.Get()!.Show([.. rewards], _ => { }, useTimelines);
    }

    /// <param name="seen">The number of rewards that were already tapped away.</param>
    private static void Open(MenuSystems menus, KalnChestScreen.Style style, int count, int seen, string kind = "star", bool hasHero = false, bool hasItem = false, bool isByChance = false, int tier = 1, bool hasUpgrades = false)
    {
        GoHome(menus);
        // By chance, the whole large chest is shuffled before the first ones are taken; otherwise
        // the order is fixed and a state looks the same each time. A count beyond the length gives
        // all there are.
        List<LootReward> rewards = [.. (isByChance ? _inLargeChest.OrderBy(_ => Engine.Rng.Value()) : _inLargeChest.AsEnumerable()).Take(count).Select(it => new LootReward { Reward = it })];
        // One upgrade for each rarity, the first in the config. As the item and then the hero are
        // also inserted at the front, the final order is hero, item, upgrades, others.
        if (hasUpgrades) rewards.InsertRange(0, Content.Config.upgrades.GroupBy(it => it.Value.rarity).Select(it => new LootReward { Reward = Reward.ForUpgrade(it.First().Key, 1) }));
        if (hasItem) rewards.Insert(0, new() { Reward = Reward.ForItem(new("itemCritU"), 1) });
        if (hasHero)
        {
            rewards.Insert(0, new() { Reward = Reward.ForHero(Hero) });
            menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, Hero, 1);
        }
        // The tier is counted from 1 in the controls but from 0 here, so 1 is passed as 0.
        menus.viewCommandExecutor.ShowChestUnlock(kind, "Chests/chestStar", tier - 1, rewards, style);
        // Fetched once the chest is shown, as the taps below need a running sequence. A chest that
        // waits for its opening gets one tap fewer: 4 seen rewards make 7 taps there, while 9 make
        // 18 in the other styles. With none seen, nothing is tapped.
        var screen = menus.chestScreen.Get()!;
        // Each reward takes two taps: the first one ends its animation.
        for (var i = 0; i < seen * 2 - (style == KalnChestScreen.Style.FlyInChestAndWaitForOpening ? 1 : 0); i++) screen.HandleOnBlockerTapped();
    }
}
