/*
 * Checks small widgets one at a time: bars, clocks, buttons, animations, a chat line and the
 * helper that reuses widgets. A test builds its widget on scene objects of its own, calls it as a
 * page would, and where time matters lets the world run on before reading texts, colours, sizes or
 * the callbacks that it collected. The constructor sets up the few texts that the clock tests
 * compare with. The waits are chosen to fall before or after a turning point of the animation, so
 * they belong together with the durations given in the same test.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class SmallWidgetTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    /// <summary>
    /// Short forms keep the expected texts readable: five hours become "5h 0m". The term with TIME
    /// in it shows whatever was last set for that parameter.
    /// </summary>
    public SmallWidgetTests() => Terms.Start(new() { Language = "en", Texts = { ["UI/Time_Days"] = "{0}d", ["UI/Time_Hours"] = "{0}h", ["UI/Time_Minutes"] = "{0}m", ["UI/Time_Seconds"] = "{0}s", ["UI/Time_OneValue"] = "{[TIME]}", ["UI/Over"] = "Over" } });

    public void Dispose() => _world.Dispose();

    [Fact]
    public void ARibbonBendsAndItsTextureRepeats()
    {
        // The shader is defined only if it is not found, so the test does not depend on whether it
        // was defined before.
        var path = PathCurve.Create(new SceneObject("Place"), new(Shader.Find("UI/Intercom") ?? Shader.Define("UI/Intercom", 3000)));
        path.width = 2;
        path.BuildCurve(0, 0, new(0, 0, 0), new(0, 0, 10));
        var mesh = path.Get<MeshFilter>()!.SharedMesh!;
        // Eleven pairs of corners make 22, and the ten pieces between them have two triangles of
        // three corners each, which makes 60. The last texture coordinate is 5 and not 1, so the
        // texture repeats along the path instead of being stretched over it.
        Assert.Equal((22, 60, 5f), (mesh.Vertices.Length, mesh.Triangles.Length, mesh.Uv[^1].Y));
        // A width of 2 puts the corners 1 to either side of the middle line.
        Assert.All(mesh.Vertices, corner => Assert.Equal(1, MathF.Abs(corner.X), 3));
        path.BuildCurve(3, 4, new(0, 0, 0), new(0, 0, 10));
        // Corners 10 and 11 are the sixth of eleven pairs, which is halfway along, and their mean
        // lies on the middle line. The bend of 3 and 4 moves that point by half as much, to 1.5
        // and 2.
        var middle = (path.Get<MeshFilter>()!.SharedMesh!.Vertices[10] + path.Get<MeshFilter>()!.SharedMesh!.Vertices[11]) / 2;
        Assert.Equal((1.5f, 2, 5), (MathF.Round(MathF.Abs(middle.X), 2), MathF.Round(middle.Y, 2), MathF.Round(middle.Z, 2)));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AToggleOnlyAsksForTheOtherPicture(bool isAccepted)
    {
        var image = new SceneObject("Toggle", typeof(RectTransform)).Add<Image>();
        var it = image.SceneObject.Add<SimpleToggleButton_ExchangableSprite>();
        (it.Image, it.EnabledSprite) = (image, Sprite.White);
        List<bool> asked = [];
        it.OnToggle = state =>
        {
            asked.Add(state);
            // The button leaves its state to whoever listens. Without this call it stays off, so
            // the second tap asks for true again instead of false.
            if (isAccepted) it.SetState(state);
        };
        it.HandleOnToggled();
        Assert.Equal(isAccepted, image.Sprite != null);
        it.HandleOnToggled();
        Assert.Equal([true, !isAccepted], asked);
    }

    [Fact]
    public void ATipReachesTheEndOfABarsFirstPart()
    {
        var bar = SegmentedProgressBar.Create(new SceneObject("Place", typeof(RectTransform)), default, 0, 0, 206, 30, "bar.fill");
        var it = bar.SceneObject.Add<SegmentedProgressBarWithTip>();
        (it.SegmentedProgressBar, it.Tip) = (bar, (RectTransform)new SceneObject("Tip", typeof(RectTransform)).Transform);
        it.Init([10, 30], hideLastDivider: true);
        it.SetProgress(20, 40);
        // 20 of 40 fill half of the bar. The first part is 10 of 40, and 50 is a quarter of 200,
        // so 6 of the bar's width of 206 do not count for the tip.
        Assert.Equal((50, 0.5f), (it.Tip.SizeDelta.X, bar.fillImage.AnchorMax.X));
        // The end of the last part is that of the bar.
        Assert.Equal([true, false], it.Init([10, 30], hideLastDivider: false).Select(line => line.Get<Image>()!.Enabled));
    }

    /// <summary>Sounds and lights go by what it tells.</summary>
    [Theory]
    [InlineData(3, 7, "will fill, complete, filled, done"), InlineData(1, 4, "fills, stops, done"), InlineData(5, 8, "done")]
    public void ABarThatFillsTellsWhetherALevelWillBeFull(int from, int to, string expected)
    {
        var bar = SegmentedProgressBar.Create(new SceneObject("Place", typeof(RectTransform)), default, 0, 0, 206, 30, "bar.fill");
        List<string> told = [];
        bar.onStartFill += () => told.Add("fills");
        bar.onStartFillWillFillUp += () => told.Add("will fill");
        bar.onDidFillUp += () => told.Add("filled");
        bar.onStopFill += () => told.Add("stops");
        // The level is the second half of the bar.
        bar.CountUp(from, to, 5, 10, 20, 0.5f, () => told.Add("done"), onProgressComplete: () => told.Add("complete"), delay: 0.5f);
        // The delay is 0.5 seconds, so nothing may be told after 0.3. The further second covers
        // the rest of the delay and the filling.
        _world.Wait(0.3f);
        Assert.Empty(told);
        _world.Wait(1);
        // The bar goes on to the full gain even past the mark: 7 on top of the first 10 make 17 of
        // 20, or 0.85.
        Assert.Equal((expected, (10 + to) / 20f), (string.Join(", ", told), bar.fillImage.AnchorMax.X));
    }

    /// <summary>The reward that it has reached is claimed later.</summary>
    [Fact]
    public void AfterABattleTheBarOfAnEventFillsBeyondARewardThatWaits()
    {
        var layout = Shape.New<VerticalLayout>("Section", "", new SceneObject("Place", typeof(RectTransform)));
        var it = BattleEndCampaignEventsProgressBarSection.Create(layout, 800);
        it.Init(null, null, default);
        // Before the battle both counts agree. Afterwards the claimed one stands at level 1 with 0
        // points, while the uncapped one has gone on to level 2 with 30.
        it.Show(new(At(0, 90, 0, 90), null, "", null, new(), null), new(At(1, 0, 2, 30), null, ""));
        it.Animate();
        _world.Wait(5);
        // The bar follows the uncapped count: level 2 with 30 points out of the third delta, 300.
        // By the claimed one it would be level 1 with 0 of 200.
        Assert.Equal(("2", 30, 300), (it.ProgressBar.ProgressBar.LevelText, it.ProgressBar.ProgressBar.Bar.CurrentProgress, it.ProgressBar.ProgressBar.Bar.MaxValue));

        static TieredProgressRewardsProgress At(int level, int points, int uncappedLevel, int uncappedPoints) => new()
        {
            CurrentProgression = new() { level = level, progressOnLevel = points }, UncappedProgression = new() { level = uncappedLevel, progressOnLevel = uncappedPoints }, RatingDeltas = [100, 200, 300],
        };
    }

    [Fact]
    public void ThePlateOfAPassKeepsItsNumberAfterTheLastTier()
    {
        var it = TieredProgressRewardsProgressBarWithoutRewardPreviews.Create(new SceneObject("Place", typeof(RectTransform)));
        it.Show(new() { UncappedProgression = new() { level = 5 }, UncappedProgressionIsEndless = true, RatingDeltas = [100, 200, 300] });
        // Level 5 lies beyond the three deltas, and the plate then shows 2 with a plus instead of
        // the level itself.
        Assert.Equal("2+", it.LevelText);
    }

    [Fact]
    public void AButtonIsReadyAsSoonAsATokenComes()
    {
        // Both conditions below read this variable anew whenever they are asked, so raising it
        // later is enough to change their answer.
        var tokens = 0;
        var button = CostButton.Create("Fight", "button.primary", Pieces.Layer("Canvas"), () => { });
        button.Show(Cost.Energy(1, () => tokens > 0));
        button.ShowReady(() => tokens > 0);
        // The price is found by its text, and the colour of the words is noted while there is no
        // token, to compare with later.
        var (price, grey) = (button.GetInChildren<TextLabel>().First(it => it.Text == "1"), button.Words.Color);
        _world.Wait(1.1f);
        Assert.Equal((Theme.Color("enemy+35"), grey), (price.Color, button.Words.Color));
        tokens++;
        // Show is not called again: the button has to ask its conditions by itself within this
        // time.
        _world.Wait(1.1f);
        Assert.Equal((Theme.Color("white"), Theme.Color("goldText")), (price.Color, button.Words.Color));
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void WhoeverIsAskedToPayReadsTheWholePrice(bool isExact)
    {
        var button = CostButton.Create("Buy", "button.primary", Pieces.Layer("Canvas"), () => { });
        // Set before the price is shown, so that the price is written in the right form from the
        // start.
        button.IsExact = isExact;
        button.Show(Cost.Of(ResourceType.gold, 12500));
        // Without IsExact no label may hold the full number, so the same line checks both cases.
        Assert.Equal(isExact, button.GetInChildren<TextLabel>().Any(it => it.Text == "12,500"));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void OnlyWhoeverBringsNoMachineReadsSo(bool hasMachine)
    {
        var button = Shape.New<Button>("Start", "button.green", Pieces.Layer("Canvas"));
        var below = Pieces.Text("", "caption", button).SceneObject.Add<Localize>();
        MachineOfWarStartButton.On(button, below).Show(5, 3, 5, hasMachine);
        // The term is compared and not the text, so neither of the two has to be among the texts
        // set up by the constructor.
        Assert.Equal(hasMachine ? "UI/StartBattleButton_MaxUnitsNotReached" : "UI/StartBattleButton_MoW_MaxUnitsNotReached", below.Term);
    }

    [Fact]
    public void AGainFliesAndIsThenCounted()
    {
        var gain = new SceneObject("Gain", typeof(RectTransform)).Add<MenuReward>();
        // Three icons and one light are the four children counted while the gain is under way.
        gain.setup = new() { rewardIconPrefab = new("Coin", typeof(RectTransform)), effectPrefab = new("Light", typeof(RectTransform)), iconCount = 3 };
        var counted = 0;
        gain.ShowReward(default, "+3", 3, onStartCountup: () => counted++);
        _world.Wait(0.3f);
        Assert.Equal((4, 0), (gain.Transform.ChildCount, counted));
        // The wait is worked out from the widget's own times with 1.5 seconds to spare, so it
        // still fits if those change. By then the children are gone and the count has begun
        // exactly once.
        _world.Wait(gain.GetCountupDelay() + gain.GetCountupDuration() + 1.5f);
        Assert.Equal((0, 1), (gain.Transform.ChildCount, counted));
    }

    [Fact]
    public void ShadesAreFollowedAndBackgroundsFadeUpToHowTheyWereDrawn()
    {
        var (button, sign) = (Element("Button"), Element("Sign"));
        var outline = sign.SceneObject.Add<Outline>();
        outline.Color = new(1, 0.5f, 0);
        sign.SceneObject.Add<CopyCanvasRendererColor>().Follow(button);
        button.Tint = new(0.5f, 0.5f, 0.5f);
        var ground = Element("Ground");
        // The transparency is set before FadingBackground is added, since 0.6 is the value that it
        // has to remember and fade up to.
        ground.Color = Color.White.WithAlpha(0.6f);
        var fading = ground.SceneObject.Add<FadingBackground>();
        _world.Wait();
        // The outline keeps its own colour and is multiplied by the tint: 1, 0.5 and 0 at half
        // strength give 0.5, 0.25 and 0.
        Assert.Equal((button.Tint, new Color(0.5f, 0.25f, 0)), (sign.Color, outline.Color));
        fading.OnShow();
        // Showing begins at nothing straight away, before any time has passed.
        Assert.Equal(0, ground.Color.A);
        _world.Wait(0.5f);
        Assert.Equal(0.6f, ground.Color.A);
        fading.OnHide();
        _world.Wait(0.5f);
        Assert.Equal(0, ground.Color.A);

        static Image Element(string name) => new SceneObject(name, typeof(RectTransform)).Add<Image>();
    }

    [Fact]
    public void WhoeverStopsAnAnimationFindsTheElementAsItWas()
    {
        var element = new SceneObject("Element", typeof(RectTransform)).Add<UiTweenAnimation>();
        var done = 0;
        element.SetOnComplete(() => done++);
        // The longer of two has the last word.
        element.tweenConfigChain.AddRange(
            [[new() { duration = 0 }, new() { target = new(3), duration = 0.5f }, new() { target = new(9), duration = 0.2f }], [new() { target = new(5), delay = 0.5f, duration = 0.5f }]]);
        // Nobody calls Play in this first part, so this flag has to take effect although it is set
        // after the component was added.
        element.playOnAwake = true;
        _world.Wait(0.8f);
        // The first group is over after 0.5 seconds and stays at 3, the target of its longer
        // animation, not at 9. The second group then waits another 0.5, so at 0.8 nothing has
        // moved on and the end is not told yet.
        Assert.Equal((3, 0), (element.Transform.LocalScale.X, done));
        _world.Wait(1);
        // The second group needs its delay and its duration, so the chain ends at 1.5 seconds; 1.8
        // have passed.
        Assert.Equal((5, 1), (element.Transform.LocalScale.X, done));
        element.Stop();
        Assert.Equal(1, element.Transform.LocalScale.X);

        // A further round begins where the first one did.
        element.loop = true;
        element.Run(element.Play());
        // One round lasts 1.5 seconds, so this is 0.3 into the second one, on the way from 1 to 3.
        // Had that round begun at 5, where the first ended, the value would still be above 3.
        _world.Wait(1.8f);
        Assert.InRange(element.Transform.LocalScale.X, 1.1f, 2.9f);

        // So does what takes its place meanwhile.
        SceneObject other = new("Other", typeof(RectTransform));
        element.OverwriteObjectToTween(other);
        // The scale is changed after the swap, so that Stop has something to undo on the new
        // object. The old one was in the middle of a round and has to be back at 1 as well.
        other.Transform.LocalScale = new(7);
        element.Stop();
        Assert.Equal((1, 1), (element.Transform.LocalScale.X, other.Transform.LocalScale.X));
    }

    /// <summary>Otherwise it would be seen for a moment as it is not meant to be.</summary>
    [Theory, InlineData(0.5f, 0), InlineData(0, 0.5f)]
    public void WhatAnAnimationBeginsWithIsThereBeforeItMoves(float delay, float startDelay)
    {
        var element = new SceneObject("Element", typeof(RectTransform));
        var (image, animation) = (element.Add<Image>(), element.Add<UiTweenAnimation>());
        // The image is opaque by itself, so only the initial value can make it invisible before
        // the animation moves.
        animation.tweenConfigChain.Add([new() { tweenPropertyType = UiTweenAnimation.PropertyType.color, initialColorValue = Color.White.WithAlpha(0), delay = delay, duration = 0.5f }]);
        animation.startDelay = startDelay;
        animation.Run(animation.Play());
        // Either delay lasts 0.5 seconds, so at 0.2 nothing moves yet and the first value must
        // already be in place. The next check comes at 1.2, after delay and duration are both
        // over.
        _world.Wait(0.2f);
        Assert.Equal(0, image.Color.A);
        _world.Wait(1);
        Assert.Equal(1, image.Color.A);
    }

    [Fact]
    public void ABarOfPerCentsRisesFasterThanItFalls()
    {
        var bar = new SceneObject("Bar", typeof(RectTransform)).Add<ProgressBar>();
        (bar.progressBar, bar.text) = (new SceneObject("Fill", typeof(RectTransform)).Add<Image>(), new SceneObject("Text", typeof(RectTransform)).Add<TextLabel>());
        (bar.progress, bar.maxProgress) = (80, 100);
        _world.Wait(0.2f);
        // Around 0.4 after 0.2 seconds means about 2 a second on the way up, so 0.8 is reached
        // well within the next wait.
        Assert.InRange(bar.progressBar.FillAmount, 0.3f, 0.5f);
        _world.Wait(0.3f);
        Assert.Equal((0.8f, "80%"), (bar.progressBar.FillAmount, bar.text.Text));
        // Sets what is shown without any animation, so that the fall begins at a full bar.
        bar.SetFraction(1);
        bar.progress = 0;
        _world.Wait(0.5f);
        // Half a second takes away about a half, so the bar falls at roughly half the speed of its
        // rise.
        Assert.InRange(bar.GetFraction(), 0.4f, 0.6f);
        // Nothing is counted any more.
        bar.maxProgress = 0;
        _world.Wait(0.5f);
        // A maximum of zero gives a full bar without a text rather than a division by zero.
        Assert.Equal((1f, false), (bar.GetFraction(), bar.text.Enabled));
    }

    [Fact]
    public void ALineOfAChatShowsWhatThereIs()
    {
        var line = new SceneObject("Line").Add<ChatElement>();
        (line.headerText, line.messageText, line.timestampText) = (Label(), Label(), Label());
        var tapped = 0;
        line.Set(1, null, null, "", "<b>Hello", showGoldIcon: true, enabled: false, () => tapped++);
        // The avatar answers even on a line that is not enabled, as tapped becomes 1.
        line.OnAvatarClicked();
        Assert.Equal((false, false, 0.6f, 1), (line.headerText.SceneObject.ActiveSelf, line.timestampText.SceneObject.ActiveSelf, line.messageText.Color.A, tapped));
        // The same line is used again, so labels hidden by the first call must come back and the
        // text must regain its full strength.
        line.Set(2, DateTime.UtcNow, null, "Aldery", "Hello", showGoldIcon: false, enabled: true, null);
        Assert.Equal((true, true, 1f), (line.headerText.SceneObject.ActiveSelf, line.timestampText.SceneObject.ActiveSelf, line.messageText.Color.A));

        static TextLabel Label() => new SceneObject("Text", typeof(RectTransform)).Add<TextLabel>();
    }

    /// <summary>Otherwise some would look wider than others.</summary>
    [Fact]
    public void GapsBetweenStepsCoverWholePixels()
    {
        var bar = Pieces.At(Shape.New<RectTransform>("Bar", "", Pieces.Layer("Bar")), Align.LowerLeft, 0, 0, 431, 10).SceneObject.Add<IndividualSegmentedProgress>();
        // One state is given for five steps, and all five must still be there. Four gaps of 2
        // leave 423 of 431, or 84.6 for each step, so widths cannot all be equal and end on whole
        // pixels.
        bar.Show(5, [true]);
        var steps = bar.GetInChildren<Image>().Select(it => it.RectTransform.OnScreen()).ToList();
        Assert.Equal(5, steps.Count);
        // The rounding must not add up: the last step ends where the bar does.
        Assert.Equal(bar.RectTransform.OnScreen().Max.X, steps[^1].Max.X, 2);
        foreach (var (left, right) in steps.Zip(steps.Skip(1)))
        {
            // The right edge of each step but the last lies on a whole pixel, and the next one
            // begins 2 further on, so that every gap looks the same.
            Assert.Equal(MathF.Round(left.Max.X), left.Max.X, 2);
            Assert.Equal(2, right.X - left.Max.X, 2);
        }
    }

    /// <summary>A clock with days and hours does not care about minutes.</summary>
    [Theory]
    [InlineData("1.05:10:00", "1.05:09:00", "5h"), InlineData("1.05:00:00", "1.04:59:00", "4h"), InlineData("00:05:10", "00:05:09", "9s"), InlineData("00:00:50", "00:00:49", "")]
    public void ASecondLineHasTheSmallerUnit(string first, string then, string shown)
    {
        var clock = CooldownClock.Create(new SceneObject("Place", typeof(RectTransform)), default, 0, 0, 300);
        // With a second label the smaller unit goes there on its own; without one, both units
        // stand in the first text, as in "2d 0h".
        clock.secondaryTimeLeftText = new SceneObject("Second", typeof(RectTransform)).Add<TextLabel>();
        // Two times in a row show that the second label is kept up to date: from 5:10 to 5:09
        // minutes it must change to "9s". Below a minute there is no smaller unit, and it is
        // empty.
        foreach (var time in (string[])[first, then]) clock.UpdateTime(TimeSpan.Parse(time), TimeSpan.FromDays(2));
        Assert.Equal(shown, clock.secondaryTimeLeftText.Text);
    }

    [Fact]
    public void AClockShowsATimeAgainAfterAnotherOne()
    {
        var clock = CooldownClock.Create(new SceneObject("Place", typeof(RectTransform)), default, 0, 0, 300);
        clock.UpdateTime(TimeSpan.FromDays(2), TimeSpan.FromDays(2));
        clock.UpdateTime(TimeSpan.FromHours(5));
        // The same time as in the first call, but with another in between. A clock that compares
        // only with the last time given in this way would take it for unchanged and stay at five
        // hours.
        clock.UpdateTime(TimeSpan.FromDays(2), TimeSpan.FromDays(2));
        Assert.Equal("2d 0h", clock.TimeLeftText.Text);
    }

    [Fact]
    public void AClockHasOtherWordsUntilTheNextTime()
    {
        var clock = CooldownClock.Create(new SceneObject("Place", typeof(RectTransform)), default, 0, 0, 300);
        List<string> seen = [];
        foreach (var show in (Action[])
        [
            () => clock.UpdateTime(TimeSpan.FromHours(5)), () => clock.SetParameterForTerm("TIME", "UI/Over"), () => clock.ShowTerm("UI/Time_OneValue"), () => clock.ShowAlternativeText("N/A"),
            () => clock.UpdateTime(TimeSpan.FromHours(5), TimeSpan.FromDays(1)), () => clock.ShowTerm("UI/Over"), () => clock.UpdateTime(TimeSpan.FromHours(5), time => $"<{time}>"), () => clock.ShowAlternativeText("-"),
        ])
        {
            show();
            seen.Add(clock.TimeLeftText.Text);
        }
        // The third text is "Over" because the term shows the parameter TIME, which the second
        // call has set. The fifth and seventh calls bring five hours again and must still replace
        // the other words, though the time itself is the same. A function passed along receives
        // the finished text, "5h 0m", and can put something around it.
        Assert.Equal(["5h 0m", "Over", "Over", "N/A", "5h 0m", "Over", "<5h 0m>", "-"], seen);
    }

    /// <summary>Who asks for grey without a name leaves it to anybody to take it back; names and the connection do not.</summary>
    [Theory]
    [InlineData("-A -B +A", false), InlineData("-A -B +A +B", true), InlineData("-A +", false), InlineData("- +", true), InlineData("- +A", true), InlineData("offline", false), InlineData("offline +", false),
     InlineData("offline online", true), InlineData("-A offline online", false), InlineData("offline -A +A online", true)]
    public void WhatIsGreyStaysSoWhileThereIsAReason(string steps, bool isEnabled)
    {
        var it = new SceneObject("Button", typeof(RectTransform)).Add<ImageDisabler>();
        // Null stands for not having been called, which differs from being told false.
        bool? told = null;
        it.OnImageDisablerChanged.Add(to => told = to);
        it.OnVisualConnectivityChanged(true);
        // It was connected before, so hearing so again is no change and tells nobody.
        Assert.Null(told);
        foreach (var step in steps.Split(' '))
        {
            // A sign with letters after it passes them as the name, a sign alone passes null. In
            // "-A offline online" the name A is left over, so it stays grey; in "offline -A +A
            // online" the connection is the last reason to go.
            if (step is "online" or "offline") it.OnVisualConnectivityChanged(step == "online");
            else it.SetEnabled(step[0] == '+', step.Length > 1 ? step[1..] : null);
        }
        // Half transparent is how grey is shown, and the last thing told has to agree with the
        // state.
        Assert.Equal((isEnabled, isEnabled, isEnabled ? 1 : 0.5f), (it.IsEnabled(), told, it.Get<CanvasGroup>()!.Alpha));
    }

    [Fact]
    public void ATimerTellsOnceThatItsTimeIsOverAndASecondMore()
    {
        var timer = SimpleCooldownClockTimer.Create(new SceneObject("Place", typeof(RectTransform)), default, 0, 0, 300);
        timer.Show(TimeSpan.FromSeconds(10));
        var told = 0;
        timer.TimerReachedZero += () => told++;
        List<(string, int)> seen = [];
        // These add up to 10.5, 11.5, 12.5 and 17.5 seconds. The clock reads "0s" from the first,
        // but the event comes only between 11.5 and 12.5, and five more seconds do not bring a
        // second one.
        foreach (var seconds in (float[])[10.5f, 1, 1, 5])
        {
            _world.Wait(seconds);
            seen.Add((timer.CooldownClock.TimeLeftText.Text, told));
        }
        Assert.Equal([("0s", 0), ("0s", 0), ("0s", 1), ("0s", 1)], seen);
    }

    /// <summary>Otherwise a popup would be a second, or even an hour, ahead of the page that opened it.</summary>
    [Theory, InlineData(65.4), InlineData(4 * 3600 - 0.5), InlineData(0.4), InlineData(-3)]
    public void ATimerWritesATimeAsPagesDo(double seconds)
    {
        var timer = SimpleCooldownClockTimer.Create(new SceneObject("Place", typeof(RectTransform)), default, 0, 0, 300);
        var left = TimeSpan.FromSeconds(seconds);
        // A time can be given as a function or as a fixed span, and both have to be written alike.
        // The world does not move in between, so no time is lost.
        foreach (var show in (Action[])[() => timer.Show(() => left), () => timer.Show(left)])
        {
            show();
            // The expected text comes from the function itself, so the test checks that both round
            // alike, whatever the words are. A time below zero, such as -3 seconds, has to read
            // like zero.
            Assert.Equal(TimeStringUtil.GetPrimaryTimeLeft(left > TimeSpan.Zero ? left : TimeSpan.Zero), timer.CooldownClock.TimeLeftText.Text);
        }
    }

    /// <summary>A widget suits the element that its name ends with.</summary>
    [Theory]
    [InlineData("a b c", "1 2b", "a1 b2b cnew", ""), InlineData("a", "1 2 3", "a1", "2 3"), InlineData("b b", "1b 2", "b1b b2", ""), InlineData("", "1", "", "1")]
    public void WidgetsStayWithWhatTheyShow(string elements, string widgets, string expected, string gone)
    {
        List<string> setUp = [], destroyed = [];
        // Suitable widgets go first to their own elements and the rest are handed out afterwards:
        // with "a b c" and "1 2b", a gets 1 although 2b is spare too, b keeps 2b, and c needs a
        // new one. If two elements want the same widget, as in "b b", the second takes what is
        // left.
        var pairs = WidgetPoolReuseHelper.CleverlyReuse(
            Split(elements), Split(widgets), static (spare, element) => spare.Find(widget => widget.EndsWith(element, StringComparison.Ordinal)), static () => "new",
            (widget, element) => setUp.Add(element + widget), destroyed.Add);
        // The expected text is compared twice, with the pairs returned and with the calls that set
        // them up, so each pair is set up once and in the order of the elements.
        Assert.Equal((expected, expected, gone), (string.Join(' ', pairs.Select(it => it.Element + it.Widget)), string.Join(' ', setUp), string.Join(' ', destroyed)));

        // Without this option an empty text would give one empty element instead of none.
        static string[] Split(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
    }
}
