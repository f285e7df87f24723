/*
 * Offers the server checks as a page of the debug menu: a status text, a button that starts the
 * chosen checks, and a toggle for each check. They share one static run, so its progress outlives
 * the page, and the text is built anew from that run whenever it is asked for.
 */
namespace KalnClient;

/// <summary>Tests requests to the server that players rarely need. The progress is shown whenever the menu is open.</summary>
public sealed class ServerChecksPanel : DebugPanel
{
    private static ServerCheckRun? _run;

    public override string Name => "Server checks";
    public override int Order => 46;

    /// <summary>
    /// Created on first use. The toggles and the button must work on the same run, or a choice
    /// would have no effect.
    /// </summary>
    internal static ServerCheckRun Checks => _run ??= new();

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugText(() => Describe(Checks)),
        new DebugButton("Do the chosen checks", () =>
        {
            Menus.HideAllMenus();
            Menus.viewCommandExecutor.ToHome(false);
            Checks.RunAllTests();
        })
        {
            IsDangerous = true, Note = "They change the player, whom the computer leads meanwhile.",
            Obstacle = () => IsInBattle ? "A battle has to end first" : Checks.State == TestRunState.Running ? "They are at it" : null,
        },
        .. Checks.Checks.Select(check => new DebugToggle(check.Name, () => !check.IsSkipped, isOn => Checks.SetSkip(check, !isOn)) { Note = check.Program.Help }),
    ];

    internal static string Describe(ServerCheckRun run)
    {
        // The cast cuts off fractions, so 12.9 seconds are shown as 12s.
        var seconds = $"{(int)run.Duration.TotalSeconds}s";
        var state = run.State switch
        {
            TestRunState.Running => $"Running for {seconds}", TestRunState.Succeeded => $"Succeeded after {seconds}", TestRunState.Failed => $"Failed after {seconds}", _ => "Not started",
        };
        return string.Join('\n', run.Checks.Select(Describe).Prepend($"Tests: {state}"));
    }

    private static string Describe(ServerCheck check)
    {
        var mark = check.State switch
        {
            TestRunState.Running => "<color=#00FFFF>[ ]</color>", TestRunState.Succeeded => "<color=green>[X]</color>", TestRunState.Failed => "<color=red>[E]</color>",
            _ => check.IsSkipped ? "<color=#AAAAAA>[ ]</color>" : "[ ]",
        };
        // A skipped check is grey, whatever its default. The yellow mark is left for a check that
        // is skipped by default but has been switched on.
        return $"{mark}     {(check.IsSkipped ? $"<color=#AAAAAA>[Skipped] {check.Name}</color>" : check.IsDefaultSkip ? $"<color=#FFFF00>[Include]</color> {check.Name}" : check.Name)}";
    }
}
