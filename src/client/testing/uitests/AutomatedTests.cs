using System.Collections;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>One step of a test. It runs once, and reports its end.</summary>
public abstract class AutomatedTestStep : Asset
{
    public Action OnFinished = () => { };

    /// <param name="runner">Runs the parts of the step that take longer than a frame.</param>
    public abstract void Run(Behaviour runner);
}

/// <summary>A test with its steps in their order.</summary>
public sealed class AutomatedTest : Asset
{
    public List<AutomatedTestStep> Steps = [];
}

public sealed class AutomatedTests : Asset
{
    public List<AutomatedTest> Tests = [];
}

/// <summary>Loads a scene. That of battles starts the battle that <see cref="SetupBattleTestStep"/> has prepared.</summary>
public sealed class LoadSceneTestStep : AutomatedTestStep
{
    public KalnScene SceneId = KalnScene.KalnBattle;

    public override void Run(Behaviour runner)
    {
        if (SceneId == KalnScene.KalnBattle && SetupBattleTestStep.Initialization is { } battle) Loader.LoadBattle(battle);
        else Loader.LoadTools(SceneId);
        runner.Run(Wait());

        IEnumerator Wait()
        {
            while (Loader.IsLoading()) yield return null;
            OnFinished();
        }
    }
}

public sealed class PressButtonTestStep : AutomatedTestStep
{
    /// <summary>The name of the button, or the path to it.</summary>
    public string ButtonName = "";

    /// <exception cref="InvalidOperationException">There is no such button.</exception>
    public override void Run(Behaviour runner)
    {
        var button = SceneObject.Find(ButtonName)?.GetInChildren<Button>(inactive: true).FirstOrDefault() ?? throw new InvalidOperationException($"There is no button {ButtonName}");
        button.Clicked.Send();
        OnFinished();
    }
}

public sealed class SetupBattleTestStep : AutomatedTestStep
{
    public BattleConfiguration Battle = null!;

    /// <summary>The settings of the next battle.</summary>
    public static KalnMainInitialization? Initialization { get; private set; }

    public override void Run(Behaviour runner)
    {
        Initialization = new()
        {
            ProvidedBattle = true, StartingBattle = Battle, StartingGameMode = new TestSceneBattleModeSource(Battle, new(Battle, Globals.Get().userProgression?.UnitProgression), Globals.Get().menuSystems),
        };
        OnFinished();
    }
}

public sealed class TapTileTestStep : AutomatedTestStep
{
    /// <summary>The name of the tile, such as "Tile_0_0".</summary>
    public string TileName = "";

    /// <exception cref="InvalidOperationException">No battle has such a tile in sight.</exception>
    public override void Run(Behaviour runner)
    {
        var views = SceneObject.FindAll<KalnMainView>() is [{ GameViews: { } shown }, ..] ? shown : null;
        var tile = views?.GetAllTiles().Find(it => TileName == $"Tile_{it.LogicalPosition.Column}_{it.LogicalPosition.Row}") ?? throw new InvalidOperationException($"There is no tile {TileName} in sight");
        var at = SceneObject.FindTagged("MainCamera")[0].Get<Camera>()!.WorldToScreen(tile.Position);
        AutoBotUtils.ClickAt(at.X, at.Y);
        OnFinished();
    }
}

/// <summary>The base of components that create the steps of a test.</summary>
public abstract class AutomatedTestSuite : Behaviour
{
    public abstract List<AutomatedTestStep> Initialize();
}

/// <summary>Starts a battle for each unit.</summary>
public sealed class MoveAllCharacters : AutomatedTestSuite
{
    public BoardConfiguration Board = null!;
    public KalnUniverse Universe = null!;
    public KalnUnitType? DefaultUnitEnemy;

    public override List<AutomatedTestStep> Initialize() =>
    [
        .. Universe.Units.SelectMany(_ => (AutomatedTestStep[])
        [
            new SetupBattleTestStep { Battle = PressAllBattleButtons.CreateBattle(Universe, Board) }, new LoadSceneTestStep(),
            new TapTileTestStep { TileName = "Tile_0_0" }, new TapTileTestStep { TileName = "Tile_0_1" }, new TapTileTestStep { TileName = "Tile_0_1" },
        ]),
    ];
}

/// <summary>Starts a battle and ends a turn.</summary>
public sealed class PressAllBattleButtons : AutomatedTestSuite
{
    public BoardConfiguration Board = null!;
    public KalnUniverse Universe = null!;
    public KalnUnitType? DefaultUnitPlayer, DefaultUnitEnemy;

    public override List<AutomatedTestStep> Initialize() => [new SetupBattleTestStep { Battle = CreateBattle(Universe, Board) }, new LoadSceneTestStep(), new PressButtonTestStep { ButtonName = "EndTurn" }];

    internal static BattleConfiguration CreateBattle(KalnUniverse universe, BoardConfiguration board)
    {
        var battle = SampleBattle.Get(universe.GetTileConfigurations(), board, [new() { Id = (PlayerId)0 }, new() { Id = (PlayerId)1 }], noAutomaticUnitTurnsMode: false);
        BattleConfigBuilder.RemovePlacesOfAbsentPlayers(battle);
        return battle;
    }
}

/// <summary>Runs the suites in the game.</summary>
public sealed class AutomatedTestSuites : UITest
{
    [UITest]
    public IEnumerator PressAllBattleButtons()
    {
        var suite = SceneObject.Add<PressAllBattleButtons>();
        (suite.Universe, suite.Board) = (Globals.Get().currentKalnUniverse, Globals.Get().currentKalnUniverse.Boards[0]);
        return Drive(suite.Initialize());
    }

    /// <summary>Fights as many battles as there are units.</summary>
    [UITest(IsOnlyByName = true)]
    public IEnumerator MoveAllCharacters()
    {
        var suite = SceneObject.Add<MoveAllCharacters>();
        (suite.Universe, suite.Board) = (Globals.Get().currentKalnUniverse, Globals.Get().currentKalnUniverse.Boards[0]);
        return Drive(suite.Initialize());
    }

    public IEnumerator Drive(IEnumerable<AutomatedTestStep> steps)
    {
        foreach (var step in steps)
        {
            var isDone = false;
            step.OnFinished = () => isDone = true;
            step.Run(this);
            while (!isDone) yield return null;
            yield return null;
        }
    }
}
