/*
 * Tests the client's ready-made widgets and what they draw on: sprite lookup, progress bars,
 * pooled widgets, buttons that need a connection, waiting texts and the visibility of screens.
 * Each test makes its own World, lets time pass only through Wait or Step, and disposes it at the
 * end. Fake and Answers objects stand in for the services, and callbacks write into local lists
 * and counters that are compared afterwards. Feature parts and connectivity are reached through
 * static members, so the tests that change them set them back before they end.
 */
using Engine;
using Engine.Views;
using KalnBattle.Tests;
using KalnMeta;

namespace KalnClient.Tests;

public class WidgetTests
{
    /// <summary>Servers name what they mean; a name without a picture must not leave a blank square.</summary>
    [Theory]
    [InlineData("navigation.Forge", true), InlineData("shop.Gems", true), InlineData("Events.seasonalEvent.GameModeSprite.harvest", true), InlineData("book/epic", true), InlineData("campaign1.Elite", true)]
    [InlineData("trait_faction_nhorv", true), InlineData("trait_Flying", true), InlineData("simple_faction_nhorv", true), InlineData("stat_hp", true), InlineData("damage_Flame", true)]
    [InlineData("trait_Unheard", false), InlineData("damage_", false), InlineData("anything", false), InlineData("", false), InlineData(null, false)]
    public void ConfigurationsNamePictures(string? id, bool isKnown)
    {
        using var world = new World(new(540, 960));
        // FindSprite answers null for an unknown name, and a prefix with nothing after it, such as
        // "damage_", is unknown too.
        Assert.Equal(isKnown, KalnVisuals.FindSprite(id) != null);
        // This lookup gives some sprite for any id that has text, known or not; only null and the
        // empty string give null.
        Assert.Equal(string.IsNullOrEmpty(id), KalnVisuals.GetSpriteFromId(id) == null);
        // The same pair for quests: the nullable form shows that a name is unknown, the other
        // gives a picture even for null.
        Assert.Equal((isKnown, true), (KalnVisuals.QuestSpriteNullable(id) != null, KalnVisuals.QuestSprite(id) != null));
    }

    /// <summary>An ability is known again by its sign: in battle, in tooltips and on the hero's page.</summary>
    [Theory]
    [InlineData("Heal_TwistedScience", true, "Heal"), InlineData("Repair_GalvanicField", true, "Repair"), InlineData("PowerUp_HeroSpawn_SwordChampion", false, "PowerUp_HeroSpawn")]
    public void VariantsOfAnAbilityShareItsSign(string ability, bool isActive, string sign)
    {
        using var world = new World(new(540, 960));
        // Same compares the objects themselves, not their looks. The name isn't simply cut at its
        // first underscore: "Heal_TwistedScience" leads to "Heal", but
        // "PowerUp_HeroSpawn_SwordChampion" to "PowerUp_HeroSpawn".
        Assert.Same(KalnVisuals.AbilitySprite(sign, isActive), KalnVisuals.AbilitySprite(ability, isActive));
        // Without the flag the lookup has to arrive at the same picture as with the right one.
        Assert.Same(KalnVisuals.AbilitySprite(sign, isActive), KalnVisuals.AbilitySprite(ability));
    }

    /// <summary>A template and what lies in it. What says nothing has the sign for what is unknown.</summary>
    [Theory, InlineData("sword", 1), InlineData("badge, quest_SlayEnemies, trait_Flying", 2), InlineData("badge,sword,unheard", 2), InlineData("layers,sword", 1), InlineData("unheard,sword,shield", 0), InlineData("unheard", 1), InlineData("", 0)]
    public void ConfigurationsPutPicturesTogether(string ids, int shown)
    {
        using var world = new World(new(540, 960));
        var place = Pieces.Layer("Place");
        KalnWidgets.InstantiateCompositeSprite(ids, place.Transform, Color.White);
        // Counts only images that have a sprite, so an empty place in a template does not count.
        // The first name is the template: an unknown one followed by others shows nothing, while
        // an unknown name alone shows one picture. Blanks after a comma do no harm.
        Assert.Equal(shown, place.GetInChildren<Image>().Count(image => image.Sprite != null));
    }

