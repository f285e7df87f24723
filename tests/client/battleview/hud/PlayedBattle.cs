/*
 * Opens a whole battle scene without a player and drives it by simulated fingers, mouse and keys.
 * The constructors load the content, open the scene and let frames pass until the first turn or
 * the deployment, and then Meet gives the units their names. Do turns words into input, steps
 * until the battle waits for the player again, and returns the texts that rose meanwhile; Marks
 * and Board put the state of the screen into words. Time goes on only through Step. Language,
 * seeds, time scale and globals are shared by the whole process, so one battle should be disposed
 * before another opens.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>A battle that is played by taps, and all that it shows to whoever plays it.</summary>
/// <remarks>The player's heroes are called by their names, the enemies by their numbers.</remarks>
internal sealed class PlayedBattle : IDisposable
{
    /// <summary>
    /// All are counted in frames of a thirtieth of a second: the longest playback is 30 seconds of
    /// the battle, and a question is read for one and a half.
    /// </summary>
    private const int LongestPlayback = 900, FramesOfATap = 8, FramesOfRest = 30, FramesToRead = 45, FramesToFirstTurn = 200, FramesToDeployment = 40;
    private const string Card = "card ", Place = "place ";

    private readonly Diary.StillClock _clock = new();
    private readonly World _world;
    /// <summary>
    /// The text belongs to the key because flyouts are pooled: one that comes back with other words
    /// counts as new.
    /// </summary>
    private readonly HashSet<(PoolableFlyout, string)> _told = [];
    private readonly Dictionary<string, UnitView> _units = [];
    private readonly GoldButton _keys = new();

    /// <param name="places">Of the heroes, then of the enemies.</param>
    /// <param name="window">None is upright.</param>
    public PlayedBattle(string[] heroes, string[] enemies, (int Column, int Row)[][] places, Action<BattleConfiguration>? configure = null, int board = 2, Vector2? window = null, ILightningVictory? lightningVictory = null) : this(window, FramesToFirstTurn, battles =>
    {
        var battle = battles.CreateBattle(battles.Boards[board], heroes, enemies, PlayerType.Human);
        // Every set gets the same places, so the choice of the set does not matter. The first
        // index is the side, heroes before enemies, and a side may not have more places than the
        // set has points for it.
        foreach (var set in battle.Board.SpawnPointSets)
            for (var side = 0; side < places.Length; side++)
                for (var i = 0; i < places[side].Length; i++) (set.SpawnPointGroups[side].SpawnPoints[i].Column, set.SpawnPointGroups[side].SpawnPoints[i].Row) = places[side][i];
        // This comes after the places and before the scene opens, so a test can still change
        // anything in the configuration, the places too.
        configure?.Invoke(battle);
        return BattleScene.Open(battle, 5, 3, autoPlay: false, lightningVictory: lightningVictory, tellsTurns: false);
    })
    {
    }

    /// <summary>Before a battle of the campaign the player chooses who fights.</summary>
    public PlayedBattle(int number, params string[] heroes) : this(null, FramesToDeployment, battles =>
    {
        // Battles of the campaign count from one, the list from zero. The deployment takes the
        // heroes' ids without their level.
        var (battle, units, power) = battles.CreateCampaignBattleToDeploy(number, heroes);
        return BattleScene.Open(battle, 5, 3, autoPlay: false, deployment: new(units, [.. heroes.Select(UnitNamingConventions.GetUnitIdWithoutLevel)], battles.Campaign[number - 1].spawnpoints, power), tellsTurns: false);
    })
    {
    }

    private PlayedBattle(Vector2? window, int frames, Func<ContentBattles, KalnMainView> open)
    {
        _world = new(window ?? new(540, 960));
        _world.FrameEnded += _keys.Update;
        // The seed is set before the battle is made, so that the same words lead to the same
        // battle in each run.
        KalnCore.Seeds.Repeat(1);
        Terms.Start(Diary.Language);
        ArtFamilies.Define();
        var content = GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        Looks.Know(content.Config.units);
        View = open(new(content));
        KalnMainView.SetBattleLoading(new());
        // A slow machine would need more frames for the computer's turn.
        Globals.Get().MaxAITimePerFrame = int.MaxValue;
        Step(frames);
        // The views are there only after the first frames. Listening begins later still, so that
        // the noise of the opening is not in the first answer of Hear.
        Meet();
        (BattleSenses.AreEyesOpen, Hear) = (true, BattleSenses.Listen());
    }

    /// <summary>Steps, blows, voices and whatever else has sounded since the last call.</summary>
    public Func<List<string>> Hear { get; }

    /// <summary>Called after each frame.</summary>
    public Action? Frame { get; set; }

    public KalnMainView View { get; }
    public List<UnitView> Units { get; private set; } = [];
    private static Camera MainCamera => SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera");
    /// <summary>
    /// The first hud that is found decides, and without a hud nobody is deploying.
    /// </summary>
    private static bool IsDeploying => SceneObject.FindAll<KalnGameHud>() is [{ Deploying: true }, ..];

    public void Dispose()
    {
        // A battle may end while it is paused, and others need the time to go on.
        BattleTime.SetTimeScale(1);
        KalnMainView.SetBattleNotRunning();
        _world.Dispose();
        _clock.Dispose();
    }

    /// <summary>A lesson of the game goes along with the battle.</summary>
    public void Teach(string lesson)
    {
        // The lessons are read and the manager is put into the globals before the view is asked to
        // start one. Two seconds then pass, so that the lesson can show itself.
        TutorialManager tutorials = new(null, null, Globals.Get().menuSystems, Placeholder.Of<ITracking>(), isTouchScreen: false);
        tutorials.FollowTime(new SceneObject("Lessons").Add<CallbackGameObject>());
        var file = System.IO.Path.Combine(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!, "tutorials", "battles.json");
        tutorials.SetTutorials(TutorialContent.Read(Newtonsoft.Json.Linq.JObject.Parse(File.ReadAllText(file))));
        ((WrappedTutorialManager)Globals.Get().tutorialManager).Init(tutorials);
        View.TryStartTutorial(lesson);
        Step(60);
    }

    /// <summary>Puts effects on heroes, enemies and tiles, in the words of <see cref="Do"/>.</summary>
    public void Afflict(params ReadOnlySpan<(string Where, EffectType Effect)> effects)
    {
        foreach (var (where, effect) in effects)
        {
            // The name of a unit goes first, and anything else is read as a tile such as "3/5".
            // The message takes the id of either, though its name speaks of tiles.
            var id = _units.TryGetValue(where, out var unit) ? unit.Id : View.GameViews.GetTileViewAt(PlaceOf(where))!.Id;
            // This goes straight to the runner, so it costs the player no action and needs no turn
            // of his.
            View.Runner.Apply(new AddTileEffectMessage(id, effect, 2));
        }
        Step(30);
    }

    public void Press(Component button)
    {
        // The tap goes to a point of the screen, the centre of the button, and not to the button
        // itself.
        EventRouter.TapAt(button.RectTransform.OnScreen().Center);
        Step(FramesOfATap);
    }

    /// <summary>
    /// Without frames in between, the finger goes down and up at the same place, which is a tap.
    /// </summary>
    public void Touch(Vector3 place) => Draw(() => OnScreen(place), () => OnScreen(place), 0);

    /// <summary>
    /// Does what the words say, such as "sarmaVessant", "enemy 2" or "3/5", each of which is tapped; "hold enemy 2", "rest enemy 2" with the mouse, "tap AutoPlayOff" without waiting for what comes of it, "draw 3/3 > 4/5", "key Escape", "late Enter" after a question was read, or "press EndTurnButton", with a number where
    /// several have that name. Before the battle there are a "card sarmaVessant" and a "place 2", beside the board the "own machine" and the "other machine".
    /// </summary>
    /// <returns>What rose over the board while it was shown.</returns>
    public List<string> Do(string words)
    {
        // What is already in the air is noted first, so that only what rises from now on is
        // returned.
        _told.Clear();
        foreach (var flyout in FindFlyouts()) _told.Add(flyout);
        List<string> said = [];
        var wasDeploying = IsDeploying;
        // The words are cut at the first blank: "hold enemy 2" becomes "hold" and "enemy 2". For
        // "enemy 2" alone the first word is none of these, and the whole is tapped as a place on
        // the board.
        if (words.Split(' ', 2) is [var how and ("press" or "tap" or "hold" or "draw" or "rest" or "key" or "late"), var what])
        {
            // A missing part does not throw. The answer then holds "is not there", so a test can
            // also expect that a button is absent.
            if (how is "press" or "tap" && FindPart(what) is { } part) Press(part);
            else if (how is "press" or "tap") said.Add("is not there");
            else if (how == "rest")
            {
                Devices.MovePointer(Find(what)());
                Step(FramesOfRest);
            }
            else if (how == "hold") Draw(Find(what), Find(what), 60);
            else if (how == "draw") Draw(Find(what.Split(" > ")[0]), Find(what.Split(" > ")[1]), 12);
            else
            {
                if (how == "late") Step(FramesToRead);
                // Keys joined by "+" all go down, stay for a tap's length, and then all go up.
                foreach (var isDown in (bool[])[true, false])
                {
                    foreach (var key in what.Split('+')) Devices.Simulate(Enum.Parse<Key>(key), isDown);
                    Step(FramesOfATap);
                }
            }
        }
        else Draw(Find(words), Find(words), 0);
        // What follows is said while it still goes on.
        if (words.StartsWith("tap ", StringComparison.Ordinal)) return said;
        // The turn may just be passing from one to the other.
        for (int i = 0, calm = 0; i < LongestPlayback && calm < FramesOfATap; i++)
        {
            // Flyouts are collected before each frame, because they may be gone when the battle
            // rests. Add refuses those already known, so each is said once.
            foreach (var flyout in FindFlyouts())
                if (_told.Add(flyout)) said.Add(flyout.Text);
            Step(1);
            // Calm must last eight frames without a break: after five calm frames a single busy
            // one sets the count back to zero. Deployment and the pause menu count as calm
            // whatever the views do. A battle that finds no rest in the longest playback does not
            // throw, and what was said so far is returned.
            calm = IsDeploying || SceneObject.FindAll<BattlePauseMenu>().Length > 0 || View.GameViews.IsUpToDate && (View.IsBattleOver() || View.Query.IsHumanPlaying()) ? calm + 1 : 0;
        }
        // With the end of the deployment the placeholders give way to real units, which need their
        // names before the next words can find them.
        if (wasDeploying && !IsDeploying) Meet();
        return said;
    }

    /// <summary>What lies on the tiles, the rings below the units, and the forecasts over them.</summary>
    public IEnumerable<string> Marks()
    {
        // Tiles with the same mark share a line, and rows of a column are drawn together: "walk"
        // on 3/4, 3/5 and 4/4 reads "walk: 3/4,5 4/4". Everything is sorted, so the order of the
        // tiles does not matter to a test.
        foreach (var mark in View.GameViews.GetAllTiles().SelectMany(tile => MarksOf(tile).Select(mark => (Mark: mark, At: tile.LogicalPosition))).GroupBy(it => it.Mark, it => it.At).OrderBy(it => it.Key, StringComparer.Ordinal))
            yield return $"{mark.Key}: {string.Join(' ', mark.GroupBy(at => at.Column).OrderBy(it => it.Key).Select(column => $"{column.Key}/{string.Join(',', column.Select(at => at.Row).Order())}"))}";
        // The tick is told by the tile nearest to it.
        foreach (var tick in SceneObject.FindAll<ConfirmationCheckmarkView>())
            if (View.GameViews.GetAllTiles().MinBy(tile => Vector3.Distance(tile.Position, tick.Transform.Position)) is { } below) yield return $"tick: {below.LogicalPosition.Column}/{below.LogicalPosition.Row}";
        foreach (var (name, unit) in _units)
        {
            // A ring by the name of "Reset" is as good as none, and a unit with neither ring nor
            // forecast gets no line.
            var ring = SceneObject.FindAll<UnitSelectionVisualization>().FirstOrDefault(it => it.EntityId == unit.Id)?.Shown?.Name;
            var forecast = string.Concat(ForecastOf(unit).Select(it => $" {it}"));
            if (ring is not (null or "Reset") || forecast != "") yield return $"{name}: {ring}{forecast}";
        }
    }

    /// <summary>Who stands where, what is left of them, and from where that is seen.</summary>
    public IEnumerable<string> Board() =>
    [
        .. View.GameViews.GetPlaceholderUnitViews().Select(it => $"{it.UnitId} {it.CoordinatePosition.Column}/{it.CoordinatePosition.Row}"),
        .. _units.Select(it => it.Value.Health <= 0 ? $"{it.Key} dead" : it.Value.Tiles.Count == 0 ? $"{it.Key} gone" : $"{it.Key} {it.Value.Tiles[0].LogicalPosition.Column}/{it.Value.Tiles[0].LogicalPosition.Row} {it.Value.Health}"),
        $"reach is {(Globals.Get().settings.ShowsEnemyReach ? "kept" : "forgotten")}", MainCamera.Transform.Position is var at ? $"seen from {at.X:0} {at.Y:0} {at.Z:0}" : "",
    ];

    private void Meet()
    {
        Units = [.. View.GameViews.GetAllUnitViews()];
        _units.Clear();
        // Enemies are numbered from one in the order of the views. The numbers stay until the next
        // Meet, so the others keep theirs when one dies. Heroes go by their id, and two with the
        // same id would make Add throw.
        foreach (var unit in Units) _units.Add(unit.IsFriend ? unit.UnitId : $"enemy {Units.Where(it => !it.IsFriend).ToList().IndexOf(unit) + 1}", unit);
    }

    private static IEnumerable<string> MarksOf(TileView tile)
    {
        // One tile can carry several marks, and each is returned by itself.
        if (tile.Marks is not { } marks) yield break;
        if (marks.Shown != null) yield return tile.ShowsMove ? "walk" : "overlay";
        if (marks.AbilityAreaOfEffectOverlay is { ActiveSelf: true }) yield return "area";
        if (marks.MovementFinalTileOverlay is { ActiveSelf: true }) yield return "end of way";
        if (marks.ObscuredOverlay is { ActiveSelf: true }) yield return "obscured";
        // The number of strikers is found by comparing meshes, as the mark holds no figure. The
        // result reads "danger", "danger 2" or "danger 2 faint", and the double blank left by a
        // missing number is taken out.
        if (marks.ZoneOfTerrorAttackableOverlay is { ActiveSelf: true } || marks.ZoneOfTerrorAbilityOverlay is { ActiveSelf: true })
            yield return $"danger {(marks.Strikers is { SceneObject.ActiveSelf: true } number ? Enumerable.Range(1, 9).First(it => MarkArt.Number(it) == number.SharedMesh) : "")}{(IsFaint(marks.ZoneOfTerrorAttackableOverlay) || IsFaint(marks.ZoneOfTerrorAbilityOverlay) ? " faint" : "")}".Replace("  ", " ").Trim();
        // Only a running pulse is told, by the name of its clip. The clip that resets the tile is
        // not one.
        if (marks.Animation.States.FirstOrDefault(it => it.Enabled && it.Clip != marks.ResetClip) is { } pulse) yield return pulse.Clip.Name;

        // Faint means that a colour set on the renderer has an alpha below 0.8. Without a renderer
        // it is not faint.
        static bool IsFaint(SceneObject? it) => it is { ActiveSelf: true } && it.Get<MeshRenderer>()?.Block.Values.OfType<Color>().Any(color => color.A < 0.8f) == true;
    }

    private static IEnumerable<string> ForecastOf(UnitView unit)
    {
        if (unit.Hud.Value is not { } hud || !hud.DamagePredictionContainer.ActiveInHierarchy) yield break;
        // Texts come first and signs after them in angle brackets, such as "60–80 <kill>".
        foreach (var label in hud.DamagePredictionContainer.GetInChildren<TextLabel>())
            if (label.ActiveAndEnabled && label.Text != "") yield return label.Text;
        foreach (var (name, sign) in ((string, SceneObject)[])[("kill", hud.GuaranteedKillIndicator), ("overkill", hud.GuaranteedOverkillIndicator), ("rise", hud.RiseSign), ("step", hud.StepSign), ("fire", hud.FireSign),
            ("critical", hud.CriticalSign), ("block", hud.BlockSign), ("shield", hud.ShieldSign), ("threat", hud.ThreatSign)])
            if (sign.ActiveInHierarchy) yield return $"<{name}>";
    }

    /// <summary>Where it is on the screen, also after the camera has moved.</summary>
    private Func<Vector2> Find(string name)
    {
        // The card is looked up anew at each call, so the finger follows it if the row of cards
        // moves.
        if (name.StartsWith(Card, StringComparison.Ordinal)) return () => SceneObject.FindAll<HeroWidget>().First(it => it.UnitModel?.Id == name[Card.Length..]).RectTransform.OnScreen().Center;
        if (name.EndsWith(" machine", StringComparison.Ordinal)) return () => OnScreen(View.GameViews.GetAllMachineViews().First(it => it.IsFriend == name.StartsWith("own", StringComparison.Ordinal)).Position);
        // A fighting unit is preferred, then a placeholder of the deployment, then a tile. "place
        // 2" is the second spawn point of the player, counted from one. The place in the world is
        // fixed here, and only its way to the screen is worked out later.
        var at = _units.TryGetValue(name, out var unit) ? unit.Position : View.GameViews.GetPlaceholderUnitViews().FirstOrDefault(it => it.UnitId == name)?.Position
            ?? View.GameViews.GetTileViewAt(name.StartsWith(Place, StringComparison.Ordinal) ? View.Query.GetSpawnPointCoordinatedForHumanPlayer().ElementAt(int.Parse(name[Place.Length..]) - 1) : PlaceOf(name))!.Position;
        return () => OnScreen(at);
    }

    private static RectTransform? FindPart(string name)
    {
        // "EndTurnButton 2" means the second active part of that name, and without a number the
        // first is meant. If there are fewer, the result is null.
        var (part, number) = name.Split(' ') is [var first, var count] ? (first, int.Parse(count)) : (name, 1);
        return SceneObject.FindAll<RectTransform>().Where(it => it.SceneObject.Name == part && it.SceneObject.ActiveInHierarchy).ElementAtOrDefault(number - 1);
    }

    private static Vector2 OnScreen(Vector3 place) => MainCamera.WorldToScreen(place) is var at ? new(at.X, at.Y) : default;
    /// <summary>
    /// "3/5" is column 3, row 5. A misspelt name of a unit ends up here too, and int.Parse throws.
    /// </summary>
    private static AxialCoordinate PlaceOf(string name) => new(int.Parse(name.Split('/')[0]), int.Parse(name.Split('/')[1]));

    private static IEnumerable<(PoolableFlyout, string Text)> FindFlyouts() =>
        SceneObject.FindAll<PoolableFlyout>().Select(it => (it, string.Join(' ', it.GetInChildren<TextLabel>().Where(label => label.ActiveAndEnabled).Select(label => label.Text))));

    /// <summary>
    /// Both places are asked for again in each frame, since the camera may move below the finger.
    /// Of 12 frames the third puts it a quarter of the way along. If start and end are the same,
    /// the finger is stationary, which makes it a hold.
    /// </summary>
    private void Draw(Func<Vector2> from, Func<Vector2> to, int frames)
    {
        Put(from(), TouchPhase.Began);
        for (var i = 1; i <= frames; i++)
        {
            Put(Vector2.Lerp(from(), to(), i / (float)frames), from() == to() ? TouchPhase.Stationary : TouchPhase.Moved);
            Step(1);
        }
        Put(to(), TouchPhase.Ended);
        Step(FramesOfATap);

        static void Put(Vector2 at, TouchPhase phase) => Devices.Simulate(new Finger(0, at, phase));
    }

    private void Step(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            // Everything that waits in this class waits here, so Frame sees each single frame,
            // also those within Do.
            _world.Step(1 / 30f);
            Frame?.Invoke();
        }
    }
}
