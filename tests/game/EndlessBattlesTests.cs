/*
 * Lets battles follow one another without a player and checks what begins, what ends them and what
 * they leave on disk. The scene tests open a world, call Open for the content and scene, and step
 * one frame before they touch the screens. WaitForBattle and Run then step the world until a new
 * battle is under way or a condition holds. Recordings go to a folder that outlives the test, so
 * tests compare its files before and after and delete what they have added. Other tests draw
 * battle configurations directly and inspect them or play them without a view.
 */
using System.Text.RegularExpressions;
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

[Trait("Category", "Slow")]
public class EndlessBattlesTests
{
    /// <summary>The second battle ends early, with an error: that begins the third.</summary>
    [Fact]
    public void ABattleFollowsTheOther()
    {
        var before = Recordings();
        using var world = GameWorld.Open();
        Open();
        world.Step(1 / 30f);
        Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
        var choice = Assert.Single(SceneObject.FindAll<AutoBattlesContainer>());
        choice.SelectReleased();
        choice.OnStartAutoBattle();

        var first = WaitForBattle(world, null);
        // The variable is not assigned again, so this turns true only because the engine's
        // comparison counts a view that is gone as null.
        Run(world, () => first == null);
        var second = WaitForBattle(world, first);
        // Between two battles the panel with the choice must not come back. It returns only once
        // somebody surrenders, as below.
        Assert.Empty(SceneObject.FindAll<AutoBattlesContainer>());

        // An error in the log is enough to end the second battle, so the wait that follows leaves
        // that view out and finds the third.
        Globals.Get().logger.Log("Something is wrong", LogTopic.BattleLogic, LogLevel.Error);
        WaitForBattle(world, second);
        Globals.Get().menuSystems.BattleMenus.kalnGameHud.Get()!.BattleSurrenderHandler!();
        Run(world, () => SceneObject.FindAll<AutoBattlesContainer>().Length == 1);
        Assert.Empty(SceneObject.FindAll<KalnMainView>());

        // Three battles have begun, but only the one with the error may leave a recording.
        var saved = Assert.Single(Recordings().Except(before));
        Assert.Contains("Something is wrong", File.ReadAllText(saved));
        // The saved file has more in it than the battle, so the recording is taken out first. The
        // one in the report below is read as it is.
        Assert.NotNull(ReplaySerializer.DeserializeReplay(new ReplayFile("", File.ReadAllText(saved), default).Recording).Replay);
        File.Delete(saved);
        var report = Assert.Single(ReportingTool.List(), it => it.Title.EndsWith("Something is wrong"));
        Assert.Contains("**Tags:** Battle Logic", File.ReadAllText(Path.Combine(report.Folder, "report.md")));
        Assert.NotNull(ReplaySerializer.DeserializeReplay(File.ReadAllText(report.Replay!)).Replay);
        // Reports stay on disk after the run. One left behind would give the next run two with
        // this title, and Single would fail.
        Directory.Delete(report.Folder, recursive: true);
    }

    /// <summary>Against a boss, then those that developers have written down.</summary>
    [Theory]
    [InlineData("GuildBoss", "ManualEndless")]
    [InlineData("tests", "AutomaticEndless")]
    public void OtherBattlesFollowEachOtherToo(string mode, string source)
    {
        var before = Recordings();
        using var world = GameWorld.Open();
        Open();
        world.Step(1 / 30f);
        Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
        Assert.Single(SceneObject.FindAll<AutoBattlesContainer>()).Begin(mode);
        var first = WaitForBattle(world, null);
        Assert.Equal(source, SceneObject.FindAll<KalnMainView>()[0].Initialization.StartingGameMode!.Name);
        Run(world, () => first == null);
        WaitForBattle(world, first);
        // Nothing has gone wrong in these battles, so there is no recording to clean up either.
        Assert.Empty(Recordings().Except(before));
    }

