/*
 * Checks the lists that tell where a missing upgrade or resource is found, and the ways that lead
 * from them to battles, the shop and back. Most tests start with Begin, which opens a
 * WhereToFindPage in a state and waits. Those about events keep the page itself, as they change
 * its player or its made-up answers before they open a list. Rows are mostly recognised by their
 * localization term and not by the text shown. Some tests also watch the place that visualQuery
 * names for after loading, which must not outlive its purpose.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class WhereToFindScreenTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void AMissingUpgradeIsWonInARaidAndCanBePutInAtOnce()
    {
        var menus = Begin(WhereToFindPage.Upgrade);
        // FindMissing gives the hero, the upgrade he lacks and the battle to look for it in.
        var (player, (hero, missing, battle)) = (menus.Player, WhereToFindPage.FindMissing(menus.Player));
        // Experience and raid tickets are given beforehand, so that neither the hero's level nor a
        // lack of tickets can stop the test.
        player.UnitProgression.GrantXpLocally(hero.Id, 50_000);
        player.resourceProgression.AddResourceLocally(ResourceType.raidTicket, 500, ignoreResourceCap: true);
        Assert.True(menus.applyUpgrade.Get()!.Debug_OpenRaidableLocation());
        menus.battlePreviewPopup.Get()!.HandleOnCloseTapped();
        _world.Wait();
        // Opened from the popup and closed again, the battle leaves no wish to return to the hero.
        Assert.NotEqual(InitialScreenAfterLoading.HeroDetails, menus.visualQuery.PeekInitialScreenAfterLoading(true));
        // This way names the hero, so his page becomes the place to return to until the raid is
        // done.
        menus.viewCommandExecutor.GoToBattlePreviewPopupFromFindUpgradePopup(hero.Id, player.UpgradeProgression.GetUpgrade(missing.UpgradeId!), battle);
        _world.Wait();
        Assert.Equal(InitialScreenAfterLoading.HeroDetails, menus.visualQuery.PeekInitialScreenAfterLoading(true));
        _world.Tap("UI/BattlePreviewPopup_Raid");
        // A raid need not bring the upgrade, so it is repeated up to 40 times, with stamina added
        // before each new try. If it never came, the tap on Apply below could not succeed.
        for (var i = 0; i < 40 && !player.UpgradeProgression.HasUpgrade(missing.UpgradeId!); i++)
        {
            player.staminaProgression.Add(100);
            _world.Tap("UI/RaidRewardsScreen_Again");
        }
        _world.Tap("UI/RaidRewardsScreen_Done");
        Assert.NotEqual(InitialScreenAfterLoading.HeroDetails, menus.visualQuery.PeekInitialScreenAfterLoading(true));
        // With the upgrade in hand no row may send the player away any more, only Apply is left.
        Assert.Empty(Taps.Buttons("UI/WhereToFind_Go"));
        _world.Tap("UI/ApplyUnitUpgradePopup_Apply");
        Assert.True(hero.GetUpgrades()[missing.Index].Applied);
    }

    [Fact]
    public void WhoLooksAtABattleGoesOnWhereHeWasInTheList()
    {
        var popup = Begin(WhereToFindPage.Upgrade).applyUpgrade.Get()!;
        // Needs a list whose content is more than 50 taller than its window, otherwise moving it
        // by 40 could be undone at the edge.
        var list = popup.GetInChildren<ScrollRect>().Last(it => it.Content.Rect.Height > it.Viewport.Rect.Height + 50);
        list.Content.AnchoredPosition += new Vector2(0, 40);
        _world.Wait();
        var before = list.Content.AnchoredPosition;
        // Proves that the list has really moved. Had it sprung back to its start, keeping the
        // position over the refresh would mean nothing.
        Assert.NotEqual(default, before);
        popup.Refresh();
        _world.Wait();
        Assert.Equal(before, list.Content.AnchoredPosition);
    }

    [Fact]
    public void DevelopersPutInWhatIsMissing()
    {
        var menus = Begin(WhereToFindPage.Upgrade);
        var (popup, (hero, missing, _)) = (menus.applyUpgrade.Get()!, WhereToFindPage.FindMissing(menus.Player));
        Assert.False(popup.Debug_ApplyIfPossible());
        // Where applying has just been refused, the cheat must both supply the upgrade and put it
        // in.
        popup.OnCheatApply();
        Assert.True(hero.GetUpgrades()[missing.Index].Applied);
    }

    /// <summary>Else no lesson would begin until the next battle.</summary>
    [Fact]
    public void WhoClosesABattleOfAnEventIsNotLedToTheHeroLater()
    {
        var menus = new CampaignEventPage().Begin(CampaignEventPage.Map);
        _world.Wait();
        menus.viewCommandExecutor.GoToCampaignEventBattlePreviewPopupFromFindUpgradePopup(
            "sarmaAlmoric", menus.Player.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, 2), null)!, null, null);
        _world.Wait();
        Assert.False(menus.campaignEventPreview.Get()!.IsHidden());
        menus.campaignEventPreview.Get()!.HandleOnCloseTapped();
        // Nothing is awaited after closing: the chosen place must be forgotten as soon as the
        // handler returns.
        Assert.False(menus.visualQuery.HasChosenPlace);
    }

    [Fact]
    public void WhoClosesTheBattleIsWhereHeWas()
    {
        var menus = Begin(WhereToFindPage.Shards);
        _world.Tap("UI/WhereToFind_Go");
        // Leafs to the neighbouring battle first, so closing has to lead back to the list also
        // from a battle other than the one opened.
        EventRouter.TapAt(SceneObject.FindAll<Image>().First(it => it.ActiveAndEnabled && it.SceneObject.Name == "left").RectTransform.OnScreen().Center);
        _world.Wait();
        var before = Read();
        // As a raid does.
        foreach (var hero in menus.Player.UnitProgression.GetAllUnitsForCollectionScreen()) menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, hero.Id, 1);
        menus.battlePreviewPopup.Get()!.HandleOnCloseTapped();
        _world.Wait();
        Assert.False(menus.whereToFindResource.Get()!.IsHidden());
        // One shard was added for each hero while the battle was open, so the list must come back
        // with new numbers and not as it was left.
        Assert.NotEqual(before, Read());
        Assert.NotEqual(InitialScreenAfterLoading.HeroDetails, menus.visualQuery.PeekInitialScreenAfterLoading(true));

        // Joins the texts of all labels, hidden ones included, into one string. Any change in the
        // popup then makes the two readings differ.
        string Read() => string.Join('|', menus.whereToFindResource.Get()!.GetInChildren<TextLabel>(inactive: true).Select(it => it.Text));
    }

    [Fact]
    public void TheShopKnowsThatSomethingWasMissing()
    {
        var menus = Begin(WhereToFindPage.Gold);
        // The row is recognised by the term of its title, and its handler is then called with the
        // row's own object in place of a tap.
        var offer = SceneObject.FindAll<WhereToFindLocationWidget>().First(it => Array.Exists(it.GetInChildren<Localize>(), text => text.Term == "UI/LootLocation_Offer_Title"));
        offer.OnGoButtonPressed(offer.SceneObject);
        _world.Wait();
        Assert.True(menus.whereToFindResource.Get()!.IsHidden());
        Assert.Equal(ScreenType.Shop, menus.navigation.GetCurrentScreen());
    }

    /// <summary>Nor is a way told that is only announced, or closed already.</summary>
    [Theory]
    [InlineData("machines", 1, true, "UI/LootLocation_MachinesOfWarEvent_Description", true)]
    [InlineData("machines", 1, false, "UI/GameModes_FromPowerLevel", true)]
    [InlineData("greatHunt", 1, true, "UI/SpecialSummoningPortal_WhereToFind_SubHeader_Active_HSE", true)]
    [InlineData("greatHunt", 1, false, "UI/SpecialSummoningPortal_WhereToFind_SubHeader_Active_HSE", true)]
    [InlineData("greatHunt", 1, false, "UI/GameModes_FromPowerLevel", true)]
    [InlineData("greatHunt", 6.5, true, "UI/SpecialSummoningPortal_WhereToFind_SubHeader_Active_HSE", false)]
    [InlineData("legendary", -0.5, true, "UI/LootLocation_LegendaryEvent_Description", false)]
    [InlineData("legendary", 1, true, "UI/LootLocation_LegendaryEvent_Description", true)]
    [InlineData("legendary", 7.5, true, "UI/LootLocation_FutureLegendaryEvent_Description", true)]
    public void WhoIsTooWeakForARunningEventHearsWhatOpensIt(string liveEvent, double daysAgo, bool isStrong, string words, bool areTold)
    {
        WhereToFindPage page = new();
        var menus = page.Begin(WhereToFindPage.Gold);
        // Counts the days since the start, so 1 is a day into the event and -0.5 is twelve hours
        // before it. At 6.5 days the great hunt must not be told as active, while at 7.5 days the
        // legendary row speaks of a future event.
        MadeUpPlayer.BeginLiveEvent(page.Player, liveEvent, daysAgo);
        // Answers just the three questions about events and gives null for the others. It has to
        // be in place before the list is opened below, since that is when the rows are chosen.
        page.MadeUp.Answer<IFeatureUnlocker>((asked, _) =>
            asked is nameof(IFeatureUnlocker.HasUnlockedMachinesOfWar) or nameof(IFeatureUnlocker.HasUnlockedHomeScreenEvents) or nameof(IFeatureUnlocker.HasUnlockedLegendaryEvent) ? isStrong : null);
        // Each event is looked for through a resource it gives: ammunition for the machines,
        // summoning tokens for the great hunt, and shards of one hero for the legendary event.
        var (category, id) = liveEvent switch
        {
            "machines" => (ResourceCategory.Global, ResourceType.machinesOfWarAmmo.ToConfigString()), "greatHunt" => (ResourceCategory.Global, ResourceType.summoningToken.ToConfigString()),
            _ => (ResourceCategory.Shards, "skorrOverlord"),
        };
        menus.viewCommandExecutor.ShowWhereToFindResourcePopup(category, id);
        _world.Wait();
        Assert.Equal(areTold, SceneObject.FindAll<WhereToFindLocationWidget>().SelectMany(it => it.GetInChildren<Localize>()).Any(text => text.Term == words));
    }

    /// <summary>Whoever waits there for its last seconds goes on from there.</summary>
    [Fact]
    public void AnEventThatBeginsOpensItsPlaceInTheList()
    {
        WhereToFindPage page = new();
        var menus = page.Begin(WhereToFindPage.Gold);
        // One hour before the start. Dividing by 24.0 matters: -1 / 24 in whole numbers would be
        // 0, and the event would have begun already.
        MadeUpPlayer.BeginLiveEvent(page.Player, "greatHunt", daysAgo: -1 / 24.0);
        page.MadeUp.Answer<IFeatureUnlocker>((asked, _) => asked == nameof(IFeatureUnlocker.HasUnlockedHomeScreenEvents) ? true : null);
        menus.viewCommandExecutor.ShowWhereToFindResourcePopup(ResourceCategory.Global, ResourceType.summoningToken.ToConfigString());
        _world.Wait();
        Assert.Equal((true, false), (Tells("Teaser"), Tells("Active")));
        page.Player.TravelTo(TimeManager.CurrentClientTimeUtc().AddHours(1));
        // Makes 61 steps of 60 seconds, one minute more than the hour that was left. The list is
        // not opened again, so it has to exchange the row by itself.
        for (var minutes = 0; minutes <= 60; minutes++) _world.Step(60);
        Assert.Equal((false, true), (Tells("Teaser"), Tells("Active")));

        // Looks at active rows only, as a row put away may still carry its old term.
        static bool Tells(string state) => SceneObject.FindAll<WhereToFindLocationWidget>().Where(it => it.ActiveAndEnabled).SelectMany(it => it.GetInChildren<Localize>())
            .Any(text => text.Term == $"UI/SpecialSummoningPortal_WhereToFind_SubHeader_{state}_HSE");
    }

    /// <summary>The way would lead to a page that knows nothing of it.</summary>
    [Fact]
    public void WhatIsOverLeavesTheList()
    {
        WhereToFindPage page = new();
        var menus = page.Begin(WhereToFindPage.Gold);
        var secondsLeft = 30;
        // The caller hands over its own list as the first argument, and the answer adds a row to
        // it. The variable is captured, so setting it to 0 later keeps the row out of lists built
        // from then on.
        page.MadeUp.Answer<IWhereToFindUtil>((asked, given) =>
        {
            if (asked == nameof(IWhereToFindUtil.AddAllLocationsWhereYouCanFindAReward) && secondsLeft > 0)
                ((List<WhereToFindData>)given[0]!).Add(new(new WhereToFind_CampaignEventCrate(TimeSpan.FromSeconds(secondsLeft)), 100));
            return null;
        });
        menus.viewCommandExecutor.ShowWhereToFindResourcePopup(ResourceCategory.Global, ResourceType.gold.ToConfigString());
        _world.Wait();
        Assert.True(IsTold());
        secondsLeft = 0;
        // Three steps of 15 seconds make 45, past the 30 seconds the row had left.
        for (var i = 0; i < 3; i++) _world.Step(15);
        Assert.False(IsTold());

        static bool IsTold() => SceneObject.FindAll<WhereToFindLocationWidget>().Where(it => it.ActiveAndEnabled).SelectMany(it => it.GetInChildren<Localize>())
            .Any(text => text.Term == "CampaignEvents/Ce_whereToFind_crates_title");
    }

    [Fact]
    public void TheWavesAreNamedOnceForEachOfTheirTracks()
    {
        WhereToFindPage page = new();
        var menus = page.Begin(WhereToFindPage.Gold);
        page.MadeUp.Answer<IFeatureUnlocker>((asked, _) => asked == nameof(IFeatureUnlocker.HasUnlockedWaves) ? true : null);
        menus.viewCommandExecutor.ShowWhereToFindResourcePopup(ResourceCategory.Global, ResourceType.gold.ToConfigString());
        _world.Wait();
        var tracks = Enumerable.Range(0, menus.Player.WavesProgression.GetNumberOfTracks()).Select(menus.Player.WavesProgression.GetGrandAllianceId);
        var told = SceneObject.FindAll<WhereToFindLocationWidget>().SelectMany(it => it.GetInChildren<Localize>()).Select(it => it.Term).ToList();
        // Single with a value demands exactly one match, so a track named twice fails just like
        // one left out.
        Assert.All(tracks, track => Assert.Single(told, KalnLocalization.Ui.WavesTrackTerm(track)));
    }

    /// <summary>They may name whatever the usual words tell.</summary>
    [Theory]
    [InlineData("[term:{header_text}]")]
    [InlineData("Shards of {UNIT}")]
    public void APlaceWithWordsOfItsOwnNamesWhoseShardsAreSold(string words)
    {
        // The texts are read from the parent of the game folder, which GetDirectoryName yields.
        Terms.Start(ContentTexts.Read(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!));
        var menus = Begin(WhereToFindPage.Gold);
        MerchantShopProduct shards = new() { productId = new("made up"), reward = Reward.ForResource(ResourceCategory.Shards, "skorrOverlord", 5) };
        // The place is made directly from an offer, without opening a list. The shards in its
        // reward are the only hint at the hero to be named.
        var place = WhereToFindPlace.Of(new(new(new WhereToFind_OfferLocation_Data("made up", new(shards, "nowhere", new() { Header = "Here", Description = words }, 1)), 1), _ => { }, default), menus)!;
        var (title, text) = (MakeLabel(), MakeLabel());
        place.Texts(title, text);
        Assert.Equal("Here", title.Label.Text);
        Assert.Contains(HudTexts.Get(KalnLocalization.Units.UnitShortNameTerm("skorrOverlord")), text.Label.Text, StringComparison.Ordinal);
        // A brace left over would mean that a placeholder was not filled in. For "Shards of
        // {UNIT}" the hero's short name must stand in its place.
        Assert.DoesNotContain('{', text.Label.Text);

        // Text label and Localize have to sit on the same object, as the checks read the written
        // text through Label.
        static Localize MakeLabel() => new SceneObject("Label", typeof(RectTransform)).Add<TextLabel>().SceneObject.Add<Localize>();
    }

    /// <summary>All lists share their rows.</summary>
    [Fact]
    public void AdviceAfterADefeatHasNoPictureOfAQuest()
    {
        Begin(WhereToFindPage.Gold);
        // Starts from a row that has a picture, so the check for none afterwards proves that
        // ShowDefeatTip took it away.
        var row = SceneObject.FindAll<WhereToFindLocationWidget>().First(it => it.GetInChildren<CompositeSprite>().Length > 0);
        row.ShowDefeatTip(new() { Text = "Bring more heroes", Icon = "gold" }, null);
        _world.Wait();
        Assert.Empty(row.GetInChildren<CompositeSprite>());
    }

    /// <summary>
    /// Opens the page and waits, so callers find the popup settled. It returns only the menus: a
    /// test that needs the page's player or answers must create the page itself.
    /// </summary>
    private MenuSystems Begin(string state)
    {
        var menus = new WhereToFindPage().Begin(state);
        _world.Wait();
        return menus;
    }
}
