/*
 * Builds a menu page whose named states show reward and resource tiles in many variants. The
 * states either pass a list of rewards to Fill or FillBare, or run a list of Show calls on tiles
 * that they take from the pool themselves. In each case the tiles are tracked under a new layer
 * and placed in its grid. Kinds supplies the rewards for several states and for DrawThings, which
 * picks from it in random order; that query is deferred, so enumerating its result again draws
 * again.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tiles for all kinds of rewards and all reasons for them.</summary>
public sealed class RewardsPage : MenuPage
{
    /// <summary>
    /// Bare tiles are Width by Width, and Height counts just for wrapped ones. There the wrapper
    /// takes 44 of the 240 for the name, which leaves a slot of 186 by 196 for the reward.
    /// </summary>
    private const float Width = 186, Height = 240;

    public override string Name => "rewards";

    /// <summary>A reward of each kind that players see.</summary>
    public static IReadOnlyList<Reward> Kinds { get; } =
    [
        Reward.ForResource(ResourceType.gold, 1250), Reward.ForResource(ResourceType.gems, 25), Reward.ForResource(ResourceType.dust, 40), Reward.ForResource(ResourceType.raidTicket, 3),
        Reward.ForResource(ResourceType.summoningToken, 1), Reward.ForStamina("stamina", 60), Reward.ForHero("sarmaAlmoric"), Reward.ForResource(ResourceCategory.Shards, "sarmaAlmoric", 12),
        Reward.ForResource(ResourceCategory.abilityTokenRare, "Dominion", 5), Reward.ForResource(ResourceCategory.heroAscensionOrbEpic, "Dominion", 2),
        Reward.ForResource(ResourceCategory.ItemAscensionResource, "Epic", 4), Reward.ForUpgrade("upgDmgR009", 2), Reward.ForUpgrade("upgHpC001", 1), Reward.ForUpgrade("upgArmE013", 1),
        Reward.ForItem(new("itemCritU"), 1), Reward.ForXpBook("xpBookLegendary", 3), Reward.ForDropTable("upg3", 1), Reward.ForDropTable("xpBook", 1), Reward.ForDropTable("token", 3), Reward.ForXp(Reward.BattlePassXpId, 500), Reward.ForXp(Reward.QuestXpId, 20),
        Reward.ForRewardBattlePassPremium("battlePassPremium"), Reward.ForPlayerAvatar("sarma_almoric_02"), Reward.ForPlayerAvatarFrame("frameDefault"),
        Reward.ForTieredRewardPoints("hunt", 30), Reward.ForSurvivalBosst("stats", 1), Reward.ForResource(ResourceType.guildCredits, 15), Reward.ForPlayerProfileTheme("campaign1"),
    ];

    /// <summary>Random rewards that are simply added to the player's things.</summary>
    public static IEnumerable<Reward> DrawThings(int count) =>
        Kinds.Where(it => it.Type is RewardType.Resource or RewardType.Upgrade or RewardType.Item or RewardType.XpBook).OrderBy(_ => Rng.Value()).Take(count);

    /// <summary>
    /// Each entry pairs a name with the action that builds the state, so no tile is made until the
    /// action runs. An initializer can't use instance members, which is why the actions receive the
    /// menu systems as an argument and the fill methods are static. "Sources" repeats the first
    /// eight kinds with i % 8: source 7 shows kind 7 greyed out, source 8 shows kind 0 with a
    /// checkmark, and source 9 shows kind 1 plain. Reordering Kinds changes these tiles.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        ("Kinds", menus => Fill(menus, Kinds.Select(it => (it, LootSource.Chest, default(RewardWidget.Options))))),
        // These tiles have no wrapper, as its name would cover the conditions.
        ("Sources", menus => FillBare(menus, Enum.GetValues<LootSource>().Select((source, i) => (Kinds[i % 8], source, new RewardWidget.Options { ShowCheckmark = i % 9 == 8, ShowGreyedOut = i % 9 == 7 })))),
        ("Resources", menus =>
        {
            var layer = Layer("Resources");
            var grid = Grid(layer, Width).Stretch(24, 60, 24, 60);
            // Shared by the two shard tiles below, so both show 12 beside a second amount of 20
            // with a progress bar.
            ResourceWidget.Options known = new() { SecondAmount = 20, ShowProgressBar = true };
            // A list of calls instead of a list of data, because the tiles use different Show
            // methods and one needs a second call.
            Action<ResourceWidget>[] kinds =
            [
                it => it.Show(ResourceType.gold, 1500), it => it.Show(ResourceType.gold, 1500, new() { IsAmountVariable = true }), it => it.Show(ResourceType.dust, 15, new() { SecondAmount = 20 }),
                it => it.Show(ResourceType.gems, 5, new() { ShowGrey = true }), it => it.Show(ResourceCategory.Shards, "sarmaAlmoric", 12, known), it => it.ShowLegendaryEventShard("sarmaAlmoric", 12, known),
                it => it.ShowXp(40), it => it.Show(new PossibleReward { Reward = Reward.ForResource(ResourceType.gold, 1_250_000) }),
                it =>
                {
                    it.Show(ResourceCategory.Shards, "sarmaAlmoric", 12, new() { ShowLockedUnitAnimatedShardsProgressBar = new(12, 20, 4, Animated: true) });
                    // Has to follow Show, which hands over the options for the animated bar.
                    it.OnFullyVisible();
                },
            ];
            // Each tile is already sized and in the grid when its call runs. The calls are made in
            // list order, so a new entry at the end becomes the last tile.
            foreach (var show in kinds) show(menus.WidgetPool.GetTrackedInstance(layer, GuiId.ChestScreen, menus.WidgetPool.GetTemplate<ResourceWidget>(Width, Width), grid.Transform).Size(Width, Width));
        }),
        ("Explained", menus =>
        {
            FillBare(menus, Kinds.Select(it => (it, LootSource.Star2, default(RewardWidget.Options))));
            // Needs the tiles from FillBare and at least nine of them. Index 8 in Kinds is the
            // rare ability token, so inserting a kind before it can change which reward is
            // explained.
            var tile = SceneObject.FindAll<RewardWidget>()[8];
            // Calls the tap handler directly, with the tile's own object as the argument, so the
            // state opens as if the tile had been tapped.
            tile.HandleOnTapped(tile.SceneObject);
        }),
        ("Chests and chances", menus =>
        {
            var layer = Layer("Rewards");
            var grid = Grid(layer, Width).Stretch(24, 60, 24, 60);
            // The entries cover the three things that a tile accepts: a chest, a plain reward, and
            // a possible reward with a range, a probability or a cost.
            Action<RewardWidget>[] kinds =
            [
                it => it.Show(new ChestId("chestStar"), default), it => it.Show(new ChestId("chestDaily"), new() { ShowGreyedOut = true }), it => it.Show(Reward.ForResource(ResourceType.gold, 100), default),
                it => it.Show(new PossibleReward { Reward = Reward.ForResource(ResourceType.gold, 125), Source = LootSource.Star2, MinAmount = 125, MaxAmount = 200 }, default),
                it => it.Show(
                    new PossibleReward { Reward = Reward.ForItem(new("itemCritU"), 3), Source = LootSource.Chance, HasProbability = true, Probability = 50 },
                    new() { ProbabilityVisibility = RewardWidget.Options.ProbabilityVisibilityOptions.AlwaysProbability }),
                it =>
                {
                    it.Show(new PossibleReward { Reward = Reward.ForResource(ResourceType.gems, 25), Cost = Reward.ForResource(ResourceType.scorePoints, 40) }, default);
                    // Show receives the cost of 40 score points first; the override then replaces
                    // the sprite of that cost, so the two calls can't be swapped.
                    it.OverrideCostResourceSprite(RewardWidget.SignOf(ResourceType.hreCurrency).Sprite);
                },
            ];
            foreach (var show in kinds) show(menus.WidgetPool.GetTrackedInstance(layer, GuiId.ChestScreen, menus.WidgetPool.GetTemplate<RewardWidget>(Width, Width), grid.Transform).Size(Width, Width));
        }),
    ];

    private static void FillBare(MenuSystems menus, IEnumerable<(Reward Reward, LootSource Source, RewardWidget.Options Options)> rewards)
    {
        var layer = Layer("Rewards");
        var grid = Grid(layer, Width).Stretch(24, 60, 24, 60);
        foreach (var (reward, source, options) in rewards)
            menus.WidgetPool.GetTrackedInstance(layer, GuiId.ChestScreen, menus.WidgetPool.GetTemplate<RewardWidget>(Width, Width), grid.Transform).Size(Width, Width)
                .Show(new PossibleReward { Reward = reward, Source = source }, options);
    }

    private static void Fill(MenuSystems menus, IEnumerable<(Reward Reward, LootSource Source, RewardWidget.Options Options)> rewards)
    {
        var layer = Layer("Rewards");
        var grid = Grid(layer, Width).Stretch(24, 60, 24, 60);
        // The options are passed by name because showUnlocked comes before them. That parameter
        // keeps its default of false, so these tiles have no tick and their names use the normal
        // text colour.
        foreach (var (reward, source, options) in rewards)
            menus.WidgetPool.GetTrackedInstance(layer, GuiId.ChestScreen, menus.WidgetPool.GetTemplate<RewardWidgetWrapper>(Width, Height), grid.Transform).Size(Width, Height)
                .Show(new PossibleReward { Reward = reward, Source = source }, options: options);
    }
}