    /// <summary>What comes after it is as fast as ever, also when somebody leaves it.</summary>
    [Fact]
    public void ABattleCanBeSlow()
    {
        using var world = GameWorld.Open();
        Open();
        world.Step(1 / 30f);
        // Read before anything is slowed down, as the value that has to be back after the
        // surrender.
        var usual = RenderSettings.TargetRate;
        FpsStabilizer.GetSingleton().Init(25, 3, new TrackingProxy(), Globals.Get().settings);
        FpsStabilizer.GetSingleton().Enable();
        // With a chance of 100 the battle is certain to be a slow one, so the test does not depend
        // on luck.
        Globals.Get().menuSystems.viewCommandExecutor.StartAutomaticBattles([new() { chanceToUseLowFPS = 100 }], null, null);
        WaitForBattle(world, null);
        Assert.Equal(5, RenderSettings.TargetRate);
        Globals.Get().menuSystems.BattleMenus.kalnGameHud.Get()!.BattleSurrenderHandler!();
        Run(world, () => SceneObject.FindAll<AutoBattlesContainer>().Length == 1);
        Assert.Equal(usual, RenderSettings.TargetRate);
        Assert.Equal(GraphicsQuality.Best, Globals.Get().settings.GraphicsQuality);
    }

    [Fact]
    public void ManyBattlesAreFoughtWithoutAWindow()
    {
        using var world = GameWorld.Open();
        Open();
        world.Step(1 / 30f);
        var choice = Assert.Single(SceneObject.FindAll<AutoBattlesContainer>());
        choice.RunHeadless.On = true;
        choice.OnStartAutoBattle();
        var popup = Assert.Single(SceneObject.FindAll<HeadlessBattleRunnerPopup>());
        popup.ThreadSlider.Value = 2;
        // The switch is told from the others by the name of the object it sits on.
        popup.GetInChildren<Toggle>().First(it => it.Transform.Parent!.SceneObject.Name == "Keep all recordings").On = true;
        var before = Recordings();
        popup.OnStartPressed();
        Beside.Wait(() => Battles() >= 5, () => world.Step(1 / 30f));
        popup.HandleOnCloseTapped();
        Assert.Contains("Stopped", popup.InfoText.Text);
        // Not exactly 5: battles can go on ending until the popup is closed.
        Assert.InRange(Battles(), 5, int.MaxValue);
        Assert.Contains("error count: 0", popup.InfoText.Text);
        // The panel counts once a second, and the last battle may still be writing.
        Beside.Wait(() => choice.GetInChildren<TextLabel>().Any(label => label.Text == $"Share {Recordings().Length} Reports"), () => world.Step(1 / 30f));
        var kept = Recordings().Except(before).ToList();
        Assert.NotEmpty(kept);
        kept.ForEach(File.Delete);

        // Several can end within one frame.
        int Battles() => int.Parse(Regex.Match(popup.InfoText.Text, @"battle count: (\d+)").Groups[1].Value);
    }

    /// <summary>
    /// The drawn number stands in for chance and is compared with the weights added up, in
    /// hundredths, the border included. With weights of 0.5 each, 50 still gives the first and 51
    /// the second. With a first weight of 0, a draw of 0 still gives the first and 1 the second.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "first")]
    [InlineData(50, 50, "first")]
    [InlineData(50, 51, "second")]
    [InlineData(0, 1, "second")]
    public void TestsAreDrawnByTheirWeights(int firstWeight, int drawn, string expected) => Assert.Equal(
        expected, StartAutomaticBattlesCommand.ChooseByWeight([new() { name = "first", weight = firstWeight / 100f }, new() { name = "second", weight = 0.5f }], _ => drawn).name);

    /// <summary>Heroes and enemies alike, on either side.</summary>
    [Fact]
    public void AllUnitsCanBeDrawn()
    {
        using var world = GameWorld.Open();
        var content = Open();
        world.Step(1 / 30f);
        // The screen is there but not active, so it has to be asked for expressly.
        var screen = Assert.Single(SceneObject.FindAll<SandboxScreen>(inactive: true));
        OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> units = [];
        foreach (var unit in screen.WhitelistedUnits) units.Add(unit, AutoBattleUnitPickPattern.Sometimes);
        // The fixed seed draws the same battles in each run as long as the content stays the same.
        EndlessPvpBattleConfig endless = new(units, null, screen.AvailableBoards[GameMode.PvP].ConvertAll(board => board.Board.BoardId)) { Random = new(1) };
        BattleConfigBuilder builder = new(Globals.Get().unitProgression, new(content.Config, content.Tiles), new NullLogger(), id => content.Boards.Find(board => board.Id == id));
        HashSet<string> drawn = [];
        for (var i = 0; i < 300; i++)
        {
            var battle = builder.GetHotseatConfig(endless.GenerateSandboxBattleConfig());
            foreach (var unit in battle.PredefinedUnits.SelectMany(side => side.Units))
            {
                // A unit placed on the board must also be described in the battle's own list of
                // units.
                Assert.Contains(battle.Units, known => known.Id == unit.UnitId);
                drawn.Add(unit.UnitId);
            }
        }
        // Chance may leave some out, so a little over nine tenths is enough: of 100 units at least
        // 91 different ones have to turn up.
        Assert.True(drawn.Count > units.Count * 0.9, $"{drawn.Count} of {units.Count}");
    }

