/*
 * Plays battles as a person would, with simulated fingers, keys and buttons, and checks what the
 * view shows and what the match state has become. Most tests open a GameWorld, let Begin set up
 * the units and step to the first turn of the heroes, then use Tap, Press or Pull, which also step
 * the world so that the input takes effect. Messages applied straight to the runner prepare
 * situations without input. Tests that call IsRead start ContentTexts first, and those that must
 * keep the battle unchanged add an Untouched blocker, which records messages instead of letting
 * them through.
 */
using System.Numerics;
using Art;
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln.Tests;

/// <summary>A person plays a battle in the window.</summary>
[Trait("Category", "Slow")]
public class BattleTouchTests
{
    /// <summary>From here on the first turn of the heroes has begun.</summary>
    internal const int Start = 200;

    /// <summary>
    /// The steps hang on frame numbers, because Shoot runs the world by itself: the unit is tapped
    /// at frame 200, the goal at 220 and again at 240, and the run ends at 310. The locals above
    /// the callback carry what was seen out to the assertions at the end.
    /// </summary>
    [Fact]
    public void AChosenUnitShowsWhereItCanGoAndGoesThereOnTheSecondTap()
    {
        KalnMainView view = null!;
        UnitView unit = null!;
        TileView from = null!, goal = null!;
        Color before = default, shown = default;
        Vector2 Screen(TileView tile)
        {
            // The position of a tile has to be turned into pixels through the main camera, since a
            // finger only knows the screen.
            var at = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen(tile.Position);
            return new(at.X, at.Y);
        }
        void Tap(TileView tile)
        {
            // Both phases are sent without a step between them. This runs inside a frame of Shoot,
            // so unlike the Tap of the class it leaves the stepping to the run.
            Devices.Simulate(new Finger(0, Screen(tile), TouchPhase.Began));
            Devices.Simulate(new Finger(0, Screen(tile), TouchPhase.Ended));
        }
        // Pixels lie row by row in an image 540 wide, the width given to Shoot. A tile at (270,
        // 480) is read 12 rows further on, at 492 * 540 + 270 = 265950. The pattern with var
        // matches whatever comes and merely names the value.
        Color Look() => Screen(goal) is var at ? Display.Capture().Read()[((int)at.Y + 12) * 540 + (int)at.X] : default;
        CanvasPaintingTests.Shoot("battle touch", 540, 960, world =>
        {
            Art.ArtFamilies.Define();
            view = BattleScene.Open(new ContentBattleSource(1).Create(3, new(5), PlayerType.Human), 5, 1, autoPlay: false);
            world.FrameEnded += () =>
            {
                switch (Clock.Frame)
                {
                    case Start:
                        unit = view.GameViews.GetAllUnitViews().First(u => u.IsFriend);
                        from = unit.Tiles[0];
                        // The free tile nearest to a point 8 units further along Z, so the unit
                        // has some way to go and its old and new tile cannot be confused.
                        goal = view.GameViews.GetAllTiles().Where(tile => !tile.HasUnitId()).MinBy(tile => Vector3.Distance(tile.Position, from.Position + new Vector3(0, 0, 8)))!;
                        before = Look();
                        Tap(from);
                        break;
                    // The colour is read before the goal is tapped, so that a bluer tile is owed
                    // to the choice of the unit and not to the choice of the tile.
                    case Start + 20: shown = Look(); Tap(goal); break;
                    case Start + 40: Tap(goal); break;
                }
            };
        }, Start + 110);
        Assert.True(shown.B > before.B + 0.05f, $"{before} {shown}");
        // The first tap on the goal only chooses it. The tile has changed by now because the
        // second one, at frame 240, was followed by 70 more frames.
        Assert.Same(goal, unit.Tiles[0]);
    }

