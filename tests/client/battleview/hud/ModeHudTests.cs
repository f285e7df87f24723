/*
 * Drives the battle HUDs, the deployment screen and the combat log without a running game. Each
 * test that needs widgets first makes a World of 1080 by 1920, builds the screen on a SceneObject,
 * calls the handlers that the battle or a tap would call, and reads back texts, active objects or
 * recorded calls. Time passes only through world.Step, so the number and length of the steps
 * decide which timers and animations have run out. Fakes answer questions by member name, and
 * callbacks given to Show or Init write into local counters and lists that the assertions compare.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public class ModeHudTests
{
    /// <summary>
    /// The waves are given as 5 and 2, yet the row runs from early to late. At turn 0 one turn
    /// element stands before wave 2 and three stand between waves 2 and 5. At turn 2 the first wave
    /// is open and the turn before it is gone; at turn 5 both are open and no turn element remains.
    /// </summary>
    [Theory]
    [InlineData(0, "turn wave turn turn turn wave")]
    [InlineData(2, "open turn turn turn wave")]
    [InlineData(5, "open open")]
    public void TheRowOfWavesDropsTheTurnsBeforeWavesThatHaveCome(int enemyTurn, string expected)
    {
        using World world = new(new(1080, 1920));
        var hud = Create<WavesProgressHud>();
        hud.Show([5, 2], (_, _) => { }, (_, _) => { }, () => { });
        hud.HandleNewEnemyTurnStarted(enemyTurn);
        world.Step();
        Assert.Equal(expected, string.Join(' ', Elements(hud).Select(Kind)));
    }

    /// <summary>
    /// With waves in turns 1 and 2, turn 1 announces wave 2. Turn 2 has no later wave to announce,
    /// and turn 0 announces nothing although wave 1 comes next.
    /// </summary>
    [Theory, InlineData(0, false), InlineData(1, true), InlineData(2, false)]
    public void TheNextWaveIsAnnouncedOnlyInTheTurnBeforeIt(int turn, bool isAnnounced)
    {
        using World world = new(new(1080, 1920));
        var hud = Create<WavesProgressHud>();
        hud.Show([1, 2], (_, _) => { }, (_, _) => { }, () => { });
        hud.HandleNewEnemyTurnStarted(turn);
        hud.HandleNewPlayerTurnStarted(turn);
        // Twenty steps make two thirds of a second: the announcement must have begun to fade in by
        // then and must not have faded out again.
        for (var i = 0; i < 20; i++) world.Step(1 / 30f);
        Assert.Equal(isAnnounced, hud.NextWaveIndicatorAnimation.Get<CanvasGroup>()!.Alpha > 0);
    }

    /// <summary>What an earlier battle has hidden is seen in the next one.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void TheRowOfWavesIsHiddenAsTheDevelopersChoose(bool switchesObjects)
    {
        using World world = new(new(1080, 1920));
        using MemorySwitches switches = new(switchesObjects: switchesObjects);
        var hud = Create<WavesProgressHud>();
        hud.Show([1], (_, _) => { }, (_, _) => { }, () => { });
        hud.TemporarilyHide();
        // Exactly one of the two is switched off: the object when objects are switched, otherwise
        // the canvas while the object stays active. Checking both catches a hud that hides itself
        // twice over.
        Assert.Equal((!switchesObjects, switchesObjects), (hud.SceneObject.ActiveSelf, hud.Get<Canvas>()!.Enabled));
        // The second Show has to undo either kind of hiding, so both values must be true in both
        // rows.
        hud.Show([1], (_, _) => { }, (_, _) => { }, () => { });
        Assert.Equal((true, true), (hud.SceneObject.ActiveSelf, hud.Get<Canvas>()!.Enabled));
    }

    [Fact]
    public void AWaveIsClearedOnceAndItsTapTellsWhichItIs()
    {
        using World world = new(new(1080, 1920));
        var hud = Create<WavesProgressHud>();
        List<string> taps = [];
        // The two callbacks get the zero-based place of the wave, not its turn: wave 1 reports 0
        // and wave 3 reports 1. The first answers taps on an open wave, the second here on a
        // cleared one.
        hud.Show([1, 3], (_, wave) => taps.Add($"open {wave}"), (_, wave) => taps.Add($"other {wave}"), () => { });
        // By turn 3 both waves have come, so the row holds two open elements and no turns.
        hud.HandleNewEnemyTurnStarted(3);
        // CompleteWave takes the turn of the wave. 1 clears the first one, while 2 and 9 match no
        // wave and must change nothing, so the wave of turn 3 stays open.
        hud.CompleteWave(1);
        hud.CompleteWave(2);
        hud.CompleteWave(9);
        world.Step();
        foreach (var element in Elements(hud)) element.HandleOnTapped();
        Assert.Equal(["other 0", "open 1"], taps);
    }

    /// <summary>The question waits as long in a faster battle, but not for ever.</summary>
    [Theory, InlineData(1, 4, 1), InlineData(3, 4, 1), InlineData(3, 6, 0), InlineData(1, 1, 0, true)]
    public void TheSecondTapCallsTheNextWave(float speed, int seconds, int expected, bool looksAtUnit = false)
    {
        using World world = new(new(1080, 1920));
        Clock.Scale = speed;
        var called = 0;
        var hud = Create<SurvivalBattleIngameHud>();
        // Both answers are needed for a call to go through: the current player has an id and a
        // human is playing. Without them the count would stay 0 whatever the timing.
        var query = Fake<IVisualBattleQuery>.New().On("GetCurrentPlayerId", _ => (PlayerId)1).On("IsHumanPlaying", _ => true);
        hud.Init(0, 1000, 20, () => called++, query.Object, null!, null!);
        hud.Show([1, 3], [], new Dictionary<int, List<string>>(), 0, 0, (_, _) => { }, (_, _) => { }, () => { });
        // The first tap only asks. The wave is called by a second tap that comes while the
        // question still stands.
        hud.HandleOnNextWaveClicked();
        if (looksAtUnit)
        {
            // Hiding the hud withdraws the question. Only one second passes in that row, so the
            // time limit can't be the reason that the next tap calls nothing.
            hud.TemporarilyHide();
            hud.ShowAfterTemporarilyHidden();
        }
        // Twenty steps of 0.05 make a second. At speed 3, four seconds would count as twelve if
        // the question followed the battle's clock, yet the tap must still work; after six seconds
        // it must have lapsed.
        for (var i = 0; i < seconds * 20; i++) world.Step(0.05f);
        hud.HandleOnNextWaveClicked();
        Assert.Equal(expected, called);
    }

    /// <summary>One in each turn, as long as any are to come.</summary>
    [Theory, InlineData(0, false, 1), InlineData(0, true, 2), InlineData(3, true, 0)]
    public void WavesAreNotCalledAllAtOnce(int enemyTurn, bool hasNewTurn, int expected)
    {
        using World world = new(new(1080, 1920));
        var called = 0;
        var hud = Create<SurvivalBattleIngameHud>();
        hud.Init(0, 1000, 20, () => called++, Fake<IVisualBattleQuery>.New().On("GetCurrentPlayerId", _ => (PlayerId)1).On("IsHumanPlaying", _ => true).Object, null!, null!);
        hud.Show([1, 3], [], new Dictionary<int, List<string>>(), 0, 0, (_, _) => { }, (_, _) => { }, () => { });
        // Turn 0 leaves both waves to come. At turn 3 the waves of turns 1 and 3 have both
        // arrived, so there is nothing left to call, even in a new turn.
        hud.HandleNewEnemyTurnStarted(enemyTurn);
        // Four taps make two pairs of question and answer, one second apart. The first pair calls
        // a wave. The second pair calls another only if a player turn has started before its first
        // tap, which is the tap with index 2.
        for (var tap = 0; tap < 4; tap++)
        {
            if (tap == 2 && hasNewTurn) hud.HandleNewPlayerTurnStarted(1);
            hud.HandleOnNextWaveClicked();
            for (var i = 0; i < 20; i++) world.Step(0.05f);
        }
        Assert.Equal(expected, called);
    }

    /// <summary>The rules would refuse it then, and the call would be lost for the turn.</summary>
    [Theory, InlineData("IsHumanPlaying", false), InlineData("IsUnitBeingChosen", true)]
    public void NoWaveIsCalledInTheEnemysTurnNorWhileAHeroIsChosen(string question, bool answer)
    {
        using World world = new(new(1080, 1920));
        var called = 0;
        var isNow = true;
        var hud = Create<SurvivalBattleIngameHud>();
        // The last answer returns the given value while isNow is true and its opposite afterwards:
        // for IsHumanPlaying with false it gives false, then true. In that row the question is
        // registered twice, and the later registration has to win.
        var query = Fake<IVisualBattleQuery>.New().On("GetCurrentPlayerId", _ => (PlayerId)1).On("IsHumanPlaying", _ => true).On(question, _ => answer == isNow);
        hud.Init(0, 1000, 20, () => called++, query.Object, null!, null!);
        hud.Show([1, 3], [], new Dictionary<int, List<string>>(), 0, 0, (_, _) => { }, (_, _) => { }, () => { });
        // This pair of taps comes while the call is forbidden. It must call nothing and must not
        // use up the turn's one call, which the pair after it still needs.
        Tap();
        isNow = false;
        Assert.Equal(0, called);
        Tap();
        Assert.Equal(1, called);

        // One full request: a tap to ask and a tap to confirm, with a second after each. That is
        // well inside the time the question waits, so a missing call can't be blamed on a lapsed
        // question.
        void Tap()
        {
            for (var tap = 0; tap < 2; tap++)
            {
                hud.HandleOnNextWaveClicked();
                for (var i = 0; i < 20; i++) world.Step(0.05f);
            }
        }
    }

    /// <summary>
    /// Reaching a maximum already moves the scale on: a score of 200 gives 400, and 400 gives 1000.
    /// A best score still ahead serves as the maximum itself, as 300 does for a score of 250, and
    /// it may lie above the 1000 given to Init, as 1500 does.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 200)]
    [InlineData(0, 200, 400)]
    [InlineData(0, 400, 1000)]
    [InlineData(300, 250, 300)]
    [InlineData(300, 501, 1000)]
    [InlineData(1500, 1200, 1500)]
    public void TheScaleOfASurvivalBattleGrowsWithTheScore(int best, int score, int scale)
    {
        using World world = new(new(1080, 1920));
        var bar = new SceneObject("Bar", typeof(RectTransform)).Add<SurvivalIngameProgressBar>();
        bar.Build();
        bar.Init(best, 1000, 20);
        bar.Show();
        bar.UpdateCurrentScore(score, animate: true);
        // Three seconds let the counting finish; before that the text may still show a number on
        // its way to the score.
        for (var i = 0; i < 60; i++) world.Step(0.05f);
        Assert.Equal(scale, bar.ShownMaximum);
        Assert.Equal($"{score}", bar.CurrentScoreText.Text);
    }

    [Fact]
    public void ScoresThatComeWhileItCountsFollowAfterwards()
    {
        using World world = new(new(1080, 1920));
        var bar = new SceneObject("Bar", typeof(RectTransform)).Add<LegendaryEventIngameProgressBar>();
        bar.Build();
        bar.Show(120, 1000);
        // The three scores arrive with no step between them, so the later two come in while the
        // first is still being counted and have to be kept until it is done.
        foreach (var score in (int[])[100, 150, 170]) bar.UpdateCurrentScore(score, animate: true);
        HashSet<string> shown = [];
        // The text is collected after each step because 100 may stand for only a moment. If a
        // newer score replaced the running count, 100 could be skipped.
        for (var i = 0; i < 60; i++)
        {
            world.Step(0.05f);
            shown.Add(bar.CurrentScoreText.Text);
        }
        Assert.Contains("100", shown);
        Assert.Equal("170", bar.CurrentScoreText.Text);
        // 100 lies below the 120 given to Show and 170 lies above it, so the effect must have been
        // switched on by a score that had to wait.
        Assert.True(bar.NewHighScoreEffect.ActiveSelf);
    }

    [Fact]
    public void EachPictureOfARewardThatArrivesIsToldTheLastOneToo()
    {
        using World world = new(new(1080, 1920));
        var takeOff = PrepareFlights();
        List<string> told = [];
        // At most five pictures are asked for. A reward of 12 sends five, while a reward of 2
        // sends only two, because there are no more pictures than pieces.
        foreach (var amount in (int[])[12, 2])
        {
            var (arrived, last) = (0, 0);
            // The amounts passed on arrival are negative, so subtracting them counts upwards: five
            // pictures add up to 5. The second callback must come once for each reward, not once
            // for each picture.
            takeOff().Show(Reward.ForResource(ResourceType.gold, amount), 5, default, by => arrived -= by, () => last++);
            // Five and a half seconds, enough for the last picture to land. The counts are read
            // only afterwards.
            for (var i = 0; i < 110; i++) world.Step(0.05f);
            told.Add($"{arrived} {last}");
        }
        Assert.Equal(["5 1", "2 1"], told);
    }

    /// <summary>Money and energy sparkle in their colour, and what is no loot doesn't fly.</summary>
    [Fact]
    public void WhatFliesIsKnownByItsColour()
    {
        using World world = new(new(1080, 1920));
        var takeOff = PrepareFlights();
        List<string> seen = [];
        foreach (var reward in (Reward[])[Reward.ForResource(ResourceType.gems, 3), Reward.ForStamina("stamina", 3), Reward.ForUpgrade("upgrade", 3), Reward.ForLiveEventFeature("feature")])
        {
            var flight = takeOff();
            var isTold = false;
            // No step follows Show, so a callback that has already come means that nothing took
            // off. Rewards that fly report only once time has passed.
            flight.Show(reward, 5, default, _ => isTold = true);
            // First throws when no name matches, so a colour outside these three fails the test
            // instead of passing unnoticed.
            seen.Add(isTold ? "none" : ((string[])["rare", "uncommon", "white"]).First(name => flight.SecondaryParticles.Color.Item1 == Engine.Views.Theme.Color(name)));
        }
        Assert.Equal(["rare", "uncommon", "white", "none"], seen);
    }

    /// <returns>Gives another reward's flight at each call.</returns>
    private static Func<AttractedParticles> PrepareFlights()
    {
        // Pool, place and template are captured by the returned function, so the flights of one
        // test come from the same pool and hang under the same place. It must be called after the
        // World has been made.
        WidgetPool pool = new();
        SceneObject place = new("Place", typeof(RectTransform));
        var template = PoolableWidget.CreateTemplate<AttractedParticles>(place, 10, 10);
        return () => pool.GetInstance(GuiId.TreasureBeachLootBag, template, place.Transform);
    }

    [Fact]
    public void TheBadgeOfAWaveTellsToWhichRarityHeroesRise()
    {
        using World world = new(new(1080, 1920));
        var hud = Create<SurvivalBattleIngameHud>();
        hud.Init(0, 1000, 20, () => { }, Fake<IVisualBattleQuery>.New().Object, null!, null!);
        // Three rarities follow one another here. The step from Common to Common earns no badge
        // and the step from Common to Epic earns one, so a single badge in the epic colour is
        // expected.
        hud.Show([1, 3], [Rarity.Common, Rarity.Common, Rarity.Epic], new Dictionary<int, List<string>>(), 0, 0, (_, _) => { }, (_, _) => { }, () => { });
        world.Step();
        var badge = Assert.Single(hud.RewardWidgetsContainer.GetInChildren<SurvivalHudRewardWidget>());
        Assert.Equal(Engine.Views.Theme.Color("epic"), badge.VisibleContainer.Transform.Child(0).Get<Image>()!.Color);
    }

    [Fact]
    public void LootFliesFromWhereItWasDropped()
    {
        using World world = new(new(1080, 1920));
        var hud = Create<LinearHeroEventHud>();
        hud.Init(TestDouble.New<TestViewCommandExecutor>().Object, null, null);
        hud.Show(Answers.Create<ILootBattleState>());
        world.Step();
        List<Vector2> places = [];
        // Two different places are used so that a flight that kept the first place, or started in
        // the middle of the screen, would be noticed.
        foreach (var place in (Vector2[])[new(200, 1500), new(900, 300)])
        {
            hud.ShowFlyingRewards(Reward.ForResource(ResourceType.gold, 10), new(place, 0));
            // The position is read before any step, while the particles are still where they
            // started. Last picks the newer flight, which relies on FindAll listing the second one
            // after the first. Rounding removes small errors of the conversion to screen
            // coordinates.
            places.Add(Vector2.Round(((RectTransform)SceneObject.FindAll<AttractedParticles>().Last().Particles.Transform).OnScreen().Center));
        }
        Assert.Equal([new(200, 1500), new(900, 300)], places);
    }

    /// <summary>It comes with its usual health, and then gets what other battles have left of it.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void OnlyInItsBattleABossIsToldToHeal(bool hasBegun)
    {
        using World world = new(new(1080, 1920));
        var told = 0;
        var hud = Create<GuildBossHud>();
        // Replaces the services that Create has set, because Create passes no flyout manager and
        // this test counts the messages that go through it.
        hud.InitServices(new WidgetPool(), null!, Fake<IFlyoutManager>.New().On("ShowGenericMessage", _ => { told++; return null; }).Object);
        hud.Show("skorrWarden", 6, 9000, 3000);
        // The first report of remaining rounds marks the battle as begun. Without it, changes of
        // health count as setting the boss up.
        if (hasBegun) hud.UpdateRemainingRounds(6);
        // The health falls to 1500 and then rises to 3000. Only the rise may be announced, so one
        // message is expected once the battle has begun and none before.
        hud.UpdateRemainingHealth(1500);
        hud.UpdateRemainingHealth(3000);
        Assert.Equal(hasBegun ? 1 : 0, told);
    }

    /// <summary>
    /// Builds a screen on its own object and gives it a fresh pool, so no widgets are shared
    /// between huds. The other two services are null: a test that reaches them has to call
    /// InitServices again with its own.
    /// </summary>
    private static T Create<T>() where T : Screen
    {
        var hud = new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>();
        hud.InitServices(new WidgetPool(), null!, null!);
        return hud;
    }

    /// <summary>
    /// The order of the children is taken as the order of the row, and the expected strings and
    /// taps depend on it.
    /// </summary>
    private static IEnumerable<WavesProgressHudElement> Elements(WavesProgressHud hud) => hud.ProgressElementsContainer.GetInChildren<WavesProgressHudElement>();

    /// <summary>
    /// Names an element by its first active container. A plain turn has none of the three active,
    /// so it is what remains, and an element in an unexpected state would also read as "turn".
    /// </summary>
    private static string Kind(WavesProgressHudElement element) =>
        element.OpenWaveContainer.ActiveSelf ? "open" : element.UpcomingWaveContainer.ActiveSelf ? "wave" : element.ClearedWaveContainer.ActiveSelf ? "cleared" : "turn";
}

/// <summary>
/// Tests which heroes the deployment screen lets fight, proposes and explains. The ids carry the
/// facts: the first letter gives the faction, so a1 belongs to A, and an m marks a machine of war.
/// A borrowed copy is addressed as "a1:borrowed".
/// </summary>
public class DeploymentHudTests
{
    /// <summary>
    /// Stands in for the board and writes down each call as text, so that a test can compare both
    /// what was told and in which order. It places nothing by itself: units count as placed only
    /// when a test marks them.
    /// </summary>
    private sealed class Board : IDeploymentHudCallbacks
    {
        public List<string> Told { get; } = [];
        /// <summary>
        /// An emptied hand comes without an id and is recorded as "hand " with the space at its
        /// end. The machine flag is not recorded.
        /// </summary>
        public void OnUnitInHand(string? unitId, bool isMachineOfWar) => Told.Add($"hand {unitId}");
        public Action? OnCancelled { get; set; }

        /// <summary>
        /// The call is noted before OnCancelled runs, so "cancel" stands ahead of anything the hud
        /// tells the board in answer.
        /// </summary>
        public void OnHandCancelled()
        {
            Told.Add("cancel");
            OnCancelled?.Invoke();
        }

        public void RemoveAllDeployedUnits() => Told.Add("remove all");
        /// <summary>
        /// Without a machine the text ends in a comma and a space, as in "deploy a2 a1, ".
        /// </summary>
        public void Deploy(List<string> heroes, string? machineOfWar) => Told.Add($"deploy {string.Join(' ', heroes)}, {machineOfWar}");
        public void RemoveUnit(string unitId) => Told.Add($"remove {unitId}");

        public bool StartBattle(List<string> unitIds)
        {
            Told.Add($"start {string.Join(' ', unitIds)}");
            return true;
        }
    }

    /// <summary>
    /// xUnit makes a new instance of the class for each test and each row, so the list of calls
    /// starts empty every time.
    /// </summary>
    private readonly Board _board = new();

    [Fact]
    public void OnlyAllowedHeroesStandOnTheBoardAndOnlyAsManyAsFit()
    {
        using World world = new(new(1080, 1920));
        // b9 is of faction B but is required by name, so he may fight although only faction A is
        // allowed. b8 has neither ground and gets no card at all.
        var hud = Show(new() { campaign = new() { Restrictions = new() { RequiredFactions = ["A"], RequiredUnits = ["b9"] } } }, 2, Hero("a1", 10), Hero("a2", 20), Hero("a3", 30), Hero("b8", 90), Hero("b9", 5));
        Assert.False(hud.TryMarkUnitAsPlaced("b8", false));
        // a1 is no machine of war, so asking to place him as one is refused even though he is
        // allowed and there is room.
        Assert.False(hud.TryMarkUnitAsPlaced("a1", true));
        Assert.True(hud.TryMarkUnitAsPlaced("b9", false));
        Assert.False(hud.TryMarkUnitAsPlaced("b9", false));
        Assert.True(hud.TryMarkUnitAsPlaced("a1", false));
        Assert.False(hud.TryMarkUnitAsPlaced("a2", false));
        // Taking a1 into the hand frees his place. a2 then fills it, and the battle starts with b9
        // and a2 only.
        hud.PutUnitIntoHand("a1");
        Assert.True(hud.TryMarkUnitAsPlaced("a2", false));
        hud.HandleOnStartBattleTapped(true);
        Assert.Equal(["hand a1", "start b9 a2"], _board.Told);
        // Who must fight comes first, then the strongest.
        Assert.Equal(["b9", "a3", "a2", "a1"], hud.HeroWidgetGrid.GetInChildren<HeroWidget>().Select(card => card.UnitModel!.Id));
    }

    /// <summary>Whoever was taken off the board to be moved still counts, until he is taken away.</summary>
    [Theory, InlineData(true, "cancel", 2), InlineData(false, "remove all", 0)]
    public void AHeroInTheHandIsNotForgotten(bool toMachines, string told, int fighting)
    {
        using World world = new(new(1080, 1920));
        var hud = Show(new() { supportsMachinesOfWar = true }, 2, Hero("a1", 10), Hero("a2", 20), Hero("m1", 40));
        // As the board does it.
        _board.OnCancelled = () => hud.TryMarkUnitAsPlaced("a1", false);
        foreach (var id in (string[])["a1", "a2"]) Assert.True(hud.TryMarkUnitAsPlaced(id, false));
        hud.PutUnitIntoHand("a1");
        // Going to the machines cancels the hand, and a1 returns, which leaves two fighting.
        // Removing everybody includes the hero in the hand, so nobody is left and nothing may
        // bring him back.
        if (toMachines) hud.HandleOnSwitchToMachinesOfWarUnitsTapped();
        else hud.HandleOnRemoveAllHeroesPressed();
        Assert.Contains(told, _board.Told);
        Assert.Equal(fighting, hud.CurrentlyPlacedUnitModels().Count);
        // With nobody left to be taken away, the same button brings the strongest.
        hud.RemoveAllHeroesButton.Clicked.Send();
        Assert.Equal(fighting == 0 ? "deploy a2 a1, m1" : "remove all", _board.Told[^1]);
        if (fighting > 0) return;
        // A machine that the player has chosen stays.
        Assert.True(hud.TryMarkUnitAsPlaced("m1", true));
        // The board has only recorded the first "deploy", so still no hero counts as placed and
        // the button proposes them again. The place for a machine is now taken by m1, so none is
        // proposed this time.
        hud.RemoveAllHeroesButton.Clicked.Send();
        Assert.Equal("deploy a2 a1, ", _board.Told[^1]);
    }

    /// <summary>A machine of war stands beside the board.</summary>
    [Theory, InlineData("m1 a1 a2", "a3"), InlineData("a1 m1 a2", "a3"), InlineData("a1 a2 m1", "a3"), InlineData("a1 a2", "a3")]
    public void AMachineTakesNoHerosPlace(string placed, string tooMany)
    {
        using World world = new(new(1080, 1920));
        var hud = Show(new(), 2, Hero("a1", 10), Hero("a2", 20), Hero("a3", 30), Hero("m1", 40));
        // Places the units one after another in the given order. Each has to be accepted, also a
        // hero who follows the machine; the limit of 2 then still stops a third hero. The row
        // without a machine shows that the limit is the same.
        Assert.All(placed.Split(' '), id => Assert.True(hud.TryMarkUnitAsPlaced(id, IsMachine(id))));
        Assert.False(hud.TryMarkUnitAsPlaced(tooMany, false));
    }

    [Theory, InlineData(false, "StartBattle"), InlineData(true, "StartBattleWithMachine"), InlineData(true, "StartBattleWithMachine", "m1")]
    public void LessonsFindTheButtonThatStartsTheBattle(bool withMachines, string button, params string[] spent)
    {
        using World world = new(new(1080, 1920));
        // In the last row the only machine is exhausted, and yet the button stays the one for
        // battles with machines: the support of the mode decides, not whether a machine can be
        // used.
        var hud = Show(new() { supportsMachinesOfWar = withMachines, guildWars = new() { ExhaustedUnits = [.. spent] } }, 2, Hero("a1", 10), Hero("m1", 40));
        world.Step();
        Assert.Equal(button, TutorialElements.Find(TutorialType.DeployStartButton, null)?.SceneObject.Name);
        // Why the battle can't begin is told there, too.
        Assert.Equal(button, hud.GetStartMatchButtonFlyoutSource().SceneObject.Name);
    }

    [Fact]
    public void AHeroAndItsBorrowedCopyCannotBothFight()
    {
        using World world = new(new(1080, 1920));
        var hud = Show(new() { campaignEvent = new(new(), Rarity.Rare, [], null!) }, 3, Hero("a1", 10), Hero("a1", 40, true), Hero("a2", 50), Hero("a2", 50, true));
        Assert.True(hud.TryMarkUnitAsPlaced("a1", false));
        // No stronger than the player's own.
        Assert.False(hud.TryMarkUnitAsPlaced("a2:borrowed", false));
        // Both a1 share one Id and are told apart by the suffix. Picking up the borrowed one takes
        // the player's own off the board first, and placing him empties the hand, which gives the
        // three calls in this order.
        hud.PutUnitIntoHand("a1:borrowed");
        Assert.True(hud.TryMarkUnitAsPlaced("a1:borrowed", false));
        Assert.Equal(["remove a1", "hand a1:borrowed", "hand "], _board.Told);
        // One unit with a power of 40 remains: the borrowed copy has replaced the hero of power 10
        // and does not stand beside him.
        Assert.Equal(40, hud.CurrentlyPlacedUnitModels().Single().GetPower());
    }

    [Fact]
    public void NobodyIsToldToGiveUpAMedalForALentHero()
    {
        using World world = new(new(1080, 1920));
        var hud = Show(new() { campaignEvent = new(new(), Rarity.Rare, [], null!) }, 1, Hero("a1", 10), Hero("a2", 20), Hero("a3", 90, true));
        Assert.Equal("UI/GuildWars_DeploymentHud_Description", hud.AffinityWeaknessHeader.Text.Term);
        hud.TryMarkUnitAsPlaced("a1", false);
        // a3 is the strongest with 90 but is borrowed, so a2 with 20 is named instead. Once a2
        // fights, nobody is named although a3 is still waiting.
        Assert.Equal("a2", hud.StrongerWaiting);
        hud.PutUnitIntoHand("a1");
        hud.TryMarkUnitAsPlaced("a2", false);
        Assert.Null(hud.StrongerWaiting);

        // Whoever fights already cannot come a second time.
        hud = Show(new() { campaignEvent = new(new(), Rarity.Rare, [], null!) }, 2, Hero("a1", 50), Hero("a1", 90, true), Hero("a2", 20));
        Assert.True(hud.TryMarkUnitAsPlaced("a1:borrowed", false));
        Assert.True(hud.TryMarkUnitAsPlaced("a2", false));
        Assert.Null(hud.StrongerWaiting);
    }

    [Fact]
    public void AHeroWhoIsTakenOffTheBoardRegainsNoHealth()
    {
        using World world = new(new(1080, 1920));
        var hero = Hero("a1", 10);
        // The hud adds to and removes from this very list, which is why the test keeps hold of it
        // and reads the result there.
        Dictionary<string, List<MachineOfWarEventEnhancementType>> gifts = new() { ["a1"] = [] };
        var hud = Show(new()
        {
            supportsMachinesOfWar = true,
            machinesOfWarEvent = new() { UnitsHealth = new() { ["a1"] = new(hero, 50, 20, 90, false) }, RegeneratedUnitsRemainingHealthAfterBattleStart = new() { ["a1"] = 30 }, UnitEnhancements = gifts },
        }, 2, hero, Hero("m1", 40));
        Assert.True(hud.TryMarkUnitAsPlaced("a1", false));
        Assert.Equal([MachineOfWarEventEnhancementType.Regeneration], gifts["a1"]);
        // His card is not there meanwhile.
        hud.HandleOnSwitchToMachinesOfWarUnitsTapped();
        hud.HandleOnRemoveAllHeroesPressed();
        Assert.Empty(gifts["a1"]);
    }

    [Fact]
    public void NobodyIsToldToSwapForATrifle()
    {
        using World world = new(new(1080, 1920));
        // A lead of 7 over 100 is too small to be mentioned, whereas 20 against 10 is enough in
        // the test of lent heroes. Both are needed to tell a threshold from a hint that never
        // comes.
        var hud = Show(new() { campaignEvent = new(new(), Rarity.Rare, [], null!) }, 1, Hero("a1", 100), Hero("a2", 107));
        Assert.True(hud.TryMarkUnitAsPlaced("a1", false));
        Assert.Null(hud.StrongerWaiting);
    }

    [Fact]
    public void NobodyIsToldToReplaceAHeroWhoMustFight()
    {
        using World world = new(new(1080, 1920));
        // a2 is stronger than a1 but weaker than a3. The only hero he could replace is a1, whom
        // the mode requires, so no swap may be proposed.
        var hud = Show(new() { survival = new() { HeroId = "a1", AllowedUnitIds = ["a1", "a2", "a3"], UnitsOfWrongFaction = [] } }, 2, Hero("a1", 10), Hero("a2", 20), Hero("a3", 30));
        Assert.True(hud.TryMarkUnitAsPlaced("a1", false));
        Assert.True(hud.TryMarkUnitAsPlaced("a3", false));
        Assert.Null(hud.StrongerWaiting);
    }

    /// <summary>Tired, fallen, or of the wrong faction.</summary>
    [Fact]
    public void WhoMayNotFightIsNeitherPlacedNorProposed()
    {
        using World world = new(new(1080, 1920));
        var strong = Hero("a1", 90);
        foreach (var (i, options) in ((GameModeSpecificUnitDeploymentHudOptions[])
            [
                new() { guildWars = new() { ExhaustedUnits = ["a1"] } }, new() { machinesOfWarEvent = new() { UnitsHealth = new() { ["a1"] = new(strong, 50, 0, 90, false) } } },
                new() { legendaryEvent = new() { BattleObjectives = [], AllowedUnitIds = ["a2"], UnitsOfWrongFaction = ["a1"] } },
            ]).Index())
        {
            var hud = Show(options, 2, strong, Hero("a2", 10));
            // The index is part of both tuples only so that a failure shows which options were in
            // use. a2 leaves a place free and has a power of 10 against 90, so without the ban a1
            // would surely be proposed.
            Assert.Equal((i, false, true, null), (i, hud.TryMarkUnitAsPlaced("a1", false), hud.TryMarkUnitAsPlaced("a2", false), hud.StrongerWaiting));
        }
    }

    [Fact]
    public void ACardTellsWhyItsHeroMayNotFight()
    {
        using World world = new(new(1080, 1920));
        List<string> told = [];
        var flyouts = Fake<IFlyoutManager>.New().On("ShowGenericMessage", arguments => { told.Add(arguments[0] as string ?? "?"); return null; });
        var strong = Hero("a1", 90);
        List<string> wrong = ["a1"], others = ["a2"];
        // One kind of refusal for each entry, in the same order as the expected texts below. The
        // card of a1 must exist in all of them, or First would throw before the tap.
        foreach (var options in (GameModeSpecificUnitDeploymentHudOptions[])
            [
                new() { wavesRestrictions = new() { AllowedUnitIds = others, UnitsWithoutEnoughPower = wrong } }, new() { wavesRestrictions = new() { AllowedUnitIds = others, UnitsOfWrongGrandAlliance = wrong } },
                new() { TreasureBeachRestrictions = new() { AllowedUnitIds = others, UnitsOfWrongGrandAlliance = wrong } }, new() { linearHeroEvent = new() { BattleObjectives = [], AllowedUnitIds = others, UnitsOfWrongFaction = wrong } },
                new() { survival = new() { AllowedUnitIds = others, UnitsOfWrongFaction = wrong } }, new() { guildWars = new() { ExhaustedUnits = wrong } },
                new() { machinesOfWarEvent = new() { UnitsHealth = new() { ["a1"] = new(strong, 50, 0, 90, false) } } }, new() { campaign = new() { Restrictions = new() { RequiredFactions = ["B"] } } },
            ])
        {
            var hud = Show(options, 2, flyouts.Object, strong, Hero("a2", 10));
            var card = hud.GetInChildren<HeroWidget>().First(it => it.UnitModel?.Id == "a1");
            hud.HandleOnUnitTapped(card, strong);
        }
        Assert.Equal(
            [
                "UI/Waves_DeploymentHud_NotEnoughPower_Flyout", "UI/Waves_DeploymentHud_WrongGrandAlliance_Flyout", "UI/TreasureBeach_DeploymentHud_WrongGrandAlliance_Flyout",
                "UI/LinearHeroEvent_DeploymentHud_WrongFaction", "UI/LinearHeroEvent_DeploymentHud_WrongFaction", "UI/GuildWars_DeploymentHud_ExhaustedUnitClicked_Flyout",
                "UI/MoW_Event_DeploymentHud_DeadUnitClicked_Flyout", "UI/Campaign_Deployment_Header_RequireFaction_Flyout",
            ], told);
        // A tap on a hero who may not fight only explains; he must not be taken into the hand.
        Assert.Empty(_board.Told);
    }

    /// <summary>Only where somebody else could come along.</summary>
    [Theory, InlineData(1, true, 2), InlineData(2, true, 1), InlineData(1, false, 1)]
    public void WhoeverLeavesSomebodyAtHomeIsAskedFirst(int placed, bool mayAllFight, int expected)
    {
        using World world = new(new(1080, 1920));
        var hud = Show(new() { legendaryEvent = new() { BattleObjectives = [], AllowedUnitIds = mayAllFight ? null : ["a1"] } }, 2, Hero("a1", 10), Hero("a2", 20), Hero("a3", 30));
        // The parameter is counted down while looping, so that only the first one or two heroes
        // are placed.
        foreach (var hero in (string[])["a1", "a2"])
            if (placed-- > 0) Assert.True(hud.TryMarkUnitAsPlaced(hero, false));
        var taps = 0;
        // Counts the taps until the board is told to start. With one of two places empty and
        // others allowed, the first tap asks and the second starts; a full board, or nobody else
        // allowed, starts at once. The limit of 5 makes a battle that never starts fail instead of
        // looping for ever.
        for (; _board.Told.Count == 0 && taps < 5; taps++)
        {
            hud.HandleOnStartBattleTapped(true);
            for (var i = 0; i < 10; i++) world.Step(0.1f);
        }
        Assert.Equal(expected, taps);
    }

    [Fact]
    public void WhoHasToFightIsExplained()
    {
        using World world = new(new(1080, 1920));
        CampaignBattleRestrictions needed = new() { RequiredUnits = ["a1"] };
        Assert.True(Show(new() { campaign = new() { Restrictions = needed } }, 3, Hero("a1", 10)).AffinityWeaknessHeader.InfoButton.ActiveSelf);
        Assert.True(Show(new() { campaignEvent = new(needed, Rarity.Rare, [], null!) }, 3, Hero("a1", 10, true)).AffinityWeaknessHeader.InfoButton.ActiveSelf);
        Assert.False(Show(new() { campaignEvent = new(new(), Rarity.Rare, [], null!) }, 3, Hero("a1", 10)).AffinityWeaknessHeader.InfoButton.ActiveSelf);
        // Whoever is far behind the others is announced with his level.
        Assert.Equal("UI/Campaign_Deployment_Header_RequiredUnits_1", Show(new() { campaign = new() { Restrictions = needed } }, 3, Hero("a1", 10), Hero("a2", 20)).AffinityWeaknessHeader.Text.Term);
        // Against 20 a hero of power 10 still gets the usual text, and against 21 he counts as
        // weak: just double is not yet far behind.
        Assert.Equal("UI/Campaign_Deployment_Header_WeakRequiredUnit", Show(new() { campaign = new() { Restrictions = needed } }, 3, Hero("a1", 10), Hero("a2", 21)).AffinityWeaknessHeader.Text.Term);
    }

    [Fact]
    public void ObjectivesFilterTheCardsAndAreTickedByTheLineUp()
    {
        using World world = new(new(1080, 1920));
        List<GameModeSpecificUnitDeploymentHudOptions.BattleObjectiveInfo> objectives =
        [
            new(new() { ObjectiveType = BattleObjectiveType.Faction, ObjectiveTarget = "A" }, false), new(new() { ObjectiveType = BattleObjectiveType.UseNoSummons }, false),
            new(new() { ObjectiveType = BattleObjectiveType.HasRangedAttack }, true),
        ];
        var hud = Show(new() { legendaryEvent = new() { BattleObjectives = objectives } }, 3, Hero("a1", 10), Hero("b1", 90));
        // Elements without an objective are spare ones and are left out. The others come in the
        // opposite order of the given list, so index 2 below is the faction objective.
        var shown = hud.SpecialObjectiveElements.Where(widget => widget.CurrentObjective != null).ToArray();
        Assert.Equal([BattleObjectiveType.HasRangedAttack, BattleObjectiveType.UseNoSummons, BattleObjectiveType.Faction], shown.Select(widget => widget.CurrentObjective!.ObjectiveType));
        // Only the ranged attack was passed as already fulfilled, so it is ticked and grey before
        // anybody is placed.
        Assert.Equal([true, false, false], shown.Select(widget => widget.IsChecked));
        Assert.Equal([true, false, false], shown.Select(widget => widget.Icon.Material == Art.Materials.Grey));
        // The filter moves fitting heroes to the front and removes nobody: a1 with 10 comes before
        // b1 with 90. A second tap brings back the order by power.
        shown[2].OnFilterTapped();
        Assert.Equal(["a1", "b1"], Cards());
        hud.TryMarkUnitAsPlaced("a1", false);
        Assert.True(shown[2].IsChecked);
        // The faction objective holds for the whole line-up: a1 alone fulfils it, and adding b1 of
        // another faction takes the tick away again.
        hud.TryMarkUnitAsPlaced("b1", false);
        Assert.False(shown[2].IsChecked);
        shown[2].OnFilterTapped();
        Assert.Equal(["b1", "a1"], Cards());

        IEnumerable<string> Cards() => hud.HeroWidgetGrid.GetInChildren<HeroWidget>().Select(card => card.UnitModel!.Id);
    }

    /// <summary>
    /// For tests that expect no flyout: the manager is null, so a tap that wants to explain
    /// something needs the other overload.
    /// </summary>
    private UnitDeploymentHud Show(GameModeSpecificUnitDeploymentHudOptions options, int max, params IUnitModel[] units) => Show(options, max, null, units);

    /// <summary>
    /// Builds a fresh screen for each call, so one test can try several options in turn. Services
    /// and callbacks are set before Show, which receives the units, the limit of heroes and the
    /// options. The board is shared by the screens of one test.
    /// </summary>
    private UnitDeploymentHud Show(GameModeSpecificUnitDeploymentHudOptions options, int max, IFlyoutManager? flyouts, params IUnitModel[] units)
    {
        var hud = new SceneObject("Deployment", typeof(RectTransform)).Add<UnitDeploymentHud>();
        WidgetPool pool = new();
        hud.InitServices(pool, null!, flyouts!);
        hud.Init(pool, null!, Answers.Create<KalnCore.IKalnLogger>(),
            Answers.Create<IUnitProgression>((question, given) => question == nameof(IUnitProgression.IsMachineOfWar) ? IsMachine((string)given[0]) : null));
        hud.SetCallbacks(_board);
        hud.Show([.. units], 1, max, options);
        return hud;
    }

    /// <summary>
    /// Properties are asked for by the name of their getter, hence the "get_", and methods by their
    /// plain name. The borrowed flag goes only into UnitId, so a hero and his copy have the same
    /// Id. Anything not listed is answered with null.
    /// </summary>
    private static IUnitModel Hero(string id, int power, bool isBorrowed = false) => Answers.Create<IUnitModel>((question, _) => question switch
    {
        "get_" + nameof(IUnitModel.Id) => id,
        "get_" + nameof(IUnitModel.UnitId) => new UnitConfigId(id, isBorrowed),
        nameof(IUnitModel.GetProperties) => new UnitProperties { FactionId = id[..1].ToUpperInvariant(), IsMachineOfWar = IsMachine(id) },
        nameof(IUnitModel.IsMachineOfWar) => IsMachine(id),
        nameof(IUnitModel.GetPower) => power,
        _ => null,
    });

    private static bool IsMachine(string id) => id[0] == 'm';
}

public class CombatLogTests
{
    /// <summary>
    /// Shared by the tests of this class. None of them gives it answers, so nothing carries over
    /// from one to the next.
    /// </summary>
    private static readonly Fake<IMatchState> _state = Fake<IMatchState>.New();

    /// <summary>
    /// Each changed stat becomes a line of its own, in the order of the tags. An ability tag makes
    /// no line but is added as the source after "from". Damage of 0, a change without tags and the
    /// start of a turn give an empty text.
    /// </summary>
    public static TheoryData<StepType, (TagKey Tag, int Value)[], string> Steps => new()
    {
        { StepType.UnitDamaged, [(TagKey.Amount, 0), (TagKey.Effect_Type, 1)], "" },
        { StepType.ChangeStats, [(TagKey.UnitStats_InitRemainingHealth, 5), (TagKey.UnitStats_Attack, 7)], "-Health set to <size=110%>5</size>\n-Attack set to <size=110%>7</size>" },
        { StepType.ChangeStats, [], "" },
        { StepType.ChangeStats, [(TagKey.UnitStats_Attack, 7), (TagKey.Active_Ability_Type, (int)ActiveAbilityType.Brem_NormalAttack)], "-Attack set to <size=110%>7</size> from <size=110%>Brem_NormalAttack</size>" },
        { StepType.StartTurn, [(TagKey.Amount, 4)], "" },
    };

    [Theory, MemberData(nameof(Steps))]
    public void StepsReadAsSentencesAndNameTheirSource(StepType type, (TagKey Tag, int Value)[] tags, string expected)
    {
        // Keeps the tags in the order in which they are added, which the order of the expected
        // lines depends on. A tag given twice in a row of data would throw here.
        System.Collections.Generic.OrderedDictionary<TagKey, int> values = [];
        foreach (var (tag, value) in tags) values.Add(tag, value);
        Assert.Equal(expected, new CombatDataInterpreter(_state.Object).InterpretStep(new(type, null, values)));
    }

    [Fact]
    public void WhoLooksLikeSomebodyElseHasThatFace()
    {
        using World world = new(new(1080, 1920));
        Entity enemy = new((EntityId)7);
        // Id and VisualId differ on purpose: the portrait has to follow the second, and one looked
        // up by "campaignLancer:3" would fail the comparison.
        enemy.AddComponent(new UnitComponent { Id = "campaignLancer:3", VisualId = "lancer" });
        var element = new SceneObject("Action", typeof(RectTransform)).Add<CombatActionElement>();
        element.Init(new(_state.Object), new(GroupType.StartTurn, enemy, null, "", default, 1));
        // Compares references, so KalnVisuals must hand out the same sprite object each time it is
        // asked for "lancer".
        Assert.Same(KalnVisuals.UnitRoundPortraitSprite("lancer"), element.GetInChildren<Image>().First(it => it.SceneObject.Name == "Portrait").Sprite);
    }

    [Fact]
    public void TheSearchReadsWhatPlayersReadAndHoldsForWhatComesLater()
    {
        using World world = new(new(1080, 1920));
        var log = new SceneObject("Log").Add<CombatLogScreen>();
        List<CombatAction> earlier = [Attack(5), Attack(6)];
        log.Init(Fake<IBattleCombatLogger>.New().On("GetActions", _ => earlier).Object, _state.Object);
        // The step's text has a size tag between "set to" and the number and writes "Health" with
        // small letters. The search therefore has to ignore both markup and case to find it.
        log.searchInputField.Text = "HEALTH set to 5";
        log.OnActionReceived(Attack(5));
        log.OnActionReceived(Attack(7));
        // The first two were there before the search and the last two came after it. Those with a
        // health of 5 stay visible and those with 6 and 7 are hidden; the list keeps the order of
        // arrival.
        Assert.Equal([true, false, true, false], log.combatActionsContainer.Select(action => action.SceneObject.ActiveSelf));

        // Makes an action with a single step that sets the health, so the number is all that
        // differs between the texts being searched.
        static CombatAction Attack(int health)
        {
            CombatAction action = new(GroupType.Ability_Power, new Entity((EntityId)7), null, "", default, 0);
            action.CombatSteps.Add(new(StepType.ChangeStats, null, new() { [TagKey.UnitStats_InitRemainingHealth] = health }));
            return action;
        }
    }
}
