/*
 * Runs TutorialManager against menus, popups and simulated touches, and checks when a lesson
 * starts, locks, waits, moves on and ends. Tests that call Start use the shared manager with a
 * recording input controller, mostly with bare steps built by Steps. Tests that call Teach parse a
 * lesson from JSON with Lesson and give it to a manager of its own over the menus from OpenHome.
 * Both kinds of manager count their endings in _finished. Time moves when a test waits or steps
 * the world, so the waits between actions are part of what is tested.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class TutorialManagerTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor body, so the world is there when texts and
    /// scene objects are made. It starts upright, and tests that need another shape set
    /// Display.Size.
    /// </summary>
    private readonly World _world = new(new(540, 960));
    private readonly Input _input = new();
    private readonly TutorialManager _tutorials;
    /// <summary>
    /// Raised by OnTutorialFinished of the shared manager and of those made in Teach. xUnit builds
    /// a new instance for each case, so it starts at zero.
    /// </summary>
    private int _finished;

    /// <summary>
    /// Remembers just whether the board takes input. It starts switched on, so finding it off after
    /// Start shows that the manager called Deactivate.
    /// </summary>
    private sealed class Input : IInputController
    {
        public bool IsOn = true;
        public void Subscribe(IMouseInputReceiver listener) { }
        public void Activate() => IsOn = true;
        public void Deactivate() => IsOn = false;
        public void Handle() { }
    }

    /// <summary>
    /// Texts are loaded first, because the popups show them. The shared manager gets no player, so
    /// tests that ask what a player has seen pass one to Teach instead.
    /// </summary>
    public TutorialManagerTests()
    {
        ContentTexts.Start(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        _tutorials = new(null, null, new MenuSystems(), Placeholder.Of<ITracking>(), isTouchScreen: false) { OnTutorialFinished = () => _finished++ };
        _tutorials.FollowTime(new SceneObject("Time").Add<CallbackGameObject>());
    }

    public void Dispose() => _world.Dispose();

    /// <summary>A player who is quicker than the tutorial gets the board back, also when nothing comes after it.</summary>
    [Theory, InlineData(1), InlineData(2)]
    public void AStepThatIsOverBeforeItIsSeenLocksNobodyOut(int steps)
    {
        // A delay of 20 seconds against waits of half a second means that each step is completed
        // before it is due to be shown.
        Start(Steps(steps, step => (step.delay, step.completion.SelectUnit.Enable) = (20, true)));
        for (var i = 1; i <= steps; i++)
        {
            // The lock holds from the start of the step, not from its appearance, and must be
            // lifted by CompleteStep at once. With two steps the second pass finds the board
            // locked again half a second later, so the release belongs to the step and not to the
            // end of the tutorial.
            Assert.True(_tutorials.HasForceSelectUnit());
            Assert.False(_input.IsOn);
            _tutorials.CompleteStep();
            Assert.True(_input.IsOn);
            _world.Wait(0.5f);
        }
        Assert.False(_tutorials.IsTutorialActive());
        // The end is reported once for the whole tutorial, whether it had one step or two.
        Assert.Equal(1, _finished);
    }

    [Fact]
    public void OneThatEndsStartsTheNextButOnlyOneRunsAtATime()
    {
        // Steps gives each tutorial the id "t", so they need ids of their own before a trigger can
        // tell them apart.
        Tutorial first = Steps(1), second = Steps(1), third = Steps(1);
        (first.id, second.id, third.id) = ("1", "2", "3");
        // Second and third both wait for the end of "1", so the manager has to choose between
        // them.
        foreach (var next in (ReadOnlySpan<Tutorial>)[second, third]) (next.TriggerType, next.TriggerData) = (TutorialTriggerType.FinishTutorial, "1");
        _tutorials.AddTutorials([first, second, third]);
        Start(first);
        // Ignored, because the first is still running.
        Start(third);
        Assert.Same(first, _tutorials.Tutorial);
        _tutorials.CompleteStep();
        // Second stands before third in the list and wins. When it ends in turn, its id "2"
        // matches no trigger, so third does not follow although it waited for "1" as well.
        Assert.Same(second, _tutorials.Tutorial);
        _tutorials.CompleteStep();
        Assert.False(_tutorials.IsTutorialActive());
        // A tutorial without steps must not become active, as there would be no step to complete.
        Start(Steps(0));
        Assert.False(_tutorials.IsTutorialActive());
    }

    [Fact]
    public void OnlyTheMoveThatIsAskedForIsAllowedUnlessAnyIs()
    {
        var any = Completion.ForcedActionCompletion.Any;
        // The forced move leads from column 1, row 2 to column 3, row 4. The move refused below
        // differs from it in the last row alone, so all four numbers have to be compared.
        Start(Steps(2, step => step.completion.ForcedAction = new() { Enable = true, FromCol = 1, FromRow = 2, ToCol = 3, ToRow = 4 }));
        Assert.True(_tutorials.HasForceMove());
        Assert.False(_tutorials.IsValidAction(1, 2, 3, 5));
        Assert.True(_tutorials.IsValidAction(1, 2, 3, 4));
        // One tutorial runs at a time, so the first is destroyed before the next Start can take
        // effect.
        _tutorials.Destroy();
        Start(Steps(1, step => step.completion.ForcedAction = new() { Enable = true, FromCol = any, FromRow = any, ToCol = any, ToRow = any }));
        // The very move that was refused above passes now that all four fields hold Any.
        Assert.True(_tutorials.IsValidAction(1, 2, 3, 5));
    }

    /// <summary>Only a step that leaves no choice keeps the back key from the page; a talk is skipped.</summary>
    [Theory]
    [InlineData(""" "say": "Tutorials/welcome_battle", "at": "HomeBattleButton", "until": "press" """, true, 1)]
    [InlineData(""" "say": "Tutorials/welcome_battle", "at": "HomeBattleButton", "until": "press" """, false, 0)]
    [InlineData(""" "talk": ["Tutorials/won", "Tutorials/welcome_battle"] """, true, 0)]
    public void TheBackKeyWorksWhileSomebodySpeaks(string step, bool isFree, int pressed)
    {
        var menus = OpenHome();
        // The outer braces of the interpolation become the braces of a JSON object around the step
        // text.
        var lesson = Lesson($"{{{step}}}");
        // Set on the parsed step, as the cases differ in this flag and not in their JSON.
        lesson.modals[0].isFree = isFree;
        var tutorials = Teach(menus, lesson);
        _world.Wait(1);
        BackButtonManager back = new(tutorials);
        Page page = new();
        back.Register(page);
        // The key is pressed first and the world stepped once, so that Update finds it in the
        // current frame.
        Devices.Simulate(Key.Escape, true);
        _world.Step();
        back.Update();
        _world.Wait(1);
        // The free step lets the key through to the page (1) and goes on running. The one that is
        // not free keeps it from the page (0) and goes on too. The talk also keeps it (0) but is
        // ended by it.
        Assert.Equal(pressed, page.Pressed);
        // HasValidConversation is true for the talk alone, so this expects no tutorial left after
        // the talk and a running one in the other two cases.
        Assert.Equal(lesson.modals[0].dialog.HasValidConversation, tutorials.Tutorial == null);
    }

    /// <summary>
    /// Counts the presses that get through to a page. It is neither a popup nor on top, so it gets
    /// no special treatment from the manager for those reasons.
    /// </summary>
    private sealed class Page : IBackButtonControlled
    {
        public int Pressed;
        public bool IsPopup => false;
        public bool ShouldBeAlwaysOnTop => false;
        public void HandleOnBackButtonPressed() => Pressed++;
        public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => false;
    }

    /// <summary>Who comes back from a battle to a hero of his choice is not led into the portal. The lesson comes another time.</summary>
    [Fact]
    public void LessonsWaitWhileThePlayerIsOnAWayOfHisOwn()
    {
        NoticesPage page = new();
        var menus = page.Begin(NoticesPage.Message);
        var player = menus.Player;
        CampaignScreenPage.Win(menus, 4);
        TutorialManager tutorials = new(player, null, menus, Placeholder.Of<ITracking>(), isTouchScreen: false);
        // The lessons are read from the game's own content, so this test also relies on a lesson
        // with the id "summon" being due for this player.
        MetaGameTutorialStarter starter = new(
            tutorials, TutorialContent.Read(GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!).Tutorials), player.campaignProgressions.GetFunnelCampaign(), menus,
            player.AchievementProgression, player.UnitProgression, player.playerProgression, new TutorialStatusTool(player.FeatureUnlocker, _ => false));
        // A target for the return from battle counts as a way of the player's own. While it is
        // set, nothing may be triggered.
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.HeroDetails, "sarmaVessant", preceedMetaPopups: false);
        starter.TryTriggerPendingTutorials(out _);
        Assert.Null(tutorials.Tutorial);
        menus.visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
        // Nothing but the override has changed since the first call, so the lesson that starts now
        // was held back by it alone.
        starter.TryTriggerPendingTutorials(out _);
        Assert.Equal("summon", tutorials.Tutorial?.id);
    }

    /// <summary>How the page of a lesson goes away while a step waits, and how it comes again.</summary>
    private static readonly Dictionary<string, (Action<MenuSystems> Leave, Action<MenuSystems> Return)> _waysAway = new()
    {
        ["a popup opens over it"] = (menus => menus.endOfTutorialPopup.Get()!.Show(null), menus => menus.endOfTutorialPopup.Hide()),
        ["a link leads elsewhere"] = (menus => menus.viewCommandExecutor.ToHeroCollectionTab(true), GoHome),
        ["everything is cleared away"] = (menus => menus.HideAllMenus(), GoHome),
        ["what it speaks of is over"] = (_ => ShowBattleButton(false), _ => ShowBattleButton(true)),
        ["its scene goes"] = (_ => Scenes.Load(KalnApplication.EmptyScene), GoHome),
    };

    /// <summary>
    /// Five ways times three kinds of step give fifteen cases. The rows carry the name of a way,
    /// not its actions, and the test looks the actions up in _waysAway, so a new entry there is
    /// tested without further change.
    /// </summary>
    public static TheoryData<string, string, bool> Waits
    {
        get
        {
            TheoryData<string, string, bool> all = [];
            foreach (var way in _waysAway.Keys)
                foreach (var (until, isFree) in (ReadOnlySpan<(string, bool)>)[("ok", true), ("press", true), ("press", false)]) all.Add(way, until, isFree);
            return all;
        }
    }

    /// <summary>Without the page of its lesson nobody could end a step that catches all touches.</summary>
    [Theory, MemberData(nameof(Waits))]
    public void ALessonWhosePageHasGoneLetsEverythingBeTouchedAndWaitsForIt(string way, string until, bool isFree)
    {
        var menus = OpenHome();
        var lesson = Lesson($$"""{ "say": "Tutorials/welcome_battle", "at": "HomeBattleButton", "until": "{{until}}" }""");
        lesson.modals[0].isFree = isFree;
        var tutorials = Teach(menus, lesson);
        BackButtonManager back = new(tutorials);
        // A step that ends with "ok" catches touches even when it is free. One that ends with a
        // press does so when it is not free: ("ok", true) and ("press", false) catch, ("press",
        // true) does not.
        Assert.Equal(until == "ok" || !isFree, CatchesTouches());
        Assert.False(back.TryToCloseAllPopupsByPressingBackButtonForAll());

        _waysAway[way].Leave(menus);
        _world.Wait(1);
        // With its page away the lesson lets go of touches and of the back key, but it has not
        // ended: _finished must still be 0.
        Assert.False(CatchesTouches());
        Assert.True(back.TryToCloseAllPopupsByPressingBackButtonForAll());
        Assert.Equal(0, _finished);

        // The screen turns from upright to wide while the page is away, so positions remembered
        // from before would be wrong when the lesson shows itself again.
        Display.Size = new(1280, 720);
        _waysAway[way].Return(menus);
        // Nobody can close it before it can be read.
        _world.Wait(4);
        // An "ok" step ends with the button in its own popup, a "press" step with the button on
        // the page that it points to.
        var button = until == "ok"
            ? SceneObject.FindAll<TutorialPopupPopup>().Single().GetInChildren<Button>().Single(it => it.SceneObject.Name == "UI/Button_OK") : TutorialElements.Find(TutorialType.HomeBattleButton, null)!.Get<Button>()!;
        // A tap at a place on the screen, not a click sent to the button, so anything that wrongly
        // lay over the button would take it and the lesson would not end.
        EventRouter.TapAt(button.RectTransform.OnScreen().Center);
        _world.Wait(1);
        Assert.Equal(1, _finished);
        Assert.Null(tutorials.Tutorial);
        Assert.False(CatchesTouches());
    }

    /// <summary>Wherever the button is, and however large.</summary>
    [Theory, InlineData(540, 960), InlineData(1280, 720)]
    public void WordsLieBesideWhatTheyAreAbout(int width, int height)
    {
        Display.Size = new(width, height);
        // A bare page with a single button of the name that the lesson looks for, so the test can
        // move and stretch it freely.
        var canvas = new SceneObject("Page").Add<Canvas>();
        canvas.SceneObject.Add<Raycaster>();
        var button = Shape.New<HitArea>("UI/Home_Battle", "", canvas);
        button.SceneObject.Add<Button>();
        Teach(new MenuSystems(), Lesson("""{ "say": "Tutorials/welcome_enemies", "at": "HomeBattleButton", "until": "ok" }"""));
        var words = SceneObject.FindAll<TutorialPopupPopup>().Single();
        List<string> covered = [];
        // A small button, one across the whole width, and one of half the screen in both
        // directions, which leaves little room for the words.
        foreach (var size in (ReadOnlySpan<Vector2>)[new(60, 40), new(width, 40), new(width / 2, height / 2)])
        {
            for (var i = 0; i < 25; i++)
            {
                button.RectTransform.SizeDelta = size;
                // Spreads the button over five columns and five rows, from edge to edge of the
                // room that its size leaves. For i = 7 that is column 2, row 1, a factor of (0,
                // -0.25). A button of 60 by 40 on 540 by 960 leaves 480 by 920, so it moves by (0,
                // -230).
                button.RectTransform.AnchoredPosition = (Display.Size - size) * (new Vector2(i % 5, i / 5) / 4 - new Vector2(0.5f));
                _world.Wait(0.3f);
                Rect said = words.RectTransform.OnScreen(), about = button.RectTransform.OnScreen();
                // Two rectangles are apart if one ends before the other begins in at least one
                // direction. Touching edges count as apart.
                var isBeside = said.X >= about.Max.X || said.Max.X <= about.X || said.Y >= about.Max.Y || said.Max.Y <= about.Y;
                // The words must also be visible and wholly on the screen. Misses are collected
                // rather than asserted here, so a failure lists all the bad places of the run.
                if (!isBeside || !words.SceneObject.ActiveInHierarchy || said.Y < 0 || said.Max.Y > height || said.X < 0 || said.Max.X > width) covered.Add($"{about} by {said}");
            }
        }
        Assert.Empty(covered);
    }

    [Fact]
    public void ALessonThatWaitsForAButtonThatNeverComesCatchesNothing()
    {
        // The step lights a button of the home page but is completed by ClaimQuestButton, which
        // the home page does not have. Without that button the step may not catch touches,
        // although it is set to be not free.
        var lesson = Lesson("""{ "say": "Tutorials/welcome_battle", "light": ["HomeBattleButton"], "until": "press", "completion": { "PressButton": { "TypeId": "ClaimQuestButton" } } }""");
        lesson.modals[0].isFree = false;
        Teach(OpenHome(), lesson);
        Assert.False(CatchesTouches());
        // But nobody sees what lies below its words.
        var words = SceneObject.FindAll<TutorialPopupPopup>().Single();
        // The first hit in the middle of the words must belong to the popup, so a tap on the words
        // does not fall through to the page.
        Assert.Same(words, EventRouter.RaycastAll(words.RectTransform.OnScreen().Center)[0].SceneObject.GetInParents<TutorialPopupPopup>());
    }

    /// <summary>Whoever is on the way to a later step already is not sent back.</summary>
    [Fact]
    public void ALessonGoesOnWhereThePlayerIs()
    {
        var menus = OpenHome();
        // The first step points to something on the quests page, the second to something in the
        // hero collection. Steps read from content are named from "1", while those made by Steps
        // are named from "0".
        var tutorials = Teach(menus, Lesson(
            """{ "say": "Tutorials/upgrade_heroes", "at": "ClaimQuestButton", "until": "press" }""", """{ "say": "Tutorials/upgrade_hero", "at": "CollectionHeroPotraitButton", "until": "press" }"""));
        Assert.Equal("1", tutorials.Step?.name);
        menus.viewCommandExecutor.ToHeroCollectionTab(true);
        _world.Wait(1);
        // The first button was never pressed. Having the page of the second step open is enough to
        // move on.
        Assert.Equal("2", tutorials.Step?.name);
    }

    /// <summary>It comes another time. Only what nobody gets on without stays.</summary>
    [Theory, InlineData("UI/Home_Settings", false), InlineData("ground", false), InlineData("UI/Home_Settings", true)]
    public void WhoeverHasSomethingElseInMindIsNotHeldBack(string tapped, bool comesBack)
    {
        var menus = OpenHome();
        var lesson = Lesson("""{ "say": "Tutorials/welcome_battle", "at": "HomeBattleButton", "until": "press" }""");
        // Here the flag decides whether the lesson survives a tap elsewhere while it runs.
        lesson.comesBack = comesBack;
        var tutorials = Teach(menus, lesson, player: menus.Player);
        if (tapped == "ground")
        {
            // Tries the centres of 20 by 20 cells until it finds a spot with neither a control nor
            // part of the lesson under it. For i = 21 that is column 1, row 1, or 1.5/20 of each
            // side: (40.5, 72) on 540 by 960. First throws if there is no such spot.
            var ground = Enumerable.Range(0, 400).Select(i => Display.Size * new Vector2(i % 20 + 0.5f, i / 20 + 0.5f) / 20)
                .First(at => EventRouter.RaycastAll(at).TrueForAll(it => it.SceneObject.GetInParents<Selectable>() == null && it.SceneObject.GetInParents<KalnTutorialHud>() == null));
            // Finger down and finger up come in separate frames, as with a real tap.
            foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended])
            {
                Devices.Simulate(new Finger(0, ground, phase));
                _world.Step();
            }
        }
        else Button.AnyClicked.Send(new SceneObject(tapped).Add<Button>());
        // With comesBack the lesson is still running. Without it the lesson is gone, but in
        // neither case is it marked as seen, so it can start again later.
        Assert.Equal((comesBack, false), (tutorials.Tutorial != null, menus.Player.FeatureUnlocker.HasSeenTutorial(lesson.id)));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void OnlyALessonThatForcesItsStepKeepsFingersFromTheRest(bool isForced)
    {
        // JSON wants true and false in small letters, while a C# bool would be written as "True"
        // or "False".
        Teach(OpenHome(), Lesson($$"""{ "say": "Tutorials/welcome_battle", "at": "HomeBattleButton", "until": "press", "forced": {{(isForced ? "true" : "false")}} }"""));
        Assert.Equal(isForced, CatchesTouches());
    }

    /// <summary>What a finger is led to must not slide away under it.</summary>
    [Fact]
    public void ListsStandStillAsLongAsALessonPointsIntoThem()
    {
        // Both have to be in the scene before Start, because step "0" acts on what is there when
        // it begins.
        var (list, heroes) = (new SceneObject("List").Add<ScrollRect>(), new SceneObject("Heroes").Add<HeroDetailScreenStagesManager>());
        // Step "0" alone asks for the lists to be held. Step "1" has an empty list of actions, so
        // what is freed later is freed by leaving step "0".
        Start(Steps(2, step => (step.delay, step.beforeStart) = (0, step.name == "0" ? [TutorialAction.DisableScrollRects] : [])));
        Assert.Equal((false, false, true), (list.Vertical, list.Horizontal, heroes.IsHeldStill));
        _tutorials.CompleteStep();
        Assert.Equal((true, true, false), (list.Vertical, list.Horizontal, heroes.IsHeldStill));
        // The old tutorial must go first, since Start does nothing while one is running.
        _tutorials.Destroy();
        // A step that waits for its page holds no other.
        Start(Lesson("""{ "say": "Tutorials/quests_top", "at": "QuestOnTopOfTheList", "until": "ok", "beforeStart": ["DisableScrollRects"] }"""));
        _world.Step();
        Assert.Equal((true, true), (list.Vertical, list.Horizontal));
    }

    /// <summary>There are several ways to most pages.</summary>
    [Fact]
    public void ALessonGoesOnWhereAnotherButtonLeadsToo()
    {
        var menus = OpenHome();
        var tutorials = Teach(menus, Lesson(
            """{ "say": "Tutorials/welcome_battle", "at": "HomeBattleButton", "until": "press" }""", """{ "say": "Tutorials/upgrade_slot", "at": "ClaimQuestButton", "until": "press" }""",
            """{ "say": "Tutorials/upgrade_hero", "at": "CollectionHeroPotraitButton", "until": "press" }"""), player: menus.Player);
        // A click on a button that no step asks for drops the lesson, as this one has no
        // comesBack.
        Button.AnyClicked.Send(new SceneObject("UI/Home_Heroes").Add<Button>());
        Assert.Null(tutorials.Tutorial);
        menus.viewCommandExecutor.ToHeroCollectionTab(true);
        _world.Wait(1);
        // The lesson starts again by itself when the hero page opens, and at step 3, because that
        // is the step whose button is there. Steps 1 and 2 are passed over.
        Assert.Equal("3", tutorials.Step?.name);
    }

    [Fact]
    public void AStepMayWaitForATurn()
    {
        // The step asks for two turn starts: a count of 1 leaves it waiting, 2 completes it and
        // with it the whole tutorial.
        Start(Steps(1, step => step.completion.NrOfTurnStarts = new() { Enable = true, TurnStarts = 2 }));
        _tutorials.CheckForNumberOfTurnStarts(1);
        Assert.True(_tutorials.IsTutorialActive());
        _tutorials.CheckForNumberOfTurnStarts(2);
        Assert.False(_tutorials.IsTutorialActive());
    }

    /// <summary>Whoever taps on has not read it.</summary>
    [Fact]
    public void WordsCannotBeClosedBeforeTheyCouldBeRead()
    {
        var tutorials = Teach(OpenHome(), Lesson("""{ "say": "Tutorials/welcome_battle", "at": "HomeBattleButton", "until": "ok" }"""));
        // The first tap comes about a second after the start and must be ignored. The wait at the
        // end of that pass gives time to read, so the same tap closes the words in the second
        // pass.
        foreach (var isClosed in (bool[])[false, true])
        {
            EventRouter.TapAt(SceneObject.FindAll<TutorialPopupPopup>().Single().GetInChildren<Button>().Single(it => it.SceneObject.Name == "UI/Button_OK").RectTransform.OnScreen().Center);
            Assert.Equal(isClosed, tutorials.Tutorial == null);
            _world.Wait(3);
        }
    }

    /// <summary>Nobody is taught what he knows or cannot do yet.</summary>
    [Theory]
    [InlineData(SpecialBehaviour.OnlyIfLessThan3Stars, 2, true), InlineData(SpecialBehaviour.OnlyIfLessThan3Stars, 3, false)]
    [InlineData(SpecialBehaviour.HasUsedAbilitiesLessThanXTimes, 2, true), InlineData(SpecialBehaviour.HasUsedAbilitiesLessThanXTimes, 3, false)]
    [InlineData(SpecialBehaviour.HasUnappliedUpgrades, 2, false), InlineData(SpecialBehaviour.HasUnappliedUpgrades, 3, true)]
    [InlineData(SpecialBehaviour.MinUpgradesUsed, 3, true), InlineData(SpecialBehaviour.MinUpgradesUsed, 4, false)]
    [InlineData(SpecialBehaviour.ReachedPowerLevel, 3, true), InlineData(SpecialBehaviour.ReachedPowerLevel, 4, false)]
    public void ALessonComesAtItsTimeAndOnce(SpecialBehaviour behaviour, int value, bool comes)
    {
        // All three thresholds are 3, so whichever one a behaviour reads, the cases lie on both
        // sides of it. With HasUnappliedUpgrades, 2 is too few and 3 is enough; with
        // ReachedPowerLevel, 3 still comes and 4 does not. Step "1", the second one, is the step
        // that counts as seen.
        var lesson = Steps(2);
        (lesson.Name, lesson.specialBehaviour, lesson.specialBehaviourData, lesson.MinimumAmountOfUpgradesNeeded, lesson.PowerLevelNeeded, lesson.reachStepToCountAsSeen) = ("t", behaviour, "3", 3, 3, "1");
        var isSeen = false;
        // Each progress object answers the one question that matters with value and the others
        // with null, so a case depends on a single number.
        MetaGameTutorialStarter starter = new(
            _tutorials, [lesson], Tell<ICampaignProgression>(nameof(ICampaignProgression.GetStarsOfLocation)), new MenuSystems(), Tell<IAchievementProgression>(nameof(IAchievementProgression.GetCurrentProgress)),
            Answers.Create<IUnitProgression>((operation, _) => operation.StartsWith("GetAmountOfUpgrades", StringComparison.Ordinal) ? value : null),
            Answers.Create<IPlayerProgression>((operation, _) => operation == nameof(IPlayerProgression.GetClaimedPowerLevel) ? new Level(value) : null),
            Answers.Create<ITutorialStatus>((operation, _) =>
            {
                // Once marked, it stays marked. The answer to WasTutorialAlreadyShown comes from
                // the same variable, so the starter reads back what was stored through it.
                isSeen |= operation == nameof(ITutorialStatus.MarkTutorialAsShown);
                return operation == nameof(ITutorialStatus.WasTutorialAlreadyShown) ? isSeen : null;
            }));
        Assert.Equal(comes, starter.TryStartTutorial("t"));
        // It comes again until the step was reached that matters.
        Assert.False(isSeen);
        // Ends step "0" and brings on step "1", which marks the lesson as seen. If the lesson
        // never started there is nothing to complete, and isSeen stays false just as comes is.
        _tutorials.CompleteStep();
        Assert.Equal(comes, isSeen);
        _tutorials.CompleteStep();
        Assert.False(starter.TryStartTutorial("t"));
        // Nobody could end one that has nothing to say.
        isSeen = false;
        // With isSeen reset, the missing steps are what must stop a lesson that would otherwise be
        // allowed to start.
        lesson.modals.Clear();
        Assert.False(starter.TryStartTutorial("t"));

        // Builds an object that answers the named operation with value and others with null.
        T Tell<T>(string asked) where T : class => Answers.Create<T>((operation, _) => operation == asked ? value : null);
    }

    /// <summary>Nobody is taught again what he did without. Whoever only leaves the page hears the rest another time.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void ASkippedLessonDoesNotComeAgain(bool isSkipped)
    {
        var menus = OpenHome();
        var lesson = Lesson("""{ "talk": ["Tutorials/won", "Tutorials/lost"] }""");
        var tutorials = Teach(menus, lesson, player: menus.Player);
        if (isSkipped) tutorials.SkipTutorial();
        else menus.HideAllMenus();
        _world.Wait(1);
        // The lesson has ended either way. Skipping marks it as seen, while clearing the page away
        // leaves it unmarked.
        Assert.Equal((null, isSkipped), (tutorials.Tutorial, menus.Player.FeatureUnlocker.HasSeenTutorial(lesson.id)));
    }

    /// <summary>Whatever comes after it must not wait for ever.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void AConversationEndsWhenItIsSkippedOrItsScreenIsClearedAway(bool isSkipped)
    {
        var menus = OpenHome();
        var tutorials = Teach(menus, Lesson("""{ "talk": ["Tutorials/won", "Tutorials/lost"] }"""));
        Assert.True(CatchesTouches());
        // Skipping goes through a tap on the real button, so the button must also be within reach
        // and not covered.
        if (isSkipped) EventRouter.TapAt(SceneObject.FindAll<TutorialPopupDialogue>().Single().GetInChildren<Button>().Single(it => it.SceneObject.Name == "UI/Tutorial_Skip").RectTransform.OnScreen().Center);
        else menus.HideAllMenus();
        _world.Wait(1);
        Assert.Equal(1, _finished);
        Assert.Null(tutorials.Tutorial);
        Assert.False(CatchesTouches());
    }

    [Theory, InlineData("sarmaAlmoric", 1), InlineData("nobodyKnown", 0)]
    public void NobodySpeaksWithSomebodyElsesFace(string speaker, int faces)
    {
        // Makes one unit known to the art, so the second speaker has no picture to be found.
        Art.UnitArt.Know([new() { Id = "sarmaAlmoric" }]);
        var lesson = Lesson("""{ "talk": ["Tutorials/won"] }""");
        lesson.modals[0].dialog.conversation[0].AssetName = speaker;
        Teach(OpenHome(), lesson);
        // An unknown speaker gets no picture at all, but the character itself still appears to say
        // the line.
        Assert.Equal(faces, SceneObject.FindAll<TutorialPopupDialogueCharacterImage>().Count());
        Assert.Single(SceneObject.FindAll<TutorialPopupDialogueCharacter>());
    }

    [Fact]
    public void SpeakersLeaveTheWayTheyCame()
    {
        // After 0.45 seconds the speaker is still on the way in, so the first position lies
        // between the edge and the resting place.
        Teach(OpenHome(), Lesson("""{ "talk": ["Tutorials/won"] }"""), seconds: 0.45f);
        var coming = Place();
        _world.Wait(1);
        var speaking = Place();
        EventRouter.TapAt(Display.Size / 2);
        _world.Wait(0.15f);
        // Without this the next check could pass for nothing: if the speaker did not move, both
        // signs might be 0. Coming from the left gives -1 here, and -1 must come out again on the
        // way off.
        Assert.NotEqual(0, MathF.Sign(coming - speaking));
        Assert.Equal(MathF.Sign(coming - speaking), MathF.Sign(Place() - speaking));

        static float Place() => SceneObject.FindAll<TutorialPopupDialogueCharacter>().Single().GetInChildren<TextLabel>().First().RectTransform.OnScreen().Center.X;
    }

    /// <summary>Whoever introduces the game stays until the next line lies over him.</summary>
    [Fact]
    public void WordsThatWereReadDoNotShineThroughTheNext()
    {
        var lines = ((string[])["Tutorials/won", "Tutorials/lost"]).Select(text => new TutorialDialoguePartConfig
        {
            SpeechBubbleStyle = TutorialSpeechBubbleStyle.Introscreen, Position = TutorialCharacterPosition.Fullscreen, LocalizationKeys = [text],
        });
        // Shows the lines in the popup directly, without a manager, because only the change from
        // one line to the next matters.
        OpenHome().tutorialPopupDialogue.Get()!.Show([.. lines], default, null, null);
        _world.Wait(1);
        EventRouter.TapAt(Display.Size / 2);
        _world.Wait(0.3f);
        // Shortly after the tap both speakers exist: the new one is shown with readable text, the
        // old one is hiding and its text is below half strength. Order sorts by visibility, so the
        // order in which FindAll returns them does not matter.
        Assert.Equal(
            [(TutorialPopupDialogueCharacter.CharacterVisibility.Shown, true), (TutorialPopupDialogueCharacter.CharacterVisibility.Hiding, false)],
            SceneObject.FindAll<TutorialPopupDialogueCharacter>().Select(it => (it.Visibility, it.GetInChildren<TextLabel>().First().GetInParents<CanvasGroup>()!.Alpha > 0.5f)).Order());
    }

    /// <summary>Somebody who has just closed a popup taps on, and the speaker only comes in.</summary>
    [Fact]
    public void ATapBeforeTheFirstWordIsForThePage()
    {
        Teach(OpenHome(), Lesson("""{ "talk": ["Tutorials/won"] }"""), seconds: 0.45f);
        Assert.Equal(TutorialPopupDialogueCharacter.CharacterVisibility.Showing, SceneObject.FindAll<TutorialPopupDialogueCharacter>().Single().Visibility);
        Assert.False(IsTalkedTo());
        _world.Wait(0.5f);
        Assert.True(IsTalkedTo());

        // Looks at the topmost hit alone. If nothing is hit the pattern fails and the answer is
        // false.
        static bool IsTalkedTo() => EventRouter.RaycastAll(Display.Size / 2) is [{ SceneObject: var top }, ..] && top.GetInParents<TutorialPopupDialogue>() != null;
    }

    [Fact]
    public void WhoeverHasHeardTheLastWordTapsThePageAgainAtOnce()
    {
        Teach(OpenHome(), Lesson("""{ "talk": ["Tutorials/won"] }"""));
        Assert.True(CatchesTouches());
        EventRouter.TapAt(Display.Size / 2);
        _world.Step();
        // One frame after the tap the page is free, even though the speaker may still be on the
        // way out.
        Assert.False(CatchesTouches());
    }

    /// <summary>
    /// Clicks are passed on to GlobalEvents before any menu is built. The home page is reached by
    /// way of the notices page, which supplies the menus and their player.
    /// </summary>
    private static MenuSystems OpenHome()
    {
        Button.AnyClicked.Add(GlobalEvents.ButtonClicked);
        var menus = new NoticesPage().Begin(NoticesPage.Quest);
        GoHome(menus);
        return menus;
    }

    private static void GoHome(MenuSystems menus) => menus.viewCommandExecutor.ToHome(true);

    /// <summary>
    /// Asks for inactive buttons too. Otherwise the button could be hidden but not found again to
    /// be shown.
    /// </summary>
    private static void ShowBattleButton(bool isThere) => SceneObject.FindAll<KalnHome>().Single().GetInChildren<Button>(true).Single(it => it.SceneObject.Name == "UI/Home_Battle").SceneObject.SetActive(isThere);

    /// <summary>
    /// Joins the step objects into a content file with a single lesson and reads it with the game's
    /// own reader, so tests write steps as the content does.
    /// </summary>
    private static Tutorial Lesson(params string[] steps) =>
        TutorialContent.Read(Newtonsoft.Json.Linq.JObject.Parse($$"""{ "lesson": { "speaker": "sarmaAlmoric", "steps": [{{string.Join(',', steps)}}] } }""")).Single();

    private TutorialManager Teach(MenuSystems menus, Tutorial lesson, float seconds = 1, UserProgression? player = null)
    {
        // Lets the page settle before the lesson looks for its button. The wait after the start,
        // set by seconds, decides how far the lesson has come when the test takes over; 0.45
        // catches a speaker still coming in.
        _world.Wait(1);
        TutorialManager tutorials = new(player, null, menus, Placeholder.Of<ITracking>(), isTouchScreen: false) { OnTutorialFinished = () => _finished++ };
        // The object that drives the lesson must outlive its scene, as one of the ways in
        // _waysAway loads an empty one and the lesson has to go on afterwards.
        tutorials.FollowTime(new SceneObject("Lessons") { KeepAcrossScenes = true }.Add<CallbackGameObject>());
        tutorials.StartTutorial(lesson, 0, out _, null, null);
        _world.Wait(seconds);
        return tutorials;
    }

    /// <summary>Whether a finger meets a lesson anywhere but on its own buttons and words.</summary>
    private static bool CatchesTouches()
    {
        // Probes the centres of 12 by 12 cells. For i = 13 that is column 1, row 1, or 1.5/12 of
        // each side: (67.5, 120) on 540 by 960. Something smaller than a cell can slip between the
        // points.
        const int steps = 12;
        for (var i = 0; i < steps * steps; i++)
        {
            if (EventRouter.RaycastAll(Display.Size * new Vector2(i % steps + 0.5f, i / steps + 0.5f) / steps) is not [{ SceneObject: var top }, ..]) continue;
            // The "and" binds more tightly than the "or": a conversation counts wherever it is
            // hit, the rest of the lesson's display only outside its buttons and its words.
            if (top.GetInParents<TutorialPopupDialogue>() != null || top.GetInParents<KalnTutorialHud>() != null && top.GetInParents<Button>() == null && top.GetInParents<TutorialPopupPopup>() == null) return true;
        }
        return false;
    }

    /// <summary>
    /// Hands over _input, so that tests can see whether the board was locked. Teach passes null
    /// there.
    /// </summary>
    private void Start(Tutorial tutorial) => _tutorials.StartTutorial(tutorial, 0, out _, _input, null);

    /// <summary>
    /// Builds steps named "0", "1" and so on. The change runs after the name is set, so it can
    /// treat steps differently by name. All results share the id "t".
    /// </summary>
    private static Tutorial Steps(int count, Action<Tutorial.TutorialPart>? change = null)
    {
        Tutorial tutorial = new() { id = "t" };
        for (var i = 0; i < count; i++)
        {
            Tutorial.TutorialPart step = new() { name = $"{i}" };
            change?.Invoke(step);
            tutorial.modals.Add(step);
        }
        return tutorial;
    }
}