    /// <summary>Nobody reads "Loading" for ever where nothing can come, and an answer is not written over.</summary>
    [Fact]
    public void WhoeverWaitsForAServerThatIsGoneReadsIt()
    {
        using var world = new World(new(540, 960));
        new SettingsPage().Begin(SettingsPage.Account);
        new SceneObject("Globals").Add<Globals>().gameServices = SettingsPage.MakeAccount();
        var label = Pieces.Text("", "body", Pieces.Layer("Place"));
        WaitingWords.Show(label, "UI/QuestScreen_Loading");
        List<string> read = [];
        // Each round lasts two seconds and null means that no answer came. The label still says
        // that it loads after two seconds and gives up by the fourth. The answer in the third
        // round must still stand two seconds later.
        foreach (var answer in (string?[])[null, null, "UI/GuildWars_WarStatus_Missing"])
        {
            if (answer != null) label.Say(answer);
            world.Wait(2);
            // Reads the key of the text and not its words, so the test does not depend on a
            // language.
            read.Add(label.Get<Localize>()!.Term);
        }
        Assert.Equal(["UI/QuestScreen_Loading", WaitingWords.Offline, "UI/GuildWars_WarStatus_Missing"], read);
    }

    /// <summary>A clock that skips a second looks broken.</summary>
    [Theory, InlineData(60), InlineData(7)]
    public void WhatIsDueOnceASecondKeepsItsPace(int framesASecond)
    {
        using var world = new World(new(540, 960));
        var (everySecond, times) = (new IntervalScheduler(1), 0);
        // A hundred seconds in frames: 6000 at 60 a second, 700 at 7. If each interval began anew
        // at the frame that noticed it, small delays would add up and the count would fall behind.
        // One more or less is allowed for rounding at the edges.
        for (var frame = 0; frame < 100 * framesASecond; frame++)
        {
            if (everySecond.IsScheduled()) times++;
            world.Step(1f / framesASecond);
        }
        Assert.InRange(times, 99, 101);
        // Nothing that was missed is made up for.
        for (var i = 0; i < 30; i++) world.Step(1);
        // Thirty seconds went by without a question, yet only one call is due.
        Assert.True(everySecond.IsScheduled());
        Assert.False(everySecond.IsScheduled());
        // Half of it is left after a pause.
        world.Step(0.5f);
        // The five seconds of the pause do not count. Before it 0.5 had passed; 0.4 more makes
        // 0.9, which is not due, and another 0.2 makes 1.1, which is.
        everySecond.IsPaused = true;
        for (var i = 0; i < 5; i++) world.Step(1);
        Assert.False(everySecond.IsScheduled());
        everySecond.IsPaused = false;
        world.Step(0.4f);
        Assert.False(everySecond.IsScheduled());
        world.Step(0.2f);
        Assert.True(everySecond.IsScheduled());
        // Whoever wants another pace sees it at once.
        everySecond.SetInterval(1);
        Assert.False(everySecond.IsScheduled());
        everySecond.SetInterval(5);
        Assert.Equal((true, false), (everySecond.IsScheduled(), everySecond.IsScheduled()));
    }

    [Theory, InlineData(1, "attempt left today"), InlineData(2, "attempts left today"), InlineData(0, "New attempts in 3h 0m")]
    public void TheWordsBesideAttemptsFitTheirNumber(int left, string words)
    {
        using var world = new World(new(1080, 1920));
        // Loads the game's texts, since the test compares finished words and not keys.
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        // The answers all follow from left, so the row sees a consistent state: with 0 nothing can
        // be spent and the three hours until the reset are shown.
        var tokens = Fake<ICampaignTokenProgression>.New().On("GetCurrentAmount", _ => left).On("CanSpendDefaultAmount", _ => left > 0).On("TimeUntilNextReset", _ => TimeSpan.FromHours(3));
        var row = CampaignTokens.Create(new SceneObject("Canvas", typeof(Canvas)), 600);
        row.Show(tokens.Object);
        Assert.Equal(words, row.tokensLeft.Label.Text);
    }

