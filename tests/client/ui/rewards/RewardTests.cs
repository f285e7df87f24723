/*
 * Drives reward tiles, their tooltips, the chest and the screen of choices in a simulated scene,
 * and checks what a player would see there. A test usually begins a page, which brings the menus
 * and a player, then finds widgets with SceneObject.FindAll, shows a reward on one and reads back
 * its labels, images or tooltip. Stock is changed through the local methods of the player's
 * progressions, mostly before a tile is shown. Movement goes on when a test calls Wait or Step on
 * the shared world, so the number and length of these calls decide which state is being looked at.
 * Tests that compare wording call ContentTexts.Start before they begin a page.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class RewardTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so each has its own world. Its
    /// size of 540 by 960 is why the fixed tap at 270, 480 in the chest test hits the middle.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    /// <summary>
    /// xUnit calls this after each test case, also after one that failed.
    /// </summary>
    public void Dispose() => _world.Dispose();

    [Fact]
    public void EveryKindOfRewardHasANameAndAPicture()
    {
        // Start is given the parent of the game folder, not the folder itself.
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        // A new RewardType without an entry in RewardKinds.All fails here. The keys are sorted
        // because GetValues returns its values in order, while a dictionary promises none.
        Assert.Equal(Enum.GetValues<RewardType>(), RewardKinds.All.Keys.Order());
        var player = new RewardsPage().Begin("Kinds").Player;
        foreach (var reward in RewardsPage.Kinds)
        {
            var kind = RewardKinds.Of(reward);
            Assert.True(Terms.Has(kind.Title(reward, player).Term), $"{reward} has no name");
            // The two signs open a placeholder such as {[TARGET_AMOUNT]}, so finding them means
            // that a parameter of the title was never filled in.
            Assert.DoesNotContain("{[", kind.Title(reward, player).Text);
            Assert.NotNull(kind.Look(reward, player).Picture);
            StringReplaceParameters parameters = new();
            // The two overloads take their arguments in a different order. Both have to arrive at
            // the same term, whether or not somebody collects the parameters.
            Assert.Equal(KalnLocalization.Ui.RewardTitleTerm(reward, null, player), KalnLocalization.Ui.RewardTitleTerm(parameters, reward, player));
        }
        // One object serves both calls, so the avatar has to come first: it must leave the amount
        // unset, and only then may the theme of the same id fill in 5.
        StringReplaceParameters unlock = new();
        KalnLocalization.Ui.SetPlayerProfileAssetParamsIfNeeded(unlock, RewardType.Avatar, "sarmanites");
        Assert.Null(unlock.GetParameterValue("TARGET_AMOUNT"));
        KalnLocalization.Ui.SetPlayerProfileAssetParamsIfNeeded(unlock, RewardType.PlayerProfileTheme, "sarmanites");
        Assert.Equal("5", unlock.GetParameterValue("TARGET_AMOUNT"));
        Assert.Equal("5 Sarmanites", KalnLocalization.Ui.ReplacePlayerProfileAssetParams("{[TARGET_AMOUNT]} {[FACTION_NAME]}", PlayerProfileAssetType.Theme, "sarmanites"));
        // Tiles of chests have no such look.
        Assert.Null(default(RewardLook).SignPicture);
    }

    /// <summary>In lists of chances they stand one below the other.</summary>
    [Theory]
    [InlineData(ResourceCategory.abilityTokenRare, "Chaos", "Rare ability tokens of Chaos")]
    [InlineData(ResourceCategory.heroAscensionOrbEpic, "Dominion", "Epic ascension orbs of Dominion")]
    [InlineData(ResourceCategory.machinesOfWarToken, "Tharix", "Machine parts of Tharix")]
    [InlineData(ResourceCategory.HeroEpicCoins, "sarmaAlmoric", "Epic coins of Almoric")]
    [InlineData(ResourceCategory.Shards, "sarmaAlmoric", "Shards of Almoric")]
    [InlineData(ResourceCategory.ItemAscensionResource, "Common", "Common forge tokens")]
    [InlineData(ResourceCategory.AffinityCoins, "Red", "Ember coins")]
    [InlineData(ResourceCategory.Global, "unheardOf", "")]
    public void NamesOfResourcesTellWhoseTheyAre(ResourceCategory category, string id, string name)
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var player = new RewardsPage().Begin("Kinds").Player;
        // The amount 5 is handed over twice, yet no expected name contains it. The last case asks
        // that an unknown id gives an empty name and neither an exception nor the bare id.
        Assert.Equal(name, KalnLocalization.Ui.DropChanceRewardTitleTranslation(Reward.ForResource(category, id, 5), 5, player));
    }

    [Fact]
    public void AHeroWhoIsAboutToJoinIsShownAsNoResource()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        new RewardsPage().Begin("Resources");
        // Tiles that are switched off are passed over, since the next check needs one that really
        // shows something.
        var tile = SceneObject.FindAll<ResourceWidget>().First(it => it.ActiveAndEnabled);
        // Without this check the last one could pass on a tile that was empty from the start.
        Assert.NotEmpty(tile.GetInChildren<RewardWidget>());
        // The same tile is used again, so Show has to take away the picture of the resource that
        // stood there before.
        tile.Show(ResourceCategory.PendingHeroUnlocks, "sarmaAlmoric", 1);
        Assert.Empty(tile.GetInChildren<RewardWidget>());
    }

    [Fact]
    public void AHeroAmongNamedRewardsStandsThereWithHisCard()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new RewardsPage().Begin("Kinds");
        // A layer of its own holds nothing but the new widget, so Single below finds this card or
        // fails.
        var place = Pieces.Layer("Place");
        menus.Widgets.InstantiateRewardWidget(new() { Reward = Reward.ForHero("sarmaAlmoric") }, "named", hideAmount: false, place.Transform, menus.inboxScreen.Get()!);
        var card = place.GetInChildren<HeroWidget>().Single();
        Assert.NotNull(card.Image.Sprite);
        // The tap goes through the router and not straight to a handler, so it also proves that
        // the card can be hit at its centre.
        EventRouter.TapAt(card.RectTransform.OnScreen().Center);
        Assert.True(menus.TooltipManager.IsAnyTooltipOpen());
    }

    [Fact]
    public void NoTwoResourcesLookAlike()
    {
        // Stamina is added by hand, once for each of the eight modes, because it is made from the
        // name of a mode and not from a ResourceType.
        var rewards = Enum.GetValues<ResourceType>().Where(type => type != ResourceType.unknown).Select(type => Reward.ForResource(type, 1))
            .Concat("campaign pvp leg lhe survival treasureBeach waves mow".Split(' ').Select(mode => Reward.ForStamina(mode, 1)));
        // Rewards are grouped by picture, and each group of two or more becomes a text such as "a
        // = b", so a failure names the ones that look alike. Look gets no player here and has to
        // manage without one for these rewards.
        Assert.Empty(rewards.GroupBy(reward => RewardKinds.Of(reward).Look(reward, null).Picture).Where(alike => alike.Count() > 1).Select(alike => string.Join(" = ", alike.Select(reward => reward.Id))));
    }

    [Fact]
    public void ShardsOfAHeroWhomLuckDecidesAreCountedAndNotTheDraws()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        new RewardsPage().Begin("Kinds");
        var tile = SceneObject.FindAll<RewardWidget>()[0];
        // The reward stands for 4 draws from the table, and the label has to read 20, which comes
        // to five shards a draw.
        tile.Show(Reward.ForDropTable("heroShards", 4), default);
        Assert.Contains("20", tile.GetInChildren<TextLabel>().Select(label => label.Text));
    }

    /// <summary>A victory may bring a hero and shards of the same hero, before the hero has joined.</summary>
    [Fact]
    public void ShardsBesideAHeroWhoWasWonCountForTheNextStar()
    {
        var player = new RewardsPage().Begin("Kinds").Player;
        // A machine of war is left out, as the test is about a locked hero and the shards that
        // unlock him.
        var hero = player.UnitProgression.GetAllUnitsForCollectionScreen().First(unit => unit.IsLocked() && !unit.IsMachineOfWar()).Id;
        Assert.True(ResourceRewards.NeededShards(hero, player)!.Value.ToUnlock);
        player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, hero, 1);
        // This has to be read between the promise and the unlocking. The hero is still locked, but
        // the pending unlock alone must already switch the need from unlocking to the next star,
        // with the amount that holds after he has joined.
        var promised = ResourceRewards.NeededShards(hero, player)!.Value;
        player.UnitProgression.AscentOrEvolveOrUnlockUnit(hero);
        Assert.Equal((promised.Amount, false), ResourceRewards.NeededShards(hero, player));
        Assert.False(promised.ToUnlock);
    }

    [Fact]
    public void ATapOnATileExplainsTheReward()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new RewardsPage().Begin("Kinds");
        _world.Wait();
        // The page lays out its tiles in the order of RewardsPage.Kinds, so the index of a tile
        // also finds the reward it shows.
        foreach (var (i, tile) in SceneObject.FindAll<RewardWidget>().Index())
        {
            EventRouter.TapAt(tile.RectTransform.OnScreen().Center);
            _world.Step(0.03f);
            // A boost is nothing without its season, and none runs here.
            var isExplained = RewardsPage.Kinds[i].Type != RewardType.SurvivalBoost;
            // Both directions are checked: a tooltip that is missing fails, and so does one that
            // opens for the boost. The message names the reward, since one test covers them all.
            Assert.True(isExplained == menus.TooltipManager.IsAnyTooltipOpen(), $"{RewardsPage.Kinds[i]}");
            if (!isExplained) continue;
            // A bracket that is left in the lines points to a placeholder nobody filled.
            Assert.DoesNotContain("[", ((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines, StringComparison.Ordinal);
            // The tooltip has to be gone before the next tap, or it would count as the explanation
            // of the next tile.
            menus.TooltipManager.HideCurrentTooltips(false);
        }
    }

    [Theory]
    [InlineData(GameMode.MirrorCampaign, true)]
    [InlineData(GameMode.PvP, false)]
    [InlineData(GameMode.GuildBoss, false)]
    public void PointsOfAnEventTellHowABattleComesByThem(GameMode mode, bool canBeRaided)
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new RewardsPage().Begin("Kinds");
        var tile = SceneObject.FindAll<RewardWidget>()[0];
        // The object is kept in a variable because its table of damage is added further down,
        // after the tooltip has been checked without it.
        HeroReleaseEventAdditionalLootSourceData score = new() { GameMode = mode, MinScorePoints = 3, MaxScorePoints = 41 };
        tile.Show(new PossibleReward { Reward = Reward.ForResource(ResourceType.scorePoints, 41), Source = LootSource.LiveEvent, AdditionalLootSourceData = score }, default);
        tile.HandleOnTapped(tile.SceneObject);
        var told = ((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines;
        // The word boundaries keep the 3 from being found inside a number such as 13 or 30. A dot
        // does not match a line break, so both numbers must stand in one line, the smaller first.
        Assert.Matches(@"\b3\b.*\b41\b", told);
        Assert.Equal(canBeRaided, told.Contains("Raids"));

        // The table is set for all three modes, but only the guild boss may turn it into
        // parameters. Its two thresholds give four values in turn: 3 and its title, then 41 and
        // its title. For the other modes the list has to stay empty.
        score.DataComponent = new() { scorePointConfig = new() { guildBossScorePointsDamageTableByRarity = new() { [Rarity.Common] = [3, 41] } } };
        var byDamage = KalnLocalization.Tooltips.ScorePoints(score).Parameters.Where(it => it.Name.StartsWith("DAMAGE_TABLE"));
        object?[] expected = mode == GameMode.GuildBoss ? [3, "UI/GuildBossBattleEndScreen_Title_1", 41, "UI/GuildBossBattleEndScreen_Title_2"] : [];
        Assert.Equal(expected, byDamage.Select(it => it.Value).ToArray());
    }

    /// <summary>A plus sends the player to his heroes, so something has to be possible there.</summary>
    [Theory, InlineData(ResourceCategory.abilityTokenCommon), InlineData(ResourceCategory.heroAscensionOrbUncommon)]
    public void WonThingsHaveAPlusOnceTheySuffice(ResourceCategory category)
    {
        var player = new RewardsPage().Begin("Kinds").Player;
        var (units, resources) = (player.UnitProgression, player.resourceProgression);
        var hero = units.GetUnlockedUnits()[0];
        // Gold, shards and levels are given in plenty, so that the resource under test is the only
        // thing that can be missing.
        resources.AddResourceLocally(ResourceType.gold, 1_000_000);
        resources.AddResourceLocally(ResourceCategory.Shards, hero.Id, 10_000);
        player.consumablesProgression.AddXpBookLocally("xpBookLegendary", 5);
        for (var i = 0; i < 5; i++) units.ConsumeXpBook(hero.Id, "xpBookLegendary");
        // Orbs are asked for after the last star.
        for (var i = 0; i < 10 && !CostsOf(hero).Exists(it => it.Category == category); i++) units.AscentOrEvolveOrUnlockUnit(hero.Id);
        // The first cost of the wanted category tells whose resource it is and how many are
        // needed. Ability tokens may be among the costs at once, in which case the loop above does
        // nothing.
        var cost = CostsOf(hero).Find(it => it.Category == category);
        // Leaves the player exactly one short, whatever he owned. With a cost of 10 and 3 in stock
        // it adds 6, which makes 9; with 12 in stock it adds -3. The single piece added below then
        // reaches the cost exactly.
        resources.AddResourceLocally(category, cost.Id!, cost.Amount - 1 - resources.GetResourceAmount(category, cost.Id!));
        Assert.False(HasPlus());
        resources.AddResourceLocally(category, cost.Id!, 1);
        Assert.True(HasPlus());

        // Tokens are paid for the primary ability, everything else for the next change of the unit
        // itself. A unit without such a change has null costs, which become an empty list so that
        // the loop above can go on asking.
        List<ResourceAmount> CostsOf(IUnitModel unit) => category.IsAbilityToken() ? unit.AbilityUpgradeCosts(isPrimaryAbility: true).Resources : unit.GetUnitProgressionChangeCosts() ?? [];

        // Shows the reward anew on each call, so the tile is judged by the stock of that moment.
        bool HasPlus()
        {
            var tile = SceneObject.FindAll<RewardWidget>()[0];
            tile.Show(new LootReward { Reward = Reward.ForResource(category, cost.Id!, 1), Source = LootSource.Chest }, default);
            // An ImprovementWidget may be there without any image, and then there is no plus to be
            // seen. So only one with an image counts.
            return tile.GetInChildren<ImprovementWidget>().Any(it => it.GetInChildren<Image>().Any());
        }
    }

    /// <summary>Heroes of the first level wait for the first upgrade, and for others once they are stronger.</summary>
    [Fact]
    public void GiftsTellThatAHeroWaitsForThem()
    {
        var player = new RewardsPage().Begin("Kinds").Player;
        var unit = player.UnitProgression.GetUnlockedUnits()[0];
        var places = unit.GetUpgrades().FindAll(it => !it.Applied);
        // Two open places of the same hero are needed: the first whose upgrade is not held back by
        // extra requirements, and the first that is.
        var (now, later) = (places.Find(it => !IsLater(it)).UpgradeId!, places.Find(IsLater).UpgradeId!);
        // Adding the negative of the stock brings it to zero, so the hero surely lacks the
        // upgrade.
        player.UpgradeProgression.AddUpgradeLocally(now, -player.UpgradeProgression.GetAmount(now));
        // A gift that can be used now has a plus and one for later an arrow. Without AllowRedDot,
        // as in the default options, neither may appear.
        Assert.Equal(["plus"], Dots(now, new() { AllowRedDot = true }));
        Assert.Equal(["up"], Dots(later, new() { AllowRedDot = true }));
        Assert.Empty(Dots(later, default));
        // With 100 in stock the hero no longer waits for this upgrade, so the sign has to go
        // although the option still allows it.
        player.UpgradeProgression.AddUpgradeLocally(later, 100);
        Assert.Empty(Dots(later, new() { AllowRedDot = true }));

        bool IsLater(UnitUpgrade place) => unit.CanUpgradeBeApplied(place.Index) == OperationRequirements.MissingExtraRequirements;

        // Returns the names of the signs on a tile. Images without a sprite are dropped by OfType,
        // and other pictures by the filter. A lock is kept in the filter so that an unexpected one
        // makes the comparison fail.
        static string[] Dots(string upgrade, RewardWidget.Options options)
        {
            var tile = SceneObject.FindAll<RewardWidget>()[0];
            tile.Show(Reward.ForUpgrade(upgrade, 1), options);
            return [.. tile.GetInChildren<ImprovementWidget>().SelectMany(it => it.GetInChildren<Image>()).Select(it => it.Sprite?.Name).OfType<string>().Where(it => it is "plus" or "up" or "lock")];
        }
    }

    /// <summary>What a tile has given back may belong to another one by now.</summary>
    [Fact]
    public void NoTileTakesAnothersPicture()
    {
        new RewardsPage().Begin("Kinds");
        var pool = SceneObject.FindAll<RewardWidget>()[0].WidgetPool;
        SceneObject page = new("Page", typeof(RectTransform));
        // The first round fills the pool and the second gets its tiles from there. Only the second
        // can show a tile that still holds, or takes away, what belongs to another.
        for (var i = 0; i < 2; i++)
        {
            pool.ReturnAllTrackedInstances(page);
            // Select does nothing until it is enumerated. ToList makes both tiles be taken and
            // shown here, the avatar first, before any of them is counted.
            var tiles = new[] { Reward.ForPlayerAvatar("sarma_almoric_02"), Reward.ForResource(ResourceType.gems, 5) }.Select(reward =>
            {
                var tile = pool.GetTrackedInstance(page, GuiId.Unknown, pool.GetTemplate<RewardWidget>(170, 170), page.Transform);
                tile.Show(reward, default);
                return tile;
            }).ToList();
            // The avatar's tile must hold exactly one avatar picture and the tile of gems none, in
            // both rounds and whichever old tile each of them got.
            Assert.Equal([1, 0], tiles.Select(tile => tile.GetInChildren<PlayerAvatarWidget>().Length));
        }
    }

    /// <summary>1 is after what it is, -1 not at all.</summary>
    [Theory]
    [InlineData("gems", LootSource.Star1, "First star", 0)]
    [InlineData("gems", LootSource.HeroUnlockConversion, "For a hero you already have", 1)]
    [InlineData("gems", LootSource.DraftReward, "Your choice", -1)]
    [InlineData("upgHpC001", LootSource.Star1, "First star", 1)]
    [InlineData("sarmaAlmoric", LootSource.Star1, "First star", 0)]
    [InlineData("sarmaAlmoric", LootSource.Chest, "Almoric", 1)]
    [InlineData("frameDefault", LootSource.Star1, "First star", -1)]
    public void WhatARewardIsGivenForIsToldInItsPlace(string reward, LootSource source, string words, int place)
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new RewardsPage().Begin("Kinds");
        var tile = SceneObject.FindAll<RewardWidget>()[0];
        // The kind of reward is told from the id: "gems" is a resource, "upg" begins an upgrade,
        // "frame" begins a frame, and anything else is taken for a hero.
        tile.Show(reward == "gems" ? Reward.ForResource(ResourceType.gems, 5) : reward.StartsWith("upg") ? Reward.ForUpgrade(reward, 5) : reward.StartsWith("frame") ? Reward.ForPlayerAvatarFrame(reward) : Reward.ForHero(reward), default, source);
        tile.HandleOnTapped(tile.SceneObject);
        // IndexOf gives 0 at the very start, a positive position later on and -1 if the words are
        // missing. Sign reduces that to the three values in the cases, so a find at position 12
        // counts as 1.
        Assert.Equal(place, Math.Sign(((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines.IndexOf(words, StringComparison.Ordinal)));
    }

    /// <summary>In raids and at a new level each tile waits unseen for its turn.</summary>
    [Fact]
    public void ShardsThatWereWonRiseOnceTheyAreSeen()
    {
        var player = new RewardsPage().Begin("Kinds").Player;
        var hero = player.UnitProgression.GetAllUnitsForCollectionScreen().First(unit => unit.IsLocked() && !unit.IsMachineOfWar()).Id;
        // The shards are in stock before the tile is shown, as after a real win. The bar therefore
        // has to start from the count before the gain, not from the present one.
        player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, hero, 5);
        var tile = SceneObject.FindAll<RewardWidget>()[0];
        tile.Show(new LootReward { Reward = Reward.ForResource(ResourceCategory.Shards, hero, 5), Source = LootSource.Chance }, new() { ShowLockedUnitAnimatedShardsProgressBar = true });
        var bar = tile.GetInChildren<RectProgressBar>().Single();
        // Time passes before the first reading on purpose. A bar that rose without waiting for
        // OnFullyVisible would have its 5 already, and the difference below would be 0.
        _world.Wait(3);
        var before = bar.CurrentProgress;
        tile.OnFullyVisible();
        _world.Wait(3);
        Assert.Equal(5, bar.CurrentProgress - before);
        // What is there no longer depends on luck.
        Assert.DoesNotContain(tile.GetInChildren<Image>(), it => it.Sprite?.Name == "dice");
    }

    [Fact]
    public void AGreyTileHasNoColouredSignAndLeavesNoneGrey()
    {
        new RewardsPage().Begin("Kinds");
        var tile = SceneObject.FindAll<RewardWidget>()[0];
        // Grey comes first and colour second on the same tile, so a material that Show forgets to
        // reset is found in the second round.
        foreach (var isGrey in new[] { true, false })
        {
            tile.Show(new PossibleReward { Reward = Reward.ForHero("sarmaAlmoric"), Source = LootSource.BossDamage }, new() { ShowGreyedOut = isGrey });
            // Distinct leaves a single value only if all images agree. One coloured sign on a grey
            // tile would give two values and fail.
            Assert.Equal([isGrey], tile.GetInChildren<Image>().Select(it => it.Material == Art.Materials.Grey).Distinct());
        }
    }

    /// <summary>Half a per cent is no half.</summary>
    [Fact]
    public void WhatHasToBeEarnedAndMayThenFailToComeTellsBoth()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new RewardsPage().Begin("Kinds");
        // The index gives each case a tile of its own. The sign differs with the source: a star
        // that may fail shows the dice, the other one the energy.
        foreach (var (i, (source, sign)) in new[] { (LootSource.Star2, "dice"), (LootSource.LightningVictory, "energy") }.Index())
        {
            var tile = SceneObject.FindAll<RewardWidget>()[i];
            tile.Show(new PossibleReward { Reward = Reward.ForResource(ResourceType.gems, 5), Source = source, HasProbability = true, Probability = 0.5 }, default);
            // This is the tap on the sign of the source, not on the reward, and it is the one
            // whose tooltip has to tell the chance.
            tile.HandleOnRewardSourceTapped(tile.SceneObject);
            Assert.Contains("0.50%", ((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines);
            Assert.Contains(tile.GetInChildren<Image>(), it => it.Sprite?.Name == sign);
        }
        // A quest tells on the tile itself that its reward is uncertain, with a word instead of a
        // sign, while the exact chance stays in the tooltip.
        var quest = SceneObject.FindAll<RewardWidget>()[2];
        quest.Show(new PossibleReward { Reward = Reward.ForResource(ResourceType.gems, 5), Source = LootSource.Quest, HasProbability = true, Probability = 2.5 }, default);
        quest.HandleOnRewardSourceTapped(quest.SceneObject);
        Assert.Contains("2.50%", ((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines);
        Assert.Contains(quest.GetInChildren<TextLabel>(), it => it.Text == "maybe");
    }

    [Fact]
    public void ALongListOfPlacesBeginsAtTheOwnOne()
    {
        var menus = new RewardsPage().Begin("Kinds");
        // Thirty tiers of one place each, from 0 to 29, so the place 20 given below belongs to
        // exactly one row, the one with index 20.
        var tiers = Enumerable.Range(0, 30).Select(place => new LeaderboardTierRewardConfigDto { position = place, maxPosition = place }).ToList();
        menus.seasonRewardsPopup.Get()!.ShowForLiveEvent(tiers, 20, title => title.SetRawText("Places"), text => text.SetRawText(""), _ => new(5, "Aurvane", "season", ResourceType.gold));
        _world.Wait(0.7f);
        var rows = SceneObject.FindAll<SeasonRewardElement>().ToArray();
        var view = rows[0].GetInParents<ScrollRect>()!.RectTransform.OnScreen();
        Assert.Equal([20], rows.Index().Where(row => row.Item.IsOwn).Select(row => row.Index));
        // Both checks are needed: if the view were high enough for all rows, the own one would be
        // seen without any scrolling.
        Assert.True(view.Contains(rows[20].RectTransform.OnScreen().Center));
        Assert.False(view.Contains(rows[0].RectTransform.OnScreen().Center));
        // Money of a people is theirs, whatever season it is.
        var signs = rows[20].GetInChildren<Image>().Select(it => it.Sprite?.Name).ToList();
        Assert.Equal((true, true), (signs.Contains(KalnVisuals.FactionSprite("Aurvane")!.Name), signs.Contains(RewardWidget.SignOf(ResourceType.hreCurrency).Sprite.Name)));
    }

    /// <summary>The next gain opens while the last one is on its way out. Nothing is listed twice, and no counter forgets what it held back.</summary>
    [Fact]
    public void GainsThatFollowEachOtherFastAllArrive()
    {
        var menus = new KalnHomePage().Begin("Rich");
        var (popup, chest, resources) = (menus.rewardPopup.Get()!, menus.chestScreen.Get()!, menus.Player.resourceProgression);
        // Large amounts are shortened.
        resources.SetResourceLocally(ResourceType.gold, 100);
        // The counters take over the 100 here, before any gain is held back.
        menus.Refresh();
        _world.Wait();
        // Arguments are evaluated from left to right, so Gain has already filled the triggers when
        // they are passed on.
        popup.Show(Gain(300, out var first), triggers: first);
        _world.Wait();
        popup.AnimateHide();
        // Only a moment passes, so the popup is still on its way out when the next gain opens it
        // again.
        _world.Step(0.03f);
        popup.Show(Gain(40, out var second), triggers: second);
        // Just the 40 may be listed. A second tile would be the 300 of the gain before.
        Assert.Single(popup.GetInChildren<RewardWidget>());
        _world.Wait();
        popup.AnimateHide();
        _world.Wait(4);
        // The counter has to stand at 100 + 300 + 40 = 440.
        AssertCounted();

        // Both gains are queued and added before the first chest opens, so the counter holds back
        // 500 and 60 at the same time and has to end at 1000.
        var (one, other) = (Gain(500, out var third), Gain(60, out var fourth));
        // Subscribed before Show, so that the second chest opens from within the end of the first.
        chest.SubscribeOneShotToFinishedHiding(_ => chest.Show(other, fourth));
        chest.Show(one, third);
        _world.Wait();
        // The number of taps depends on the course of both chests, so it is only limited. If eight
        // do not suffice, the check below fails instead of the loop running on.
        for (var i = 0; i < 8 && !chest.IsHidden(); i++)
        {
            EventRouter.TapAt(Display.Size / 2);
            _world.Wait();
        }
        _world.Wait(4);
        Assert.True(chest.IsHidden());
        AssertCounted();

        // Makes a gain as the game would: the animation is queued first and the gold added
        // afterwards, so that the counter knows what to hold back when the stock changes.
        List<LootReward> Gain(int gold, out List<(ManualResourceAnimationTrigger?, Reward)> triggers)
        {
            var reward = Reward.ForResource(ResourceType.gold, gold);
            triggers = menus.viewCommandExecutor.QueueManualAnimationTriggeringOfAllRewardResources([reward]);
            resources.AddResourceLocally(ResourceType.gold, gold);
            return [new() { Reward = reward }];
        }

        // Compares the label with the real stock in the same format. Gold that was held back and
        // never released would leave the label too low.
        void AssertCounted() => Assert.Contains(
            KalnLocalization.Resources.FormatAmount(resources.GetResourceAmount(ResourceType.gold)),
            SceneObject.FindAll<ResourceBarWidget>().First(it => it.ResourceType == ResourceBarContentType.Gold).GetInChildren<TextLabel>().Select(it => it.Text));
    }

    [Fact]
    public void AChestIsClaimedWhenItIsOpenedAndGivesOneThingAtATime()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new ChestScreenPage().Begin(ChestScreenPage.Falls);
        var (claimed, closed) = (0, 0);
        // The rewards come from a callback, so counting its calls shows when the chest is claimed,
        // and that it happens once.
        menus.viewCommandExecutor.ShowChestUnlock("star", "Chests/chestStar", 0, () =>
        {
            claimed++;
            return [Of(ResourceType.gold), Of(ResourceType.gems), Of(ResourceType.gold), Of(ResourceType.machinesOfWarAmmo)];
        }, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new() { OnOneShotFinishedHiding = _ => closed++ });
        _world.Wait(2);
        // The chest has landed but waits to be opened, so nothing may be claimed yet.
        Assert.Equal((0, 0), (claimed, Cards));

        Tap();
        Assert.Equal((1, 1), (claimed, Cards));
        Assert.Contains(SceneObject.FindAll<KalnChestScreenRewardWidget>().Single().GetInChildren<TextLabel>(), label => label.Text.Contains("10"));
        // The first tap only ends the movement, in which the card turns over.
        Assert.True(IsBackSeen());
        Tap();
        Assert.False(IsBackSeen());
        // The key that leads back means nothing here.
        menus.chestScreen.Get()!.HandleOnBackButtonPressed();
        // Each card takes two taps, one to bring it and one to end its movement. Three taps
        // therefore bring the second card, turn it over and bring the third.
        for (var i = 0; i < 3; i++) Tap();
        Assert.Equal((0, 1), (closed, Cards));
        // No more than this fits.
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.machinesOfWarAmmo, 300);
        // Ends the movement of the third card, and the next tap brings the fourth, the ammunition.
        // Its stock was filled just before, so the card has to tell of the limit instead of a
        // plain gain.
        Tap();
        Tap();
        Assert.Contains(SceneObject.FindAll<KalnChestScreenRewardWidget>().Single().GetInChildren<TextLabel>(), label => label.Text.StartsWith(HudTexts.Get("UI/MoW_Resource_Flyout_MaxCapacity")));
        // All of it is listed at the end.
        Tap();
        Tap();
        _world.Wait();
        // The list still belongs to the chest, so the callback for closing may not have run yet.
        Assert.Equal((0, false), (closed, menus.rewardPopup.Get()!.IsHidden()));
        Assert.Contains(menus.rewardPopup.Get()!.GetInChildren<TextLabel>(), label => label.Text.EndsWith(HudTexts.Get("UI/MoW_Resource_Flyout_MaxCapacity")));
        // A tap on one of them explains it, and one beside them goes on.
        var list = menus.rewardPopup.Get()!;
        EventRouter.TapAt(list.GetInChildren<RewardWidget>()[0].RectTransform.OnScreen().Center);
        _world.Step(0.03f);
        Assert.Equal((true, false), (menus.TooltipManager.IsAnyTooltipOpen(), list.IsHidden()));
        menus.TooltipManager.HideCurrentTooltips(true);
        // A point 9 units inside the corner of the panel lies beside the tiles, where a tap closes
        // the list.
        EventRouter.TapAt(list.Panel.OnScreen().Min + new Vector2(9));
        _world.Wait();
        // Claimed is still 1: neither the cards nor the list may have asked for the content again.
        Assert.Equal((1, 1, true), (claimed, closed, menus.chestScreen.Get()!.IsHidden()));

        // Single also demands that exactly one card is there, so a card that was left behind fails
        // here.
        bool IsBackSeen() => SceneObject.FindAll<KalnChestScreenRewardWidget>().Single().GetInChildren<Image>().Any(it => it.SceneObject.Name == "Back");

        // The short step lets the tap take effect but does not let the movement of a card run out,
        // on which the count of taps above depends.
        void Tap()
        {
            EventRouter.TapAt(new(270, 480));
            _world.Step(0.03f);
        }
    }

    /// <summary>Whoever waits for it to land has the card turn over before his eyes.</summary>
    [Fact]
    public void ATapOnAFallingChestShowsAtOnceWhatIsInIt()
    {
        var chest = new ChestScreenPage().Begin(ChestScreenPage.Falls).chestScreen.Get()!;
        chest.Show("star", "Chests/chestStar", 0, () => [Of(ResourceType.gold), Of(ResourceType.gems)]);
        // No time passes between Show and this tap, so the chest is still in the air.
        chest.HandleOnBlockerTapped();
        Assert.DoesNotContain(SceneObject.FindAll<KalnChestScreenRewardWidget>().Single().GetInChildren<Image>(), it => it.SceneObject.Name == "Back");
    }

    [Fact]
    public void AChestWithoutAListGoesWhenItsLidHasFallen()
    {
        var chest = new ChestScreenPage().Begin(ChestScreenPage.Falls).chestScreen.Get()!;
        chest.Show("star", "Chests/chestStar", 0, [Of(ResourceType.gold)], KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically, skipRewardSummary: true);
        // The first tap ends the movement.
        chest.HandleOnBlockerTapped();
        // The second tap sends the chest away, as there is no list to follow. It must still be
        // there after 0.2 and be gone after 0.6, which leaves room for the lid to fall.
        chest.HandleOnBlockerTapped();
        _world.Wait(0.2f);
        Assert.False(chest.IsHidden());
        _world.Wait(0.4f);
        Assert.True(chest.IsHidden());
    }

    /// <summary>As in silent mode: developers who want no sequences get all the same what lies in the chest.</summary>
    [Fact]
    public void AChestThatIsOnlyListedIsClaimed()
    {
        var menus = new ChestScreenPage().Begin(ChestScreenPage.Falls);
        var claimed = 0;
        menus.chestScreen.Get()!.Show("star", "Chests/chestStar", 0, () =>
        {
            claimed++;
            return [Of(ResourceType.gold)];
        }, KalnChestScreen.Style.NoChestNoRewardsShowSummaryOnly);
        _world.Wait();
        // Claimed once, no card shown, and the list open: the content is fetched even though the
        // chest never appears.
        Assert.Equal((1, 0, false), (claimed, Cards, menus.rewardPopup.Get()!.IsHidden()));
    }

    /// <summary>Whatever an amount came for, it is one. What a bonus added to it is still known.</summary>
    [Fact]
    public void EqualRewardsAreSummedUp()
    {
        var sums = new[]
        {
            Loot(ResourceType.gold, 100, LootSource.Base), Loot(ResourceType.gems, 5, LootSource.Star1), Loot(ResourceType.gold, 20, LootSource.Star2), Loot(ResourceType.gold, 60, LootSource.LightningVictory),
        }.Sum();
        // 100 + 20 + 60 make 180 gold, and the gems stay apart. The sums stand in the order in
        // which each resource first came.
        Assert.Equal([180, 5], sums.Select(it => it.Reward!.Amount));
        // Only the 60 of the lightning victory count as an extra. The 20 for the second star are
        // part of the sum but are not told separately.
        var (reward, part) = Assert.Single(sums.GetExtras());
        Assert.Equal((180, 60, LootSource.LightningVictory), (reward.Amount, part.Amount, part.Source));

        // A bag that fills during a battle leaves what each enemy dropped as it was.
        List<Reward> bag = [], dropped = [Reward.ForResource(ResourceType.gold, 20), Reward.ForResource(ResourceType.gems, 1)];
        // Three rounds of 20 and 1 fill the bag with 60 and 3. If the bag kept the dropped objects
        // themselves and raised their amounts, the 20 and 1 at the end of the comparison would
        // have changed too.
        for (var i = 0; i < 3; i++) bag.AddRewardsGroupedByType(dropped);
        Assert.Equal([60, 3, 20, 1], bag.Concat(dropped).Select(it => it.Amount));

        static LootReward Loot(ResourceType resource, int amount, LootSource source) => new() { Reward = Reward.ForResource(resource, amount), Source = source };
    }

    [Fact]
    public void WhatWasChosenIsClaimedOnce()
    {
        var menus = new ChestScreenPage().Begin(ChestScreenPage.Choice);
        List<int> chosen = [];
        menus.draftRewardsScreen.Get()!.Show([Of(ResourceType.gold).Reward!, Of(ResourceType.gems).Reward!], chosen.Add);
        _world.Wait();
        var second = Taps.Buttons("UI/Drafting_Choose").Last().RectTransform.OnScreen().Center;
        EventRouter.TapAt(second);
        // The second tap follows without a step between, before the screen can have gone, and must
        // not choose again. The 1 below is the index of the second reward, counted from 0.
        EventRouter.TapAt(second);
        Assert.Equal([1], chosen);
    }

    /// <summary>The best may come last.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void NobodyChoosesBeforeAllIsThere(bool comesOneByOne)
    {
        var menus = new ChestScreenPage().Begin(ChestScreenPage.Choice);
        var screen = menus.draftRewardsScreen.Get()!;
        List<int> chosen = [];
        screen.Show([.. Enumerable.Range(1, 12).Select(amount => Reward.ForResource(ResourceType.gold, amount))], chosen.Add, comesOneByOne);
        // After 0.8 twelve rewards that come singly are not all there, so the choice is refused.
        // Those that come together can already be chosen from.
        _world.Wait(0.8f);
        screen.HandleOnRewardConfirmed(1);
        Assert.Equal(comesOneByOne ? [] : [1], chosen);
        _world.Wait();
        // For rewards that came singly this is the first choice that counts. For the others it is
        // a repetition and must not add a second entry.
        screen.HandleOnRewardConfirmed(1);
        Assert.Equal([1], chosen);
    }

    /// <summary>Somebody may ask for it once more while the player still chooses, and both go on.</summary>
    [Fact]
    public void WhoeverWaitsForAChoiceGoesOnAfterIt()
    {
        KalnHomePage page = new();
        var menus = page.Begin("Rich");
        // The choice is placed in the player's data before anyone asks, since
        // ShowIfNeededPendingDrafts looks for a pending one.
        page.Player.Data.loot.AddPendingDraftReward(new() { Rewards = [Of(ResourceType.gold).Reward!.ToRewardDto(), Of(ResourceType.gems).Reward!.ToRewardDto()] });
        List<string> after = [];
        // Two callers ask for the same pending choice. The second must neither be lost nor open it
        // again.
        foreach (var who in (string[])["first", "second"]) menus.viewCommandExecutor.ShowIfNeededPendingDrafts(showMessageFirst: false, () => after.Add(who));
        _world.Wait();
        Taps.Buttons("UI/Drafting_Choose").First().Clicked.Send();
        _world.Wait();
        // Choosing is not the end: the chosen reward still comes in a chest, and the callers wait
        // until that has closed.
        Assert.Empty(after);
        for (var taps = 0; taps < 4 && !menus.chestScreen.Get()!.IsHidden(); taps++) menus.chestScreen.Get()!.HandleOnBlockerTapped();
        // Each caller goes on once, in the order in which they asked.
        Assert.Equal(["first", "second"], after);
    }

    /// <summary>
    /// Cards that are switched off stay in the scene and would be found too, so only the active
    /// ones count.
    /// </summary>
    private static int Cards => SceneObject.FindAll<KalnChestScreenRewardWidget>().Count(it => it.ActiveAndEnabled);
    /// <summary>
    /// Ten pieces without a source. The chest test looks for this 10 on the first card.
    /// </summary>
    private static LootReward Of(ResourceType resource) => new() { Reward = Reward.ForResource(resource, 10) };
}
