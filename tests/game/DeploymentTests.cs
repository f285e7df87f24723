/*
 * Plays through the screen on which heroes are placed before a battle, with simulated fingers and
 * keys and some direct calls, and checks who stands where, who is in the hand, how the camera lies
 * and when the battle begins. Tests that use LineUp share one setting, battle 10 in a window of
 * 1080 by 1920: they read Placed, aim with PlaceOf or CardOf and act with Tap. The others open a
 * world of their own, since they need another battle or window. Input has an effect only once the
 * world is stepped, so steps come between a touch and the check of it.
 */
using System.Numerics;
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>A person chooses who fights, by taps alone.</summary>
[Trait("Category", "Slow")]
public class DeploymentTests
{
    /// <summary>As the lesson before says: strong armour in front, those who shoot behind.</summary>
    [Fact]
    public void ArmourIsProposedInFrontOfThoseWhoShoot()
    {
        using var world = GameWorld.Open();
        var (battle, deployment) = new ContentBattleSource(1).CreateToPlay(4);
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false, null, deployment);
        // 40 frames of a thirtieth of a second give the scene more than a second to set up its
        // proposal before it is read.
        for (var i = 0; i < 40; i++) world.Step(1 / 30f);
        // The front of the board lies toward greater Z, so after this order the first unit stands
        // foremost and the last one farthest back.
        var units = view.GameViews.GetPlaceholderUnitViews().OrderByDescending(unit => unit.Position.Z).ToList();
        Assert.Equal("sarmaAlmoric", units[0].UnitId);
        Assert.Equal("belvoraPellion", units[^1].UnitId);
        // The order alone would also hold if everybody stood in one row; this asks for a real
        // distance between the two.
        Assert.True(units[0].Position.Z > units[^1].Position.Z);
    }

    /// <summary>
    /// One long story on one board: each stage must leave the line as the next expects it, because
    /// here, there, first and second are read once at the start and used to the end.
    /// </summary>
    [Fact]
    public void HeroesAreSwappedOnTheBoardAndThoseThatStandThereFight()
    {
        using LineUp it = new();
        var hud = it.Hud;
        // Placed builds a new dictionary whenever it is read, so this one keeps the first line, to
        // compare with later ones.
        var placed = it.Placed;
        Assert.Equal(5, placed.Count);

        // Who goes to the place of another one changes places with him.
        var ((first, here), (second, there)) = (placed.First(), placed.Last());
        // The first tap takes the hero into the hand, the second puts him down, and whoever stood
        // there gets the place that became free.
        it.Tap(it.PlaceOf(here));
        it.Tap(it.PlaceOf(there));
        Assert.Equal((there, here), (it.Placed[first], it.Placed[second]));
        Assert.False(hud.HasUnitInHand);
        // Here and there are places, not heroes: the first hero now stands there, so the same two
        // taps in reverse order bring both back.
        it.Tap(it.PlaceOf(there));
        it.Tap(it.PlaceOf(here));
        Assert.Equal(placed, it.Placed);

        // A pointer that rests on him reads of him, as of an enemy.
        var actions = SceneObject.FindAll<KalnGameHud>().First().StateMachineActions!;
        // The tile below the hero is handed over, not the hero himself, and yet the bar has to
        // name him.
        actions.Glance(it.View.Runner.Match.GetState().Get(it.View.GameViews.GetTileViewAt(here)!.Id), hasMarks: false);
        Assert.Equal(KalnLocalization.Units.UnitShortNameTerm(first), SceneObject.FindAll<KalnUnitInfoBarHud>().First().Unit?.ShortNameLocalizationKey);
        actions.Glance(null, hasMarks: false);

        // By his card he leaves the board, and comes back.
        it.Tap(it.PlaceOf(here));
        // He is in the hand from the tap before, so his own card takes him off the board: five
        // become four, and the hand is empty.
        it.Tap(it.CardOf(first));
        Assert.Equal((4, false), (it.Placed.Count, hud.HasUnitInHand));
        // With an empty hand the same card takes him up again, and the next tap puts him on his
        // old place.
        it.Tap(it.CardOf(first));
        it.Tap(it.PlaceOf(here));
        Assert.Equal(placed, it.Placed);

        // A finger that misses a hero must not push all of them behind the cards.
        var seen = it.PlaceOf(here);
        it.Tap(new(540, 1300), new(540, 1000));
        // PlaceOf looks through the camera, so the same point for the same tile means that a pull
        // of 300 pixels has not moved the view.
        Assert.Equal(seen, it.PlaceOf(here));

        // Whoever was only looked at stays, also when somebody else is looked at next.
        it.Tap(it.PlaceOf(here));
        Assert.Equal(first, hud.UnitInHand);
        // A tap into the corner, where neither a card nor a place lies, gives the hero in the hand
        // back to his place.
        it.Tap(new(2, 2));
        Assert.Equal(placed, it.Placed);
        it.Tap(it.PlaceOf(here));
        it.Tap(it.CardOf(second));
        Assert.Equal(second, hud.UnitInHand);
        Assert.Equal(here, it.Placed[first]);
        // Puts the second hero down where he came from, so that the next stage begins with an
        // empty hand.
        it.Tap(it.PlaceOf(there));

        // The strongest of those who are not on the board goes into the hand, and from there into the place of another hero.
        var card = SceneObject.FindAll<HeroWidget>().Where(card => card.UnitModel != null && !placed.ContainsKey(card.UnitModel.Id)).MaxBy(card => card.UnitModel!.GetPower())!;
        it.Tap(ScreenOf(card.RectTransform));
        Assert.Equal(card.UnitModel!.Id, hud.UnitInHand);
        // This is the pair of first and here again. He has to make room, so the set expected after
        // the start lacks old and has the hero of the card.
        var (old, at) = placed.First();
        it.Tap(it.PlaceOf(at));
        Assert.Equal(at, it.Placed[card.UnitModel.Id]);
        // Whoever is replaced from the cards goes back to them and not into the hand, unlike two
        // heroes of the board, who change places.
        Assert.False(hud.HasUnitInHand);

        // Nobody leaves heroes behind by one wrong tap.
        var start = ScreenOf(hud.GetInChildren<Button>().First(button => button.SceneObject.Name == "StartBattle").RectTransform);
        // Kept before the board is emptied, to build the same line again below.
        var line = it.Placed;
        // With one hero on the board and others waiting, two presses of start with a tap elsewhere
        // between them must not begin the battle. The 60 frames, two seconds, give a wrong start
        // time to show.
        hud.HandleOnRemoveAllHeroesPressed();
        it.Tap(it.CardOf(first));
        it.Tap(it.PlaceOf(here));
        it.Tap(start);
        it.Tap(new(2, 2));
        it.Tap(start);
        it.Step(60);
        Assert.False(hud.IsHidden());
        foreach (var (hero, place) in line.Where(hero => hero.Key != first))
        {
            // Goes straight to the screen instead of tapping a card. The newcomer's place is where
            // the first hero stands alone now, so putting him there sends that one off the board
            // again.
            hud.PutUnitIntoHand(hero);
            it.Tap(it.PlaceOf(place));
        }

        // Read again just before the start, because this is the line that has to come back after
        // the restart.
        line = it.Placed;
        it.Tap(start);
        it.Step(200);
        Assert.True(hud.IsHidden());
        // The right side is a set, so only who fights is compared, not in which order the views
        // are listed.
        Assert.Equal([.. placed.Keys.Where(id => id != old), card.UnitModel.Id], it.View.GameViews.GetAllUnitViews().Where(unit => unit.IsFriend).Select(unit => unit.UnitId).ToHashSet());

        // Whoever tries again finds them where they stood.
        it.View.RestartLastBattle();
        it.Step(40);
        // Both sides are sorted by name, since the restarted scene may list the same heroes in
        // another order.
        Assert.Equal(line.OrderBy(hero => hero.Key), it.Placed.OrderBy(hero => hero.Key));
    }

    /// <summary>A place counts as soon as the finger comes down on it, and draws nobody from there.</summary>
    [Fact]
    public void WhoeverWasChosenGoesToThePlaceThatIsTouchedWhereverTheFingerGoesThen()
    {
        using LineUp it = new();
        // A to D stand on the places 1 to 4, E waits among the cards, and 5 is free. Small letters are cards.
        var places = it.Placed.Values.ToList();
        // Index 0 is hero A and, in the list above, place 1. Five heroes stand here at first; the
        // fifth one and his place are what the rows below call E and 5.
        List<string> heroes = [.. it.Placed.Keys];
        // A row below tells who is tapped first, where the finger comes down, where it is lifted,
        // the line after that and who is in the hand. In ("a", "B", "B") the card of A and then
        // the place of B are tapped, which gives A2 B1 C3 D4 and an empty hand.
        const string Same = "A1 B2 C3 D4";
        (string Chosen, string From, string To, string Line, string Hand)[] touches =
        [
            ("", "B", "B", Same, "B"), ("a", "B", "B", "A2 B1 C3 D4", ""), ("A", "B", "B", "A2 B1 C3 D4", ""), ("e", "B", "B", "A1 C3 D4 E2", ""), ("A", "A", "A", Same, ""),
            ("a", "5", "5", "A5 B2 C3 D4", ""), ("a", "label", "label", Same, ""), ("e", "label", "label", Same, ""),
            ("", "B", "3", Same, "B"), ("A", "B", "5", "A2 B1 C3 D4", ""), ("e", "5", "3", "A1 B2 C3 D4 E5", ""),
        ];
        // Deviations are gathered instead of ending the test at the first, so a failure lists them
        // together.
        List<string> wrong = [];
        foreach (var (chosen, from, to, line, hand) in touches)
        {
            // Empties the board and then puts A to D on 1 to 4, so that no row depends on what the
            // one before has left.
            it.Hud.HandleOnRemoveAllHeroesPressed();
            it.Step(2);
            for (var i = 0; i < 4; i++)
            {
                it.Hud.PutUnitIntoHand(heroes[i]);
                it.Tap(it.PlaceOf(places[i]));
            }
            if (chosen != "") it.Tap(At(chosen));
            // A finger that trembles still taps.
            it.Tap(At(from), from == to ? At(from) + new Vector2(4, 3) : At(to));
            // Writes the board in the words of the table: the letter from the hero's index, the
            // number from the index of his place plus one, sorted, then the letter of whoever is
            // in the hand.
            var got = (string.Join(' ', it.Placed.Select(hero => $"{"ABCDE"[heroes.IndexOf(hero.Key)]}{places.IndexOf(hero.Value) + 1}").Order()), it.Hud.UnitInHand is { } one ? $"{"ABCDE"[heroes.IndexOf(one)]}" : "");
            // Whoever is in the hand waits over his place.
            if (got != (hand == "B" ? line.Replace("B2 ", "") : line, hand)) wrong.Add($"{chosen} | {from} > {to}: {got}");
        }
        Assert.Equal("", string.Join("\n", wrong));

        // Capital letters and digits both lead to a place on the board, 'B' to the same one as
        // '2', namely where B stood at the beginning of the row. Small letters lead to cards, 'b'
        // to that of heroes[1].
        Vector2 At(string what) => what switch
        {
            "label" => ScreenOf(SceneObject.FindAll<TextLabel>().First(label => label.Text.StartsWith("Deployment Hud In Hand")).RectTransform),
            [>= '1' and <= '5'] => it.PlaceOf(places[what[0] - '1']), [>= 'A' and <= 'E'] => it.PlaceOf(places[what[0] - 'A']), _ => it.CardOf(heroes[what[0] - 'a']),
        };
    }

    /// <summary>Whoever holds a hero places him by enter, and the battle begins only by a button that was seen to be chosen. Tab begins at the cards, from which down leads there, and the bin above them asks first.</summary>
    [Theory, InlineData("card e", true, "held"), InlineData("card e e", true, "placed"), InlineData("card right e", true, "placed"), InlineData("e", true, ""), InlineData("e e e", true, ""), InlineData("e wait e wait e", true, ""), InlineData("e tab down e", false, "")]
    [InlineData("e tab", true, ""), InlineData("e tab wait e wait e", true, "")]
    [InlineData("tab wait e wait e", true, ""), InlineData("tab down wait e", false, ""), InlineData("tab up wait e", true, ""), InlineData("tab up wait e wait e", true, "nobody")]
    public void EnterBeginsNoBattleByMistake(string keys, bool isWaiting, string hero)
    {
        using LineUp it = new();
        // A hero who has a card but no place yet, so it can be told afterwards whether the keys
        // have put him on the board.
        var waiting = SceneObject.FindAll<HeroWidget>().First(card => card.UnitModel != null && !it.Placed.ContainsKey(card.UnitModel.Id)).UnitModel!.Id;
        // "card" taps the waiting hero's card, "wait" lets 20 frames go by, and anything else is a
        // key that goes down and up again, with "e" for enter. In "card e" he is still held
        // afterwards; a second "e" places him.
        foreach (var key in keys.Split(' '))
            if (key == "card") it.Tap(it.CardOf(waiting));
            else if (key == "wait") it.Step(20);
            else
                foreach (var isDown in (bool[])[true, false])
                {
                    Devices.Simulate(key == "e" ? Key.Enter : Enum.Parse<Key>(key, ignoreCase: true), isDown);
                    it.Step(3);
                }
        // Two seconds more, so that a battle begun by the last key has hidden the screen before it
        // is asked.
        it.Step(60);
        // The hand is asked first, then whether the board is empty, then whether he stands on it.
        // Once the battle has begun the board is no longer asked, so the word stays empty.
        Assert.Equal((isWaiting, hero), (!it.Hud.IsHidden(), it.Hud.UnitInHand == waiting ? "held" : isWaiting && it.Placed.Count == 0 ? "nobody" : isWaiting && it.Placed.ContainsKey(waiting) ? "placed" : ""));
    }

    /// <summary>
    /// Needs more cards than fit into 540 pixels. First a pull along the cards must scroll them,
    /// then a pull from a card to the board must neither place that hero nor take him into the
    /// hand.
    /// </summary>
    [Fact]
    public void CardsScrollSidewaysAndNobodyIsDrawnFromThem()
    {
        using var world = GameWorld.Open(540, 960);
        var content = GameContent.Load(Folders.Content);
        ContentBattles battles = new(content);
        List<string> ids = [.. content.Config.units.lineup.Keys.Take(12)];
        var (battle, units, power) = battles.CreateCampaignBattleToDeploy(12, ids.Select(id => id + ":5"));
        // The campaign list counts from 0, so index 11 belongs to battle 12.
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false, null, new(units, ids, battles.Campaign[11].spawnpoints, power));
        Step(40);
        var hud = Assert.Single(SceneObject.FindAll<UnitDeploymentHud>());
        var cards = SceneObject.FindAll<HeroWidget>().Where(card => card.UnitModel != null).OrderBy(card => ScreenOf(card.RectTransform).X).ToList();
        // Without a card beyond the right edge there would be nothing to scroll.
        Assert.True(ScreenOf(cards[^1].RectTransform).X > 540);

        var from = ScreenOf(cards[4].RectTransform);
        Drag(from, ScreenOf(cards[0].RectTransform));
        // The same card is measured again after the pull and has to lie at least 100 pixels
        // further left.
        Assert.True(ScreenOf(cards[4].RectTransform).X < from.X - 100);

        var placed = view.GameViews.GetPlaceholderUnitViews().ToDictionary(unit => unit.UnitId, unit => unit.CoordinatePosition);
        // Chosen after the scrolling and well inside the window, so that the finger really comes
        // down on it; his hero must not be on the board yet.
        var free = cards.First(card => ScreenOf(card.RectTransform).X is > 60 and < 480 && !placed.ContainsKey(card.UnitModel!.Id));
        // Aims at a place that is taken: if the card were drawn along, somebody would be replaced
        // and the comparison below would fail.
        var seen = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen(view.GameViews.GetTileViewAt(placed.First().Value)!.Position);
        Drag(ScreenOf(free.RectTransform), new(seen.X, seen.Y));
        Assert.Equal(placed, view.GameViews.GetPlaceholderUnitViews().ToDictionary(unit => unit.UnitId, unit => unit.CoordinatePosition));
        Assert.False(hud.HasUnitInHand);

        // The finger travels in eight steps of one frame each instead of jumping, and 30 frames
        // after it is lifted let the cards come to rest.
        void Drag(Vector2 from, Vector2 to)
        {
            Devices.Simulate(new Finger(0, from, TouchPhase.Began));
            Step(2);
            for (var i = 1; i <= 8; i++)
            {
                Devices.Simulate(new Finger(0, Vector2.Lerp(from, to, i / 8f), TouchPhase.Moved));
                Step(1);
            }
            Devices.Simulate(new Finger(0, to, TouchPhase.Ended));
            Step(30);
        }

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }
    }

    /// <summary>
    /// The computer is switched on while heroes are still being placed, and turns must then end
    /// without further input.
    /// </summary>
    [Fact]
    public void WhoLetsTheComputerPlayBeforeTheBattleIsPlayedForFromTheFirstTurn()
    {
        using LineUp it = new();
        it.View.GameViews.SetAutoPlayEnabled(true);
        var start = it.Hud.GetInChildren<Button>().First(button => button.SceneObject.Name == "StartBattle");
        // Start may ask before it begins, so it is pressed up to three times, and no more once the
        // screen is hidden.
        for (var i = 0; i < 3 && !it.Hud.IsHidden(); i++)
        {
            start.Clicked.Send();
            it.Step(60);
        }
        // One turn of each side.
        for (var i = 0; i < 60 && Turns() < 2; i++) it.Step(30);
        // At most 60 times 30 frames, a minute of play, have gone by. The range has no real upper
        // end but names the number of turns when it fails.
        Assert.InRange(Turns(), 2, int.MaxValue);

        int Turns() => it.View.Runner.Match.GetState().GetAmountOfTurnsEndedWithoutPlayerType([PlayerType.Environment]);
    }

    /// <summary>However many heroes there are, and however wide the window is.</summary>
    [Theory]
    [InlineData(3, 540, 960), InlineData(6, 540, 960), InlineData(10, 540, 960), InlineData(12, 480, 1040), InlineData(10, 1600, 900)]
    public void BothSidesAreSeenWhileHeroesArePlacedAndFromAsNearAsEverInTheBattle(int heroes, int width, int height)
    {
        using var world = GameWorld.Open(width, height);
        var content = GameContent.Load(Folders.Content);
        ContentBattles battles = new(content);
        List<string> ids = [.. content.Config.units.lineup.Keys.Take(heroes)];
        var (battle, units, power) = battles.CreateCampaignBattleToDeploy(12, ids.Select(id => id + ":5"));
        var view = BattleScene.Open(battle, 5, 1, autoPlay: false, null, new(units, ids, battles.Campaign[11].spawnpoints, power));
        for (var i = 0; i < 40; i++) world.Step(1 / 30f);

        var hud = Assert.Single(SceneObject.FindAll<UnitDeploymentHud>());
        var camera = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera");
        // In a wide window they lie beside the board.
        var cards = width > height ? 0 : ScreenOf(hud.GetInChildren<RectTransform>().First(part => part.SceneObject.Name == "Strip"), 1).Y;
        // Corner 0 is the lower left one, so this is the lower edge of the banner, while corner 1
        // above gave the upper edge of the cards. Units have to be seen between the two.
        var banner = ScreenOf(SceneObject.FindAll<BattleStatusHud>().Single().GetInChildren<RectTransform>().First(part => part.SceneObject.Name == "card"), 0).Y;
        // Units of the battle know their tiles, while for heroes being placed the tile is looked
        // up by its coordinates.
        var feet = view.GameViews.GetAllUnitViews().Select(unit => unit.Tiles[0].Position).Concat(view.GameViews.GetPlaceholderUnitViews().Select(unit => view.GameViews.GetTileViewAt(unit.CoordinatePosition)!.Position))
            .ToList();
        // The check of positions would pass on an empty list, so there have to be enough of them.
        Assert.True(feet.Count > 5);
        // Units are about as high as a tile is deep.
        Assert.All(feet, at => Assert.InRange(camera.WorldToScreen(at).Y, cards + 10, banner - 30));

        var (size, steps) = (camera.Size, new List<float>());
        hud.GetInChildren<Button>().First(button => button.SceneObject.Name == "StartBattle").Clicked.Send();
        for (var i = 0; i < 100; i++)
        {
            world.Step(1 / 30f);
            // Positive where the camera comes nearer, since its size shrinks then. The range below
            // thus forbids both going back and jumping.
            steps.Add(size - camera.Size);
            size = camera.Size;
        }
        Assert.All(steps, step => Assert.InRange(step, 0, 1.2f));
        // 0.5625 is 9 / 16: a window narrower than that needs a larger size to show the same
        // width. 480 by 1040 gives a factor of about 1.22, 540 by 960 exactly 1, and wider ones
        // stay at 1.
        Assert.Equal(view.CameraMovement.PositionForSize!.OrthographicSize * MathF.Max(1, 0.5625f * height / width), size, 2);
    }

    /// <summary>Before a battle for which there are more heroes than places.</summary>
    private sealed class LineUp : IDisposable
    {
        /// <summary>
        /// Opened before the constructor's body runs, which needs it for the scene, and closed by
        /// Dispose, so a LineUp belongs into a using. Fixed points in the tests, such as (540,
        /// 1300), count on this size.
        /// </summary>
        private readonly World _world = GameWorld.Open(1080, 1920);

        public LineUp()
        {
            var (battle, deployment) = new ContentBattleSource(1).CreateToPlay(10);
            View = BattleScene.Open(battle, 5, 1, autoPlay: false, null, deployment);
            // Enter and tab are handled at the end of a frame by this, so it has to be joined
            // before the first step.
            _world.FrameEnded += new GoldButton().Update;
            Step(40);
            Hud = Assert.Single(SceneObject.FindAll<UnitDeploymentHud>());
        }

        public KalnMainView View { get; }
        public UnitDeploymentHud Hud { get; }
        /// <summary>
        /// A hero in the hand is missing here until he is put down again.
        /// </summary>
        public Dictionary<string, AxialCoordinate> Placed => View.GameViews.GetPlaceholderUnitViews().ToDictionary(unit => unit.UnitId, unit => unit.CoordinatePosition);
        public void Dispose() => _world.Dispose();
        public Vector2 CardOf(string hero) => ScreenOf(SceneObject.FindAll<HeroWidget>().First(card => card.UnitModel?.Id == hero).RectTransform);

        /// <summary>
        /// Goes through the camera as it stands at this moment, so a point should be asked for just
        /// before it is touched.
        /// </summary>
        public Vector2 PlaceOf(AxialCoordinate at) => ScreenAt(View.GameViews.GetTileViewAt(at)!.Position);

        public Vector2 ScreenAt(Vector3 at)
        {
            var seen = SceneObject.FindAll<Camera>().First(c => c.SceneObject.Tag == "MainCamera").WorldToScreen(at);
            return new(seen.X, seen.Y);
        }

        /// <summary>
        /// Without until the finger is lifted where it came down; with it, the finger moves there
        /// after two frames. Either way six frames go by, so the result can be read at once.
        /// </summary>
        public void Tap(Vector2 at, Vector2? until = null)
        {
            Devices.Simulate(new Finger(0, at, TouchPhase.Began));
            Step(2);
            if (until is { } end) Devices.Simulate(new Finger(0, end, TouchPhase.Moved));
            Step(1);
            Devices.Simulate(new Finger(0, until ?? at, TouchPhase.Ended));
            Step(3);
        }

        public void Step(int frames)
        {
            for (var i = 0; i < frames; i++) _world.Step(1 / 30f);
        }
    }

    /// <param name="corner">Counts from the lower left one clockwise; none is the middle.</param>
    private static Vector2 ScreenOf(RectTransform it, int? corner = null)
    {
        // Corners 0 and 2 lie opposite each other, so half their sum is the middle.
        var corners = new Vector3[4];
        it.WorldCorners(corners);
        var (root, middle) = (it.GetInParents<Canvas>()!.Root.RectTransform, corner is { } one ? corners[one] : (corners[0] + corners[2]) / 2);
        var at = root.ToLocal(middle);
        // Fingers count in pixels from the lower left of the window. If the root's rect begins at
        // (-270, -480) and its scale is 2, its point (0, 0) becomes (540, 960).
        return (new Vector2(at.X, at.Y) - root.Rect.Min) * it.GetInParents<Canvas>()!.Root.ScaleFactor;
    }
}