    [Fact]
    public void WhatNeedsAConnectionWaitsForOne()
    {
        using var world = new World(new(1080, 1920));
        var button = Shape.New<Button>("Start", "button.primary", new SceneObject("Canvas", typeof(Canvas)));
        List<bool> taps = [];
        var flyouts = Fake<IFlyoutManager>.New();
        var sign = Pieces.Sign("gift", "text", button, 52).SceneObject;
        var it = OnlineOfflineButton.On(button);
        it.Init(taps.Add, flyouts.Object);
        // From here a tap reports true only while there is a connection and the button is not
        // busy. The sign on the button is hidden whenever a tap would be refused.
        it.Show(isOnlineOnly: true);
        button.Clicked.Send();
        GlobalEvents.ConnectivityChanged(false);
        Assert.False(sign.ActiveSelf);
        button.Clicked.Send();
        GlobalEvents.ConnectivityChanged(true);
        Assert.True(sign.ActiveSelf);
        // Being busy ends by itself after the timeout of one second, so the tap made at once is
        // refused and the one after 1.5 seconds goes through.
        it.SetBusy(true, timeoutInSeconds: 1);
        Assert.False(sign.ActiveSelf);
        button.Clicked.Send();
        world.Wait(1.5f);
        Assert.True(sign.ActiveSelf);
        button.Clicked.Send();
        // What it waits for goes on when its page is closed and opened again.
        it.SetBusy(true, timeoutInSeconds: 1);
        it.SceneObject.SetActive(false);
        // The timeout also counts while the button is hidden: after 0.5 seconds it is still busy,
        // and Show does not end that. Another 0.7 makes 1.2, past the limit of 1, so it is free
        // before it is shown again.
        world.Wait(0.5f);
        it.SceneObject.SetActive(true);
        it.Show(isOnlineOnly: true);
        Assert.True(it.IsBusy);
        it.SceneObject.SetActive(false);
        world.Wait(0.7f);
        Assert.False(it.IsBusy);
        it.SceneObject.SetActive(true);
        // In order: online, offline, busy, free again. The two calls to the flyouts match the two
        // refused taps.
        Assert.Equal([true, false, false, true], taps);
        Assert.Equal(2, flyouts.Calls.Count);

        it.Show(isOnlineOnly: false);
        GlobalEvents.ConnectivityChanged(false);
        button.Clicked.Send();
        Assert.True(taps[^1]);
        // Connectivity is told to everybody, so it is set back for whatever runs next.
        GlobalEvents.ConnectivityChanged(true);
    }

    /// <summary>The steps of a result screen wait for it.</summary>
    [Theory]
    [InlineData(ProgressBarAnimationInterruptionHandling.ContinueAnimationAfterBecomingActive, false)]
    [InlineData(ProgressBarAnimationInterruptionHandling.ImmediatelySetFinalValueAndStopAnimationAfterBecomingActive, true)]
    public void ABarThatWasHiddenWhileItGrewStillComesToItsEnd(ProgressBarAnimationInterruptionHandling handling, bool atOnce)
    {
        using var world = new World(new(1080, 1920));
        var bar = RectProgressBar.Create(new SceneObject("Canvas", typeof(Canvas)), Align.MiddleCenter, 0, 0, 200, 30);
        var ends = 0;
        bar.Init(10);
        bar.ImmediatelySetValue(2);
        bar.AnimateToValue(8, () => ends++, interruptionHandling: handling);
        world.Wait(0.2f);
        bar.SceneObject.SetActive(false);
        world.Wait(2);
        // Growth stands still while the bar is hidden: two seconds would have been enough to reach
        // 8, but the value stays somewhere between 2 and 8.
        var between = bar.CurrentProgress;
        Assert.InRange(between, 2.1f, 7.9f);
        bar.SceneObject.SetActive(true);
        // Compares the count of ends exactly but the progress within 0.5, as a growth that goes on
        // may already have moved a little when the bar becomes active.
        Assert.Equal((atOnce ? 1 : 0, atOnce ? 8 : between), (ends, bar.CurrentProgress), (expected, now) => expected.Item1 == now.Item1 && MathF.Abs(expected.Item2 - now.Item2) < 0.5f);
        world.Wait(2);
        Assert.Equal((1, 8), (ends, bar.CurrentProgress));
        // A finished growth has nothing left to resume, so hiding and showing the bar again must
        // not report a second end.
        bar.SceneObject.SetActive(false);
        bar.SceneObject.SetActive(true);
        world.Wait(2);
        Assert.Equal(1, ends);
    }

    [Theory]
    [InlineData(0.02f, 4)]
    [InlineData(0.5f, 97)]
    [InlineData(1, 194)]
    public void EvenASmallShareOfABarIsSeen(float share, float width)
    {
        using var world = new World(new(1080, 1920));
        var bar = RectProgressBar.Create(new SceneObject("Canvas", typeof(Canvas)), Align.MiddleCenter, 0, 0, 200, 30);
        // No Init here, so the value is used as a share of 1. A full bar fills 194 of the 200
        // units, half of it 97. A share of 0.02 makes 3.88, which lies within the tolerance of 0.5
        // around 4.
        bar.ImmediatelySetValue(share);
        Assert.Equal(width, bar.Get<ResizeableProgressBarContainerUsingAnchors>()!.Target.Rect.Width, 0.5f);
    }

