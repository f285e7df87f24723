/*
 * Drives the campaign map and the list of game modes the way a player would, and reads the outcome
 * from the scene. A test builds made-up menus with the Begin method of a page, lets simulated time
 * pass through the shared world, taps, drags or calls a command, and then compares labels,
 * widgets, popups or the player's progress with what is expected. Nothing moves on between two
 * waits, so the length of a wait decides which moment of an animation is looked at. Small helpers
 * at the class level read the star count and the look of a battle's button, and tap a chest away.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class CampaignScreenTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test and each InlineData case, so each
    /// one starts with its own world. The size given here is the portrait window that fixed
    /// positions and swipe lengths further down are measured against.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    /// <summary>
    /// xUnit calls this after each test, also after a failed one, so a world ends before the next
    /// test of this class builds its own.
    /// </summary>
    public void Dispose() => _world.Dispose();

    [Fact]
    public void AfterAVictoryItsStarsAreCountedAndTheNextBattleOpens()
    {
        new CampaignScreenPage().Begin(CampaignScreenPage.Won);
        _world.Wait(0.2f);
        // Just after the start the three new stars are still missing and battle 6 is still muted.
        // The same two values are read again once the counting has had time to end: 5 stars become
        // 8, and the number loses its grey.
        Assert.Equal(("5", "grey 6"), (Stars(), LookOf("Level6")));
        _world.Wait(6);
        Assert.Equal(("8", "6"), (Stars(), LookOf("Level6")));
    }

    /// <summary>The button lies in the same place on both maps.</summary>
    [Fact]
    public void TwoQuickTapsLeadToTheOtherCampaignAndNotBack()
    {
        new CampaignScreenPage().Begin("Elite");
        _world.Wait(2);
        // The centre is read once, before the first tap, so all three taps hit the same point of
        // the screen whichever map is shown by then. Single also demands that just one such button
        // is active.
        var way = SceneObject.FindAll<LinkedCampaignWidget>().Single(it => it.ActiveAndEnabled).RectTransform.OnScreen().Center;
        List<bool> isElite = [];
        // Each pause follows its tap. The second tap therefore comes only 0.15 seconds after the
        // first, and the third a full second after the second, when the button has to answer
        // again.
        foreach (var pause in (float[])[0.15f, 1, 1])
        {
            EventRouter.TapAt(way);
            _world.Wait(pause);
            // The map is recognised by its label: the term for the normal campaign is on show only
            // while the elite one is open. Starting from elite, the first tap gives false, the
            // quick second one must leave it false, and the third gives true.
            isElite.Add(SceneObject.FindAll<Localize>().Any(it => it.ActiveAndEnabled && it.Term == "UI/CampaignScreen_Normal"));
        }
        Assert.Equal([false, false, true], isElite);
    }

    /// <summary>Developers leaf through what each of them is followed by.</summary>
    [Fact]
    public void EveryBattleCanBeLost()
    {
        GallerySheet sheet = new(0, (RectTransform)new SceneObject("Body", typeof(RectTransform)).Transform);
        CampaignScreenPage page = new();
        page.Open(sheet);
        // The control is picked by its place as the last number on the sheet. A number added
        // behind it would make the loop step through something else.
        var battle = sheet.Controls.OfType<DebugNumber>().Last();
        // Both ends are included. Any value whose screen can't be built throws here and fails the
        // test; the check below only looks at what the last value has left.
        for (var i = battle.Least; i <= battle.Most; i++) battle.Set(i);
        Assert.False(page.MadeUp.Menus.battleResult.Get()!.IsHidden());
    }

    /// <summary>Whoever turns the window goes on looking for the next battle where the hero stands.</summary>
    [Fact]
    public void TheNextBattleIsInSightInAWindowOfAnyShape()
    {
        // The size is set before the menus are begun, so they are first laid out in a wide window
        // and meet the portrait shape only through a later change.
        Display.Size = new(1280, 720);
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.Midway);
        _world.Wait(2);
        var next = menus.Player.campaignProgressions.GetFunnelCampaign().GetLastLocationIndexReached();
        // Misses are gathered instead of asserted one by one, so a failure lists each shape and
        // battle at once.
        List<string> lost = [];
        // The first shape comes back at the end, which shows that nothing is left displaced by the
        // shapes in between.
        foreach (var (width, height) in new[] { (540, 960), (1280, 720), (400, 900), (900, 700), (540, 960) })
        {
            Display.Size = new(width, height);
            _world.Wait(1);
            // Each active button is checked, not only that of the next battle. The pattern with
            // var always matches and merely names the centre; one is added to the indices because
            // they start at zero while battles are numbered from one.
            foreach (var button in SceneObject.FindAll<LevelButton>().Where(it => it.ActiveAndEnabled))
                if (button.RectTransform.OnScreen().Center is var at && !new Rect(0, 0, width, height).Contains(at)) lost.Add($"{width}x{height}: battle {button.LocationIndex + 1} of {next + 1} is at {at}");
        }
        Assert.Empty(lost);
    }

    /// <summary>Who stands above the button of the next battle leads there as well.</summary>
    [Theory, InlineData(540, 960), InlineData(1280, 720)]
    public void TheHeroOnTheRoadLeadsToTheNextBattle(int width, int height)
    {
        Display.Size = new(width, height);
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.Midway);
        _world.Wait(2);
        var next = menus.Player.campaignProgressions.GetFunnelCampaign().GetLastLocationIndexReached();
        var button = SceneObject.FindAll<LevelButton>().Single(it => it.ActiveAndEnabled && it.LocationIndex == next).RectTransform.OnScreen();
        // A whole button height above the centre is half a height beyond the upper edge, so the
        // tap lands on the figure and not within the button's own rectangle.
        EventRouter.TapAt(button.Center + new Vector2(0, button.Height));
        _world.Wait();
        Assert.True(menus.IsPopupOpen);
    }

    /// <summary>The picture beside a battle is small, and nobody would know whose shards these are.</summary>
    [Fact]
    public void TheMapTellsWhatABattleMayBring()
    {
        // The texts have to be loaded first, because the tooltip is compared with its words and
        // not with a term.
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.Midway);
        _world.Wait();
        var rewards = SceneObject.FindAll<LevelButton>().SelectMany(it => it.GetInChildren<Explanation>()).Where(it => it.ActiveAndEnabled).ToList();
        Assert.True(rewards.Count > 1, $"{rewards.Count} battles show a reward");
        rewards[0].ShowAtRest();
        Assert.Contains("With luck", ((TooltipManager)rewards[0].Tooltips()!).GetCurrentTooltip()?.Lines);
        // The tooltip is closed before the tap. Otherwise the last check would find it open even
        // if the tap had done nothing.
        menus.TooltipManager.HideCurrentTooltips(false);
        // So does a tap, which does not mean the battle.
        EventRouter.TapAt(rewards[0].RectTransform.OnScreen().Center);
        _world.Wait();
        // The two flags belong together: the tap must open the explanation and must not reach the
        // battle button, which would open a popup.
        Assert.Equal((true, false), (menus.TooltipManager.IsAnyTooltipOpen(), menus.IsPopupOpen));
    }

    /// <summary>Also as the next battle is about to open.</summary>
    [Theory, InlineData(0.5f), InlineData(1.6f)]
    public void TabsAnswerWhileStarsAreCounted(float after)
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.Won);
        // Index 5 is battle 6, the one that opens when the counting ends. The callback would put
        // its preview on the screen, which is what the tap on the tab has to prevent.
        menus.AfterVictory = () => menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(menus.Player.campaignProgressions.GetFunnelCampaign().CampaignId, 5, CampaignType.Standard);
        _world.Wait(after);
        var at = Taps.Buttons("UI/Tabs_Heroes").First().RectTransform.OnScreen().Center;
        // Press and release are sent apart with 0.3 seconds between them, so the counting goes on
        // while the finger is down. A press begun before the next battle opens must still count as
        // a tap when it ends.
        Devices.Simulate(new Finger(Finger.LeftButton, at, TouchPhase.Began));
        _world.Wait(0.3f);
        Devices.Simulate(new Finger(Finger.LeftButton, at, TouchPhase.Ended));
        // The wait is long enough for a callback that was merely delayed to show itself as a popup
        // over the heroes.
        _world.Wait(4);
        Assert.Equal((ScreenType.HeroCollection, false), (menus.navigation.GetCurrentScreen(), menus.IsPopupOpen));
    }

    /// <summary>
    /// Leafing away and back after one second must already show the final state that the
    /// undisturbed map is only asked for after more than six.
    /// </summary>
    [Fact]
    public void WhoeverTurnsThePageDoesNotWaitForThat()
    {
        new CampaignScreenPage().Begin(CampaignScreenPage.Won);
        _world.Wait(1);
        _world.Tap("right");
        _world.Tap("left");
        Assert.Equal(("8", "6"), (Stars(), LookOf("Level6")));
    }

    /// <summary>The land goes with the finger. Who comes back with it, hardly moves, or stops before half of the way, stays; behind the last part there is none.</summary>
    [Fact]
    public void ASwipeLeadsToTheNextPart()
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.Midway);
        _world.Wait();
        // Negative ways go to the left and bring the next part, positive ones bring the one
        // before. Each line starts from the part the line above has ended on, so the order of
        // these lines matters.
        Assert.Equal((true, false), (Swipe(-40), IsSecondPart()));
        // The finger comes back here: -300 and then 250 leave a net way of -50, and the last
        // movement points the other way.
        Assert.Equal((true, false), (Swipe(-300, 250), IsSecondPart()));
        Assert.Equal((true, false), (Swipe(300, -250), IsSecondPart()));
        // The second way of 0 keeps the finger still for four steps before it lifts. With 150 of
        // 540 covered, less than half, the map has to fall back.
        Assert.Equal((true, false), (Swipe(-150, 0), IsSecondPart()));
        // Before the first part there is nothing either. The land still follows the finger, but
        // returns on release.
        Assert.Equal((true, false), (Swipe(300), IsSecondPart()));
        Assert.Equal((true, true), (Swipe(-300), IsSecondPart()));
        // The same 150 that failed with a stop is enough when the finger lifts while still moving.
        Assert.Equal((true, false), (Swipe(150), IsSecondPart()));
        // Here the finger stops as well, but 300 is more than half of 540, so the page turns
        // without any momentum.
        Assert.Equal((true, true), (Swipe(-300, 0), IsSecondPart()));
        Assert.Equal((true, false), (Swipe(300), IsSecondPart()));

        // What a lesson points at stays where it is.
        TutorialManager lessons = new(null, null, menus, Placeholder.Of<ITracking>(), isTouchScreen: false);
        // The lesson only needs the action that prepares the campaign screen. While it lasts the
        // battles don't move at all, so Swipe returns false; after Destroy the same movement turns
        // the page again.
        lessons.StartTutorial(new() { id = "map", modals = [new() { beforeStart = [TutorialAction.PrepareCampaignScreenForTutorial] }] }, 0, out _, null, null);
        Assert.Equal((false, false), (Swipe(-300), IsSecondPart()));
        lessons.Destroy();
        Assert.Equal((true, true), (Swipe(-300), IsSecondPart()));

        // Index 20 is battle 21, which lies in the second part, whose first index is 15.
        static bool IsSecondPart() => SceneObject.FindAll<LevelButton>().Any(it => it.ActiveAndEnabled && it.LocationIndex == 20);

        // Whether the battles moved with the finger.
        bool Swipe(params float[] ways)
        {
            // The position is taken before the drag begins and compared before it ends, so the
            // slide after the release has no share in the result.
            var (map, before) = (SceneObject.FindAll<LevelMapWidget>().Single(), Battle());
            map.OnBeginDrag(new());
            foreach (var way in ways)
                for (var step = 0; step < 4; step++)
                {
                    // A way is spread over four steps of 0.1 seconds: -300 becomes four times -75.
                    // The waits give the movement a speed, which the map can tell from a finger at
                    // rest.
                    map.OnDrag(new() { Delta = new(way / 4, 0) });
                    _world.Wait(0.1f);
                }
            var moved = Battle() - before;
            map.OnEndDrag(new());
            _world.Wait();
            // Only the direction is compared with the net way. If nothing moved, the sign is 0 and
            // differs from that of any way whose sum is not 0.
            return Math.Sign(moved) == Math.Sign(ways.Sum());
        }

        // This relies on the same button being found first before and after the drag, or the
        // difference would compare two battles.
        static float Battle() => SceneObject.FindAll<LevelButton>().First(it => it.ActiveAndEnabled).RectTransform.OnScreen().Center.X;
    }

    /// <summary>
    /// Twenty victories put the next battle into the second part, but the address names location 0.
    /// An address that is given has to win over the place the map would choose itself.
    /// </summary>
    [Fact]
    public void WhoeverAsksForAnotherPartIsNotLedToTheLastBattle()
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.New);
        CampaignScreenPage.Win(menus, 20, isSeen: false);
        var campaign = menus.Player.campaignProgressions.GetFunnelCampaign().CampaignId;
        menus.viewCommandExecutor.ToHome(true);
        menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard, campaign, new(0, CampaignType.Standard, campaign));
        _world.Wait();
        Assert.Equal(0, SceneObject.FindAll<LevelButton>().Where(it => it.ActiveAndEnabled).Min(it => it.LocationIndex));
    }

    /// <summary>Nor does the place of a chest on another kind of map lead anybody astray.</summary>
    [Fact]
    public void AfterAChestElsewhereTheMapOpensWhereItWasSeenLast()
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.New);
        CampaignScreenPage.Win(menus, 20);
        var elite = menus.Player.campaignProgressions.GetCampaigns(CampaignType.Elite)!.Values.First();
        // The elite campaign is opened directly, since the player made here has not earned it by
        // playing.
        menus.viewCommandExecutor.CheatCampaignUnlock(CampaignType.Elite, elite.CampaignId);
        for (var i = 0; i < 4; i++)
        {
            elite.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), i, 3, false, 0, 0);
            // Each victory is marked as reached at once, so the elite map has none left to
            // celebrate when it opens.
            elite.MarkAllPendingLocationsAsReached();
        }
        elite.ResetLastCampaignBattleData();
        MadeUpPlayer.Claim(menus.Player);
        menus.viewCommandExecutor.ToCampaign(true, CampaignType.Elite);
        _world.Wait(2);
        _world.Tap("ClaimStarChest");
        // This confirms that the tap really claimed a chest. Without a claim the rest of the test
        // would pass for the wrong reason.
        Assert.Equal(1, elite.GetCampaignStarChestStateForPart(0).AmountClaimed);
        menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        _world.Wait();
        // The chest belonged to part 0 of the elite map. If that place were carried over, the
        // standard map would show index 0 instead of 15, the start of the part with the next
        // battle.
        Assert.Equal(15, SceneObject.FindAll<LevelButton>().Where(it => it.ActiveAndEnabled).Min(it => it.LocationIndex));
    }

    /// <summary>
    /// The place of a chest holds for one return only. The chest is claimed in the first part while
    /// the next battle lies in the second, so index 0 is expected right after it and index 15 on
    /// the next visit.
    /// </summary>
    [Fact]
    public void AfterAChestTheMapStaysWhereItWasAndTheNextTimeLeadsOn()
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.New);
        CampaignScreenPage.Win(menus, 20);
        MadeUpPlayer.Claim(menus.Player);
        menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        _world.Wait(2);
        _world.Tap("left");
        _world.Tap("ClaimStarChest");
        CloseChest(menus);
        Assert.Equal(0, FirstShown());
        menus.viewCommandExecutor.ToHome(true);
        menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        _world.Wait();
        Assert.Equal(15, FirstShown());

        static int FirstShown() => SceneObject.FindAll<LevelButton>().Where(it => it.ActiveAndEnabled).Min(it => it.LocationIndex);
    }

    private void CloseChest(MenuSystems menus)
    {
        // The loop goes on until both the chest screen and the reward popup are hidden, as one can
        // follow the other. After 40 taps it gives up without failing, and the caller's own check
        // has to notice. If both are hidden already, it doesn't tap at all.
        for (var taps = 0; taps < 40 && !(menus.chestScreen.Get()!.IsHidden() && menus.rewardPopup.Get()!.IsHidden()); taps++)
        {
            // The point is in the middle of the 540 wide window and close to its edge.
            EventRouter.TapAt(new(270, 9));
            _world.Wait(0.5f);
        }
        _world.Wait();
    }

    [Fact]
    public void ABossOpensTheNextPart()
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.NextPart);
        _world.Wait(6);
        // Battle 16 has index 15 and is the first of the second part, so finding its button also
        // shows that the map has moved on by itself.
        Assert.Equal("16", LookOf("Level16"));
        _world.Tap("left");
        // Grey does not only mean closed: a battle in the part left behind is muted too, just as
        // battle 6 is before it opens.
        Assert.Equal("grey 1", LookOf("Level1"));
        Assert.False(menus.campaignScreen.Get()!.IsHidden());
    }

    [Fact]
    public void EnoughStarsOpenAChestOnce()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.Midway);
        _world.Wait();
        var campaign = menus.Player.campaignProgressions.GetFunnelCampaign();
        Assert.True(campaign.GetCampaignStarChestStateForPart(0).IsPendingClaim);
        // Those of the part that lies ahead are not counted yet.
        foreach (var part in (int[])[1, 0])
        {
            // The first index of a part is its number times the battles per part. Part 1 is
            // visited first so that the map ends on part 0, which everything below looks at.
            menus.navigation.ToCampaign(campaign.CampaignType, null, new CampaignAddress(part * campaign.LevelsPerPart, campaign.CampaignType, campaign.CampaignId));
            _world.Wait();
            Assert.Equal(part == 0, SceneObject.FindAll<CampaignStarChestsProgressBar>().Any(it => it.ActiveAndEnabled));
        }
        var bar = SceneObject.FindAll<CampaignStarChestsProgressBar>().Single();
        // The star count is kept before the claim, for comparison with the bar after it.
        var (stars, chests) = (campaign.GetCampaignStarChestStateForPart(0).AmountOfStars, campaign.GetCampaignStarChestStateForPart(0).StarsForPartConfig);
        // While a chest waits, label and bar stop at its threshold even though the player has more
        // stars. With a threshold of 10 and 14 stars, the label would read 10/10.
        Assert.Equal(($"{chests[0].stars}/{chests[0].stars}", chests[0].stars), (Progress(), Reached()));
        _world.Tap("ClaimStarChest");
        Assert.Equal((false, 1), (campaign.GetCampaignStarChestStateForPart(0).IsPendingClaim, campaign.GetCampaignStarChestStateForPart(0).AmountClaimed));
        // The button has to vanish with the claim, so that a second tap can't ask for the same
        // chest.
        Assert.Empty(Taps.Buttons("ClaimStarChest"));
        // It goes on when the player is back to see it.
        Assert.Equal(($"{stars}/{chests[1].stars}", chests[0].stars), (Progress(), Reached()));
        // The label already counts towards the second chest, while the bar stays at the first
        // threshold. Only when the chest is out of the way may it fill up to the real number.
        CloseChest(menus);
        Assert.Equal(stars, Reached());

        string? Progress() => bar.GetInChildren<TextLabel>().Select(it => it.Text).SingleOrDefault(it => it.Contains('/'));
        // The right anchor of the fill is a share of the whole bar, whose end stands for the last
        // chest. At 0.5 with a last threshold of 30 this gives 15; rounding removes the error of
        // the fraction.
        int Reached() => (int)MathF.Round(bar.GetInChildren<Image>().Single(it => it.SceneObject.Name == "Fill").RectTransform.AnchorMax.X * chests[^1].stars);
    }

    [Fact]
    public void ALockedCampaignSellsTheShardsOfWhoeverOpensIt()
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.Mirror);
        _world.Wait();
        var campaign = menus.Player.campaignProgressions.GetCampaigns(CampaignType.Mirror)!.Values.First();
        var offer = Assert.Single(SceneObject.FindAll<BremTemplateOfferWidget>(), it => it.ActiveAndEnabled).CurrentOfferProduct;
        Assert.Equal(campaign.GetUnlockOffer(), offer.offerConfigId);
        var needed = campaign.UnlockConditionsConfig!.requiredUnits!.unlockedUnitIds!;
        // Rewards are matched by their text. The colon closes the id, so a hero whose id is only
        // the beginning of another one doesn't match.
        Assert.All(offer.rewards!, reward => Assert.Contains(needed, hero => reward.ToString()!.Contains($"shards_{hero}:", StringComparison.Ordinal)));
        // Until then not even its first battle can be fought.
        _world.Tap("Level1");
        // A hidden preview alone could also mean that the tap missed, so the next line asks for
        // the explanation that the tap must bring up.
        Assert.True(menus.battlePreviewPopup.Get()!.IsHidden());
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/CampaignScreen_LockedLevel_Title");
    }

    /// <summary>Who has just come is demanded by the first battle only, and is weaker than everybody else.</summary>
    [Fact]
    public void WhoeverOneBattleDemandedStaysAtHomeInTheNext()
    {
        // The number serves as the size of the lineup and as the end of the key under which it is
        // saved, so both have to stay the same.
        const int Places = 5;
        KalnHomePage page = new();
        page.Begin("New");
        MadeUpPlayer.WinBattles(page.Player, 14);
        var player = page.Player.Progression;
        var campaign = player.campaignProgressions.GetCampaigns(CampaignType.Mirror)!.Values.First();
        var hero = Assert.Single(campaign.GetCampaignBattle(0)!.requiredUnits!);
        var first = LineupHelper.GetCampaignLineup(campaign, 0, player.UnitProgression, Places);
        // The lineup with the demanded hero is saved as if it had been used, so the second request
        // has a reason to bring him along again.
        player.UnitProgression.SetBattleLineupLocally($"{campaign.CampaignId}_{Places}", first);
        var next = LineupHelper.GetCampaignLineup(campaign, 1, player.UnitProgression, Places);
        // The full length matters as well: his place has to be taken by somebody else, not left
        // empty.
        Assert.Equal((true, Places, false), (first.Contains(hero), next.Length, next.Contains(hero)));
    }

    /// <summary>Each campaign opens once the player has read about it, and what waits for that goes on after the last one.</summary>
    [Fact]
    public void CampaignsOpenOneAfterTheOther()
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.New);
        var done = 0;
        Assert.False(menus.viewCommandExecutor.ShowCampaignUnlockedPopupIfNecessary(() => done++));
        // With nothing to tell, the method returns false and runs the callback at once, so the
        // count is 1 before any campaign opens.
        Assert.Equal(1, done);
        var campaign = menus.Player.campaignProgressions.GetFunnelCampaign();
        for (var battle = 0; battle < campaign.GetNumberOfLocations(); battle++)
        {
            campaign.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), battle, 3, false, 0, 0);
            campaign.MarkAllPendingLocationsAsReached();
        }
        // The last victory brings somebody who knows the next road.
        menus.Player.UnitProgression.AscentOrEvolveOrUnlockUnit("vuoYorrick");
        // Somebody may ask again while it is told, and both go on.
        for (var i = 0; i < 2; i++) Assert.True(menus.viewCommandExecutor.ShowCampaignUnlockedPopupIfNecessary(() => done++));
        _world.Wait();
        foreach (var (type, id) in new[] { (CampaignType.Standard, "campaign2"), (CampaignType.Elite, "elite1") })
        {
            // Both callbacks are still held back and the campaign is still closed while its popup
            // is on show. It is the tap on the button that unlocks it, in the order of this list.
            Assert.Equal((1, false), (done, menus.Player.campaignProgressions.IsCampaignUnlocked(type, id)));
            _world.Tap("UI/CampaignUnlocked_Continue_Button");
            Assert.True(menus.Player.campaignProgressions.IsCampaignUnlocked(type, id));
            _world.Wait();
        }
        // One call came at the start and two from the requests made while the popups were pending.
        // None was dropped or run twice.
        Assert.Equal(3, done);
        // The map knows the way without being opened anew.
        Taps.Buttons("right").First().Clicked.Send();
        Assert.DoesNotContain(SceneObject.FindAll<LockedChapterWidget>(), it => it.ActiveAndEnabled);
        // The widget is inactive by now, so it has to be searched for among hidden objects too,
        // and is then filled by hand.
        var locked = menus.campaignScreen.Get()!.GetInChildren<LockedChapterWidget>(inactive: true)[0];
        locked.Show(campaign, menus.Player);
        Assert.Contains(locked.GetInChildren<Localize>(), it => it.Term == "UI/CampaignScreen_ComingSoon_Description");
        locked.Show(null, menus.Player);
        // Chests that were left behind are marked on the way back.
        Assert.Equal(
            $"{menus.Player.ImprovementCalculator.GetForCampaignGameModeButton(CampaignType.Standard, campaign.CampaignId).amount}",
            Taps.Buttons("left").First().GetInChildren<CountDot>().Single().GetInChildren<TextLabel>()[0].Text);

        // The button of the elite campaign has jumped, and does so only once.
        Assert.False(campaign.RecentlyUnlocked);

        // The map opens where the player looked last, or else fought.
        var (campaigns, map) = (menus.Player.campaignProgressions, menus.campaignScreen.Get()!);
        // The last played campaign is set apart from the last viewed one, so the rounds below can
        // tell which of them the map has followed.
        campaigns.SetLastPlayedCampaign(CampaignType.Standard, "campaign2");
        foreach (var (viewed, expected) in (ReadOnlySpan<(string, string)>)[(campaign.CampaignId, campaign.CampaignId), ("", "campaign2")])
        {
            campaigns.SetLastViewedCampaign(CampaignType.Standard, viewed);
            map.Show();
            // Show records the campaign it opens as the last viewed one, so reading that value
            // back tells where the map went.
            Assert.Equal(expected, campaigns.GetLastViewedCampaignId(CampaignType.Standard));
        }
        Taps.Buttons("left").First().Clicked.Send();
        // Leafing records it as well, not only opening the map.
        Assert.Equal(campaign.CampaignId, campaigns.GetLastViewedCampaignId(CampaignType.Standard));
    }

    /// <summary>Whether it is told while the menus come up or on the map, and although a power level waits.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ANewCampaignIsToldOnTheWayToTheNextBattle(bool isArriving)
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.New);
        var player = menus.Player;
        // The menus go home first, so the victories are made while the map is out of sight and it
        // has to be entered anew.
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        CampaignScreenPage.Win(menus, 11);
        var campaign = player.campaignProgressions.GetFunnelCampaign();
        // Index 11 is completed without being marked as reached, so the map still has this victory
        // to show when it opens.
        campaign.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), 11, 3, false, 0, 0);
        BattleStartPage.EarnPowerLevels(player);
        Assert.True(player.playerProgression.HasUnclaimedPowerLevelUp());
        // The daily bonus is marked as checked, which keeps its check out of the way on arrival.
        player.questProgression.DidCheckForDailyLoginBonusInThisSession = true;
        var isNextBattleShown = false;
        menus.AfterVictory = () => isNextBattleShown = true;
        if (isArriving) new MetaStrategy(menus, player).OnLoaderStartedFadingOut(isInitialAppLoad: false, isStartOfSession: false);
        else menus.viewCommandExecutor.ToCampaign(false, CampaignType.Standard);
        _world.Wait();
        _world.Tap("UI/CampaignUnlocked_Continue_Button");
        _world.Wait(8);
        // Power levels were earned above, yet their screen must not come between the new campaign
        // and the next battle.
        Assert.True(menus.powerLevelUp.Get()!.IsHidden());
        Assert.Equal(
            (ScreenType.BattleCampaign, KalnNavigation.KALN_BATTLE_SCREEN_CAMPAIGN, true),
            (menus.navigation.GetCurrentScreen(), Preferences.Get(KalnNavigation.KALN_BATTLE_SCREEN_KEY), isNextBattleShown));
    }

    /// <summary>After a victory the map tells of them when the stars have been counted. Otherwise they wait at home, where each visit tells of one.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void NewPowerLevelsComeAfterVictoriesOrWaitAtHome(bool hasWon)
    {
        var menus = new CampaignScreenPage().Begin(CampaignScreenPage.New);
        var (player, screen) = (menus.Player, menus.powerLevelUp.Get()!);
        menus.viewCommandExecutor.ToHome(false);
        CampaignScreenPage.Win(menus, 4);
        if (hasWon) player.campaignProgressions.GetFunnelCampaign().CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), 4, 3, false, 0, 0);
        BattleStartPage.EarnPowerLevels(player);
        menus.viewCommandExecutor.ToCampaign(false, CampaignType.Standard);
        // The stars are read before any time passes, so this is the count before the new victory
        // is added.
        var before = Stars();
        Assert.True(screen.IsHidden());
        _world.Wait(5);
        // Both values turn on the same condition: after a victory the stars have changed and the
        // screen is up, without one neither has happened.
        Assert.Equal((!hasWon, hasWon), (screen.IsHidden(), Stars() != before));
        Hide();
        while (player.playerProgression.HasUnclaimedPowerLevelUp())
        {
            // The level is read before the visit. Each visit must claim exactly one, and hiding
            // the screen must not claim another; the loop then repeats until none is left.
            var level = player.playerProgression.GetClaimedPowerLevel().GetValue();
            menus.viewCommandExecutor.ToHome(true);
            _world.Wait(5);
            Assert.Equal((false, level + 1), (screen.IsHidden(), player.playerProgression.GetClaimedPowerLevel().GetValue()));
            Hide();
            Assert.Equal((true, level + 1), (screen.IsHidden(), player.playerProgression.GetClaimedPowerLevel().GetValue()));
        }

        void Hide()
        {
            screen.AnimateHide();
            _world.Wait(3);
        }
    }

    [Fact]
    public void TheBattleTabLeadsToTheNextBattleAndTellsWhatOpensTheRest()
    {
        var menus = new GameModesPage().Begin(GameModesPage.New);
        _world.Wait();
        EventRouter.TapAt(Taps.Buttons(nameof(GameModeWavesSection)).First().RectTransform.OnScreen().Center);
        // The message is looked for shortly after the tap, while it is still on show.
        _world.Wait(0.2f);
        Assert.Equal("UI/Campaign2_UnlockAfterLevel15_Flyout", SceneObject.FindAll<PoolableFlyout>().Single(it => it.ActiveAndEnabled).Text.Term);
        Assert.Equal(ScreenType.BattleGameModes, menus.navigation.GetCurrentScreen());
        // This tap takes the way that is open, in contrast to the closed mode above. Going back
        // from the map has to end on the list of modes again.
        _world.Tap("UI/GameModes_Map");
        Assert.Equal(ScreenType.BattleCampaign, menus.navigation.GetCurrentScreen());
        menus.campaignScreen.Get()!.HandleOnBackButtonPressed();
        Assert.Equal(ScreenType.BattleGameModes, menus.navigation.GetCurrentScreen());
    }

    [Theory]
    [InlineData(nameof(HeroReleaseEventGameModeButton), "UI/HeroReleaseEvent_Teaser_DidntStartYet"), InlineData(nameof(SeasonalEventGameModeButton), "UI/SeasonalEvent_Teaser_DidntStartYet")]
    [InlineData(nameof(LinearHeroEventGameModeButton), "UI/LinearHeroEvent_GameModeButton_Flyout"), InlineData(nameof(GameModeSyncPvpEventSection), "UI/SyncPvp_GameModeButton_Flyout")]
    public void WhatIsOnlyAnnouncedAnswersInItsOwnWords(string card, string words)
    {
        new GameModesPage().Begin(GameModesPage.Announced);
        _world.Wait();
        // The click is raised on the card itself, so the test doesn't depend on where the card
        // lies in the scrolling list.
        SceneObject.Find(card)!.Get<AGameModeButton>()!.HandleOnClicked();
        _world.Wait(0.2f);
        Assert.Equal(words, SceneObject.FindAll<PoolableFlyout>().Single(it => it.ActiveAndEnabled).Text.Term);
    }

    [Fact]
    public void WhoeverIsTooWeakForAnEventIsToldHowLongThereIsToGetThere()
    {
        new GameModesPage().Begin(GameModesPage.TooWeak);
        _world.Wait();
        Assert.All(
            (string[])[nameof(HeroReleaseEventGameModeButton), nameof(LegendaryEventGameModeButton), nameof(MachinesOfWarEventGameModeButton), nameof(GameModeSyncPvpEventSection)],
            card => Assert.NotEmpty(SceneObject.Find(card)!.Transform.GetInChildren<Countdown>(inactive: false)));
        // The guild's boss is the counterexample: its card shows no countdown in the same state.
        Assert.Empty(SceneObject.Find(nameof(GuildBossGameModeSection))!.Transform.GetInChildren<Countdown>(inactive: false));
    }

    [Fact]
    public void LiveEventsWaitUntilALessonIsOver()
    {
        var menus = new GameModesPage().Begin(GameModesPage.AllEvents);
        _world.Wait();
        // One page is used for both rounds, first with a lesson and then without, so the events
        // have to come back by themselves when it ends.
        foreach (var isTaught in (bool[])[true, false])
        {
            menus.TutorialStarter.SetProxy(Answers.Create<IMetaGameTutorialStarter>((question, _) => question == nameof(IMetaGameTutorialStarter.IsAnyTutorialActive) ? isTaught : null));
            _world.Wait(0.2f);
            // The arena is no live event and has to be there in both rounds. It shows that the
            // list as a whole wasn't empty.
            Assert.Equal((!isTaught, true), (IsThere<ALiveEventGameModeButton>(), IsThere<GameModePvpSection>()));
        }

        static bool IsThere<T>() where T : AGameModeButton => SceneObject.FindAll<T>().Any(it => it.ActiveAndEnabled);
    }

    private static string Stars() => SceneObject.FindAll<CampaignStarChestsProgressBar>()[0].GetInChildren<TextLabel>()[0].Text;

    [Fact]
    public void ASeasonOfTheArenaEndsWhileThePlayerLooks()
    {
        GameModesPage page = new();
        var menus = page.Begin(GameModesPage.AllEvents);
        _world.Wait();
        // The end of an event would show all cards anew.
        page.Player.Data.liveEvents.liveEvents.Clear();
        menus.Refresh();
        _world.Wait();
        var season = menus.Player.pvpProgression.GetCurrentSeason()!;
        Assert.True(TellsTime());
        // The shift is the distance from the unshifted client time to five seconds after the end
        // of the season, in ticks. If the season ends in two days, the clock moves on by two days
        // and five seconds.
        TimeManager.SetTimeTravel((season.GetSeasonEndOn().AddSeconds(5) - TimeManager.CurrentClientTimeUtcNoTimeTravel()).Ticks, null);
        _world.Wait(2);
        // The result is kept and the clock set back before anything is asserted. The shift is
        // static, so a failure in between would leave it to the tests that follow.
        var isOver = !TellsTime();
        TimeManager.SetTimeTravel(0, null);
        Assert.True(isOver);

        bool TellsTime() => SceneObject.Find(nameof(GameModePvpSection))!.Transform.GetInChildren<TextLabel>(inactive: false)
            .Any(it => it.Text.StartsWith($"{KalnLocalization.PvP.GetLeagueName(season.GetLeagueVisualId())}, ", StringComparison.Ordinal));
    }

    /// <summary>The number of a battle, or the sign that stands in its place.</summary>
    private static string LookOf(string level)
    {
        // The first label found under the button is taken, so a label added in front of the number
        // would change what is read here.
        var number = Taps.Buttons(level).First().GetInChildren<TextLabel>()[0];
        return number.Color == Engine.Views.Theme.Color("muted") ? $"grey {number.Text}" : number.Text;
    }

    [Fact]
    public void CardsOfModesTellWhatWaitsBehindThem()
    {
        var menus = new GameModesPage().Begin(GameModesPage.AllEvents);
        _world.Wait();
        var season = menus.Player.pvpProgression.GetCurrentSeason()!;
        // Its league, and how long the season lasts.
        Assert.Contains(WordsOn(nameof(GameModePvpSection)), it => it.StartsWith($"{KalnLocalization.PvP.GetLeagueName(season.GetLeagueVisualId())}, ", StringComparison.Ordinal));
        Assert.Contains(WordsOn(nameof(LegendaryEventGameModeButton)), it => it.StartsWith(HudTexts.Get("UI/HeroReleaseScreen_ScorePointProgressBar_Text"), StringComparison.Ordinal) && it.EndsWith("0 20", StringComparison.Ordinal));
        // For whom the player fought last there.
        Assert.Contains(WordsOn(nameof(GameModeWavesSection)), it => it.EndsWith(KalnLocalization.Units.GrandAllianceName(menus.Player.WavesProgression.GetGrandAllianceIdOfLastSelectedTrack()), StringComparison.Ordinal));
        // A machine that nobody has seen yet is what its event tells first.
        Assert.Contains(HudTexts.Get("UI/MoW_Event_Interstitial_Popup_Subheadline_NewMoW"), WordsOn(nameof(MachinesOfWarEventGameModeButton)));

        // What battles have earned can be opened there; the next step brings something else, and the hero keeps his name.
        Assert.Equal(2, SceneObject.Find(nameof(HeroReleaseEventGameModeButton))!.Transform.GetInChildren<RewardWidget>(inactive: false).Count());
        Assert.DoesNotContain(HudTexts.Get("UI/GuildWars_GameModeButton_Reward"), WordsOn(nameof(HeroReleaseEventGameModeButton)));

        // At the end of its way lies what the next step brings, also for whoever can buy nothing there yet.
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.hreCurrency, 0);
        // The currency is changed on the player directly, so the cards have to be refreshed before
        // they can show it.
        menus.Refresh();
        _world.Wait(0.2f);
        Assert.All(
            (string[])[nameof(HeroReleaseEventGameModeButton), nameof(LinearHeroEventGameModeButton), nameof(LegendaryEventGameModeButton), nameof(SeasonalEventGameModeButton)],
            card => Assert.NotEmpty(SceneObject.Find(card)!.Transform.GetInChildren<RewardWidget>(inactive: false)));

        // Each campaign has its elite one beside it, which opens with a tap as soon as it can.
        Assert.Equal(3, SceneObject.FindAll<GameModeCampaignSection>().Length);
        // They stand below the edge, and a sign tells that the list goes on.
        var list = SceneObject.FindAll<GameModeCampaignSection>()[0].GetInParents<ScrollRect>()!;
        var hint = list.Transform.First(it => it.SceneObject.Name == "GoesOn").SceneObject;
        Assert.True(hint.ActiveSelf);
        // A position of zero is the lower end of the list. The hint has to go there, and the
        // campaign cards come into view, which the tap on the elite one needs.
        list.NormalizedPosition = Vector2.Zero;
        _world.Wait(0.2f);
        Assert.False(hint.ActiveSelf);
        var elite = SceneObject.FindAll<GameModeCampaignSection>()[0].GetInChildren<Image>().First(it => it.SceneObject.Name == "devil");
        EventRouter.TapAt(elite.RectTransform.OnScreen().Center);
        _world.Wait(0.2f);
        Assert.Equal(ScreenType.BattleCampaign, menus.navigation.GetCurrentScreen());
        menus.campaignScreen.Get()!.HandleOnBackButtonPressed();
        _world.Wait();

        // Somebody is seen on each.
        Assert.All(LiveEventFace.All, it => Assert.NotNull(it.Hero(menus.Player, it.GetLiveEvent(menus.Player)!)));

        // What is made anew each time keeps its place before the others.
        menus.Refresh();
        _world.Wait(0.2f);
        // The first child beside the cards must carry no game mode button. If rebuilt cards were
        // put at the very front, this one would be found instead.
        Assert.Null(SceneObject.Find(nameof(LegendaryEventGameModeButton))!.Transform.Parent!.First().SceneObject.Get<AGameModeButton>());

        // All about an event that gives more is a tap away.
        var more = Taps.Buttons("LiveEvent").First(it => it.GetInChildren<TextLabel>().Any(label => label.Text == "x2"));
        // The card is chosen by its x2 label, because several events can share the same button
        // name.
        EventRouter.TapAt(more.RectTransform.OnScreen().Center);
        _world.Wait();
        Assert.False(menus.liveEventPopup.Get()!.IsHidden());

        static IEnumerable<string> WordsOn(string card) => SceneObject.Find(card)!.Transform.GetInChildren<TextLabel>(inactive: false).Select(it => it.Text);
    }
}
