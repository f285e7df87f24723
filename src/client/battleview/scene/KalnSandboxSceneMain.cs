/*
 * Runs the scene in which a sandbox battle is set up. OnStarted builds the screen and puts back
 * the saved controls, StartBattle hands the chosen configuration to the battle menus, and
 * OnDestroyed saves the controls. Static fields carry this state and the last result from one
 * visit to the next.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Lets developers configure battles. Their last choice is remembered.</summary>
public sealed class KalnSandboxSceneMain : Behaviour
{
    private static IReadOnlyList<IReadOnlyList<IUnitModel>>? _hotseatUnitsPlayers;

    /// <summary>The values of the controls in their order.</summary>
    private static IReadOnlyList<object>? _controls;

    /// <summary>The result of the last battle; null if it was left.</summary>
    private static string? _result;

    public KalnUniverse Universe = null!;
    public SandboxScreen SandboxScreen = null!;
    public SandboxContainer SandboxContainer => SandboxScreen.SandboxContainer;

    public void StartBattle(ISandboxBattleConfig sandboxConfiguration)
    {
        SandboxContainer.Hide();
        // The callback writes only a static field, so it can run after this object is destroyed.
        Globals.Get().menuSystems.BattleMenus.StartSandboxMatch(sandboxConfiguration, state => _result = GetResult(state));
    }

    protected override void OnStarted()
    {
        var globals = Globals.Get()!;
        var player = globals.userProgression;
        Universe.InitializeVisualization();
        SandboxScreen.Init(player, StartBattle, () => { });
        SandboxContainer.Show(SandboxScreen.WhitelistedUnits, SandboxScreen.AvailableBoards, SandboxScreen.Machines, SandboxScreen.TestBosses);
        if (_controls != null) SandboxContainer.Restore(_controls, _hotseatUnitsPlayers!);
        if (_result != null) (SandboxContainer.Hint.Text, SandboxContainer.Hint.Color) = (_result, Color.White);
        // Cleared once shown, so that a battle that is left later doesn't bring up an old result.
        _result = null;
    }

    protected override void OnDestroyed()
    {
        // SandboxContainer reads through SandboxScreen, so the screen has to be checked first.
        if (SandboxScreen != null && SandboxContainer != null)
            (_hotseatUnitsPlayers, _controls) = ([.. SandboxContainer.HotseatUnitsPlayers.Select(units => units.ToList())], SandboxContainer.Controls);
    }

    /// <summary>
    /// Running out of rounds is tested first, and then no winner is looked up.
    /// </summary>
    private static string GetResult(IMatchState state) => state.GetMatch().EndReason == BattleWinnerReason.OutOfRounds ? "The rounds are over." : state.GetTeam(state.Get(state.GetMatch().WinnerId))?.TeamId switch
    {
        null => "Nobody has won.",
        TeamId.Team1_Default => "Player 1 has won.",
        _ => "Player 1 has lost.",
    };
}