    /// <summary>Whoever reads a wrong rank in the content must not take it for the lowest or highest.</summary>
    [Theory, InlineData(-1, true), InlineData(0, false), InlineData(8, false), InlineData(9, true)]
    public void ARankThatDoesNotExistHasTheSignForWhatIsUnknown(int rank, bool isUnknown)
    {
        using var world = new World(new(540, 960));
        List<string> told = [];
        // Listens before the sprite is asked for, as the message comes during the lookup.
        world.Logged += (_, text, _) => told.Add(text);
        Assert.Equal(isUnknown, KalnVisuals.RankSprite(rank).Sprite == KalnVisuals.GeneralUnknownSprite());
        // Ranks 0 to 8 exist and must be found without a message. The ones just outside, -1 and 9,
        // give exactly one, whose wording is compared in full.
        Assert.Equal(isUnknown ? [$"The sprite no rank sprite for rank: \"{rank}\" doesn't exist."] : [], told);
    }

    /// <summary>It would stand in the middle of a bar that does not move.</summary>
    [Fact]
    public void TheLightAtTheTipOfABarGoesWithItsGrowth()
    {
        using var world = new World(new(1080, 1920));
        var bar = RectProgressBar.Create(new SceneObject("Canvas", typeof(Canvas)), Align.MiddleCenter, 0, 0, 200, 30);
        bar.LightsUpWhenFull = true;
        bar.Init(10);
        bar.AnimateToValue(8);
        world.Wait(0.2f);
        var isLitWhileGrowing = IsLit();
        // Setting a value breaks off the growth, and the light has to go out with it, not only
        // when a growth runs to its end.
        bar.ImmediatelySetValue(4);
        var isLitWhenStopped = IsLit();
        bar.AnimateToValue(8);
        world.Wait(2);
        Assert.Equal((true, false, false), (isLitWhileGrowing, isLitWhenStopped, IsLit()));

        // Finds the light by how the bar is built: an image directly under the bar, with a
        // material of its own and not fully transparent. Whoever changes that structure has to
        // change this too; the first expected value, true, would show it.
        bool IsLit() => bar.GetInChildren<Image>().Any(it => it.Transform.Parent == bar.Transform && it.Material != null && it.Color.A > 0);
    }

    /// <summary>One watched thing that has gone keeps the others from nothing.</summary>
    [Fact]
    public void SomethingMakesRoomForWhatIsShownBesideIt()
    {
        using var world = new World(new(1080, 1920));
        var (shown, hidden) = (new SceneObject("Shown"), new SceneObject("Hidden"));
        hidden.SetActive(false);
        var mark = new SceneObject("Mark", typeof(RectTransform)).Add<ConditionalPosition>();
        mark.Rules =
        [
            new() { RuleType = ConditionalPositionRuleType.IfDisabled, Offset = new(100, 100, 0) },
            new() { Object = shown, RuleType = ConditionalPositionRuleType.IfEnabled, Offset = new(1, 0, 0) },
            new() { Object = hidden, RuleType = ConditionalPositionRuleType.IfDisabled, Offset = new(0, 2, 0) },
            new() { Object = hidden, RuleType = ConditionalPositionRuleType.IfEnabled, Offset = new(4, 4, 0) },
        ];
        mark.UpdatePosition();
        // Shown is enabled, which gives (1, 0), and Hidden is disabled, which gives (0, 2).
        Assert.Equal(new(1, 2), mark.RectTransform.AnchoredPosition);
        hidden.SetActive(true);
        mark.UpdatePosition();
        // Worked out anew and not added to the last position: (1, 0) and (4, 4) make (5, 4), and
        // the earlier (0, 2) is gone.
        Assert.Equal(new(5, 4), mark.RectTransform.AnchoredPosition);
    }