    /// <summary>
    /// Looks for tiles that have a hint of their own and shows one of them by a direct call,
    /// without sending anybody there. The hint must exist after one frame and be gone after 80
    /// more.
    /// </summary>
    [Fact]
    public void GroundThatDoesSomethingTellsSoForAMoment()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = BattleScene.Open(new ContentBattleSource(1).Create(28, new(5), PlayerType.Human), 5, 1, autoPlay: false);
        for (var i = 0; i < Start; i++) world.Step(1 / 30f);
        var hints = view.GameViews.GetAllTiles().Where(tile => tile.FlyoutPrefabIfSteppedOn() != null).ToArray();
        Assert.NotEmpty(hints);
        // Fewer than half of the tiles may have a hint, so plain ground has to answer with null.
        Assert.True(hints.Length < view.GameViews.GetAllTiles().Count() / 2);
        SceneObject.FindAll<KalnGameHud>().First().ShowTileFlyout(hints[0].FlyoutPrefabIfSteppedOn(), hints[0].Position);
        world.Step(1 / 30f);
        Assert.NotEqual("", Assert.Single(SceneObject.FindAll<TileHint>()).SceneObject.GetInChildren<TextLabel>().Single().Text);
        // Eighty frames of a thirtieth of a second are about 2.7 seconds.
        for (var i = 0; i < 80; i++) world.Step(1 / 30f);
        Assert.Empty(SceneObject.FindAll<TileHint>());
    }

    /// <summary>Whoever strikes as soon as he has come there is to be seen.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhatTheGroundDoesIsToldUntilSomebodyActs(bool strikes)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var battle = new ContentBattleSource(1).Create(3, ["sarmaVessant"], ["skorrNpc1TutWarrior"], PlayerType.Human);
        // The tile between hero and enemy is replaced in the configuration, before the scene is
        // opened from it. Row and column are both 3, and it is the tile that the hero steps on
        // from (3, 2).
        battle.Board.Tiles[3].Tile[3].TileId = battle.Tiles.First(tile => tile.TriggeredAbilities.Contains(TriggeredAbilityType.DryBushDefenseBonus)).Id;
        Place(battle, [(3, 2)], [(3, 5)]);
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        Step(world, Start);
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (hero, enemy) = (units.Find(it => it.IsFriend)!, units.Find(it => !it.IsFriend)!);
        view.Runner.Apply(new MoveUnitMessage(hero.Id, [new(3, 3)], skipFlags: false));
        // Applied without a frame in between, so the blow is already decided while the step is
        // still being shown.
        if (strikes) view.Runner.Apply(new ActiveAbilityMessage(hero.Id, enemy.Id, view.Runner.Match.GetState().Get(hero.Id)!.GetNormalAttackType(), skipFlags: false));
        // Counts frames and not hints. Out of 150 frames the hint stays for 45 to 60, that is 1.5
        // to 2 seconds, if nobody strikes, and for 15 at most if the hero does.
        var seen = 0;
        for (var i = 0; i < 150; i++)
        {
            Step(world, 1);
            if (SceneObject.FindAll<TileHint>().Length > 0) seen++;
        }
        Assert.InRange(seen, strikes ? 0 : 45, strikes ? 15 : 60);
    }

    /// <summary>He could go three steps, and all ground around stops him after the first one. One free tile is enough to go on from.</summary>
    [Theory, InlineData(0, true), InlineData(1, false)]
    public void OnIceAHeroIsSaidToGetOneStepFar(int free, bool isHeldUp)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaVessant"], [(3, 3)], (3, 7));
        var (state, hero) = (view.Runner.Match.GetState(), view.GameViews.GetAllUnitViews().First(it => it.IsFriend));
        var bar = SceneObject.FindAll<KalnInfoBarHud>().Single().UnitInfoBar;
        List<string> Look()
        {
            // The stats are copied into a new list, so that the first reading can be compared with
            // the second one after the bar has been shown again.
            bar.Show(hero);
            return [.. bar.Stats];
        }
        var before = Look();
        // Each walkable neighbour gets ice except the first ones, as many as the parameter says.
        // With 0 the hero is surrounded, with 1 a single way stays open.
        foreach (var tile in state.Get(hero.Id).GetMainTile(state)!.TileNeighbours(state).Where(it => it.IsWalkable()).Skip(free)) view.Runner.Apply(new AddTileEffectMessage(tile.Id, EffectType.Ice, 2));
        // Zip pairs the stats before and after. Surrounded by ice exactly one pair may differ,
        // from "3" to "1"; with a way left open there must be no difference.
        Assert.Equal(isHeldUp ? [("3", "1")] : [], before.Zip(Look()).Where(stat => stat.First != stat.Second));
    }

    [Fact]
    public void WhatTheGroundDoesIsToldWhereItCoversNobody()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        // Two heroes and five enemies stand close together around the place of the hint, so that
        // there is little room that would cover no sign.
        var view = Begin(world, ["sarmaVessant", "sarmaAlmoric"], [(3, 3), (3, 2)], (3, 4), (2, 3), (4, 3), (2, 2), (4, 2));
        var hero = view.GameViews.GetAllUnitViews().First(it => it.UnitId == "sarmaVessant");
        SceneObject.FindAll<KalnGameHud>().First().ShowTileFlyout(TileHint.For("Trench"), hero.Tiles[0].Position);
        Tap(world, hero.Tiles[0].Position);
        var hint = Assert.Single(SceneObject.FindAll<TileHint>()).RectTransform.OnScreen();
        var signs = SceneObject.FindAll<KalnUnitHud>().SelectMany(it => it.Signs()).ToList();
        // Makes sure that a forecast is among the signs. Without one, the comparison below would
        // not show that the hint keeps clear of it.
        Assert.Contains(signs, it => it.Sign == UnitSign.Forecast);
        // The smaller of the far corners minus the larger of the near ones gives the size of the
        // overlap. If the hint spans 0 to 100 and a sign 120 to 160, that is 100 - 120 = -20. One
        // axis without overlap is enough for the two to be apart.
        Assert.All(signs, it => Assert.True(Vector2.Min(hint.Max, it.Place.Max) - Vector2.Max(hint.Min, it.Place.Min) is { X: <= 0 } or { Y: <= 0 }));
    }

    /// <summary>While another's blow is shown, the battle has gone on: where somebody is still seen, nobody stands any more.</summary>
    [Fact]
    public void WhoeverIsSeenWhereHeNoLongerStandsCanBeTapped()
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaVessant", "sarmaAlmoric"], [(3, 3), (3, 2)], (3, 4));
        var (state, units) = (view.Runner.Match.GetState(), view.GameViews.GetAllUnitViews().ToList());
        var (striker, hero, enemy) = (units.Find(it => it.UnitId == "sarmaVessant")!, units.Find(it => it.UnitId == "sarmaAlmoric")!, units.Find(it => !it.IsFriend)!);
        // Both messages are applied before the next frame. The state has the second hero on (3, 1)
        // at once, while his figure waits at the old place until the blow has been shown.
        view.Runner.Apply(new ActiveAbilityMessage(striker.Id, enemy.Id, state.Get(striker.Id)!.GetNormalAttackType(), skipFlags: false));
        view.Runner.Apply(new MoveUnitMessage(hero.Id, [new(3, 1)], skipFlags: false));
        var late = 0;
        for (var i = 0; i < 90; i++)
        {
            // Counts the frames in which figure and state disagree, while the line below demands
            // in each frame that his body still leads to the tile where the state has him.
            if (hero.MainTile!.Id != state.Get(hero.Id).GetMainTileId(state)) late++;
            Assert.Equal(hero.Id, view.GameViews.TileByObject(hero.PooledView.Body).GetUnit(state)?.Id);
            Step(world, 1);
        }
        // At least 5 such frames prove that the situation arose at all, and at most 80 of 90 that
        // the figure caught up.
        Assert.InRange(late, 5, 80);
    }

    /// <summary>The warning goes with the choice of the tile, and comes true with the step.</summary>
    [Theory, InlineData("nhorvNpc8Chainman", false, true), InlineData("nhorvNpc8Chainman", true, true), InlineData("skorrNpc1TutWarrior", false, false)]
    public void AWayThatDrawsABlowSaysWhoseAndHowHard(string enemy, bool isUndone, bool isStruck)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = BeginAgainst(enemy, world, ["sarmaAlmoric", "sarmaVessant"], [(3, 3), (0, 0)], (3, 4));
        var hero = view.GameViews.GetAllUnitViews().First(it => it.UnitId == "sarmaAlmoric");
        var goal = view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 3, Row: 1 }).Position;
        // The first tap chooses the hero, the second only chooses the tile. Both the warning and
        // the predicted damage have to be there before anything has happened.
        Tap(world, hero.Tiles[0].Position);
        Tap(world, goal);
        var told = SceneObject.FindAll<KalnAbilitySelectionHud>().Single().GetInChildren<TextLabel>().Select(it => it.Text).FirstOrDefault(it => it.StartsWith("CHAIN HOUND", StringComparison.Ordinal));
        // Words and prediction go together: with the chainman both appear, with the ordinary
        // warrior neither does, and the test ends there.
        Assert.Equal((isStruck, isStruck), (told != null, hero.IsShowingDamagePrediction));
        if (told == null) return;
        var unit = view.Runner.Match.GetState().Get(hero.Id)!;
        var before = unit.GetStat(StatType.Health, StatPart.Current);
        // Takes the first label of his plate that consists of numbers, such as "12–18", which
        // becomes [12, 18]. A single number gives an array of one, whose first and last element
        // are the same, so the check below works for it too.
        var range = hero.Hud.Value!.GetInChildren<TextLabel>().Select(it => it.Text.Split('–')).First(it => it.All(part => int.TryParse(part, out _))).Select(int.Parse).ToArray();
        // Another tap on the goal confirms the step and brings the blow. A tap on his own tile
        // takes the choice back, after which no health may be lost at all.
        Tap(world, isUndone ? hero.Tiles[0].Position : goal);
        Assert.False(hero.IsShowingDamagePrediction);
        Assert.InRange(before - unit.GetStat(StatType.Health, StatPart.Current), isUndone ? 0 : range[0], isUndone ? 0 : range[^1]);
    }

    [Fact]
    public void AShellThatShutsAfterTheBlowIsNoHealing()
    {
        using var world = GameWorld.Open();
        var view = BeginAgainst("vessiNpc3Shellback", world, ["sarmaVessant"], [(3, 3)], (3, 4));
        var (state, units) = (view.Runner.Match.GetState(), view.GameViews.GetAllUnitViews().ToList());
        var (hero, shell) = (state.Get(units.Find(it => it.IsFriend)!.Id)!, state.Get(units.Find(it => !it.IsFriend)!.Id)!);
        // The forecast is asked directly, without input, and the entry of the enemy is picked out
        // because the list may hold other units as well.
        var told = new BattleForecast((KalnRunner)view.Runner).Predict(hero, null, shell, hero.GetNormalAttackType()).Single(it => it.Unit == shell.Id);
        Assert.True(told.Least > 0);
        // The whole predicted loss has to be counted as health and nothing as shield. A shell that
        // shuts after the blow must not be set off against it.
        Assert.Equal(((told.Least, told.Most), (0, 0)), (told.OfHealth, told.OfShield));
    }

    /// <summary>The burrowed enemy comes up beside the hero, whose own tile has no mark.</summary>
    [Theory, InlineData("nhorvNpc5Rocketeer", 3, 5), InlineData("vharrNpcV4Burrower", 0, 8)]
    public void AHeroWhomAMarkedAttackMayHitBearsASignUntilHeLeaves(string enemy, int column, int row)
    {
        using var world = GameWorld.Open();
        var view = BeginAgainst(enemy, world, ["sarmaAlmoric"], [(3, 3)], (column, row));
        // Checked first, so that the sign found later is owed to the enemies' turn.
        Assert.False(IsSigned());
        view.Runner.Apply(new EndTurnMessage());
        // Steps until the sign appears, but for no more than 600 frames, which are 20 seconds. If
        // it has not come by then, the next assertion fails instead of the loop running on.
        for (var i = 0; i < 600 && !IsSigned(); i++) Step(world, 1);
        Assert.True(IsSigned());
        Step(world, 150);
        // The move is applied as a message five seconds after the sign was first seen. It leads to
        // (3, 0), three rows away, and the sign must be gone two seconds later.
        view.Runner.Apply(new MoveUnitMessage(view.GameViews.GetAllUnitViews().First(it => it.IsFriend).Id, [new(3, 0)], skipFlags: false));
        Step(world, 60);
        Assert.False(IsSigned());

        // Looks through the plates of all units for an image with that name. Only the hero should
        // bear one, but the search does not ask whose plate it is.
        static bool IsSigned() => SceneObject.FindAll<KalnUnitHud>().Any(hud => hud.GetInChildren<Image>().Any(it => it.SceneObject.Name == "Threat"));
    }

    /// <summary>An enemy or a tile that the player only reads about stays where it is.</summary>
    [Theory, InlineData(3, 0, true), InlineData(3, 8, false), InlineData(2, 4, false)]
    public void TheBackKeyLetsGoOfAChosenHeroThenPausesThenGoesOn(int column, int row, bool isChosen)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["skorrNpc1TutWarrior"], [(3, 0)], (3, 8));
        Tap(world, view.GameViews.GetAllTiles().First(it => it.LogicalPosition.Column == column && it.LogicalPosition.Row == row).Position);
        var panel = SceneObject.FindAll<KalnInfoBarHud>()[0];
        // The first entry of each list is the state before any key, so three presses make four
        // entries.
        List<bool> read = [!panel.IsHidden], paused = [view.GameViews.IsPaused];
        for (var press = 0; press < 3; press++)
        {
            Devices.Simulate(Key.Escape, true);
            Devices.Simulate(Key.Escape, false);
            Step(world, 2);
            read.Add(!panel.IsHidden);
            paused.Add(view.GameViews.IsPaused);
        }
        // With a chosen hero the first press closes his panel, the second pauses and the third
        // goes on. For an enemy or a tile the panel stays open throughout, and the presses only
        // switch the pause on, off and on.
        Assert.Equal(isChosen ? [true, false, false, false] : [true, true, true, true], read);
        Assert.Equal(isChosen ? [false, false, true, false] : [false, true, false, true], paused);
    }

    /// <summary>
    /// Both choices come round: the third Tab with two heroes is at the first one again, and
    /// backwards from nobody it is the last. D2 takes the second ability, and a Tab after it
    /// chooses the other hero with his first ability.
    /// </summary>
    [Theory, InlineData("Tab,Tab,Tab", 0, 0), InlineData("Back", 1, 0), InlineData("Tab,D2", 0, 1), InlineData("Tab,D2,Tab", 1, 0)]
    public void KeysChooseHeroesAndTheirAbilities(string keys, int hero, int ability)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 0), (2, 0)], (3, 8));
        foreach (var key in keys.Split(','))
        {
            // "Back" is not the name of a key. It means Tab while the left shift key is held, so
            // shift has to go down before Tab does.
            if (key == "Back") Devices.Simulate(Key.LeftShift, true);
            var pressed = key == "Back" ? Key.Tab : Enum.Parse<Key>(key);
            // Pressing and releasing each get two frames, so that the game sees both.
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(pressed, isDown);
                Step(world, 2);
            }
        }
        var selection = SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.BoardSelection;
        // Heroes are counted in the order of GetAllUnitViews, and abilities in the order of the
        // buttons on the visible selection.
        Assert.Equal(view.GameViews.GetAllUnitViews().Where(it => it.IsFriend).ElementAt(hero).Id, selection.SelectedUnit?.Id);
        Assert.Same(SceneObject.FindAll<KalnAbilitySelectionHud>().First(it => it.ActiveAndEnabled).Buttons[ability].Ability, selection.SelectedAbility);
    }

    /// <summary>The first arrow marks the free tile before the hero, the next one whoever stands behind it, and enter strikes him. Past somebody large leads one, too.</summary>
    [Fact]
    public void ArrowsMarkTilesAndEnemies()
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        // The enemy stands two rows before the first hero with one free tile between them. That is
        // why the first arrow marks a tile and the second a unit.
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 0), (2, 0)], (3, 2));
        var state = view.Runner.Match.GetState();
        var enemy = state.GetPool(EntityPool.AliveUnits).Single(unit => unit.IsEnemy(state.GetCurrentPlayerEntityId(), state));
        var selection = SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.BoardSelection;
        // Read before any key is pressed, for the comparison after the blow at the end.
        var health = enemy.GetStat(StatType.Health, StatPart.Current);
        Press(Key.Tab);
        Press(Key.Up);
        Assert.Equal((3, 1), (selection.SelectedTile!.GetCoordinates().Column, selection.SelectedTile!.GetCoordinates().Row));
        Press(Key.Up);
        Assert.Same(enemy, selection.MarkedTarget);
        // A unit that covers three tiles is put right beside the enemy. It belongs to the same
        // player, so the arrows can mark it as a target.
        view.Runner.Apply(new AddUnitMessage("skorrNpc1TutWarrior", state.Get(enemy.GetCurrentOwnerEntityId())!.GetPlayerComponent()!.PlayerId, 4, 1) { UnitFeetPositions = [new(4, 1), new(4, 2), new(5, 2)], SpawnSource = SpawnSource.Deployment });
        Step(world, 10);
        // From the enemy on (3, 2) the arrow must reach the large unit, though it covers several
        // tiles.
        Press(Key.Right);
        Assert.True(selection.MarkedTarget!.IsMultiTileUnit());
        // The next arrow must lead away from it. If the way merely went on to another of its own
        // tiles, the large unit would still be the marked target.
        Press(Key.Up);
        Assert.NotEqual(true, selection.MarkedTarget?.IsMultiTileUnit());
        // Escape drops what the arrows have chosen so far. The same way as at the beginning then
        // leads to the enemy again, and Enter strikes him.
        foreach (var key in (Key[])[Key.Escape, Key.Tab, Key.Up, Key.Up, Key.Enter]) Press(key);
        Assert.True(enemy.GetStat(StatType.Health, StatPart.Current) < health);

        void Press(Key key)
        {
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(key, isDown);
                Step(world, 2);
            }
        }
    }

    /// <summary>Enemies are chosen from near to far: whom the marksman reaches he shoots from where he stands, or from the tile that was chosen before, and the others are only described. Another ability, or the same one again, loses nobody out of aim, and enter ends no turn while an enemy is looked at.</summary>
    [Theory, InlineData("E", "near"), InlineData("Tab,E", "near from 0"), InlineData("Tab,Up,Up,Up", "near from 0"), InlineData("Tab,Up,E", "near from 1"), InlineData("Tab,E,E", "far"), InlineData("Tab,E,E,E", "near from 0")]
    [InlineData("E,Enter", "near"), InlineData("Tab,E,E,Enter", "far"), InlineData("Tab,E,D1", "near from 0"), InlineData("Tab,E,D2", "near from 0"), InlineData("Tab,E,E,D2,Enter", "far")]
    public void KeysReachEveryEnemy(string keys, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var view = Begin(world, ["sarmaVessant"], [(3, 0)], (3, 3), (3, 8));
        foreach (var key in keys.Split(',')) Press(world, Enum.Parse<Key>(key));
        // The unit that the panel describes counts as looked at. If no such panel is open, it is
        // the marked target, which then has to exist.
        var selection = SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.BoardSelection;
        // The panel may tell of the ability instead.
        var described = ((AUnitView?)SceneObject.FindAll<KalnUnitInfoBarHud>().FirstOrDefault(it => it.ActiveAndEnabled)?.Unit)?.Id ?? selection.MarkedTarget!.Id;
        var state = view.Runner.Match.GetState();
        // Without a Tab nobody has been chosen, and looking at enemies must not choose a hero on
        // its own.
        Assert.Equal(keys.Contains("Tab"), selection.SelectedUnit != null);
        Assert.False(SceneObject.FindAll<EndTurnButton>()[0].IsInConfirmationMode);
        // Builds the words of the expected string. The enemy in row 3 is "near" and the other
        // "far"; "from 1" adds the row of the chosen tile if that enemy is the marked target. A
        // mark on somebody else would add "beside another", which no row of data expects.
        Assert.Equal(expected, (state.Get(described)!.GetMainTile(state)!.GetCoordinates().Row == 3 ? "near" : "far")
            + (selection.MarkedTarget?.Id == described ? $" from {selection.SelectedTile!.GetCoordinates().Row}" : selection.MarkedTarget != null ? " beside another" : ""));
    }

    /// <summary>
    /// R switches the marks of the enemies' reach on and off, which is read from the words on the
    /// screen, and A does the same with automatic play, which the view tells directly. Each is
    /// pressed twice, so that both directions are tried.
    /// </summary>
    [Fact]
    public void LettersPressTheButtonsOfTheBattle()
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var view = Begin(world, ["sarmaAlmoric"], [(3, 0)], (3, 8));
        Press(world, Key.R);
        Assert.True(IsTold("Danger Zone Enabled"));
        Press(world, Key.R);
        Assert.True(IsTold("Danger Zone Disabled"));
        Press(world, Key.A);
        Assert.True(view.GameViews.IsAutoPlayActive);
        Press(world, Key.A);
        Assert.False(view.GameViews.IsAutoPlayActive);

        static bool IsTold(string words) => SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && it.Text.Contains(words, StringComparison.Ordinal));
    }

    /// <summary>
    /// Down and up are followed by two frames each. Sent together, the key would be released again
    /// before a frame had run.
    /// </summary>
    private static void Press(World world, Key key)
    {
        foreach (var isDown in (bool[])[true, false])
        {
            Devices.Simulate(key, isDown);
            Step(world, 2);
        }
    }

    /// <summary>
    /// Drags with single steps of the finger instead of Pull, because the way of the board is of
    /// interest here and not a tile. The finger is not lifted.
    /// </summary>
    [Fact]
    public void TheBoardFollowsAFingerThatDragsIt()
    {
        using var world = GameWorld.Open();
        var view = BattleScene.Open(new ContentBattleSource(1).Create(3, new(5), PlayerType.Human), 5, 1, autoPlay: false);
        for (var frame = 0; frame < Start; frame++) world.Step(1 / 30f);
        var before = view.CameraMovement.MovementContainer.Position.Z;
        Devices.Simulate(new Finger(0, new(100, 500), TouchPhase.Began));
        // Ten moves from 500 to 680, with a frame before each. The first one repeats the starting
        // point, so 180 pixels are really covered.
        for (var y = 500; y < 700; y += 20)
        {
            world.Step(1 / 30f);
            Devices.Simulate(new Finger(0, new(100, y), TouchPhase.Moved));
        }
        // The container has to move by more than one unit towards lower Z, so trembling alone
        // would not pass.
        Assert.True(view.CameraMovement.MovementContainer.Position.Z < before - 1);
    }

    /// <summary>His crest and his spear hide a part of the tile behind him. Otherwise a tap there means himself.</summary>
    [Theory, InlineData(0, false), InlineData(2, true)]
    public void ATileThatAnAbilityOffersComesBeforeWhoeverIsDrawnOverIt(int ability, bool isTile)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["crevaSorrel"], [(3, 3)], (3, 8));
        var hero = view.GameViews.GetAllUnitViews().First(it => it.IsFriend);
        Tap(world, hero.Tiles[0].Position);
        // The button is tapped through the router at its place on the screen, while the tap below
        // goes through the simulated finger like any tap on the board.
        EventRouter.TapAt(SceneObject.FindAll<KalnAbilitySelectionHud>().First(it => it.ActiveAndEnabled).Buttons[ability].RectTransform.OnScreen().Center);
        Step(world, 4);
        var selection = SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.BoardSelection;
        // A point 1.3 units above his head is drawn over the tile behind him, so figure and tile
        // compete for the tap.
        Tap(world, hero.GetPivotPoint(UnitViewPivotPoint.Head)!.Position + Vector3.UnitY * 1.3f);
        // With the ability that offers tiles, the hero stays chosen and a tile is marked or asked
        // about. With the first ability the tap counts as one on himself, which lets go of him,
        // and so both values are false.
        Assert.Equal((isTile, isTile), (selection.SelectedUnit != null, (selection.MarkedTarget ?? selection.AskedTarget)?.IsTile() == true));
    }

    /// <summary>Though the tile behind his head is offered as well.</summary>
    [Fact]
    public void AnotherHeroWhoCanStillActIsChosenByHisBody()
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["crevaSorrel", "sarmaAlmoric"], [(3, 3), (2, 2)], (3, 8));
        var (hero, other) = (view.GameViews.GetAllUnitViews().First(it => it.UnitId == "crevaSorrel"), view.GameViews.GetAllUnitViews().First(it => it.UnitId == "sarmaAlmoric"));
        Tap(world, hero.Tiles[0].Position);
        // Chooses the ability with index 2, the same that makes a tile win over the hero's own
        // figure in the test before.
        EventRouter.TapAt(SceneObject.FindAll<KalnAbilitySelectionHud>().First(it => it.ActiveAndEnabled).Buttons[2].RectTransform.OnScreen().Center);
        Step(world, 4);
        // Just above the head of the other hero. His body has to win here, so the selection passes
        // to him instead of aiming at a tile.
        Tap(world, other.GetPivotPoint(UnitViewPivotPoint.Head)!.Position + Vector3.UnitY * 0.2f);
        Assert.Equal(other.Id, SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.BoardSelection.SelectedUnit?.Id);
    }

    /// <summary>What was offered to the player is not theirs to take any more.</summary>
    [Theory, InlineData("AutoPlayOff"), InlineData("EndTurnButton")]
    public void WhoeverGivesTheTurnAwayLetsGoOfTheChosenHero(string name)
    {
        using var world = GameWorld.Open();
        var view = BattleScene.Open(new ContentBattleSource(1).Create(3, new(5), PlayerType.Human), 5, 1, autoPlay: false);
        Step(world, Start);
        // Choosing a hero marks the tiles he can go to. These marks are what has to vanish later,
        // so their presence is asserted first.
        Tap(world, view.GameViews.GetAllUnitViews().First(unit => unit.IsFriend).Tiles[0].Position);
        var tiles = view.GameViews.GetAllTiles();
        Assert.Contains(tiles, tile => tile.ShowsMove);
        var button = SceneObject.FindAll<Button>().Single(it => it.SceneObject.Name == name && it.ActiveAndEnabled);
        // Only the end of the turn asks.
        foreach (var isAnswer in name == "EndTurnButton" ? (bool[])[false, true] : [true])
        {
            // Checked before each click, and so also between the question and its answer: asking
            // alone must not take the hero out of the player's hands.
            Assert.Contains(tiles, tile => tile.ShowsMove);
            // A question is read first.
            Step(world, isAnswer ? 50 : 0);
            // Raises the click directly. The end of the turn needs two of them, the second after
            // 50 frames, and the switch for automatic play needs one.
            button.Clicked.Send();
            Step(world, 2);
        }
        Assert.DoesNotContain(tiles, tile => tile.ShowsMove);
        Assert.Null(SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.BoardSelection.SelectedUnit);
    }

    /// <summary>The turn began under the computer, for which nothing is marked.</summary>
    [Theory, InlineData(0), InlineData(3)]
    public void WhoeverTakesTheHeroesBackSeesAgainWhomEnemiesReach(int framesLater)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 0), (2, 0)], (3, 8), (4, 8));
        // The marks are switched on and seen once, so that their return at the end can be told
        // from never having been there.
        Press("DangerZone");
        Assert.True(IsMarked());
        // The button is named after the state it shows, so this one is there while automatic play
        // is off and switches it on. "AutoPlayOn" below switches it off again.
        Press("AutoPlayOff");
        Assert.False(IsMarked());
        // Steps until the human player's second turn has begun. It began under automatic play, so
        // the marks could not be made at its start.
        Beside.Wait(() => view.Query.AmountOfTurnsStartedByCurrentPlayer == 2 && view.Query.GetCurrentPlayerEntityId() == view.Query.PlayerIdOfHumanOnThisDevice(), () => Step(world, 1));
        // The computer has not played it yet.
        view.GameViews.Pause();
        // Either at once or three frames into the paused turn, because taking over must work in
        // both cases.
        Step(world, framesLater);
        Press("AutoPlayOn");
        view.GameViews.Continue();
        Step(world, 60);
        // The player must have got back both the end of the turn and the marks. The button alone
        // would only show that the turn is theirs.
        Assert.True(SceneObject.FindAll<EndTurnButton>()[0].IsVisible && IsMarked());

        // The overlay may be null on a tile. The pattern then does not match, and the tile counts
        // as unmarked.
        bool IsMarked() => SceneObject.FindAll<TileSelectionVisualization>().Any(it => it.ZoneOfTerrorAttackableOverlay is { ActiveSelf: true });
        void Press(string name)
        {
            SceneObject.FindAll<Button>().Single(it => it.SceneObject.Name == name && it.ActiveAndEnabled).Clicked.Send();
            Step(world, 2);
        }
    }

    /// <summary>The enemy is let go only after the board has been cleared.</summary>
    [Fact]
    public void ABattleCanEndWhileThePlayerLooksAtAnEnemysReach()
    {
        using var world = GameWorld.Open();
        // Errors raised while the world runs are collected here, since they need not reach the
        // test as exceptions.
        var errors = GameWorld.ListErrors(world);
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 0), (2, 0)], (3, 8), (4, 8));
        var actions = view.GameViews.StateMachineActions;
        actions.EnablePlayerZoneOfTerror();
        // Both kinds of marks are on now, the general ones and those of a single enemy, so
        // clearing the board has to cope with the two together.
        actions.ShowZoneOfTerror(view.Runner.Match.GetState().GetPool(EntityPool.AliveUnits).First(unit => !view.Query.IsControlledByCurrentPlayer(unit)));
        // This order is what the test is about: the board is cleared first, and disposing of the
        // views lets go of the enemy afterwards.
        view.GameViews.ClearGrid();
        view.GameViews.Dispose();
        Assert.Empty(errors);
    }

    /// <summary>Among the marks of all, when he is looked at, and in the words of each tile. The more strike there, the stronger is the mark, and free tiles tell their number.</summary>
    [Fact]
    public void AnEnemyReachesTheSameTilesHoweverOneLooks()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = BattleScene.Open(new ContentBattleSource(1).Create(6, new(5), PlayerType.Human), 5, 6, autoPlay: false);
        Step(world, Start);
        var state = view.Runner.Match.GetState();
        // Found by the beginning of the id, so whatever follows the name in it does not matter.
        var bomber = state.GetPool(EntityPool.AliveUnits).First(unit => unit.GetUnitId().StartsWith("grukksNpc3Bomber", StringComparison.Ordinal));
        var actions = SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!;

        // Whoever has only been looked at leaves no trace: those who can act have their rings again.
        var usable = FindThoseToChoose();
        Assert.NotEmpty(usable);
        // Looking at the enemy and then at null, which lets go of him. Two frames after each are
        // enough for the rings to change and to come back.
        foreach (var entity in new[] { bomber, null })
        {
            actions.Glance(entity, hasMarks: true);
            Step(world, 2);
        }
        Assert.Equal(usable, FindThoseToChoose());

        SceneObject.FindAll<Button>().Single(it => it.SceneObject.Name == "DangerZone" && it.ActiveAndEnabled).Clicked.Send();
        var all = FindMarks();
        actions.ShowZoneOfTerror(bomber);
        // Keeps the marks of full strength, which are those of the enemy being looked at. Fainter
        // ones are left out.
        var his = FindMarks().Where(mark => mark.Value == 1).Select(mark => mark.Key).ToList();
        actions.HideZoneOfTerror();
        // More than ten tiles have to be found. With an empty list the next assertion would pass
        // without having compared anything.
        Assert.True(his.Count > 10);
        Assert.Empty(his.Except(all.Keys));
        // At least two strengths must occur, or the ranking of the marks below would not be
        // tested.
        Assert.True(all.Values.Distinct().Count() > 1);
        foreach (var (mark, strength) in all)
        {
            // A mark does not know its tile, so the nearest tile by position is taken.
            var tile = view.GameViews.GetAllTiles().MinBy(it => Vector3.Distance(it.Position, mark.Transform.Position))!;
            actions.Glance(state.Get(tile.Id), hasMarks: true);
            Step(world, 1);
            // Tries the numbers 2 to 10, either as "3 enemies can strike here." or as "3 of 5
            // enemies can strike here.", where the second number runs from the first to eight
            // more. If none of them is read, one enemy is assumed.
            var told = Enumerable.Range(2, 9).FirstOrDefault(amount => IsTold($"{amount} enemies can strike here.") || Enumerable.Range(amount, 9).Any(reaching => IsTold($"{amount} of {reaching} enemies can strike here.")), 1);
            Assert.True(told > 1 || IsTold(" can strike here."));
            // Sorted from faint to strong, the marks stand for one, for two, and for three or more
            // enemies. A tile with 5 must therefore have the strength at index 2.
            Assert.Equal(told switch { 1 => 0, 2 => 1, _ => 2 }, all.Values.Distinct().Order().ToList().IndexOf(strength));
            // Only free tiles are checked for their number. With one enemy no number may be shown,
            // and with more the mesh has to be the one for exactly that number.
            if (state.Get(tile.Id).GetUnit(state) == null) Assert.Equal(told > 1 ? MarkArt.Number(told) : null, mark.Strikers is { SceneObject.ActiveSelf: true } number ? number.SharedMesh : null);
        }

        // Hidden labels are skipped, since they may still hold the words of an earlier tile.
        static bool IsTold(string words) => SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && it.Text.Contains(words, StringComparison.Ordinal));
        // A unit can be chosen if its ring plays the clip for that. Ids are collected and not
        // views, so the sets from before and after can be compared.
        static HashSet<EntityId> FindThoseToChoose() =>
            [.. SceneObject.FindAll<UnitSelectionVisualization>().Where(static it => it.Animation.States.Any(state => state.Enabled && state.Clip == it.HighlightAsSelectableClip)).Select(static it => it.EntityId)];
        // Takes whichever of the two overlays of a tile is active and reads the alpha of its
        // colour. A tile with neither is left out, and an overlay without a colour of its own
        // counts as white, with alpha 1.
        static Dictionary<TileSelectionVisualization, float> FindMarks() => SceneObject.FindAll<TileSelectionVisualization>()
            .Select(static marks => (marks, new[] { marks.ZoneOfTerrorAttackableOverlay, marks.ZoneOfTerrorAbilityOverlay }.FirstOrDefault(static it => it is { ActiveSelf: true }))).Where(static it => it.Item2 != null)
            .ToDictionary(static it => it.marks, static it => ((Color)it.Item2!.Get<MeshRenderer>()!.Block.GetValueOrDefault(Shader.Id("_Color"), Color.White)).A);
    }

    /// <summary>The computer finishes what it has begun, and leaves all others to the player.</summary>
    [Fact]
    public void WhoeverTakesTheHeroesBackLeadsAllWhoHaveNotActed()
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant", "sarmaAlmoric"], [(3, 0), (2, 0), (4, 0)], (3, 3), (4, 3), (3, 8), (4, 8));
        var (state, query) = (view.Runner.Match.GetState(), view.Query);
        var player = state.GetCurrentPlayerEntityId();
        // All three heroes can act at the beginning, so the two that remain later show that
        // exactly one was used.
        Assert.Equal(3, query.GetUsableUnitsFor(player).Count);
        view.GameViews.SetAutoPlayEnabled(true);
        // Stops the computer as soon as it has used up one hero, perhaps while his action is still
        // being shown.
        Beside.Wait(() => query.GetUsableUnitsFor(player).Count < 3, () => Step(world, 1));
        view.GameViews.SetAutoPlayEnabled(false);
        Step(world, 150);
        // After five more seconds it must still be the same player's turn with two heroes left, so
        // the computer has neither taken another one nor ended the turn.
        Assert.Equal((player, 2), (state.GetCurrentPlayerEntityId(), query.GetUsableUnitsFor(player).Count));
        Assert.True(SceneObject.FindAll<EndTurnButton>()[0].IsVisible);
        var hero = view.GameViews.GetAllUnitViews().First(it => it.Id == query.GetUsableUnitsFor(player)[0].Id);
        Tap(world, hero.Tiles[0].Position);
        // A tap on one of the two who are left has to show where he can go, which proves that they
        // answer to the player and are not merely counted as usable.
        Assert.Contains(view.GameViews.GetAllTiles(), tile => tile.ShowsMove);
        // Who is done looks so, whoever has led him.
        Assert.Equal(1, view.GameViews.GetAllUnitViews().Count(static it => it.PooledView.unitObject.GetInChildren<Renderer>().Any(static it => it.Block.GetValueOrDefault(Shader.Id("_Overbright")) is < 0f)));
        // And whoever gives them away again sees the turn played to its end.
        view.GameViews.SetAutoPlayEnabled(true);
        // Ends as soon as another player is on turn.
        Beside.Wait(() => state.GetCurrentPlayerEntityId() != player, () => Step(world, 1));
    }

    /// <summary>
    /// The grenade is chosen although no enemy is in its reach from anywhere the hero can go.
    /// Tapping a blue tile must then still lead him there.
    /// </summary>
    [Fact]
    public void AnAbilityThatReachesNobodyKeepsNobodyFromGoing()
    {
        using var world = GameWorld.Open();
        var view = BattleScene.Open(new ContentBattleSource(1).Create(4, ["belvoraPellion"], ["skorrNpc1TutWarrior"], PlayerType.Human), 5, 3, autoPlay: false);
        Step(world, Start);
        var unit = view.GameViews.GetAllUnitViews().First(u => u.IsFriend);
        var from = unit.Tiles[0];
        Tap(world, from.Position);
        var actions = SceneObject.FindAll<KalnGameHud>().First().StateMachineActions;
        actions!.OnAbilityTapped(unit.Abilities.Find(ability => ability.Id == $"{ActiveAbilityType.PlasmaGrenade}")!);
        var enemy = view.GameViews.GetAllUnitViews().First(u => !u.IsFriend);
        // The blue tile nearest to the enemy, which gives the ability the best chance of a target.
        // His own tile is left out, because tapping that would be no move.
        var goal = view.GameViews.GetAllTiles().Where(tile => tile.ShowsMove && tile != from).MinBy(tile => Vector3.Distance(tile.Position, enemy.Position))!;
        var state = view.Runner.Match.GetState();
        // States the condition of the test: there is no target from any tile he can reach. If the
        // content changed, this line would fail and not the walk.
        Assert.Empty(view.Runner.BattleQuery.GetAllValidTargetsFromAllPossibleMovementTiles(state.Get(unit.Id)!, ActiveAbilityType.PlasmaGrenade).AllTargets);
        // The first tap chooses the tile, the second one confirms it.
        for (var i = 0; i < 2; i++) Tap(world, goal.Position);
        Step(world, 60);
        Assert.Same(goal, unit.Tiles[0]);
    }

    /// <summary>On an enemy out of reach, on a tile, and on the unit itself where it is to go.</summary>
    [Theory]
    [InlineData("aurvaOlwyn", ActiveAbilityType.HolyBolt, 2), InlineData("sylvaBrannoch", ActiveAbilityType.TreeAncient, 2), InlineData("vethruMorbicant", ActiveAbilityType.FrenziedFiring, 2)]
    public void AnAbilityIsUsedByTaps(string hero, ActiveAbilityType type, int taps)
    {
        using var world = GameWorld.Open();
        var view = BattleScene.Open(new ContentBattleSource(1).Create(3, [hero], ["skorrNpc1TutWarrior"], PlayerType.Human), 5, 3, autoPlay: false);
        Step(world, Start);
        var (state, query) = (view.Runner.Match.GetState(), view.Runner.BattleQuery);
        var unit = view.GameViews.GetAllUnitViews().First(u => u.IsFriend);
        var entity = state.Get(unit.Id)!;
        Tap(world, unit.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(unit.Abilities.Find(ability => ability.Id == type.ToString())!);
        // An ability used on oneself needs a tile from which that is allowed, so the first such
        // tile becomes the target. For the others, targets in reach from where the hero stands
        // come first, followed by those he could reach by moving.
        var target = query.GetAbilityTargetingOptions(type).IsSelfCasting
            ? query.GetMovableTilesFor(entity, false, new()).First(tile => query.GetInvalidTargetReason(entity, new UnitPosition(tile), entity, type).IsValid())
            : query.GetValidTargets(entity, entity.GetUnitPosition(state), type).AllTargets.Concat(query.GetAllValidTargetsFromAllPossibleMovementTiles(entity, type).AllTargets).First();
        for (var i = 0; i < taps; i++)
        {
            // Asserted before each tap, so the ability must be used by the last one and by none
            // before.
            Assert.False(entity.DidAttack());
            // The view is looked up by the target's main tile, so this works for a unit as well as
            // for a tile.
            Tap(world, view.GameViews.GetTileView(target.GetMainTile(state)!.Id)!.Position);
        }
        Assert.True(entity.DidAttack());
    }

    /// <summary>Somebody wants to go there, not to spend on himself what is meant for a friend.</summary>
    [Fact]
    public void AnAbilityForFriendsIsNotSpentOnATappedTile()
    {
        using var world = GameWorld.Open();
        var view = BattleScene.Open(new ContentBattleSource(1).Create(3, ["sarmaAlmoric", "sarmaVessant"], ["skorrNpc1TutWarrior"], PlayerType.Human), 5, 3, autoPlay: false);
        Step(world, Start);
        var state = view.Runner.Match.GetState();
        var unit = view.GameViews.GetAllUnitViews().First(u => u.UnitId == "sarmaAlmoric");
        var entity = state.Get(unit.Id)!;
        Tap(world, unit.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(unit.Abilities.Find(ability => ability.Id == nameof(ActiveAbilityType.MightOfHeroes))!);
        // A tile he can move to, other than his own, since a tap on his own tile could mean
        // himself.
        var tile = view.GameViews.GetTileView(view.Runner.BattleQuery.GetMovableTilesFor(entity, false, new()).First(it => it != entity.GetMainTile(state)).Id)!;
        // One tap more than choosing and confirming need, in case the extra one were taken for a
        // use on himself.
        for (var i = 0; i < 3; i++) Tap(world, tile.Position);
        Assert.False(entity.DidAttack());
        // That he has not attacked is not enough: the ability itself must still be unspent.
        Assert.True(unit.GetAbility(ActiveAbilityType.MightOfHeroes)!.CanStillBeUsed);
    }

    /// <summary>Fenrath's rope catches whoever is two tiles away, nobody nearer and nobody farther. Rhovan leaps over four tiles, but not after a move.</summary>
    [Theory, InlineData("sylvaFenrath", ActiveAbilityType.RopeHook, 1, 0, "AbilityError_CantAttackAdjacentEnemies"), InlineData("sylvaFenrath", ActiveAbilityType.RopeHook, 6, 1, "OutOfRange")]
    [InlineData("gorruRhovan", ActiveAbilityType.HammerOfWrath, 1, 3, "AbilityError_CantAttackAdjacentEnemies"), InlineData("gorruRhovan", ActiveAbilityType.HammerOfWrath, 7, 3, "OutOfRange")]
    public void WhoeverCannotBeStruckIsTooCloseOrTooFar(string hero, ActiveAbilityType ability, int row, int movement, string answer)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var battle = new ContentBattleSource(1).Create(3, [hero], ["skorrNpc1TutWarrior"], PlayerType.Human);
        // Whoever can step back is not too close.
        foreach (var unit in battle.Units) unit.Movement = movement;
        // Both stand in column 3 and the hero in row 0, so the row is the distance. From 6 rows
        // away, one step brings the rope-thrower to 5 at best, while his rope reaches 2. Movement
        // is set before the scene is opened, because the units are made from the configuration.
        Place(battle, [(3, 0)], [(3, row)]);
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        Step(world, Start);
        var units = view.GameViews.GetAllUnitViews().ToList();
        var caster = units.Find(it => it.IsFriend)!;
        Tap(world, caster.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(caster.GetAbility(ability)!);
        // A single tap on the enemy must give the reason at once, as there is nothing to confirm.
        Tap(world, units.Find(it => !it.IsFriend)!.Tiles[0].Position);
        Assert.True(IsRead("UI/BattleFlyout_" + answer));
    }

    /// <summary>Vessant's shots hit everybody around their target.</summary>
    [Fact]
    public void AShotThatHitsAFriendIsAskedForTwice()
    {
        using var world = GameWorld.Open();
        // The shooter two tiles away from an enemy who stands beside the other one.
        var view = Begin(world, ["sarmaVessant", "sarmaAlmoric"], [(3, 3), (3, 4)], (3, 5), (4, 4));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (shooter, friend, enemy) = (units.Find(it => it.UnitId == "sarmaVessant")!, units.Find(it => it.UnitId == "sarmaAlmoric")!, units.Find(it => !it.IsFriend)!);
        var entity = view.Runner.Match.GetState().Get(shooter.Id)!;
        Tap(world, shooter.Tiles[0].Position);
        Tap(world, enemy.Tiles[0].Position);
        // The first tap must not shoot, since the friend in row 4 stands beside the target. It
        // shows instead what the shot would do to him.
        Assert.False(entity.DidAttack());
        Assert.True(friend.IsShowingDamagePrediction);
        // Whoever looks at one enemy and then at the other sees the whole blow on each, not what its neighbour would get.
        var other = units.FindLast(it => !it.IsFriend)!;
        // The words on the enemy's plate while he is the marked one. The other enemy, who would be
        // hit only by the way, must read differently.
        var blow = Told(enemy);
        Assert.NotEqual(blow, Told(other));
        // Over to the other enemy and back. The words have to be the same as the first time, with
        // nothing left over from the look at his neighbour.
        Tap(world, other.Tiles[0].Position);
        Tap(world, enemy.Tiles[0].Position);
        Assert.Equal(blow, Told(enemy));
        Tap(world, enemy.Tiles[0].Position);
        // The last tap but one marked this enemy again, so this one confirmed the shot.
        Assert.True(entity.DidAttack());

        // Joins the texts of the whole plate, so a difference anywhere in it is noticed.
        static string Told(IUnitView unit) => string.Join(" ", ((AUnitView)unit).Hud.Value!.SceneObject.GetInChildren<TextLabel>().Select(it => it.Text));
    }

    /// <summary>It bursts when it dies, whoever stands beside it.</summary>
    [Fact]
    public void WhoeverWouldBeHurtByAMineHeStrikesIsAskedFirst()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var battle = new ContentBattleSource(1).Create(3, ["skorrWarden"], ["vharrNpc3SporeMine"], PlayerType.Human);
        // Side by side, so the hero can strike without a step. What makes the game ask is the
        // burst and not a way to go.
        Place(battle, [(3, 2)], [(3, 3)]);
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        Step(world, Start);
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (hero, mine) = (units.Find(it => it.IsFriend)!, units.Find(it => !it.IsFriend)!);
        var entity = view.Runner.Match.GetState().Get(hero.Id)!;
        Tap(world, hero.Tiles[0].Position);
        Tap(world, mine.Tiles[0].Position);
        Assert.False(entity.DidAttack());
        // The damage shown is his own. It tells the player why the first tap has not struck.
        Assert.True(hero.IsShowingDamagePrediction);
        // The same mine again, which confirms the blow.
        Tap(world, mine.Tiles[0].Position);
        Assert.True(entity.DidAttack());
    }

    /// <summary>The way to an enemy may end where the hero will burn or be struck, and whoever strikes from where he stands stays in the danger.</summary>
    [Theory, InlineData(1, null), InlineData(1, EffectType.Fire), InlineData(3, null), InlineData(3, EffectType.Fire), InlineData(3, EffectType.HereWeCome_PendingTarget)]
    public void WhoeverWouldStrikeFromDangerousGroundIsAskedFirst(int row, EffectType? danger)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["skorrWarden"], [(3, row)], (3, 4));
        var (hero, enemy) = (view.GameViews.GetAllUnitViews().First(it => it.IsFriend), view.GameViews.GetAllUnitViews().First(it => !it.IsFriend));
        var state = view.Runner.Match.GetState();
        // The effect goes onto the tiles all around the enemy. From row 3 the hero already stands
        // on one of them, from row 1 he has to end on one in order to strike.
        foreach (var tile in state.Get(enemy.Id)!.GetMainTile(state)!.TileNeighbours(state))
            if (danger is { } effect) view.Runner.Apply(new AddTileEffectMessage(tile.Id, effect, 4));
        Tap(world, hero.Tiles[0].Position);
        var isBeside = row == 3;
        // The hint to tap an enemy is expected only if he stands there in danger already. In the
        // other cases a different hint or none may be read.
        Assert.Equal(isBeside && danger != null, IsRead("UI/BattleHUD_AbilityHint_Enemy"));
        Tap(world, enemy.Tiles[0].Position);
        // The warning depends on the danger alone. A single tap strikes only if he stands beside
        // the enemy on harmless ground; having to walk asks for a second tap even without danger.
        Assert.Equal((danger != null, isBeside && danger == null), (IsRead("UI/BattleHUD_EndsInDanger"), state.Get(hero.Id)!.DidAttack()));
        // Confirms the blow where the first tap has only asked. Where he has struck already it
        // changes nothing in what is checked.
        Tap(world, enemy.Tiles[0].Position);
        Assert.True(state.Get(hero.Id)!.DidAttack());
    }

    /// <summary>While the enemies' reach is marked, a hero reads what they could do to him where he stands, or goes to strike, and is asked before he ends where they can kill him.</summary>
    [Theory, InlineData(5000), InlineData(30)]
    public void WhoeverCouldBeKilledAfterHisBlowIsAskedFirst(int health)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var battle = new ContentBattleSource(1).Create(3, ["skorrWarden"], ["skorrNpc1TutWarrior", "skorrNpc1TutWarrior"], PlayerType.Human);
        Place(battle, [(3, 2)], [(3, 5), (4, 6)]);
        // Units without health of their own are left as they are. Everybody else gets 5000, except
        // the hero in the second case, whose 30 can be lost to the two warriors.
        foreach (var unit in battle.Units.Where(it => it.Health > 0)) unit.Health = unit.Id == "skorrWarden" ? health : 5000;
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        Step(world, Start);
        SceneObject.FindAll<Button>().Single(it => it.SceneObject.Name == "DangerZone" && it.ActiveAndEnabled).Clicked.Send();
        var units = view.GameViews.GetAllUnitViews().ToList();
        Tap(world, units.Find(it => it.IsFriend)!.Tiles[0].Position);
        // With the reach marked, the danger must be told as soon as he is chosen, before any enemy
        // has been tapped.
        Assert.True(IsInDanger());
        Tap(world, units.Find(it => !it.IsFriend)!.Tiles[0].Position);
        // What the enemies can do is read in both cases. The question whether he may die there
        // comes only with 30 health.
        Assert.Equal((health < 100, true), (IsRead("UI/BattleHUD_MayDieThere"), IsInDanger()));
        // Too far, and he is let go of.
        Tap(world, view.GameViews.GetAllTiles().Where(it => it.LogicalPosition is { Column: 3 } && !it.HasUnitId()).MaxBy(it => it.LogicalPosition.Row)!.Position);
        // The tile was the furthest free one in his column. A tap out of reach gives up the hero
        // instead of leaving him chosen.
        Assert.Null(view.Query.SelectedUnit);

        static bool IsInDanger() => SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && it.Text.Contains(" can do up to ", StringComparison.Ordinal));
    }

    /// <summary>Her shots hit everybody around their target. Out of care for friends there she is not sent to strike feebly by hand: the player is asked instead.</summary>
    [Fact]
    public void AShooterIsNotSentBesideATargetThatHasFriendsAround()
    {
        using var world = GameWorld.Open();
        // The friends stand on either side of the enemy, so a shot at him would hit them both.
        // Going close to strike by hand would spare them, and that is the temptation.
        var view = Begin(world, ["sarmaVessant", "sarmaAlmoric", "belvoraPellion"], [(3, 1), (2, 5), (4, 5)], (3, 5));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var state = view.Runner.Match.GetState();
        var (shooter, enemy) = (state.Get(units.Find(it => it.UnitId == "sarmaVessant")!.Id)!, state.Get(units.Find(it => !it.IsFriend)!.Id)!);
        var place = view.Query.GetBestTileToAttackFrom(shooter, enemy, shooter.GetNormalAttackType());
        // A distance of 1 would mean a blow by hand. At 2 or 3 she shoots, and the question about
        // the friends is left to the player.
        Assert.InRange(view.Query.GetDistance(place, enemy.GetMainTile(state)), 2, 3);
    }

    /// <summary>Almoric could still let a friend strike, but there is none. The battle waits for him, the player need not.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void ATurnWithNothingUsefulLeftEndsByItselfUnlessTheBoardIsTouched(bool isTouched)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaAlmoric"], [(3, 0)], (3, 8));
        var (hero, turn) = (view.GameViews.GetAllUnitViews().First(it => it.IsFriend), view.Runner.Match.GetState().GetMatchTurn());
        // Moved by a message, so no hero is chosen and no finger has touched the board before the
        // countdown starts.
        view.Runner.Apply(new MoveUnitMessage(hero.Id, [new(3, 1)], skipFlags: false));
        Beside.Wait(() => SceneObject.FindAll<EndTurnButton>()[0].IsEndingByItself, () => Step(world, 1));
        // The turn is only announced to end by now. If it had already ended, the touch would come
        // too late to keep it.
        Assert.Equal(0, turn.GetAmountOfTurnsEnded(0));
        if (isTouched) Tap(world, hero.Tiles[0].Position);
        // Three seconds, enough for the turn to end if nobody has stopped it.
        Step(world, 90);
        Assert.Equal(isTouched, turn.GetAmountOfTurnsEnded(0) == 0);
    }

    /// <summary>
    /// The same hero is chosen once free and once held, and only the hint differs. No enemy is near
    /// in either case, so moving is all that could be suggested.
    /// </summary>
    [Theory, InlineData(false, "Move"), InlineData(true, "Nobody")]
    public void NobodyIsSentToABlueTileWhoCannotMove(bool isHeld, string hint)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 0), (1, 0)], (3, 8));
        var hero = view.GameViews.GetAllUnitViews().First(it => it.UnitId == "sarmaAlmoric");
        // He is held by an entry written straight into the state, with himself as its key and
        // source.
        if (isHeld) view.Runner.Match.GetState().Get(hero.Id)!.GetComponent<MovementComponent>().Blockers.Add(hero.Id, new(hero.Id, hero.Id));
        // The blocker came in past the runner, which therefore cannot know of it. Without this
        // step its queries could still answer from before.
        view.Runner.InvalidateCaches();
        Tap(world, hero.Tiles[0].Position);
        Assert.True(IsRead("UI/BattleHUD_AbilityHint_" + hint));
    }

    /// <summary>
    /// The marksman stands in row 2, so an enemy in row 3 is beside her and one in row 5 is not.
    /// The same warning has to appear in the first case and be missing in the second.
    /// </summary>
    [Theory, InlineData(3, true), InlineData(5, false)]
    public void AShooterBesideAnEnemyReadsWhatThatCostsHer(int enemyRow, bool isNear)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["sarmaVessant"], [(3, 2)], (3, enemyRow));
        Tap(world, view.GameViews.GetAllUnitViews().First(it => it.IsFriend).Tiles[0].Position);
        // The translated text holds places for two numbers. They are filled in as the game should
        // do it: 1 hit beside an enemy instead of the usual 3.
        var words = $"{KalnLocalization.Translate("UI/BattleHUD_TooNear")}".Replace("{[HITS]}", "1").Replace("{[USUAL_HITS]}", "3");
        Assert.Equal(isNear, SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && string.Equals(it.Text, words, StringComparison.OrdinalIgnoreCase)));
    }

    /// <summary>Selith strikes once more after each attack, which kills a lancer even hand to hand. The reaver only falls for certain to her shot, and his plate says so.</summary>
    [Theory, InlineData("skorrC1Reaver", true), InlineData("skorrC1Lancer", false)]
    public void AShooterStepsBackOnlyWhereAllHerBlowsTogetherTakeMore(string enemy, bool isBetterFromAfar)
    {
        using var world = GameWorld.Open();
        // One enemy of the same kind stands beside her and one two tiles further on, so blow and
        // shot can be compared within one battle.
        var view = BeginAgainst(enemy, world, ["crevaSelith"], [(3, 2)], (3, 3), (3, 5));
        var state = view.Runner.Match.GetState();
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (hero, near, far) = (units.Find(it => it.IsFriend)!, At(3), At(5));
        // The advice is asked of the query directly, and then the plates are read to see that they
        // tell the same.
        Assert.Equal(isBetterFromAfar, view.Query.ShouldStepBack(state.Get(hero.Id)!, state.Get(near.Id)!));
        Tap(world, hero.Tiles[0].Position);
        Step(world, 30);
        // The far one dies for certain in both cases. The near one does so only if he is a lancer,
        // whom her blows by hand are enough for.
        Assert.Equal((!isBetterFromAfar, true), (near.ShowsCertainDeath, far.ShowsCertainDeath));

        UnitView At(int row) => units.Find(it => !it.IsFriend && it.Tiles[0].LogicalPosition.Row == row)!;
    }

    /// <summary>Torquil shoots as well. The text of what he does all around tells more than it then takes.</summary>
    [Theory, InlineData(3, true), InlineData(8, false)]
    public void AnAbilityThatDoesLessBesideAnEnemySaysSo(int enemyRow, bool isNear)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["crevaTorquil"], [(3, 2)], (3, enemyRow));
        var hero = view.GameViews.GetAllUnitViews().First(it => it.IsFriend);
        Tap(world, hero.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(hero.GetAbility(ActiveAbilityType.RurevaVoDazazer)!);
        Step(world, 10);
        // The bonus of 25 that is lost beside an enemy is filled into the translated text, and the
        // result is compared without regard to case.
        var words = $"{KalnLocalization.Translate("UI/BattleHUD_EnemyBeside")}".Replace("{[BONUS]}", "25");
        Assert.Equal(isNear, SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && string.Equals(it.Text, words, StringComparison.OrdinalIgnoreCase)));
    }

    /// <summary>
    /// The marksman aims during the enemies' turn, so the hint to run can only be read afterwards.
    /// It is then checked that the tiles further back promise less and less damage.
    /// </summary>
    [Fact]
    public void AHeroAtWhomAMarksmanAimsIsToldToRun()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = BeginAgainst("skorrNpcV3Marksman", world, ["sarmaAlmoric"], [(3, 0)], (3, 8));
        var hero = view.GameViews.GetAllUnitViews().First(it => it.IsFriend);
        view.Runner.Apply(new EndTurnMessage());
        // Fifteen seconds for the enemies' turn to be played and shown.
        Step(world, 450);
        Tap(world, hero.Tiles[0].Position);
        Assert.True(IsRead("UI/BattleHUD_AbilityHint_Run"));
        // The first number belongs to the tile on which he stands. The other two are filled in by
        // the loop, from the tiles one and two rows on.
        var shots = (int[])[FindShot(), 0, 0];
        for (var steps = 1; steps <= 2; steps++)
        {
            Tap(world, view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 3 } at && at.Row == steps).Position);
            shots[steps] = FindShot();
        }
        // Sorted from high to low and without repetitions, the list must be unchanged, so the
        // damage falls with each step. Of 40, 30, 30 only 40, 30 would be left, which is not the
        // same.
        Assert.Equal(shots.OrderDescending().Distinct(), shots);

        // Takes the last number before the word, so both "MARKSMAN: 20–30 DAMAGE" and "MARKSMAN:
        // 30 DAMAGE" give 30. Single also demands that exactly one visible label tells it.
        static int FindShot() => SceneObject.FindAll<TextLabel>().Where(it => it.ActiveAndEnabled).Select(it => System.Text.RegularExpressions.Regex.Match(it.Text, @"MARKSMAN: (?:\d+\D)?(\d+) DAMAGE"))
            .Where(it => it.Success).Select(it => int.Parse(it.Groups[1].Value)).Single();
    }

    /// <summary>
    /// The marksman has aimed at the hero, who then looks at a blow against him. Whether the shot
    /// is still mentioned depends on whether that blow would fell him.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverStrikesAMarksmanDownNeedNotFearHisShot(bool isFelled)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = BeginAgainst("skorrNpcV3Marksman", world, ["sarmaAlmoric"], [(3, 2)], (3, 5));
        var units = view.GameViews.GetAllUnitViews().ToList();
        view.Runner.Apply(new EndTurnMessage());
        Step(world, 450);
        var marksman = units.Find(it => !it.IsFriend)!;
        // His health is lowered in the state itself to what the blow can take. The test of the
        // other case leaves it as it was.
        if (isFelled) view.Runner.Match.GetState().Get(marksman.Id)!.GetComponent<HealthComponent>().RemainingValue = 65;
        Tap(world, units.Find(it => it.IsFriend)!.Tiles[0].Position);
        Tap(world, marksman.Tiles[0].Position);
        // A warning would be wrong beside a blow that kills the shooter, so the line must be
        // missing then and be there otherwise.
        Assert.Equal(!isFelled, SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && it.Text.Contains("MARKSMAN: ", StringComparison.Ordinal)));
    }

    /// <summary>In the enemies' next turn he only aims, and shoots a turn later. Whoever then chooses a tile reads what the shot will take of him there.</summary>
    [Fact]
    public void ATileTellsWhatAMarksmanWillDoAndWhen()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = BeginAgainst("skorrNpcV3Marksman", world, ["sarmaAlmoric"], [(3, 0)], (3, 8));
        var state = view.Runner.Match.GetState();
        var hero = view.GameViews.GetAllUnitViews().First(it => it.IsFriend);
        SceneObject.FindAll<Button>().Single(it => it.SceneObject.Name == "DangerZone" && it.ActiveAndEnabled).Clicked.Send();
        // What is read before he has aimed is an upper limit, put as something that may come
        // later.
        var later = Choose(2, @"may aim: up to (\d+) damage after your next turn");
        view.Runner.Apply(new EndTurnMessage());
        // Steps until the human player's second turn has begun, when the marksman has aimed and
        // not yet fired.
        Beside.Wait(() => view.Query.AmountOfTurnsStartedByCurrentPlayer == 2 && view.Query.GetCurrentPlayerEntityId() == view.Query.PlayerIdOfHumanOnThisDevice(), () => Step(world, 1));
        Step(world, 90);
        var now = Choose(2, @"can strike here\. Up to (\d+) damage to .* by .*Rifle");
        // The second number has to be lower than the first, which still had to allow for more.
        Assert.InRange(now, 1, later - 1);
        // Choose has already marked this tile, so another tap sends the hero there.
        Tap(world, At(2));
        var entity = state.Get(hero.Id)!;
        var before = entity.GetStat(StatType.Health, StatPart.Current);
        // The turn can have ended by itself after the move. Ending it again would then cut short
        // the turn of somebody else.
        if (state.GetCurrentPlayerEntityId() == entity.GetCurrentOwnerEntityId()) view.Runner.Apply(new EndTurnMessage());
        Beside.Wait(() => entity.GetStat(StatType.Health, StatPart.Current) < before, () => Step(world, 1));
        // What was really lost may not exceed the number that was read on the tile.
        Assert.InRange(before - entity.GetStat(StatType.Health, StatPart.Current), 1, now);

        Vector3 At(int row) => view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 3 } at && at.Row == row).Position;
        // Chooses the hero and then a tile, and takes the number out of the first visible text
        // that fits the pattern.
        int Choose(int row, string words)
        {
            Tap(world, hero.Tiles[0].Position);
            Tap(world, At(row));
            var told = SceneObject.FindAll<TextLabel>().Where(it => it.ActiveAndEnabled).Select(it => it.Text).ToList();
            var found = told.Select(it => System.Text.RegularExpressions.Regex.Match(it, words)).FirstOrDefault(it => it.Success);
            // On failure, all visible texts are listed, so that a changed wording can be told from
            // a missing one.
            Assert.True(found != null, string.Join(" | ", told));
            return int.Parse(found.Groups[1].Value);
        }
    }

    /// <summary>The marks are those of whoever is chosen, and so change with him: that is said, once for each.</summary>
    [Fact]
    public void AReachThatChangesWithTheChosenHeroSaysSo()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 4), (5, 0)], (3, 5));
        // The note is about these marks, so they have to be switched on before the hero is chosen.
        SceneObject.FindAll<Button>().Single(it => it.SceneObject.Name == "DangerZone" && it.ActiveAndEnabled).Clicked.Send();
        // The same hero is chosen twice. The note is expected the first time and must not come
        // again.
        foreach (var isNew in (bool[])[true, false])
        {
            Tap(world, view.GameViews.GetAllUnitViews().First(it => it.UnitId == "sarmaAlmoric").Tiles[0].Position);
            var notes = SceneObject.FindAll<TextLabel>().Where(it => it.ActiveAndEnabled && it.Text == "Orange now: where enemies can strike Almoric").ToList();
            Assert.Equal(isNew ? 1 : 0, notes.Count);
            // The label is emptied, because the same words could otherwise be found again in the
            // second round without having been said anew.
            foreach (var note in notes) note.Text = "";
            Devices.Simulate(Key.Escape, true);
            Devices.Simulate(Key.Escape, false);
            Step(world, 4);
            // Escape has to have let go of him, or the next tap would not be a new choice.
            Assert.Null(view.Query.SelectedUnit);
        }
    }

    /// <summary>
    /// The hero is asked whether to go one row ahead, onto a tile that burns or does not. The line
    /// about the fire and the hint that asks if the player is sure appear together or not at all.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void TheRequestToGoNamesTheFireThere(bool burns)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["sarmaAlmoric"], [(3, 1)], (3, 8));
        var tile = view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 3, Row: 2 });
        if (burns) view.Runner.Apply(new AddTileEffectMessage(tile.Id, EffectType.Fire, 4));
        Step(world, 60);
        Tap(world, view.GameViews.GetAllUnitViews().First(it => it.IsFriend).Tiles[0].Position);
        Tap(world, tile.Position);
        var told = SceneObject.FindAll<TextLabel>().FirstOrDefault(it => it.ActiveAndEnabled && it.Text.StartsWith("FIRE: -", StringComparison.Ordinal))?.Text;
        Assert.Equal((burns, burns), (told != null, IsRead("UI/BattleHUD_AbilityHint_Sure_Tile")));
        // Without fire there is no number to check, so the test ends here.
        if (told == null) return;

        // And what it will take of him.
        var hero = view.Runner.Match.GetState().GetPool(EntityPool.AliveUnits).First(it => it.GetUnitId().StartsWith("sarmaAlmoric", StringComparison.Ordinal));
        var before = hero.GetStat(StatType.Health, StatPart.Current);
        // The second tap confirms the step, fire or not.
        Tap(world, tile.Position);
        // Sets off the effects of the ground as at the start of a turn, without playing the
        // enemies' turn, so that no blow of theirs is mixed into the loss.
        view.Runner.OperationProcessor.EvaluateAbilities(EventTriggerType.TurnStart_EnvironmentEffects, new AbilityEntities(actor: view.Runner.Match.GetState().GetMatchEntity()));
        // The text has to name exactly what was lost and not a range.
        Assert.Equal($"FIRE: -{before - hero.GetStat(StatType.Health, StatPart.Current)} HEALTH EACH TURN", told);
    }

    /// <summary>Where the first battles show no abilities, nobody is left to guess why a single tap does nothing.</summary>
    [Theory, InlineData(5, "Again_Enemy"), InlineData(2, "Walk")]
    public void TheFirstBattlesTellOfTheSecondTap(int row, string hint)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["skorrNpc1TutWarrior"], [(3, 1)], (3, 5));
        // Tells the query that this is one of the first levels, where a battle set up by the test
        // would otherwise count as an ordinary one.
        view.Query.SetIsInCampaignIntroLevel(true);
        Tap(world, view.GameViews.GetAllUnitViews().First(it => it.IsFriend).Tiles[0].Position);
        // The hint must not be there when only the hero is chosen. It is the answer to the first
        // tap on an enemy in row 5 or on the free tile in row 2.
        Assert.False(IsRead("UI/BattleHUD_AbilityHint_" + hint));
        Tap(world, view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 3 } at && at.Row == row).Position);
        Assert.True(IsRead("UI/BattleHUD_AbilityHint_" + hint));
    }

    /// <summary>Whoever has to go nearer first, for a blow or for an ability, sees on whom the next tap confirms it, and keeps the choice when somebody is too far away.</summary>
    [Theory, InlineData(false, 5), InlineData(true, 3)]
    public void WhoeverGoesNearerFirstSeesOnWhomTheNextTapStrikes(bool withAbility, int enemyRow)
    {
        using var world = GameWorld.Open();
        // Two enemies side by side for the comparison, and a third in row 8 who is out of reach.
        // The list below relies on the views coming in the order in which they were placed.
        var view = Begin(world, ["sarmaEliminatorSgt"], [(3, 0)], (3, enemyRow), (4, enemyRow), (3, 8));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var hero = units.Find(it => it.IsFriend)!;
        Tap(world, hero.Tiles[0].Position);
        if (withAbility) SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(hero.GetAbility(ActiveAbilityType.FragBomb)!);
        var enemies = units.Where(it => !it.IsFriend).ToList();
        foreach (var enemy in enemies[..2])
        {
            // Each tap falls on another enemy than the marked one, so it moves the mark and
            // strikes nobody.
            Tap(world, enemy.Tiles[0].Position);
            // Beside the figure, which would cover it.
            var mark = Assert.Single(SceneObject.FindAll<ConfirmationCheckmarkView>()).ConfirmAttackCheckMark;
            // There has to be a single mark, and it must lie between 1 and 3 units from the
            // enemy's tile.
            Assert.InRange(Vector3.Distance(mark.Position, enemy.Tiles[0].Position), 1, 3);
        }
        Tap(world, enemies[2].Tiles[0].Position);
        // An enemy out of reach neither costs the hero his selection nor makes him strike.
        Assert.Equal(hero.Id, view.Query.SelectedUnit?.Id);
        Assert.False(view.Runner.Match.GetState().Get(hero.Id)!.DidAttack());
    }

    /// <summary>Free ground is no target of a bomb, so it stays a place to go to while nobody is near.</summary>
    [Theory, InlineData(3, "Enemy"), InlineData(8, "Move")]
    public void ABombIsForEnemiesInReach(int enemyRow, string hint)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["sarmaEliminatorSgt"], [(3, 0)], (3, enemyRow));
        var (hero, goal) = (view.GameViews.GetAllUnitViews().First(it => it.IsFriend), view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 3, Row: 2 }));
        // The hero is chosen first and then the bomb, as OnAbilityTapped stands for a tap on the
        // button of the hero who is chosen.
        Tap(world, hero.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(hero.GetAbility(ActiveAbilityType.FragBomb)!);
        Step(world, 4);
        Assert.True(IsRead("UI/BattleHUD_AbilityHint_" + hint));
        // Two taps on free ground. With an enemy in reach the bomb is looking for a target and the
        // hero stays; otherwise they choose and confirm the tile.
        for (var i = 0; i < 2; i++) Tap(world, goal.Position);
        Step(world, 90);
        // Whether he has gone depends on the enemy, but the bomb must be unspent in both cases.
        Assert.Equal((hint == "Move", true), (hero.Tiles[0] == goal, hero.GetAbility(ActiveAbilityType.FragBomb)!.CanStillBeUsed));
    }

    /// <summary>From one target to another and back: each tap shows what would happen there, and none of them strikes.</summary>
    [Fact]
    public void WhoeverComparesTargetsNearAndFarSpendsNothing()
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaVessant"], [(3, 1)], (4, 3), (2, 6));
        var units = view.GameViews.GetAllUnitViews().ToList();
        // Sorted by row, so index 0 is the enemy in row 3 and index 1 the one in row 6.
        var (hero, enemies) = (units.Find(it => it.IsFriend)!, units.Where(it => !it.IsFriend).OrderBy(it => it.Tiles[0].LogicalPosition.Row).ToList());
        Tap(world, hero.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(hero.GetAbility(ActiveAbilityType.HellfireShells)!);
        // The tile that is chosen before any target is. It serves to see whether a tap would make
        // the hero walk first.
        var (entity, home) = (view.Runner.Match.GetState().Get(hero.Id)!, view.Query.SelectedTile);
        foreach (var enemy in (int[])[1, 0, 1, 0])
        {
            Tap(world, enemies[enemy].Tiles[0].Position);
            // For the far enemy another tile has to be chosen, and for the near one the home tile
            // must come back, although the other had been chosen meanwhile.
            Assert.Equal(enemy == 1, view.Query.SelectedTile != home);
        }
        Assert.False(entity.DidAttack());
        // The loop ended on the near enemy, so this is the second tap on him in a row, and the
        // first that may strike.
        Tap(world, enemies[0].Tiles[0].Position);
        Assert.True(entity.DidAttack());
    }

    /// <summary>Both can be shot from where she stands, and one of them from the tile that she is told to go to first.</summary>
    [Fact]
    public void WhatAnAbilityIsSaidToDoFromAChosenTileCanBeDoneFromThere()
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaVessant"], [(3, 3)], (3, 5), (3, 0));
        var (units, state) = (view.GameViews.GetAllUnitViews().ToList(), view.Runner.Match.GetState());
        var (hero, enemies) = (units.Find(it => it.IsFriend)!, units.Where(it => !it.IsFriend).ToList());
        var (entity, ability) = (state.Get(hero.Id)!, hero.GetAbility(ActiveAbilityType.HellfireShells)!);
        Tap(world, hero.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(ability);
        Step(world, 10);
        // From where she stands both enemies can be hit, so both tell their damage before a tile
        // is chosen.
        Assert.All(enemies, it => Assert.True(it.IsShowingDamagePrediction));
        // The first tile she can reach from which exactly one of them can be struck, so that
        // choosing it must take one prediction away.
        var tile = view.Runner.BattleQuery.GetMovableTilesFor(entity, false, new()).First(it => enemies.Count(enemy => CanStrike(enemy, it)) == 1);
        Tap(world, view.GameViews.GetTileView(tile.Id)!.Position);
        Step(world, 10);
        var near = Assert.Single(enemies, it => it.IsShowingDamagePrediction);
        Assert.True(CanStrike(near, tile));
        // The first tap marks the enemy and the second strikes.
        for (var i = 0; i < 2; i++) Tap(world, near.Tiles[0].Position);
        // She must have gone to the chosen tile and struck from there, not from home or from some
        // better tile.
        Assert.Equal((tile, true), (entity.GetMainTile(state), entity.DidAttack()));

        // Asks the rules and not the view, so that what is shown is checked against something
        // independent.
        bool CanStrike(AUnitView enemy, IEntity from) => view.Query.CanAttack(entity, new(from), state.Get(enemy.Id)!, ability);
    }

    /// <summary>With a plain blow one tap strikes a near enemy only as long as nobody is marked. A tile that was chosen before serves again for whoever can be hit from there.</summary>
    [Theory, InlineData(false, 1, 0), InlineData(false, 1, 0, 2, 1), InlineData(true, 1, 0), InlineData(true, 1, 2, 0, 1)]
    public void WhoeverComparesBlowsStrikesOnlyWhomHeTapsTwice(bool isTileChosen, params int[] looks)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        // One on each side of the hero, and one further away.
        var view = Begin(world, ["sarmaAlmoric"], [(3, 2)], (3, 3), (3, 5), (3, 1));
        var (units, state) = (view.GameViews.GetAllUnitViews().ToList(), view.Runner.Match.GetState());
        var hero = units.Find(it => it.IsFriend)!;
        // Puts the enemies into a fixed order by their rows: 0 is in row 3 beside the hero, 1 in
        // row 5 further away, and 2 in row 1 on his other side. The numbers in the data refer to
        // these.
        var enemies = new[] { 3, 5, 1 }.Select(row => units.Find(it => !it.IsFriend && it.Tiles[0].LogicalPosition.Row == row)!).ToList();
        var entity = state.Get(hero.Id)!;
        var home = entity.GetMainTile(state)!;
        int Away(IEntity tile, int enemy) => view.Query.GetDistance(tile, state.Get(enemies[enemy].Id)!.GetMainTile(state)!);
        Tap(world, hero.Tiles[0].Position);
        var from = home;
        if (isTileChosen)
        {
            // A tile beside the first enemy and beside neither of the others. From there he can
            // strike that one, while the others need him elsewhere.
            from = view.Runner.BattleQuery.GetMovableTilesFor(entity, false, new()).First(it => it != home && Away(it, 0) == 1 && Away(it, 1) > 1 && Away(it, 2) > 1);
            Tap(world, view.GameViews.GetTileView(from.Id)!.Position);
        }
        // Records the messages and keeps them from taking effect, so each look meets the same
        // board.
        Untouched untouched = new();
        view.Runner.AddMessageBlocker(untouched);
        // Each row of data starts with the far enemy. Somebody is marked from then on, and the
        // near ones are not struck at the first tap any more.
        foreach (var look in looks)
        {
            Tap(world, enemies[look].Tiles[0].Position);
            Assert.Empty(untouched.Messages);
            // The mark lies on the enemy who was tapped last, and there is one only.
            Assert.InRange(Vector3.Distance(SceneObject.FindAll<ConfirmationCheckmarkView>().Single(it => it.ActiveAndEnabled).Transform.Position, enemies[look].Tiles[0].Position), 0, 1);
            // Three answers are possible. If no tile was chosen, or it serves for this enemy, a
            // second tap or another tile is offered; for the far one he is said to go elsewhere,
            // and for the one behind him to stay.
            Assert.True(IsRead("UI/BattleHUD_AbilityHint_" + (!isTileChosen || look == 0 ? "AgainOrTile" : look == 1 ? "GoesElsewhere" : "Stays")));
            // For the first enemy the chosen tile is kept or restored, for the third he strikes
            // from home. Without a chosen tile both are the same. The far enemy is left out, as
            // his tile is for the game to pick.
            if (look != 1) Assert.Same(look == 0 ? from : home, view.Query.SelectedTile);
        }
        var goal = view.Query.SelectedTile;
        Tap(world, enemies[looks[^1]].Tiles[0].Position);
        // One blow, aimed at the enemy of the last look, however many others were looked at
        // before.
        Assert.Equal(enemies[looks[^1]].Id, Assert.Single(untouched.Messages.OfType<ActiveAbilityMessage>()).TargetId);
        // A move is sent along only if the chosen tile is not the one on which he already stands.
        Assert.Equal(goal != home, untouched.Messages.OfType<MoveUnitMessage>().Any());
    }

    /// <summary>The enemy can only be struck from where the hero stands. Whoever sends him away first does not mean that, however often he taps out of habit.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverHasChosenATileStrikesFromNowhereElseUnasked(bool isPulled)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var battle = new ContentBattleSource(1).Create(3, ["sarmaAlmoric", "sarmaVessant"], ["skorrNpc1TutWarrior"], PlayerType.Human);
        // One step at most, so the hero cannot go round to another place from which to strike.
        foreach (var unit in battle.Units) unit.Movement = 1;
        // The friend takes the other place beside the enemy.
        Place(battle, [(0, 2), (1, 3)], [(0, 3)]);
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        Step(world, Start);
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (hero, enemy, state) = (units.Find(it => it.UnitId == "sarmaAlmoric")!, units.Find(it => !it.IsFriend)!, view.Runner.Match.GetState());
        var (entity, target) = (state.Get(hero.Id)!, state.Get(enemy.Id)!);
        var attack = entity.GetNormalAttackType();
        // A tile he can reach but not strike from. Choosing it is the mistake that the test makes
        // on purpose.
        var far = view.Runner.BattleQuery.GetMovableTilesFor(entity, false, new()).First(it => view.Query.GetInvalidTargetReason(entity, new(it), target, attack).IsInvalid());
        Untouched untouched = new();
        view.Runner.AddMessageBlocker(untouched);
        var home = hero.Tiles[0].Position;
        // Either the finger is drawn from him over that tile and on to the enemy, or the same is
        // done with taps.
        if (isPulled) Pull(world, home, view.GameViews.GetTileView(far.Id)!.Position, enemy.Tiles[0].Position);
        else
        {
            Tap(world, home);
            Tap(world, view.GameViews.GetTileView(far.Id)!.Position);
            Tap(world, enemy.Tiles[0].Position);
            // The first tap on the enemy only gives the reason. The chosen tile stays, and it
            // takes another tap until he is offered to strike from home.
            Assert.Same(far, view.Query.SelectedTile);
            Assert.True(IsRead("UI/BattleFlyout_CannotStrike_FarThere"));
            Tap(world, enemy.Tiles[0].Position);
        }
        Assert.Empty(untouched.Messages);
        // Both texts have to be there: why it cannot be done from the tile, and that he would stay
        // where he is.
        Assert.True(IsRead("UI/BattleHUD_AbilityHint_Stays") && IsRead("UI/BattleFlyout_CannotStrike_FarThere"));
        Tap(world, enemy.Tiles[0].Position);
        // One message and no move, so he strikes from home after having been asked.
        Assert.IsType<ActiveAbilityMessage>(Assert.Single(untouched.Messages));
    }

    /// <summary>The enemy is out of reach of the chosen tile, but not of another one. The player is asked whether his hero shall go there, and nothing contradicts his answer.</summary>
    [Fact]
    public void WhoeverHasChosenATileTooFarAwayIsAskedAboutANearerOne()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["sarmaAlmoric"], [(3, 1)], (3, 5));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (hero, enemy, state) = (units.Find(it => it.IsFriend)!, units.Find(it => !it.IsFriend)!, view.Runner.Match.GetState());
        var (entity, target) = (state.Get(hero.Id)!, state.Get(enemy.Id)!);
        // A tile he can reach but from which the enemy cannot be struck, while another tile would
        // do.
        var far = view.Runner.BattleQuery.GetMovableTilesFor(entity, false, new()).First(it => view.Query.GetInvalidTargetReason(entity, new(it), target, entity.GetNormalAttackType()).IsInvalid());
        Untouched untouched = new();
        view.Runner.AddMessageBlocker(untouched);
        // The question contains the reason, so it is put together here from the two translations.
        var question = KalnLocalization.Translate("UI/BattleFlyout_CannotStrike_UseMarked")!.Replace("{[WHY]}", KalnLocalization.Translate("UI/BattleFlyout_CannotStrike_FarThere"), StringComparison.Ordinal);
        Tap(world, hero.Tiles[0].Position);
        Tap(world, view.GameViews.GetTileView(far.Id)!.Position);
        Tap(world, enemy.Tiles[0].Position);
        Assert.True(IsAsked());
        var marked = view.Query.SelectedTile!;
        // The game has marked another tile of its own accord and sent nothing yet.
        Assert.NotSame(far, marked);
        Assert.Empty(untouched.Messages);
        Tap(world, enemy.Tiles[0].Position);
        Step(world, 5);
        // The first message has to be the move, and its goal the tile that was marked when the
        // question was asked.
        var (at, to) = (view.GameViews.GetTileView(marked.Id)!.LogicalPosition, Assert.IsType<MoveUnitMessage>(untouched.Messages[0]).UnitFeetPositions![0]);
        Assert.Equal((at.Column, at.Row), (to.Column, to.Row));
        // After the answer the question must be gone, as it would otherwise speak against what was
        // just agreed to.
        Assert.False(IsAsked());

        // Compared without regard to case and with the whole text, reason included.
        bool IsAsked() => SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && string.Equals(it.Text, question, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>Yorrick's spikes can be put onto a friend's tile, too: a tap there aims, but a pull leads the friend.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverPullsAnotherHeroLeadsHimWhateverIsChosen(bool isTileMarked)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["vuoYorrick", "sarmaAlmoric"], [(3, 2), (4, 2)], (3, 8));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (caster, friend) = (units.Find(it => it.UnitId == "vuoYorrick")!, units.Find(it => it.UnitId == "sarmaAlmoric")!);
        Vector3 At(int column, int row) => view.GameViews.GetAllTiles().First(it => it.LogicalPosition is var at && (at.Column, at.Row) == (column, row)).Position;
        Tap(world, caster.Tiles[0].Position);
        // In one case the caster has a tile chosen already. Neither this nor his chosen ability
        // may get in the way of the pull.
        if (isTileMarked) Tap(world, At(2, 3));
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(caster.GetAbility(ActiveAbilityType.FrostSpikes)!);
        Step(world, 4);
        // The finger starts on the friend, whose tile the chosen ability could also aim at. Being
        // drawn on to another tile is what makes it a move.
        Pull(world, friend.Tiles[0].Position, At(4, 3));
        Step(world, 60);
        Assert.Equal((4, 3), (friend.Tiles[0].LogicalPosition.Column, friend.Tiles[0].LogicalPosition.Row));
    }

    /// <summary>Almoric can strike himself or let a friend do it. Whoever has looked at what a friend would do may still mean him.</summary>
    [Theory, InlineData(5), InlineData(2)]
    public void WhatIsAimedAtAFriendCanStillBeMeantForItsOwner(int friendRow)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 1), (3, friendRow)], (4, 1), (3, 7), (3, 4));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (caster, friend) = (units.Find(it => it.UnitId == "sarmaAlmoric")!, units.Find(it => it.UnitId == "sarmaVessant")!);
        var (actions, might) = ((StateMachineActions)SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!, caster.GetAbility(ActiveAbilityType.MightOfHeroes)!);
        Tap(world, caster.Tiles[0].Position);
        // The friend, then the caster himself. The ability must turn to its owner with the second
        // of these taps and must not be given up or spent by it.
        actions!.OnAbilityTapped(might);
        Tap(world, friend.Tiles[0].Position);
        Tap(world, caster.Tiles[0].Position);
        Assert.Equal((caster.Id, might.Id, true), (actions.BoardSelection.SelectedUnit?.Id, actions.BoardSelection.SelectedAbility?.Id, might.CanStillBeUsed));
        // Another tap on the caster confirms that he strikes himself, and only this one spends the
        // ability.
        Tap(world, caster.Tiles[0].Position);
        Step(world, 60);
        Assert.False(might.CanStillBeUsed);
    }

    /// <summary>"Out of reach" would be no reason where a blue tile is near enough.</summary>
    [Fact]
    public void AnEnemyWhoIsOnlyNearWhereNobodyCanShootSaysSo()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        // The enemy in row 4 stands in the way: the tiles from which the one in row 6 is near
        // enough lie beside him, and nobody shoots there.
        var view = Begin(world, ["sarmaVessant"], [(3, 0)], (3, 4), (3, 6));
        var units = view.GameViews.GetAllUnitViews().ToList();
        Tap(world, units.Find(it => it.IsFriend)!.Tiles[0].Position);
        // Picked by his row, since both enemies are of the same kind.
        Tap(world, units.Find(it => it.Tiles[0].LogicalPosition.Row == 6)!.Tiles[0].Position);
        Assert.True(IsRead("UI/BattleFlyout_CannotStrike_CrowdedThere"));
    }

    /// <summary>Vessant's shots hit everybody around the target. A mine has no health, and is gone all the same.</summary>
    [Fact]
    public void WhoeverWouldShootHisOwnMineIsAskedFirst()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var battle = new ContentBattleSource(1).Create(3, ["sarmaVessant", "azvarGarrowen"], ["skorrNpc1TutWarrior"], PlayerType.Human);
        // Much health for those who have any, so that the enemy survives the dive and can be shot
        // at afterwards. A mine has none and is not touched.
        foreach (var unit in battle.Units.Where(it => it.Health > 0)) unit.Health = 5000;
        Place(battle, [(3, 2), (4, 2)], [(3, 4)]);
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        Step(world, Start);
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (diver, shooter, enemy) = (units.Find(it => it.UnitId == "azvarGarrowen")!, units.Find(it => it.UnitId == "sarmaVessant")!, units.Find(it => !it.IsFriend)!);
        // The mine is laid in play: the hero moves beside the enemy and uses his dive on him, both
        // by messages. Five seconds later the scene has to show it.
        view.Runner.Apply(new MoveUnitMessage(diver.Id, [new(4, 3)], skipFlags: false));
        view.Runner.Apply(new ActiveAbilityMessage(diver.Id, enemy.Id, ActiveAbilityType.DiveBombing, skipFlags: false));
        Step(world, 150);
        // Exactly one mine must have been left behind, or the test would not know which one to
        // watch.
        var mine = view.GameViews.GetAllUnitViews().Single(it => it.UnitId == "umbraSmnLandmine");
        var state = view.Runner.Match.GetState();
        Tap(world, shooter.Tiles[0].Position);
        Tap(world, enemy.Tiles[0].Position);
        Step(world, 10);
        // The enemy alone would have been shot at once. It is the mine beside him that makes the
        // game ask.
        Assert.False(state.Get(shooter.Id)!.DidAttack());
        Assert.True(mine.IsShowingDamagePrediction);
        Tap(world, enemy.Tiles[0].Position);
        Assert.True(state.Get(shooter.Id)!.DidAttack());
        // The mine is gone either because the state has no such entity any more or because it
        // counts as dead.
        Assert.False(state.Get(mine.Id) is { } left && left.IsAlive(state));
    }

    /// <summary>Selith fights by hand and shoots, and strikes once more after each attack. Whoever looks at one enemy after the other reads only at the chosen one what the next tap brings.</summary>
    [Theory, InlineData(1, 0, false), InlineData(1, 2, false), InlineData(1, 0, true), InlineData(2, 1, true)]
    public void OnlyTheChosenEnemyTellsWhatATapOnHimBrings(int marked, int struck, bool isTileChosen)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        (int, int)[] places = [(3, 3), (2, 6), (4, 6)];
        var battle = new ContentBattleSource(1).Create(3, ["crevaSelith"], [.. places.Select(_ => "skorrNpc1TutWarrior")], PlayerType.Human);
        // High health, so nobody dies of the blows and the loss is not cut short at zero, and no
        // critical hits, which could fall outside the range that is read.
        foreach (var unit in battle.Units) (unit.Health, unit.CritChance) = (5000, 0);
        Place(battle, [(3, 2)], places);
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        Step(world, Start);
        var (units, state) = (view.GameViews.GetAllUnitViews().ToList(), view.Runner.Match.GetState());
        var hero = units.Find(it => it.IsFriend)!;
        // In the order of the places, so that the numbers in the data mean the same enemy whatever
        // order the views come in.
        var enemies = places.Select(place => units.Find(it => !it.IsFriend && (it.Tiles[0].LogicalPosition.Column, it.Tiles[0].LogicalPosition.Row) == place)!).ToList();
        Tap(world, hero.Tiles[0].Position);
        // In two of the cases the hero is to act from this tile, and the damage has to be told for
        // there.
        if (isTileChosen) Tap(world, view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 4, Row: 3 }).Position);
        Tap(world, enemies[marked].Tiles[0].Position);
        Step(world, 5);
        // Only the marked enemy may show a prediction, though others could be struck as well.
        Assert.Equal([enemies[marked]], enemies.Where(it => it.IsShowingDamagePrediction));
        Tap(world, enemies[struck].Tiles[0].Position);
        // Read after the second enemy has been tapped and before the blow. The tap that follows
        // has to keep within this range.
        var told = Told();
        var target = state.Get(enemies[struck].Id)!;
        var before = target.GetStat(StatType.Health, StatPart.Current);
        Tap(world, enemies[struck].Tiles[0].Position);
        Assert.InRange(before - target.GetStat(StatType.Health, StatPart.Current), told[0], told[^1]);

        // Reads a label such as "12–18" as [12, 18] and a single number as an array of one.
        int[] Told() => [.. enemies[struck].Hud.Value!.GetInChildren<TextLabel>().Select(it => it.Text.Split('–')).First(it => it.All(part => int.TryParse(part, out _))).Select(int.Parse)];
    }

    /// <summary>The question may also come from a shot that would hit a friend, whether the enemy was tapped or the finger was drawn onto him.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverIsWarnedOfAShotAndTapsAnotherEnemyDoesNotShootYet(bool isDrawn)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaVessant", "sarmaAlmoric"], [(3, 3), (3, 4)], (3, 5), (3, 1));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var shooter = units.Find(it => it.UnitId == "sarmaVessant")!;
        // The enemy in row 5 stands beside the friend in row 4, so a shot at him is questioned.
        // The one in row 1 can be shot without harm.
        var (risky, safe) = (units.Find(it => !it.IsFriend && it.Tiles[0].LogicalPosition.Row == 5)!, units.Find(it => !it.IsFriend && it.Tiles[0].LogicalPosition.Row == 1)!);
        Untouched untouched = new();
        view.Runner.AddMessageBlocker(untouched);
        Tap(world, shooter.Tiles[0].Position);
        // Each phase of the finger gets two frames. The question then comes from letting go over
        // the enemy and not from a tap.
        if (isDrawn)
        {
            Devices.Simulate(new Finger(0, Screen(shooter), TouchPhase.Began));
            Step(world, 2);
            Devices.Simulate(new Finger(0, Screen(risky), TouchPhase.Moved));
            Step(world, 2);
            Devices.Simulate(new Finger(0, Screen(risky), TouchPhase.Ended));
            Step(world, 2);
        }
        else Tap(world, risky.Tiles[0].Position);
        // An open question about one enemy must not be taken as answered by a tap on another. That
        // tap only marks him.
        Tap(world, safe.Tiles[0].Position);
        Assert.Empty(untouched.Messages);
        Tap(world, safe.Tiles[0].Position);
        // The second tap on the harmless one shoots, and at him, not at the one who was asked
        // about.
        Assert.Equal(safe.Id, Assert.IsType<ActiveAbilityMessage>(Assert.Single(untouched.Messages)).TargetId);

        static Vector2 Screen(AUnitView unit) => SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen(unit.Tiles[0].Position) is var at ? new(at.X, at.Y) : default;
    }

    /// <summary>Almoric's ability lets a friend strike. The battle allows it anywhere, but nobody is led to waste it.</summary>
    [Theory, InlineData(4, true), InlineData(8, false)]
    public void OnlyWhoHasSomebodyToStrikeIsOfferedABlow(int enemyRow, bool isNear)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 1), (3, 3)], (3, enemyRow));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (state, hud) = (view.Runner.Match.GetState(), SceneObject.FindAll<KalnGameHud>().First());
        var (caster, friend) = (units.Find(it => it.UnitId == "sarmaAlmoric")!, units.Find(it => it.UnitId == "sarmaVessant")!);
        var entity = state.Get(caster.Id)!;
        Tap(world, caster.Tiles[0].Position);
        hud.StateMachineActions!.OnAbilityTapped(caster.GetAbility(ActiveAbilityType.MightOfHeroes)!);
        Step(world, 4);
        // With an enemy in row 4 the friend in row 3 has somebody to strike, and his plate shows
        // it. In row 8 there is nobody, and the hint says so.
        Assert.Equal(isNear, friend.IsShowingDamagePrediction);
        Assert.False(caster.IsShowingDamagePrediction);
        Assert.Equal(!isNear, SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && it.Text == KalnLocalization.Translate("UI/BattleHUD_AbilityHint_NoStrike")));

        // A tap on a friend who would strike nobody chooses that friend, and spends nothing.
        if (!isNear)
        {
            // The ability is still chosen here. Since it would be wasted on him, the tap counts as
            // the choice of another hero.
            Tap(world, friend.Tiles[0].Position);
            Assert.Equal(friend.Id, view.Query.SelectedUnit?.Id);
        }

        // Having gone one step, he is done unless somebody can strike for him, although the battle still lets him act.
        var goal = view.Runner.BattleQuery.GetMovableTilesFor(entity, false, new()).First(it => it != entity.GetMainTile(state) && view.Query.GetDistance(it, state.Get(friend.Id)!.GetMainTile(state)) <= 2);
        // Moved by a message to a tile at most two away from the friend, so distance is not what
        // keeps the ability from him.
        view.Runner.Apply(new MoveUnitMessage(entity.Id, [new(goal.GetPosition(state).Column, goal.GetPosition(state).Row)], skipFlags: false));
        Assert.True(entity.HasActionLeft());
        // The rules leave him an action in both cases. The query for usable units judges further,
        // and drops him if nobody could strike for him.
        Assert.Equal(isNear, view.Query.GetUsableUnitsFor(view.Query.GetCurrentPlayerEntityId()).Contains(entity));
    }

    /// <summary>Vessant's shots hit everybody around their target. He does not shoot into his own side unasked, and the player reads it before the ability is spent.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverWouldHoldBackFromStrikingIsSeenToDoSo(bool areFriendsBeside)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        // The other two heroes stand either on both sides of the enemy, where the shots would hit
        // them, or far off near the edges.
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant", "skorrWarden", "belvoraPellion"], [(3, 2), (3, 3), areFriendsBeside ? (2, 5) : (0, 1), areFriendsBeside ? (4, 5) : (6, 1)], (3, 5));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (caster, friend, enemy) = (units.Find(it => it.UnitId == "sarmaAlmoric")!, units.Find(it => it.UnitId == "sarmaVessant")!, view.Runner.Match.GetState().Get(units.Find(it => !it.IsFriend)!.Id)!);
        Tap(world, caster.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(caster.GetAbility(ActiveAbilityType.MightOfHeroes)!);
        Tap(world, friend.Tiles[0].Position);
        Assert.Equal(areFriendsBeside, IsRead("UI/BattleHUD_SparesFriends") && IsRead("UI/BattleHUD_AbilityHint_Sure_Friend"));
        // The promise that he strikes and the notice that he spares his friends must not be given
        // at the same time.
        Assert.Equal(!areFriendsBeside, SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && it.Text.StartsWith("VESSANT STRIKES ", StringComparison.Ordinal)));
        Tap(world, friend.Tiles[0].Position);
        // After the second tap the enemy still has his full health exactly if friends stood beside
        // him, so the notice has told the truth.
        Assert.Equal(areFriendsBeside, enemy.GetStat(StatType.Health, StatPart.Current) == enemy.GetStat(StatType.Health, StatPart.Maximum));
    }

    /// <summary>Mines come to whoever is near, and those beside each other burst together.</summary>
    [Fact]
    public void WhoeverGoesBesideMinesReadsWhatTheyWillTake()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = BeginAgainst("vharrNpc3SporeMine:9", world, ["sarmaAlmoric"], [(3, 1)], (3, 5), (4, 5));
        var state = view.Runner.Match.GetState();
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (hero, mine) = (state.Get(units.Find(it => it.IsFriend)!.Id)!, state.Get(units.Find(it => !it.IsFriend)!.Id)!);
        Tap(world, units.Find(it => it.IsFriend)!.Tiles[0].Position);
        // Two rows from his own the mines do not reach him, so no damage is told for this tile.
        Assert.Null(Read(2));
        // The lowest and the highest damage of a single mine, as they are read on the tile in row
        // 4.
        var told = Read(4)!;
        // Only one is beside that tile now, and both will come.
        Assert.Equal(told[1] * 2, view.Runner.EnemyReach.FindLoss(hero, Tile(4), view.Query.GetCurrentPlayerEntityId()).Most);
        // Read has already chosen this tile, so one more tap sends him there.
        Tap(world, At(4));
        Step(world, 60);
        var before = hero.GetStat(StatType.Health, StatPart.Current);
        // Lets one mine burst at him directly, so that only its damage is measured and not that of
        // both.
        view.Runner.OperationProcessor.ActiveAbility(mine, hero, mine.GetNormalAttackType(), new());
        Assert.InRange(before - hero.GetStat(StatType.Health, StatPart.Current), told[0], told[1]);

        IEntity Tile(int row) => state.GetAllTiles().First(it => it.GetPosition(state) is { Column: 3 } at && at.Row == row);
        Vector3 At(int row) => view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 3 } at && at.Row == row).Position;

        // Taps the tile and looks for a visible line that ends in "DAMAGE". Its part with a dash,
        // such as "12–18", becomes [12, 18]; null means that there is no such line.
        int[]? Read(int row)
        {
            Tap(world, At(row));
            var line = SceneObject.FindAll<TextLabel>().FirstOrDefault(it => it.ActiveAndEnabled && it.Text?.EndsWith("DAMAGE", StringComparison.Ordinal) == true)?.Text;
            return line?.Split(' ').First(it => it.Contains('–')).Split('–').Select(int.Parse).ToArray();
        }
    }

    /// <summary>The sign may be tapped again by mistake, or to cancel: it only asks, and takes the question back. Whoever would get the ability answers.</summary>
    [Theory, InlineData(3), InlineData(2)]
    public void TheSignOfAnAbilityForFriendsNeverSpendsIt(int signs)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 3), (2, 3)], (3, 4));
        var (caster, actions) = (view.GameViews.GetAllUnitViews().First(it => it.UnitId == "sarmaAlmoric"), (StateMachineActions)SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!);
        var might = caster.GetAbility(ActiveAbilityType.MightOfHeroes)!;
        Tap(world, caster.Tiles[0].Position);
        actions!.OnAbilityTapped(might);
        // The sign asks at the first, third and any odd tap and takes the question back at the
        // even ones. After 3 signs the question is open and one tap on the hero answers it; after
        // 2 he has to be tapped twice.
        for (var i = 0; i < signs; i++)
        {
            actions.OnAbilitySelfCasted(might);
            Step(world, 60);
            // The ability must be unspent after each tap on the sign, whether it has just asked or
            // taken back.
            Assert.Equal((i % 2 == 0, true), (actions.BoardSelection.AskedTarget != null, might.CanStillBeUsed));
        }
        // The first tap asks where the sign has not.
        for (var i = signs % 2; i < 2; i++) Tap(world, caster.Tiles[0].Position);
        Step(world, 60);
        Assert.False(might.CanStillBeUsed);
    }

    /// <summary>For a friend further away the hero would have to go there, which makes the sign no better.</summary>
    [Fact]
    public void TheSignTakesBackWhatIsMeantForAFriendFurtherAway()
    {
        using var world = GameWorld.Open();
        var view = Begin(world, ["sarmaAlmoric", "sarmaVessant"], [(3, 1), (3, 5)], (3, 8));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (caster, friend) = (units.Find(it => it.UnitId == "sarmaAlmoric")!, units.Find(it => it.UnitId == "sarmaVessant")!);
        var (actions, might) = ((StateMachineActions)SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!, caster.GetAbility(ActiveAbilityType.MightOfHeroes)!);
        var place = caster.Tiles[0];
        Tap(world, caster.Tiles[0].Position);
        actions!.OnAbilityTapped(might);
        Tap(world, friend.Tiles[0].Position);
        // A tap on the distant friend chooses another tile for the caster, as he has to come
        // nearer first. This proves that there is something to take back.
        Assert.NotEqual(place.Id, actions.BoardSelection.SelectedTile!.Id);
        actions.OnAbilityTapped(might);
        Step(world, 60);
        // The sign undoes the way and the target, but the ability stays chosen, the hero stays
        // where he was, and nothing has been spent.
        Assert.Equal((place, true, might.Id), (caster.Tiles[0], might.CanStillBeUsed, actions.BoardSelection.SelectedAbility?.Id));
    }

    /// <summary>Its owner has to stand beside them, but need not be sent there first.</summary>
    /// <summary>A tick would promise that another tap goes there.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void AHeroPulledToATileWithAnAbilityChosenWaitsForItsTarget(bool withAbility)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["sarmaVessant"], [(3, 2)], (3, 5));
        var hero = view.GameViews.GetAllUnitViews().First(it => it.IsFriend);
        var (from, goal) = (hero.Tiles[0], view.GameViews.GetAllTiles().First(it => it.LogicalPosition is { Column: 3, Row: 3 }));
        Tap(world, from.Position);
        if (withAbility) SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(hero.GetAbility(ActiveAbilityType.HellfireShells)!);
        // Draws the hero one row ahead. Without an ability that is an order to go there; with one,
        // the tile is only where he would use it from.
        Pull(world, from.Position, goal.Position);
        // The hint for an enemy from there and the request to select one are both needed, and
        // neither may appear together with the other in a plain pull.
        Assert.Equal(withAbility, IsRead("UI/BattleHUD_AbilityHint_Enemy_There") && IsRead("UI/BattleFlyout_AbilityError_SelectEnemy"));
        Assert.False(goal.ShowsConfirm);
        Step(world, 90);
        // After three seconds he has gone only if no ability was chosen.
        Assert.Same(withAbility ? from : goal, hero.Tiles[0]);
    }

    /// <summary>
    /// The enemy stands three rows away, so the hero has to go to him first, although the ability
    /// itself has no single target. The damage must be shown on a plate before anything is tapped.
    /// </summary>
    [Fact]
    public void WhatStrikesAllAroundIsAimedAtAnEnemyFurtherAway()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["skorrWarden"], [(3, 2)], (3, 5));
        var units = view.GameViews.GetAllUnitViews().ToList();
        var (hero, enemy) = (units.Find(it => it.IsFriend)!, units.Find(it => !it.IsFriend)!);
        Tap(world, hero.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(hero.GetAbility(ActiveAbilityType.ScytheOfDust)!);
        Step(world, 10);
        Assert.Contains(SceneObject.FindAll<KalnUnitHud>(), hud => hud.IsShowingDamagePrediction);
        // Each round checks the hint and then taps the enemy. The first tap answers the request
        // for an enemy, the second the request to tap again, and after that he must have struck.
        foreach (var hint in (string[])["Enemy", "AgainOrTile"])
        {
            Assert.Contains(SceneObject.FindAll<TextLabel>(), label => label.ActiveAndEnabled && label.Text == KalnLocalization.Translate("UI/BattleHUD_AbilityHint_" + hint));
            Tap(world, enemy.Tiles[0].Position);
        }
        Assert.True(view.Runner.Match.GetState().Get(hero.Id)!.DidAttack());
    }

    /// <summary>The tick lies there, and so does the next tap.</summary>
    [Fact]
    public void WhatStrikesAllAroundIsUsedFromTheTappedTile()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var view = Begin(world, ["skorrWarden"], [(3, 2)], (3, 5));
        var hero = view.GameViews.GetAllUnitViews().First(it => it.IsFriend);
        Tap(world, hero.Tiles[0].Position);
        SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.OnAbilityTapped(hero.GetAbility(ActiveAbilityType.ScytheOfDust)!);
        Step(world, 10);
        var state = view.Runner.Match.GetState();
        // The tile is right before the enemy in row 5, so the blow all around would hit him from
        // there.
        var tile = view.GameViews.GetTileView(state.GetTileAt(3, 4)!.Id)!.Position;
        // The first tap chooses the tile and asks for another one. The second both goes there and
        // uses the ability, without a tap on the enemy.
        Tap(world, tile);
        Assert.True(IsRead("UI/BattleHUD_AbilityHint_Again_Tile"));
        Tap(world, tile);
        Assert.True(state.Get(hero.Id)!.DidAttack());
    }

    /// <summary>Somebody too far away, for an ability that is aimed at others, at tiles, or strikes all around.</summary>
    [Theory, InlineData("skorrFulgurax", ActiveAbilityType.Stormcaller), InlineData("sylvaBrannoch", ActiveAbilityType.TreeAncient), InlineData("skorrWarden", ActiveAbilityType.ScytheOfDust)]
    public void AChosenAbilityOutlivesATapAtWhatItCannotReach(string name, ActiveAbilityType type)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, [name], [(3, 0)], (3, 8));
        var (units, actions) = (view.GameViews.GetAllUnitViews().ToList(), SceneObject.FindAll<KalnGameHud>().First().StateMachineActions);
        var hero = units.Find(it => it.IsFriend)!;
        Tap(world, hero.Tiles[0].Position);
        actions!.OnAbilityTapped(hero.GetAbility(type)!);
        Tap(world, units.Find(it => !it.IsFriend)!.Tiles[0].Position);
        // The hero and his ability have to be chosen still, so that the player can go on to
        // another target.
        Assert.Equal((hero.Id, $"{type}"), (actions.BoardSelection.SelectedUnit?.Id, actions.BoardSelection.SelectedAbility?.Id));
        // Some flyout must be visible, so the tap is answered and not silently ignored. Its words
        // are not checked.
        Assert.Contains(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled);
    }

    /// <summary>All rows of three taps after the hero is chosen. What is once a battle goes only where the last tap but one has shown what it would do.</summary>
    [Theory, InlineData("sarmaVessant", ActiveAbilityType.HellfireShells), InlineData("sarmaAlmoric", ActiveAbilityType.MightOfHeroes), InlineData("skorrWarden", ActiveAbilityType.ScytheOfDust)]
    public void NoRowOfTapsSpendsAnAbilityUnseen(string name, ActiveAbilityType type)
    {
        using var world = GameWorld.Open();
        var view = Begin(world, [name, "sarmaVessant"], [(3, 2), (2, 2)], (3, 3), (4, 5));
        var (units, state, selection) = (view.GameViews.GetAllUnitViews().ToList(), view.Runner.Match.GetState(), SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!.BoardSelection);
        var hero = units.Find(it => it.IsFriend)!;
        var (entity, ability) = (state.Get(hero.Id)!, hero.GetAbility(type)!);
        var free = view.Runner.BattleQuery.GetMovableTilesFor(entity, false, new()).First(it => it != entity.GetMainTile(state));
        // The tiles of the four units and one free tile, which make the numbers 0 to 4 of a row of
        // taps. Numbers 5 and 6 stand for the signs of the regular attack and of the ability.
        Vector3[] places = [.. units.Select(it => it.Tiles[0].Position), view.GameViews.GetTileView(free.Id)!.Position];
        // Nothing is carried out, so each of the rows starts on the same board and the battle
        // cannot end on the way.
        Untouched untouched = new();
        view.Runner.AddMessageBlocker(untouched);
        List<string> unseen = [];
        var (attack, sign, uses) = (places.Length, places.Length + 1, 0);
        // Counts through 7 * 7 * 7 = 343 rows, whose taps are the digits of the number in base 7.
        // Row 100 gives 2, 0, 2, because 2 * 49 + 0 * 7 + 2 = 100.
        for (var row = 0; row < (sign + 1) * (sign + 1) * (sign + 1); row++)
        {
            if (selection.SelectedUnit != null)
            {
                // Lets go of whoever is still chosen from the row before. Otherwise the tap on the
                // hero would not be the same first step in each row.
                Devices.Simulate(Key.Escape, true);
                Devices.Simulate(Key.Escape, false);
                Step(world, 1);
            }
            Tap(world, hero.Tiles[0].Position);
            untouched.Messages.Clear();
            var (shown, taps) = ("", new[] { row / (sign + 1) / (sign + 1), row / (sign + 1) % (sign + 1), row % (sign + 1) });
            // A row ends with the first message, since the tap behind it has acted and what
            // follows would belong to another situation.
            for (var i = 0; i < taps.Length && untouched.Messages.Count == 0; i++)
            {
                // Taken before the tap, because what counts is what the player could see when
                // deciding on it.
                var (mark, selected) = (FindMark(), selection.SelectedAbility?.Id ?? "");
                if (taps[i] < attack) Tap(world, places[taps[i]]);
                else TapSign(taps[i] == sign ? ability.Id : hero.Abilities.Find(it => it.IsRegularAttack)!.Id);
                if (untouched.Messages.OfType<ActiveAbilityMessage>().FirstOrDefault(it => it.ActiveAbilityType == type) is { } use)
                {
                    // Used by a tap on the board, the ability needs a mark, and the last thing
                    // shown must have been this ability. Used by its sign, it must have been
                    // chosen and either be one for oneself or have its mark within one unit of the
                    // target.
                    uses++;
                    var isSeen = taps[i] != sign ? mark != null && shown == ability.Id
                        : selected == ability.Id && (ability.ActiveAbility!.IsSelfCasting || mark is { } at && Vector3.Distance(at, units.Find(it => it.Id == use.TargetId)!.Tiles[0].Position) < 1);
                    // The taps up to this one are noted, so that a failure lists the rows that
                    // lead to it.
                    if (!isSeen) unseen.Add(string.Join(" ", taps[..(i + 1)]));
                }
                // Only a tap that aims, or moves the mark, shows what the ability would do there.
                else if (taps[i] < attack || FindMark() != mark) shown = selected;
                // Whoever acts from where he stands is shown no way.
                var isOnTheWay = selection is { SelectedUnit: not null, SelectedTile: { } goal } && goal != entity.GetMainTile(state);
                // The overlay at the end of a way may be shown only while a hero is chosen
                // together with a tile other than his own.
                Assert.True(isOnTheWay || !SceneObject.FindAll<TileSelectionVisualization>().Any(it => it.MovementFinalTileOverlay is { ActiveSelf: true }));
            }
        }
        // Without a single use the empty list below would prove nothing.
        Assert.NotEqual(0, uses);
        Assert.Empty(unseen.Distinct());

        static Vector3? FindMark() => SceneObject.FindAll<ConfirmationCheckmarkView>().FirstOrDefault(it => it.ActiveAndEnabled)?.Transform.Position;
        void TapSign(string id)
        {
            // A sign that is not on the screen cannot be tapped. Such a tap is skipped, and the
            // row goes on with the next.
            if (SceneObject.FindAll<AbilitySelectionHudImage>().FirstOrDefault(it => it.ActiveAndEnabled && it.Ability!.Id == id) is not { } image) return;
            EventRouter.TapAt(image.Get<RectTransform>()!.OnScreen().Center);
            Step(world, 2);
        }
    }

    /// <summary>The battle stays as it is, whatever the player does.</summary>
    private sealed class Untouched : IMessageInputBlocker
    {
        /// <summary>
        /// In the order in which they came. A move that precedes a blow can therefore be found at
        /// index 0.
        /// </summary>
        public List<IInputMessage> Messages { get; } = [];

        public bool Block(IInputMessage message, IMatchState state, PlayerId? currentPlayerId)
        {
            Messages.Add(message);
            // True withholds the message, whatever it is, so the state stays as it was while the
            // list tells what the input would have done.
            return true;
        }
    }

    /// <summary>The player's first turn against warriors.</summary>
    private static KalnMainView Begin(World world, string[] heroes, (int, int)[] places, params (int, int)[] enemies) => BeginAgainst("skorrNpc1TutWarrior", world, heroes, places, enemies);

    /// <summary>
    /// Each place in the last parameter gets one enemy of the given kind, while the heroes take
    /// their places in the order of their names. The world has to be open already, as the scene is
    /// built in it.
    /// </summary>
    private static KalnMainView BeginAgainst(string enemy, World world, string[] heroes, (int, int)[] places, params (int, int)[] enemies)
    {
        var battle = new ContentBattleSource(1).Create(3, heroes, [.. enemies.Select(_ => enemy)], PlayerType.Human);
        // Comes before the scene is opened, because the units are set up from these spawn points.
        Place(battle, places, enemies);
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        Step(world, Start);
        return view;
    }

    /// <summary>
    /// Compares the whole text of visible labels with the translation, regardless of case, since
    /// labels may show it in capitals. A text with numbers or names filled in is not found this
    /// way.
    /// </summary>
    private static bool IsRead(string term) =>
        SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && string.Equals(it.Text, KalnLocalization.Translate(term), StringComparison.OrdinalIgnoreCase));

    internal static void Place(BattleConfiguration battle, params (int, int)[][] places)
    {
        // Written into each set, so it does not matter which of them the battle uses. Group 0
        // takes the heroes and group 1 the enemies. A group must have at least as many points as
        // it is given places; further points stay as they are.
        foreach (var set in battle.Board.SpawnPointSets)
            for (var group = 0; group < places.Length; group++)
                for (var i = 0; i < places[group].Length; i++)
                    (set.SpawnPointGroups[group].SpawnPoints[i].Column, set.SpawnPointGroups[group].SpawnPoints[i].Row) = places[group][i];
    }

    private static void Step(World world, int frames)
    {
        // A frame lasts a thirtieth of a second, so 30 of them are a second of the battle. With 0
        // nothing happens.
        for (var i = 0; i < frames; i++) world.Step(1 / 30f);
    }

    /// <summary>The finger rests at each stop, except the last.</summary>
    private static void Pull(World world, Vector3 from, params Vector3[] way)
    {
        Put(from, TouchPhase.Began, 2);
        // Sixty frames of rest make two seconds at each stop on the way. The last one gets four,
        // enough for the finger to arrive before it is lifted in the same place.
        for (var i = 0; i < way.Length; i++) Put(way[i], TouchPhase.Moved, i < way.Length - 1 ? 60 : 4);
        Put(way[^1], TouchPhase.Ended, 2);

        void Put(Vector3 place, TouchPhase phase, int frames)
        {
            // Asked anew for each place, because the camera may have moved while the finger
            // rested.
            var at = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen(place);
            Devices.Simulate(new Finger(0, new(at.X, at.Y), phase));
            Step(world, frames);
        }
    }

    private static void Tap(World world, Vector3 place)
    {
        // The place is looked up at the moment of the tap, so a board that has moved since the
        // last one does no harm.
        var at = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen(place);
        Devices.Simulate(new Finger(0, new(at.X, at.Y), TouchPhase.Began));
        // Down and up come without a frame between them, which makes it a tap and not a pull. The
        // four frames afterwards let the game take it in before the next line of a test looks.
        Devices.Simulate(new Finger(0, new(at.X, at.Y), TouchPhase.Ended));
        Step(world, 4);
    }
}