    /// <summary>A boss that stands on several tiles cannot be pushed onto one, nor change places.</summary>
    [Fact]
    public void NobodyPushesTheBoss()
    {
        using var world = GameWorld.Open();
        var content = Open();
        world.Step(1 / 30f);
        var heroes = Assert.Single(SceneObject.FindAll<SandboxScreen>(inactive: true)).WhitelistedUnits;
        OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> units = [];
        foreach (var unit in heroes) units.Add(unit, AutoBattleUnitPickPattern.Sometimes);
        BattleConfigBuilder builder = new(Globals.Get().unitProgression, new(content.Config, content.Tiles), new NullLogger(), id => content.Boards.Find(board => board.Id == id));
        // All configurations are drawn here, one after the other, before any battle is played. The
        // threads below then share only the finished list and not the builder.
        DrawnBattles battles = new([.. Enumerable.Range(0, Battles).Select(seed =>
            builder.GetHotseatConfig(new EndlessGuildBossBattleConfig(units, null) { Random = new(FirstBattle + seed) }.GenerateSandboxBattleConfig()))]);
        // Nothing runs on this line yet: the query is carried out when the errors are grouped
        // below.
        var errors = Enumerable.Range(0, Battles).AsParallel().WithDegreeOfParallelism(4).SelectMany(seed => HeadlessBattle.Play(battles, FirstBattle + seed, verify: false).Errors);
        // Equal errors are put together, so a failure shows each kind once with its number.
        Assert.Empty(errors.GroupBy(error => error.Key).Select(kind => $"{kind.Count()} times {kind.First()}"));
    }

    // In the first of these a charge meets the boss.
    private const int FirstBattle = 255, Battles = 40;

    private sealed class DrawnBattles(List<BattleConfiguration> battles) : IBattleSource
    {
        /// <summary>
        /// Seeds start at FirstBattle: 255 gives the first entry and 294 the last of the 40. Any
        /// other seed is outside the list and throws.
        /// </summary>
        public BattleConfiguration Create(int seed) => battles[seed - FirstBattle];
    }

    private static GameContent Open()
    {
        var content = new ContentBattleSource(1).Content;
        BattleScene.Open(KalnScene.KalnEndlessBattles, content, new LocalPlayer(content, null).Progression);
        return content;
    }

    private static string[] Recordings()
    {
        var folder = Path.Combine(PathHelper.GetPersistentDataPath(), "replays", "autobattles");
        // The folder may not exist before the first recording, and GetFiles would throw then.
        return Directory.Exists(folder) ? Directory.GetFiles(folder) : [];
    }

    /// <summary>Until somebody has had a turn.</summary>
    private static KalnMainView WaitForBattle(World world, KalnMainView? last)
    {
        // The previous battle's view can still be there, so it is left out; with null any view
        // will do. Runner and state are checked before the turns are read, since a new view may
        // not have them ready.
        KalnMainView? view = null;
        Run(world, () => (view = SceneObject.FindAll<KalnMainView>().FirstOrDefault(found => found != last)) is { Runner: { } runner }
            && runner.Match.GetState().IsInitialized() && runner.Match.GetState().GetMatchTurn().GetAmountOfTurnsEnded(0) > 1);
        return view!;
    }

    private static void Run(World world, Func<bool> isDone)
    {
        // Limited by frames and not by the clock: 40,000 steps of a fifteenth of a second are
        // about 44 minutes of game time. The condition is asked again afterwards, so it must still
        // hold then.
        for (var frame = 0; frame < 40_000 && !isDone(); frame++) world.Step(1 / 15f);
        Assert.True(isDone());
    }
}