    /// <summary>What happens around a bar's growth tells whether it gets to an end, and the owner hears of it once.</summary>
    [Theory]
    [InlineData(4, "wont, reset, rest")]
    [InlineData(10, "will, reset, full")]
    [InlineData(0, "will, reset, rest")]
    [InlineData(6, "")]
    public void MoreHappensAroundABar(float progress, string expected)
    {
        // Each way of animating has to tell the same story, so the whole run is repeated for it in
        // a world of its own.
        foreach (var type in Enum.GetValues<AdditionalAnimationsRectProgressBar.AnimationType>())
        {
            using var world = new World(new(1080, 1920));
            var bar = new SceneObject("Bar").Add<AdditionalAnimationsRectProgressBar>();
            (bar.Type, bar.Animation, bar.RectProgressBar) =
                (type, bar.SceneObject.Add<ClipPlayer>(), RectProgressBar.Create(new SceneObject("Canvas", typeof(Canvas)), Align.MiddleCenter, 0, 0, 200, 30));
            var (told, ends) = (new List<string>(), 0);
            (bar.AnimationStartedAndWillReachEnd, bar.AnimationStartedAndWontReachEnd) = (Make("will"), Make("wont"));
            (bar.AnimationFinishedAndReachedEnd, bar.AnimationFinishedButDidntReachEnd) = (Make("full"), Make("rest"));
            bar.ResetEvents = () => told.Add("reset");
            bar.Init(10, updateText: true);
            bar.ImmediatelySetValue(6);
            // The bar stands at 6 of 10. Going to 4 reaches no end and going to 10 reaches the
            // full one. Going to 0 counts as an end when it starts, but finishes like a bar that
            // is not full. Going to 6 changes nothing, so even the callback stays out.
            bar.AnimateIfNecessary(progress, () => ends++, null);
            world.Wait(2);
            // A clip's pose writes its name each time it is applied, so repeats are dropped and
            // only the order of first appearance counts.
            Assert.Equal((expected, expected == "" ? 0 : 1), (string.Join(", ", told.Distinct()), ends));
            // From now on the owner decides when the growth counts as finished: the callback is
            // held back until CallAnimationFinishedCallback. The 7 is a value that the counter
            // above cannot reach.
            bar.AutomaticallyCallAnimationFinishedCallback = false;
            bar.Animate(5, () => ends = 7, null);
            world.Wait(2);
            Assert.NotEqual(7, ends);
            bar.CallAnimationFinishedCallback();
            Assert.Equal(7, ends);

            // A moment holds either a timeline or a clip and has to fit the bar's type. Both last
            // 0.1 seconds and write the name while they play.
            AdditionalAnimationsRectProgressBar.Moment Make(string name) => type == AdditionalAnimationsRectProgressBar.AnimationType.Timeline
                ? new(Timeline: Reveal.Timeline(new(name), 0.1f, _ => told.Add(name))) : new(Clip: new(name, 0.1f) { Pose = (_, _) => told.Add(name) });
        }
    }

    /// <summary>Whoever finds a fault in one of these ways goes back to the one before it, without a new version of the game.</summary>
    [Theory]
    [InlineData("", ScreenStatus.BecomingDisabled, true, true)]
    [InlineData("screen_visibility_chestscreen_uses_becomingdisabled", ScreenStatus.Enabled, true, true)]
    [InlineData("screen_visibilty_disablerendering_when_animatinghiding_calls_immediatleyhide", ScreenStatus.BecomingDisabled, false, true)]
    [InlineData("progress_bars_animation_interruption_handling", ScreenStatus.BecomingDisabled, true, false)]
    public void TheConfigurationSwitchesPartsOfFeaturesOff(string part, ScreenStatus whileHiding, bool endsUnseen, bool barGoesOn)
    {
        using var world = new World(new(1080, 1920));
        // Parts are switched off by name, so the spelling in the cases has to stay letter for
        // letter what the code asks for, odd or not.
        FeaturePartsToggles.LoadValuesFromGameConfig(new() { globalValues = new() { disabledFeatureParts = [part] } });
        try
        {
            var screen = new SceneObject("Screen", typeof(Canvas)).Add<ScreenVisibility>();
            // The screen is told the name of its part, so other screens can be switched
            // separately.
            screen.BecomingDisabledPart = "screen_visibility_chestscreen_uses_becomingdisabled";
            var (status, ends) = (ScreenStatus.NotInitialised, 0);
            // Keeps the status the screen has at the moment hiding starts, the one thing the
            // second case changes.
            screen.SubscribeToStartedHiding(it => status = it.ScreenStatus);
            screen.SubscribeToFinishedHiding(_ => ends++);
            screen.ImmediatelyShow();
            screen.AnimateHide();
            // Called while the screen is still being hidden. No time passes before the check, so
            // an end can be counted only if this call completes the hiding at once.
            screen.DisableRendering();
            Assert.Equal((whileHiding, endsUnseen), (status, ends == 1));

            var bar = RectProgressBar.Create(new SceneObject("Canvas", typeof(Canvas)), Align.MiddleCenter, 0, 0, 200, 30);
            bar.Init(10);
            bar.AnimateToValue(8);
            world.Wait(0.2f);
            // Hidden and shown again in the middle of the growth. With its part on the bar goes on
            // to 8; with it off it must not get there.
            bar.SceneObject.SetActive(false);
            bar.SceneObject.SetActive(true);
            world.Wait(2);
            Assert.Equal(barGoesOn, bar.CurrentProgress == 8);
        }
        finally
        {
            // The toggles are static, so a configuration without disabled parts is loaded even
            // when a check fails; otherwise later tests would run with the part off.
            FeaturePartsToggles.LoadValuesFromGameConfig(new() { globalValues = new() });
        }
    }

