/*
 * Takes a new player through the lessons by simulated taps and keys, and checks that they teach,
 * wait, give way and survive a restart. Win writes a player with some battles won into the folder,
 * Begin starts the game from it, Arrive also waits for the place where such a player comes in, and
 * ToBattle goes on into the battle. Win has to come before Begin, which is where the game gets its
 * player. After that, tests step the world and read the current lesson through Tutorials. Learn
 * and Follow do what a lesson asks.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Somebody new, who does what tutorials say or leaves them.</summary>
[Trait("Category", "Slow")]
public sealed class TutorialGameTests : IDisposable
{
    /// <summary>After so many battles somebody new sees the menus, and chooses who stands where.</summary>
    private const int Lessons = 2, Deployment = 2;
    /// <summary>
    /// LongestWait counts steps of 1/30 second, so it is 100 seconds; LongestBattle counts steps of
    /// 1/15, so it is 2000 seconds.
    /// </summary>
    private const int LongestWait = 3000, LongestBattle = 30_000;

    /// <summary>
    /// xUnit makes a new object for each test case, so no case sees another's player. Worlds opened
    /// one after the other within a case do share the folder, which is how a restart is played.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-taught").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>The first battles, the first upgrade and the first summon. The computer leads the heroes once a battle's lesson is over.</summary>
    [Fact]
    public void WhoeverDoesWhatIsSaidLearnsTheGame()
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        // Holds the id of each finished lesson with the name of its last step, as Learn writes
        // them.
        List<string> learned = [];
        Begin(world);
        for (var battle = 1; battle <= 4; battle++)
        {
            // Before the third battle the player stands in the menus for the first time. The
            // lesson there taps its own way into the battle, so the preview is tapped by hand for
            // the fourth battle alone.
            if (battle == Lessons + 1)
            {
                Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));
                Learn(world, learned);
            }
            if (battle == 4) NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
            Assert.NotNull(NewPlayerTests.Await(world, "Pause"));
            Learn(world, learned);
            // The first tap on it asks.
            if (SceneObject.FindAll<EndTurnButton>() is [{ IsInConfirmationMode: true }, ..]) NewPlayerTests.Tap(world, "EndTurnButton");
            // The lesson on deployment may have tapped it already, and the first battles have no
            // such button.
            if (NewPlayerTests.Find("StartBattle") != null) NewPlayerTests.Tap(world, "StartBattle");
            NewPlayerTests.LetComputerPlay(world);
            for (var i = 0; i < LongestBattle && SceneObject.FindAll<BattleResultScreen>().Length == 0; i++) world.Step(1 / 15f);
            // The first two battles lead straight into the next one, without the menus between.
            if (battle < 3)
            {
                NewPlayerTests.Tap(world, "UI/BattleEndScreen_Next");
                continue;
            }
            NewPlayerTests.Tap(world, "UI/BattleResult_Map");
            Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Heroes"));
            Learn(world, learned);
            NewPlayerTests.PutIn(world);
            if (battle == 4) break;
            NewPlayerTests.Tap(world, "UI/Tabs_Home");
            NewPlayerTests.Tap(world, "UI/Home_Battle");
        }
        // In order: one lesson in each of the first two battles, the menus, the deployment of the
        // third battle, the upgrade after it, the fourth battle, and the summon after that.
        Assert.Equal(["move 5", "ability 4", "welcome 2", "deploy 1", "upgrade 4", "terrain 2", "summon 2"], learned);
        var player = Globals.Get().userProgression;
        // The lesson must have led to a real upgrade and not just to its last words.
        Assert.True(player.UnitProgression.GetAmountOfUpgradesApplied() > 0);
        Assert.Empty(errors);
    }

    /// <summary>The game ends in the middle of a lesson, and goes on as if there had been none.</summary>
    [Theory, InlineData(0, 5), InlineData(1, 4), InlineData(2, 3), InlineData(3, 5), InlineData(4, 2)]
    public void ATutorialCanBeLeftAtEachStep(int battlesWon, int steps)
    {
        // The game is closed after this many steps have been followed. With five steps it is
        // closed five times, after 0 to 4 of them, so each step is on screen once when it happens.
        for (var left = 0; left < steps; left++)
        {
            KalnCore.Seeds.Repeat(1);
            // Win goes on from the player it finds in the folder, so the one from the last round
            // has to go first.
            foreach (var file in Directory.GetFiles(_folder)) File.Delete(file);
            Win(battlesWon);
            string at;
            bool isBattleLost;
            using (var world = GameWorld.Open())
            {
                Arrive(world, battlesWon);
                var (toDo, isInBattle) = (left, false);
                // Goes on while there is a step to follow or the battle has not been reached. It
                // ends by the break below, or in the battle once no lesson is left.
                while (Tutorials.Step != null || !isInBattle)
                {
                    if (Tutorials.Step is { } step)
                    {
                        // Compares first and counts down afterwards: with left at 2, two steps are
                        // followed and the third is still open at the break.
                        if (toDo-- == 0) break;
                        Follow(world, step);
                        continue;
                    }
                    // No lesson holds the player here, so the next one can only come in the
                    // battle. The flag keeps this from happening twice.
                    ToBattle(world);
                    isInBattle = true;
                }
                at = $"{Tutorials.Tutorial?.id} {Tutorials.Step?.name}";
                // Read while the first game is still open, because the message in the second one
                // depends on it.
                isBattleLost = Globals.Get().userProgression.BattleReconciliationProgression.IsBattleOpen;
            }
            using (var world = GameWorld.Open())
            {
                var errors = GameWorld.ListErrors(world);
                Begin(world);
                // Which is told first.
                if (isBattleLost && battlesWon >= Lessons) NewPlayerTests.Tap(world, "UI/UI_Message_Popup_Button_Okay");
                // The place depends on the battles won alone, not on the step at which the game
                // was closed.
                Assert.True(NewPlayerTests.Await(world, PlaceAfter(battlesWon)) != null, $"after {at} nobody came back");
                ToBattle(world);
                // Ends the battle as a victory at once, since what matters is whether the way goes
                // on after it.
                SceneObject.FindAll<KalnMainView>()[0].ProcessFinishBattle(BattleEndReason.PlayerWon, isCheat: false);
                NewPlayerTests.Tap(world, battlesWon < Lessons ? "UI/BattleEndScreen_Next" : "UI/BattleResult_Map");
                Assert.True(NewPlayerTests.Await(world, PlaceAfter(battlesWon + 1)) != null, $"after {at} and a victory nobody went on");
                Assert.Equal(battlesWon + 1, Globals.Get().userProgression.campaignProgressions.GetFunnelCampaign().GetLastLocationIndexReached());
                Assert.Empty(errors);
            }
        }
    }

    /// <summary>What comes next in a battle would never be taught again, and a turn that ends behind somebody's back is no lesson.</summary>
    [Fact]
    public void WhoeverReadsAboutSomethingElseIsTaughtTheRest()
    {
        using var world = GameWorld.Open();
        Arrive(world, 0);
        // Waits for the button too, as the heroes can be moved once the player's turn has begun.
        Beside.Wait(() => Tutorials.Tutorial?.id == "move" && SceneObject.FindAll<EndTurnButton>().Any(it => it.IsVisible), () => world.Step(1 / 30f));
        var view = SceneObject.FindAll<KalnMainView>()[0];
        var column = 2;
        // Sends the moves to the runner without taps. Each hero gets a column of his own, 2, 3 and
        // so on in row 1, so no two want the same tile. ToList takes the heroes before anything
        // moves.
        foreach (var hero in view.GameViews.GetAllUnitViews().Where(it => it.IsFriend).ToList()) view.Runner.Apply(new MoveUnitMessage(hero.Id, [new(column++, 1)], skipFlags: false));
        // With the moves spent, the lesson points at the idle button and waits for it to be
        // pressed.
        Beside.Wait(() => TutorialElements.Find(TutorialType.IdleEndTurnButton, null) != null && Tutorials.Step!.completion.PressButton.Enable, () => world.Step(1 / 30f));
        var step = Tutorials.Step;
        NewPlayerTests.Tap(world, "Chip");
        Assert.True(Globals.Get().menuSystems.TooltipManager!.IsAnyTooltipOpen());
        // Ten seconds with the tooltip open, time enough for a turn to end by itself if nothing
        // held it.
        for (var i = 0; i < 300; i++) world.Step(1 / 30f);
        // The same step and still the first turn: reading has neither finished the lesson nor cost
        // the turn.
        Assert.Equal((step, 1), (Tutorials.Step, view.Query.AmountOfTurnsStartedByCurrentPlayer));
    }

    /// <summary>Nobody was asked, so that it would seem to have vanished.</summary>
    [Fact]
    public void ABattleThatTheSystemHasEndedIsTold()
    {
        int energy;
        using (var world = InGameAfter(victories: 3))
        {
            // Takes the lessons away, so that none of them stands between the taps and the battle.
            Tutorials.Destroy();
            ToBattle(world);
            // The button may still be there after the first tap, and then gets a second one.
            for (var i = 0; i < 2 && NewPlayerTests.Find("StartBattle") != null; i++) NewPlayerTests.Tap(world, "StartBattle");
            Beside.Wait(() => SceneObject.FindAll<EndTurnButton>().Any(it => it.IsVisible), () => world.Step(1 / 30f));
            // Read after the battle has been paid for. The next start must neither charge for it
            // again nor give anything back.
            energy = Globals.Get().userProgression.staminaProgression.GetCurrentAmount();
            // Closes the game in the middle of the battle, without surrender or result.
            world.Quit();
        }
        using (var world = GameWorld.Open())
        {
            Begin(world);
            Assert.NotNull(NewPlayerTests.Await(world, "UI/UI_Message_Popup_Button_Okay"));
            Assert.Equal(energy, Globals.Get().userProgression.staminaProgression.GetCurrentAmount());
        }
    }

    /// <summary>As in the menus, though the heroes are taking their places behind it.</summary>
    [Fact]
    public void TheBackKeySkipsTheTalkBeforeABattle()
    {
        // After two wins comes the first battle with a deployment, and somebody talks during it.
        Win(2);
        using var world = GameWorld.Open();
        Begin(world);
        NewPlayerTests.Tap(world, "UI/Tabs_Home");
        NewPlayerTests.Tap(world, "UI/Home_Battle");
        NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        Beside.Wait(() => !Loader.IsLoading(), () => world.Step(1 / 30f));
        // Both have to be true at once: words on screen, and heroes still taking their places.
        for (var i = 0; i < LongestWait && !(IsTalking() && SceneObject.FindAll<KalnGameHud>() is [{ Deploying: true }, ..]); i++) world.Step(1 / 30f);
        // One second more, so that the check below sees a talk that stays and not one about to
        // close by itself.
        for (var i = 0; i < 30; i++) world.Step(1 / 30f);
        Assert.True(IsTalking());
        Devices.Simulate(Key.Escape, true);
        Devices.Simulate(Key.Escape, false);
        for (var i = 0; i < 30; i++) world.Step(1 / 30f);
        Assert.False(IsTalking());
        // The same key opens this menu when nobody talks. Here the talk has to use it up.
        Assert.DoesNotContain(SceneObject.FindAll<BattlePauseMenu>(), it => it.ActiveAndEnabled);
        Assert.NotNull(NewPlayerTests.Await(world, "StartBattle"));

        static bool IsTalking() => SceneObject.FindAll<TutorialPopupDialogue>().Any(it => it.ActiveAndEnabled);
    }

    /// <summary>On the way into the battle, while heroes take their places, and while somebody explains an enemy.</summary>
    [Fact]
    public void TheBackKeyOpensTheMenuOfABattleWhateverElseIsGoingOn()
    {
        Win(4);
        using var world = GameWorld.Open();
        Begin(world);
        NewPlayerTests.PutIn(world);
        NewPlayerTests.Tap(world, "UI/Home_Battle");
        // Sent straight to the router, so that the loop below can stop at the first step on which
        // loading shows.
        EventRouter.TapAt(NewPlayerTests.Await(world, "UI/BattlePreviewPopup_Battle")!.RectTransform.OnScreen().Center);
        for (var i = 0; i < LongestWait && !Loader.IsLoading(); i++) world.Step(1 / 30f);
        Assert.True(OpensMenu());
        NewPlayerTests.Tap(world, "StartBattle");
        if (NewPlayerTests.Find("StartBattle") != null) NewPlayerTests.Tap(world, "StartBattle");
        Assert.True(OpensMenu());
        // The third case needs the words of the warning on screen, and those come some time after
        // the battle has begun.
        for (var i = 0; i < LongestWait && !Globals.Get().tutorialManager.IsTutorialInSight(); i++) world.Step(1 / 30f);
        Assert.Equal("storm", Tutorials.Tutorial?.id);
        Assert.True(OpensMenu());

        // Presses and releases the key, lets any loading finish, and gives the menu four steps to
        // appear. It closes the menu again by its continue button, so the next call starts without
        // one.
        bool OpensMenu()
        {
            Devices.Simulate(Key.Escape, true);
            Devices.Simulate(Key.Escape, false);
            Beside.Wait(() => !Loader.IsLoading(), () => world.Step(1 / 30f));
            for (var i = 0; i < 4; i++) world.Step(1 / 30f);
            if (SceneObject.FindAll<BattlePauseMenu>().FirstOrDefault(it => it.ActiveAndEnabled) is not { } menu) return false;
            menu.OnContinue();
            return true;
        }
    }

    /// <summary>
    /// Four wins bring the player to the lesson on summoning. One token makes it begin, and without
    /// any there is no lesson at all.
    /// </summary>
    [Theory, InlineData(0, null), InlineData(1, "summon")]
    public void OnlyWhoeverHasATokenIsSentToThePortal(int tokens, string? taught)
    {
        // Set after the wins, so it replaces whatever tokens they have brought.
        Win(4, player => player.resourceProgression.SetResourceLocally(ResourceType.summoningToken, tokens));
        using var world = GameWorld.Open();
        Begin(world);
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));
        // Two seconds, which matter most without a token: a lesson that came late would otherwise
        // be missed.
        for (var i = 0; i < 60; i++) world.Step(1 / 30f);
        Assert.Equal(taught, Tutorials.Tutorial?.id);
    }

    /// <summary>Whoever reads must still see who stands where, whose turn it is and how everybody is.</summary>
    [Theory, InlineData(0), InlineData(2), InlineData(3), InlineData(4), InlineData(5), InlineData(7)]
    public void WordsInABattleCoverNobody(int battlesWon)
    {
        Win(battlesWon);
        using var world = GameWorld.Open();
        Arrive(world, battlesWon);
        // Lessons of the menus would stand in the way of the taps in ToBattle. The battle brings
        // its own later.
        if (battlesWon >= Lessons) Tutorials.Destroy();
        ToBattle(world);
        // After two wins the words spoken during the deployment are what is looked at, so that
        // battle is not started.
        if (battlesWon != Deployment && NewPlayerTests.Find("StartBattle") != null) NewPlayerTests.Tap(world, "StartBattle");
        // Looks for a step that stays until its moment comes, because its words are on screen
        // while the player acts.
        for (var i = 0; i < LongestWait && (!Tutorials.IsTutorialInSight() || Tutorials.Step?.waitsForItsMoment != true); i++)
        {
            // Once a second, at steps 29, 59 and so on, a tap in the middle moves on words that do
            // not wait.
            if (i % 30 == 29 && Tutorials.Step?.waitsForItsMoment != true) EventRouter.TapAt(Display.Size / 2);
            world.Step(1 / 30f);
        }
        var camera = SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera");
        List<string> covered = [];
        // Upright, wide and nearly square, as the words and the board find different room in each.
        foreach (var (width, height) in new[] { (540, 960), (1280, 720), (900, 700) })
        {
            Display.Size = new(width, height);
            // One second for the layout and the camera to follow the new size.
            for (var i = 0; i < 30; i++) world.Step(1 / 30f);
            var words = Assert.Single(SceneObject.FindAll<TutorialPopupPopup>()).RectTransform.OnScreen();
            Assert.True(words is { X: >= 0, Y: >= 0 } && words.Max.X <= width && words.Max.Y <= height, $"{words} leave the window");
            // Takes the units on the board and the placeholders of those still to come. Each is
            // tried at its foot and 1.5 above it, so words over the body count as well as words
            // over the tile.
            foreach (var unit in SceneObject.FindAll<KalnMainView>()[0].GameViews is var views ? (List<ABaseUnitView>)[.. views.GetAllUnitViews(), .. ((IKalnGameViews)views).GetPlaceholderUnitViews()] : [])
                foreach (var up in new[] { 0, 1.5f })
                    if (camera.WorldToScreen(unit.Position + new System.Numerics.Vector3(0, up, 0)) is var at && words.Contains(new(at.X, at.Y))) covered.Add($"{width}x{height}: {unit.UnitId}");
            // While heroes take their places their cards stand where words have room later.
            foreach (var tile in SceneObject.FindAll<KalnMainView>()[0].GameViews!.GetAllTiles())
                if (battlesWon != Deployment && camera.WorldToScreen(tile.Position) is var at && words.Contains(new(at.X, at.Y))) covered.Add($"{width}x{height}: tile {tile.LogicalPosition}");
            // Tries the centres of the labels and portraits, so words that touch no more than an
            // edge pass.
            foreach (var sign in SceneObject.FindAll<BattleStatusHud>()[0].GetInChildren<Graphic>().Where(it => it is TextLabel || it.SceneObject.Name == "Portrait"))
                if (words.Contains(sign.RectTransform.OnScreen().Center)) covered.Add($"{width}x{height}: {sign.SceneObject.Name}");
        }
        Assert.Empty(covered);
        // What follows chooses a hero in a running battle, and this one is still in its
        // deployment.
        if (battlesWon == Deployment) return;

        // A chosen hero's abilities stand where the words were, and the board is to stay free.
        Display.Size = new(540, 960);
        for (var i = 0; i < 30; i++) world.Step(1 / 30f);
        var main = SceneObject.FindAll<KalnMainView>()[0];
        Touch(world, main.GameViews!.GetAllUnitViews().First(it => it.IsFriend));
        for (var i = 0; i < 60; i++) world.Step(1 / 30f);
        // Proves that the touch has chosen somebody. Otherwise no abilities would be open and the
        // free board would mean nothing.
        Assert.NotNull(SceneObject.FindAll<KalnGameHud>()[0].StateMachineActions!.BoardSelection.SelectedUnit);
        // Whoever has had time to read a warning, and goes on, has understood it.
        Assert.False(Tutorials.Tutorial?.id is "storm" or "bombs" or "mines");
        foreach (var words in SceneObject.FindAll<TutorialPopupPopup>())
            foreach (var tile in main.GameViews.GetAllTiles())
                if (camera.WorldToScreen(tile.Position) is var at && words.RectTransform.OnScreen().Contains(new(at.X, at.Y))) covered.Add($"tile {tile.LogicalPosition}");
        // The list was empty at the first check, so anything in it now comes from the words beside
        // the open abilities.
        Assert.Empty(covered);
    }

    /// <summary>The next words of the second battle's lesson wait for an enemy whom an ability can hurt, and nobody is near in the first round.</summary>
    [Fact]
    public void ALessonThatWaitsForItsMomentKeepsNoTurnOpen()
    {
        Win(1);
        using var world = GameWorld.Open();
        Begin(world);
        ToBattle(world);
        for (var i = 0; i < LongestWait && !Tutorials.IsTutorialInSight(); i++) world.Step(1 / 30f);
        // Ends the first step without doing what it asks, to get to the one that waits for an
        // enemy in reach.
        Tutorials.CompleteStep();
        var view = SceneObject.FindAll<KalnMainView>()[0];
        var column = 2;
        // Uses up the moves of the heroes, each in a column of his own, so that the turn has
        // nothing left to offer.
        foreach (var hero in view.GameViews.GetAllUnitViews().Where(it => it.IsFriend).ToList()) view.Runner.Apply(new MoveUnitMessage(hero.Id, [new(column++, 1)], skipFlags: false));
        // The lesson has to be still there, or the turn would end by itself for an ordinary
        // reason.
        Assert.NotNull(Tutorials.Tutorial);
        // Up to 20 seconds for the button to begin ending the turn.
        for (var i = 0; i < 600 && !SceneObject.FindAll<EndTurnButton>()[0].IsEndingByItself; i++) world.Step(1 / 30f);
        Assert.True(SceneObject.FindAll<EndTurnButton>()[0].IsEndingByItself);
    }

    /// <summary>Whoever has gone somewhere for something is not sent elsewhere.</summary>
    [Fact]
    public void ALessonThatLeadsAwayWaitsUntilThePlayerIsAtRest()
    {
        Win(4);
        using var world = GameWorld.Open();
        Begin(world);
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));
        // Leaves the home page before the lesson has led anywhere, as somebody would who wants to
        // see a hero.
        Globals.Get().menuSystems.viewCommandExecutor.ToHeroCollectionTab("sarmaAlmoric");
        for (var i = 0; i < 60; i++) world.Step(1 / 30f);
        // The lesson is already chosen but shows nothing: its id is there while nothing is in
        // sight.
        Assert.Equal(("summon", false), (Tutorials.Tutorial?.id, Tutorials.IsTutorialInSight()));
        NewPlayerTests.Tap(world, "UI/Tabs_Home");
        for (var i = 0; i < 60; i++) world.Step(1 / 30f);
        Assert.Equal(("summon", true), (Tutorials.Tutorial?.id, Tutorials.IsTutorialInSight()));
    }

    /// <summary>Whoever sees the menus for the first time looks around, and then wants to know where the next battle is.</summary>
    [Fact]
    public void TheWayOnIsShownUntilTheNextBattleHasBegun()
    {
        Win(Lessons);
        // The second round starts from the same folder. No battle has begun in the first, so the
        // guide has to be there again from its first step.
        for (var start = 0; start < 2; start++)
        {
            using var world = GameWorld.Open();
            Begin(world);
            Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Shop"));
            Expect("1");
            NewPlayerTests.Tap(world, "UI/Tabs_Shop");
            // In the shop the lesson goes on but points at nothing.
            Expect(null);
            NewPlayerTests.Tap(world, "UI/Tabs_Home");
            Expect("1");
            NewPlayerTests.Tap(world, "UI/Home_Battle");
            Expect("2");
            // Closing the preview has to lead back to the first step, since the battle has not
            // begun.
            Globals.Get().menuSystems.battlePreviewPopup.Hide();
            Expect("1");

            // Waits three seconds and compares both the lesson and the step in sight; null stands
            // for a lesson that shows nothing. The lesson itself must be "welcome" in each case.
            void Expect(string? step)
            {
                for (var i = 0; i < 90; i++) world.Step(1 / 30f);
                Assert.Equal(("welcome", step), (Tutorials.Tutorial?.id, Tutorials.IsTutorialInSight() ? Tutorials.Step?.name : null));
            }
        }
    }

    /// <summary>Lessons that leave the choice to the player change nothing of what taps do: first another hero, then one's ability, then an enemy.</summary>
    [Fact]
    public void WhoeverChangesTheHeroWhileALessonSpeaksKeepsTheAbilityToo()
    {
        using var world = InGameAfter(victories: 3);
        Tutorials.Destroy();
        ToBattle(world);
        NewPlayerTests.Tap(world, "StartBattle");
        if (NewPlayerTests.Find("StartBattle") != null) NewPlayerTests.Tap(world, "StartBattle");
        // Waits for the words and for the player's turn, because touches on heroes choose somebody
        // only then.
        for (var i = 0; i < LongestWait && (!Tutorials.IsTutorialInSight() || !SceneObject.FindAll<EndTurnButton>().Any(it => it.IsVisible)); i++) world.Step(1 / 30f);
        Assert.Equal("terrain", Tutorials.Tutorial?.id);
        var view = SceneObject.FindAll<KalnMainView>()[0];
        var units = view.GameViews.GetAllUnitViews().ToList();
        // Found by the beginning of their ids, which go on after the hero's name. The enemy may be
        // any unit that is not a friend.
        var (hero, other, enemy) =
            (units.Find(it => it.UnitId.StartsWith("sarmaVessant", StringComparison.Ordinal))!, units.Find(it => it.UnitId.StartsWith("sarmaAlmoric", StringComparison.Ordinal))!, units.Find(it => !it.IsFriend)!);
        var ability = hero.GetAbility(KalnBattle.ActiveAbilityType.HellfireShells)!;
        // Chooses the other hero first, so that the next touch is a change and not a first choice.
        Touch(world, other);
        Touch(world, hero);
        EventRouter.TapAt(SceneObject.FindAll<AbilitySelectionHudImage>().Single(it => it.ActiveAndEnabled && it.Ability!.Id == ability.Id).Get<RectTransform>()!.OnScreen().Center);
        // 25 seconds with the ability chosen, in which the lesson may move on. It must not take
        // the choice away.
        for (var i = 0; i < 25 * 30; i++) world.Step(1 / 30f);
        Touch(world, enemy);
        var selection = SceneObject.FindAll<KalnGameHud>()[0].StateMachineActions!.BoardSelection;
        // Hero and ability have to be still chosen after the touch on the enemy. One of them lost,
        // and the player would have to begin again.
        Assert.Equal((hero.Id, ability.Id), (selection.SelectedUnit?.Id, selection.SelectedAbility?.Id));
    }

    /// <summary>Though the gold button that ends the turn can be reached as well.</summary>
    /// <param name="isChosenAgain">The buttons of a hero who was let go of stand for other abilities then.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void EnterPressesTheAbilityThatALessonRings(bool isChosenAgain)
    {
        Win(1);
        using var world = GameWorld.Open(1280, 720);
        Begin(world);
        // Updates the gold button after each frame, so that it is there to compete for the Enter
        // key.
        world.FrameEnded += new GoldButton().Update;
        ToBattle(world);
        // Follows the lesson until it rings an ability. The step whose arrow points at abilities
        // is not followed, as Follow would tap the button that Enter is meant to press.
        for (var i = 0; i < LongestWait && Tutorials.FindAskedButton()?.Get<AbilitySelectionHudImage>() == null; i++)
            if (Tutorials.Step is { } step && step.dialog.arrows.FirstOrDefault()?.TutorialElement != TutorialType.AbilityToChoose) Follow(world, step);
            else world.Step(1 / 30f);
        var selection = SceneObject.FindAll<KalnGameHud>()[0].StateMachineActions!.BoardSelection;
        var hero = SceneObject.FindAll<KalnMainView>()[0].GameViews!.GetAllUnitViews().First(it => it.Id == selection.SelectedUnit!.Id);
        // The first touch lets go of the hero, the second chooses him again, which is what the
        // check on i expects.
        for (var i = 0; isChosenAgain && i < 2; i++)
        {
            Touch(world, hero);
            for (var j = 0; j < 30; j++) world.Step(1 / 30f);
            Assert.Equal(i == 1, selection.SelectedUnit != null);
        }
        // Looked up after the touches, because the buttons may have changed their abilities by
        // then.
        var ringed = Tutorials.FindAskedButton()!.Get<AbilitySelectionHudImage>()!.Ability;
        // A ring on the regular attack would not tell whether Enter has chosen anything special.
        Assert.False(ringed!.IsRegularAttack);
        // Press and release lie one step apart, so the game sees the key held for a frame.
        foreach (var isDown in (bool[])[true, false])
        {
            Devices.Simulate(Key.Enter, isDown);
            world.Step(1 / 30f);
        }
        Assert.Equal(ringed.Id, selection.SelectedAbility?.Id);
    }

    /// <summary>
    /// Returns a running game with this many wins, which the caller has to dispose. If arriving
    /// fails, the caller gets no world, so it is disposed here before the exception goes on.
    /// </summary>
    private World InGameAfter(int victories)
    {
        Win(victories);
        var world = GameWorld.Open(1280, 720);
        try
        {
            Arrive(world, victories);
            return world;
        }
        catch
        {
            world.Dispose();
            throw;
        }
    }

    /// <summary>A key goes to him first, though another enemy is nearer.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void TheLancerShowsHisReachAlsoWhileAHeroIsChosen(bool isByKey)
    {
        using var world = InGameAfter(victories: 1);
        world.FrameEnded += new GoldButton().Update;
        ToBattle(world);
        // The lesson must ask for the enemy and the turn must have begun before touches are of
        // use.
        for (var i = 0; i < LongestWait && (!Tutorials.AsksToMeetEnemy() || !SceneObject.FindAll<EndTurnButton>().Any(it => it.IsVisible)); i++) world.Step(1 / 30f);
        var units = SceneObject.FindAll<KalnMainView>()[0].GameViews.GetAllUnitViews().ToList();
        var hero = units.Find(it => it.UnitId.StartsWith("sarmaVessant", StringComparison.Ordinal))!;
        var selection = SceneObject.FindAll<KalnGameHud>()[0].StateMachineActions!.BoardSelection;
        Touch(world, hero);
        Assert.Equal(hero.Id, selection.SelectedUnit?.Id);
        // Choosing a hero does not count as meeting the enemy, so the lesson still asks for it.
        Assert.True(Tutorials.AsksToMeetEnemy());
        var lancer = units.Find(it => it.UnitId.StartsWith("skorrC1Lancer", StringComparison.Ordinal))!;
        if (!isByKey) Touch(world, lancer);
        // Four steps: E goes down before the first and up before the third, so it is held for two
        // frames. By touch the loop does not run at all.
        for (var i = 0; isByKey && i < 4; i++)
        {
            if (i % 2 == 0) Devices.Simulate(Key.E, i == 0);
            world.Step(1 / 30f);
        }
        // The info bar has to show the lancer himself, and not the hero chosen before or a nearer
        // enemy.
        Assert.Same(lancer, SceneObject.FindAll<KalnUnitInfoBarHud>().First(it => it.ActiveAndEnabled).Unit);
        Assert.NotEqual(hero.Id, selection.SelectedUnit?.Id);
        Assert.False(Tutorials.AsksToMeetEnemy());
    }

    /// <summary>Whoever goes on while a warning is spoken has understood it.</summary>
    [Fact]
    public void AHeroIsDraggedAlthoughALessonSpeaks()
    {
        using var world = InGameAfter(victories: 4);
        ToBattle(world);
        if (NewPlayerTests.Find("StartBattle") != null) NewPlayerTests.Tap(world, "StartBattle");
        for (var i = 0; i < LongestWait && !Tutorials.HasForceSelectUnit(); i++) world.Step(1 / 30f);
        var (camera, views) = (SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera"), SceneObject.FindAll<KalnMainView>()[0].GameViews);
        var hero = views.GetAllUnitViews().First(it => it.IsFriend);
        // The nearest tile on which nobody stands, so that the hero can reach it in one move.
        var goal = views.GetAllTiles().Where(it => views.GetAllUnitViews().All(unit => unit.Tiles[0] != it)).MinBy(it => (it.Position - hero.Position).Length())!;
        // The finger goes down on the hero's chest, stays over the goal for five steps and is
        // lifted there.
        Drag(hero.GetPivotPoint(UnitViewPivotPoint.Chest).Position, TouchPhase.Began);
        for (var i = 0; i < 5; i++) Drag(goal.Position, TouchPhase.Moved);
        Drag(goal.Position, TouchPhase.Ended);
        for (var i = 0; i < 60; i++) world.Step(1 / 30f);
        Assert.Same(goal, hero.Tiles[0]);
        // The drag was accepted and the words are gone, without a tap to close them.
        Assert.Empty(SceneObject.FindAll<TutorialPopupPopup>());

        // Turns a place on the board into a point on the screen and lets one step pass, so that
        // each phase gets its own frame.
        void Drag(System.Numerics.Vector3 to, TouchPhase phase)
        {
            var at = camera.WorldToScreen(to);
            Devices.Simulate(new Finger(0, new(at.X, at.Y), phase));
            world.Step(1 / 30f);
        }
    }

    /// <summary>What enemies can do to one hero, but not to the other, is told just above their abilities, where the words stood.</summary>
    [Fact]
    public void AWarningIsReadFromTheFirstFrameAlthoughALessonSpeaks()
    {
        using var world = InGameAfter(victories: 1);
        Display.Size = new(1280, 800);
        ToBattle(world);
        for (var i = 0; i < LongestWait && (!Tutorials.AsksToMeetEnemy() || !SceneObject.FindAll<EndTurnButton>().Any(it => it.IsVisible)); i++) world.Step(1 / 30f);
        // Turns on the display of danger, which the warnings below are about.
        SceneObject.FindAll<DangerZoneButton>()[0].OnTap();
        var (seen, covered) = (0, 0);
        // Looks after each frame and not just at the end, so that words lying over the warning for
        // a single frame are caught too.
        world.FrameEnded += () =>
        {
            if (SceneObject.FindAll<KalnAbilitySelectionHud>()[0].GetInChildren<TextLabel>().FirstOrDefault(it => it.ActiveAndEnabled && it.Text.Contains("In Danger", StringComparison.Ordinal)) is not { } warning) return;
            var (words, read) = (SceneObject.FindAll<TutorialPopupPopup>().Single().RectTransform.OnScreen(), warning.RectTransform.OnScreen());
            seen++;
            // Two rectangles overlap when each begins before the other ends, in both directions.
            // In width, 100 to 300 and 250 to 400 overlap, while 100 to 250 and 250 to 400 just
            // touch and do not count.
            if (words.X < read.Max.X && read.X < words.Max.X && words.Y < read.Max.Y && read.Y < words.Max.Y) covered++;
        };
        var heroes = SceneObject.FindAll<KalnMainView>()[0].GameViews.GetAllUnitViews().Where(it => it.IsFriend).ToList();
        // Goes back and forth between the first two heroes. A touch takes 6 steps, so 36 frames
        // are looked at.
        for (var i = 0; i < 6; i++) Touch(world, heroes[i % 2]);
        // Without this the test would also pass if the warning had hardly been shown.
        Assert.True(seen > 5);
        Assert.Equal(0, covered);
    }

    /// <summary>
    /// Taps a unit at the point on screen where its chest is, with three steps after the press and
    /// three after the release. The point is worked out once, before the press.
    /// </summary>
    private static void Touch(World world, AUnitView unit)
    {
        var at = SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera").WorldToScreen(unit.GetPivotPoint(UnitViewPivotPoint.Chest).Position);
        foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended])
        {
            Devices.Simulate(new Finger(0, new(at.X, at.Y), phase));
            for (var i = 0; i < 3; i++) world.Step(1 / 30f);
        }
    }

    /// <summary>
    /// Looked up again at each use, because a test may open several worlds and the manager comes
    /// from the current Globals.
    /// </summary>
    private static TutorialManager Tutorials => (TutorialManager)((WrappedTutorialManager)Globals.Get().tutorialManager).Target!;

    private void Begin(World world)
    {
        Title.Show(_folder);
        NewPlayerTests.Tap(world, "UI/Title_Play");
    }

    /// <summary>
    /// Begins and waits for the button that tells where a player with this many wins comes in, so
    /// battlesWon must match what Win has written.
    /// </summary>
    private void Arrive(World world, int battlesWon)
    {
        Begin(world);
        Assert.NotNull(NewPlayerTests.Await(world, PlaceAfter(battlesWon)));
    }

    /// <summary>A button that is there.</summary>
    private static string PlaceAfter(int battlesWon) => battlesWon < Lessons ? "Pause" : "UI/Tabs_Home";

    /// <summary>
    /// Wins battles without playing them and writes the player into the folder. The heroes are
    /// asked for anew in each round, so those unlocked by the last battle gain experience as well.
    /// </summary>
    private void Win(int battles, Action<UserProgression>? then = null)
    {
        LocalPlayer player = new(GameContent.Load(Folders.Content), _folder);
        for (var number = 1; number <= battles; number++)
        {
            player.EndBattle(number, 3, true, player.Progression.UnitProgression.GetUnlockedUnits().ToDictionary(hero => hero.Id, _ => 10), Placeholder.Of<IBattleStatisticQuery>());
            MadeUpPlayer.Claim(player.Progression);
        }
        // Runs after the last win and before Keep, so that its changes are written too.
        then?.Invoke(player.Progression);
        player.Keep();
    }

    /// <summary>
    /// Gets into a battle from wherever the player is. A game that is loading or already in battle
    /// needs no taps; otherwise the way leads over the home page and the preview. It returns once
    /// the pause button is there.
    /// </summary>
    private static void ToBattle(World world)
    {
        // One second for a change of scene that is already under way to begin.
        for (var i = 0; i < 30; i++) world.Step(1 / 30f);
        // The first lesson ends on the way.
        if (!Loader.IsLoading() && SceneObject.FindAll<KalnMainView>().Length == 0)
        {
            NewPlayerTests.PutIn(world);
            NewPlayerTests.Tap(world, "UI/Tabs_Home");
            NewPlayerTests.Tap(world, "UI/Home_Battle");
            NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        }
        Assert.NotNull(NewPlayerTests.Await(world, "Pause"));
    }

    /// <summary>Goes through what is taught now, to its end.</summary>
    private static void Learn(World world, List<string> learned)
    {
        // Waits up to two seconds for a lesson. If none comes, the loop below does not run and
        // nothing is written down.
        for (var i = 0; i < 60 && Tutorials.Step == null; i++) world.Step(1 / 30f);
        while (Tutorials is { Step: { } step, Tutorial: { } tutorial })
        {
            Follow(world, step);
            // Another lesson, or none, after this step means that it was the last: the fifth step
            // of "move" gives "move 5".
            if (Tutorials.Tutorial != tutorial) learned.Add($"{tutorial.id} {step.name}");
        }
    }

    /// <summary>Taps what the step points at until the next one comes. Where it leaves the choice to the player, one thing after the other is tried.</summary>
    private static void Follow(World world, Tutorial.TutorialPart step)
    {
        // What to try, in turn, where no arrow says it. A kind listed twice is tried twice in a
        // row, for instance to move a second time.
        TutorialType[] any = step.completion.ForcedAction.Enable ? [TutorialType.DeployStartButton, TutorialType.EnemyUnit, TutorialType.MovementTile, TutorialType.MovementTile, TutorialType.OwnUnit]
            : [TutorialType.DeployStartButton, TutorialType.EndTurnButton, TutorialType.EndTurnButton];
        var arrow = step.dialog.arrows.FirstOrDefault();
        // It says whom to move, not where.
        if (arrow?.TutorialElement == TutorialType.MarkedUnit) any = [TutorialType.MarkedUnit, TutorialType.MovementTile, TutorialType.MovementTile];
        // Ends as soon as the step is another one, whatever has caused that.
        for (var i = 0; i < LongestWait && Tutorials.Step == step; i++)
        {
            // Looks for something to tap once a second. Without a guiding arrow i / 30 picks from
            // the list and starts over at its end: step 89 takes the third entry, and with five
            // entries step 179 takes the first again. An arrow on anything but a marked unit gives
            // the same target each time.
            var target = i % 30 == 29 ? TutorialElements.Find(arrow is null or { TutorialElement: TutorialType.MarkedUnit } ? any[i / 30 % any.Length] : arrow.TutorialElement, arrow?.TutorialElementDynamicId) : null;
            // Its moment may come in a later round.
            if (target == null && i % 90 == 89 && step.waitsForItsMoment) target = TutorialElements.Find(TutorialType.EndTurnButton, null);
            if (target != null)
            {
                // Press and release go out before the same step, as a very short tap.
                var at = target.OnScreen().Center;
                Devices.Simulate(new Finger(0, at, TouchPhase.Began));
                Devices.Simulate(new Finger(0, at, TouchPhase.Ended));
            }
            // Somebody speaks, or a new level is celebrated.
            else if (i % 30 == 29 && NewPlayerTests.Find("UI/BattleEndScreen_Continue") is { } next) EventRouter.TapAt(next.RectTransform.OnScreen().Center);
            world.Step(1 / 30f);
        }
        // After 100 seconds without progress the test fails here and names the step, instead of
        // failing later at some other place.
        Assert.True(Tutorials.Step != step, $"step {step.name} of {Tutorials.Tutorial?.id} never ended");
    }
}