    [Theory, InlineData(true, 1), InlineData(false, 2)]
    public void WhereOnlyCanvasesAreSwitchedOffAScreenThatIsTakenAwayCanBeShownAgain(bool switchesObjects, int times)
    {
        using var world = new World(new(1080, 1920));
        using MemorySwitches switches = new(switchesObjects: switchesObjects);
        var screen = new SceneObject("Screen", typeof(Canvas)).Add<ScreenVisibility>();
        var shown = 0;
        screen.SubscribeToFinishedShowing(_ => shown++);
        screen.ImmediatelyShow();
        // Switches the object off directly, past the screen's own way of hiding, so no hiding is
        // reported.
        screen.SceneObject.SetActive(false);
        screen.ImmediatelyShow();
        // The second ImmediatelyShow counts as a new showing only where objects are not switched;
        // otherwise the count stays at 1.
        Assert.Equal(times, shown);
    }

    /// <summary>The levels between are not told, so they share what went into them.</summary>
    [Fact]
    public void TheExperienceBarPassesEveryLevelThatABattleGave()
    {
        using var world = new World(new(1080, 1920));
        var bar = AnimatedUnitXpProgressBar.Create(new SceneObject("Canvas", typeof(Canvas)), Align.MiddleCenter, 0, 0, 184, 80);
        // From 40 of 100 in level 3 to 30 of 200 in level 6. The sizes of levels 4 and 5 are not
        // given.
        UnitXp before = new() { CurrentLevel = new(3), CurrentXp = 40, MaxXpForLevel = 100, HasNextLevel = true }, after = before with { CurrentLevel = new(6), CurrentXp = 30, MaxXpForLevel = 200 };
        // Puts the bar at the old state first, 40/100 = 0.4; nothing moves until
        // AnimateXpProgressIfNecessary is called.
        bar.ShowCurrentXpAndPrepareForAnimation(before, after, 500, isGlowing: false);
        Assert.Equal(0.4f, bar.XpBarBackground.GetCurrentProgressClamped01(), 3);
        List<string> levels = [];
        var finished = false;
        bar.AnimateXpProgressIfNecessary(() => finished = true);
        // Stops as soon as the end is reported, and after 200 steps of 1/30, nearly seven seconds,
        // at the latest, so a bar that hangs fails the test and does not block it.
        for (var i = 0; i < 200 && !finished; i++)
        {
            // Notes a level only when the text changes. It is read before each step, so the last
            // level has to be seen before the end is reported.
            if (levels.LastOrDefault() != bar.CurrentXpLevel.Text) levels.Add(bar.CurrentXpLevel.Text);
            world.Step(1 / 30f);
        }
        Assert.Equal(["3", "4", "5", "6"], levels);
        // 30 of 200 is 0.15, measured against the size of the new level and not the old one.
        Assert.Equal(0.15f, bar.XpBarBackground.GetCurrentProgressClamped01(), 3);

        bar.ShowCurrentXpAndPrepareForAnimation(before with { HasNextLevel = false }, before, 0, isGlowing: false);
        Assert.Equal("UI/BattleEndScreen_MaxXpLevelReached", bar.XpGained.Term);
        finished = false;
        bar.AnimateXpProgressIfNecessary(() => finished = true);
        // With no next level there is nothing to grow, so the end comes within the call and no
        // time has to pass.
        Assert.True(finished);
    }

    [Fact]
    public void WidgetsGoBackTogetherAndComeAgain()
    {
        using var world = new World(new(1080, 1920));
        SceneObject canvas = new("Canvas", typeof(Canvas)), other = new("Other");
        WidgetPool pool = new();
        var template = PoolableWidget.CreateTemplate<RewardWidget>(canvas, 140, 150);
        // The first argument is the owner under which the pool remembers the widget; it is
        // separate from the parent in the last one. The third widget has the same parent but
        // another owner.
        var first = pool.GetTrackedInstance(canvas, GuiId.BattleEnd, template, canvas.Transform);
        var second = pool.GetTrackedInstance(canvas, GuiId.BattleEnd, template, canvas.Transform);
        var foreign = pool.GetTrackedInstance(other, GuiId.BattleEnd, template, canvas.Transform);
        // Moves the widget away from the template's size and anchors, so the last check can tell
        // whether the pool puts them back.
        Pieces.At(first, Align.UpperLeft, 5, 5, 10, 10);
        // Returned by itself before its owner returns everything. It must not lie in the pool
        // twice, or two later requests could get the same widget.
        first.ReturnToPool();
        pool.ReturnAllTrackedInstances(canvas);
        Assert.False(second.SceneObject.ActiveInHierarchy);
        Assert.True(foreign.SceneObject.ActiveInHierarchy);
        RewardWidget[] again = [pool.GetInstance(GuiId.BattleEnd, template, canvas.Transform), pool.GetInstance(GuiId.BattleEnd, template, canvas.Transform)];
        // Compared as sets, since the order in which the pool hands them out does not matter. Had
        // one widget come twice, the set would hold only one.
        Assert.Equal(new HashSet<RewardWidget> { first, second }, [.. again]);
        // Where the last one had put it is forgotten.
        Assert.Equal((template.RectTransform.SizeDelta, template.RectTransform.AnchorMin, false), (first.RectTransform.SizeDelta, first.RectTransform.AnchorMin, first.Get<LayoutElement>()!.Ignore));
    }

    [Fact]
    public void APlayerSPictureIsMadeAnewOnlyForAnotherFrameOrAvatar()
    {
        using var world = new World(new(1080, 1920));
        SceneObject canvas = new("Canvas", typeof(Canvas));
        // The answers below read this variable each time they are asked, so changing it later
        // reaches the pool without a new Init.
        var canLoadMore = true;
        WidgetPool pool = new();
        pool.Init(
            Answers.Create<IPlayerProgression>((question, _) => question == nameof(IPlayerProgression.GetAvatarConfig) ? new AvatarConfigDto { effect = AvatarConfigDto.PREMIUM_EFFECT } : null),
            Answers.Create<IUnitProgression>(), Answers.Create<IFeatureUnlocker>((question, _) => question == nameof(IFeatureUnlocker.CanDownloadDLC) ? canLoadMore : null));
        var widget = pool.GetInstance(GuiId.AvatarWidget, PoolableWidget.CreateTemplate<PlayerAvatarWidget>(canvas, 100, 100), canvas.Transform);
        widget.Show(new("a_b_01", null));
        var effect = Effect();
        Assert.IsType<PlayerAvatarPremiumEffect>(effect);
        // No frame and the default frame count as the same, and being selected does not matter, so
        // the effect has to be the very same object.
        widget.Show(new("a_b_01", AvatarData.DEFAULT_FRAME), isSelected: true);
        Assert.Same(effect, Effect());

        canLoadMore = false;
        // Another frame makes a new effect. As nothing more can be downloaded now, it is the plain
        // one, though the avatar's configuration still asks for the premium one. IsType accepts
        // the exact type only.
        widget.Show(new("a_b_01", "frameGold"));
        Assert.IsType<PlayerAvatarEffect>(Effect());
        widget.ReturnToPool();
        // Looks at inactive objects too, so an effect that was merely hidden would be found. The
        // next user of the widget must not inherit it.
        Assert.Empty(widget.AvatarContainer.GetInChildren<APlayerAvatarEffect>(inactive: true));

        // Single also checks that the old effect is gone once a new one has taken its place.
        APlayerAvatarEffect Effect() => Assert.Single(widget.GetInChildren<APlayerAvatarEffect>());
    }
}
