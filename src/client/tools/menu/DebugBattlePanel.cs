/*
 * Shows the running battle to developers: its units and effects, the use of the effect pool, the
 * decisions of the computer and the data of a live match. The page is there only while the scene
 * has a KalnMainView with a Runner, and both are looked up anew on each use. Following the
 * computer registers the shared DecisionLog with the view; the log receives the battle through
 * SetState and adds a line in StartCalculationForPlayer, and the page shows the latest lines.
 */
using Engine;
using KalnBattle;
using KalnBattle.AI;

namespace KalnClient;

/// <summary>Describes the battle that is being fought.</summary>
public sealed class DebugBattlePanel : DebugPanel
{
    /// <summary>
    /// LastLines limits what the page shows of the decisions and of a live match; the button that
    /// copies the match's lines takes them all. LastAsked limits the list of requested effects.
    /// </summary>
    private const int LastLines = 40, LastAsked = 10;
    /// <summary>
    /// Static like _followed, so the lines and the state of the toggle do not depend on one panel
    /// object.
    /// </summary>
    private static readonly DecisionLog _decisions = new();
    private static KalnMainView? _followed;
    private readonly BattleOrders _orders = new();

    public override string Name => "Battle";
    public override int Order => -10;
    public override bool IsThere => Runner != null;
    public override bool NeedsPlayer => false;

    /// <summary>
    /// Searches the scene at each call instead of keeping the view, so a view that has gone is not
    /// used by mistake. Null without a battle.
    /// </summary>
    private static KalnMainView? View => SceneObject.FindAll<KalnMainView>().FirstOrDefault();
    private static KalnRunner? Runner => View?.Runner;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugButton("Copy the replay", () =>
        {
            // Without a recording the clipboard stays as it is.
            if (ReplayViewHelper.GetCurrentReplay() is { } replay) Copy(ReplaySerializer.SerializeReplay(replay, false));
        }),
        new DebugHeading("Units"), new DebugText(() => Runner is { } runner ? DescribeUnits((MatchState)runner.Match.GetState()) : ""),
        // Orders are not offered in a live match, as the other device would not know of them.
        .. Runner is { } runner && View?.Initialization.StartingGameMode is not SyncPvpGameModeSource ? _orders.GetElements(runner) : [],
        new DebugHeading("Last effects"), new DebugText(() => string.Join(", ", EffectPool.Last.Select(it => it.IsNew ? $"{it.Name} (new)" : it.Name))),
        new DebugText(() => string.Join("\n", EffectPool.Asked.Take(LastAsked).Select(Describe))),
        new DebugText(() => string.Join("\n", EffectPool.GetInstance().Statistics.Select(it => $"{it.Name}: {it.Count}"))),
        new DebugToggle("Effects without the pool", () => EffectPool.GetInstance().IsDisabled, isOn => EffectPool.GetInstance().IsDisabled = isOn) { Note = "What still looks wrong then is not the pool's fault." },
        new DebugHeading("Computer"), new DebugToggle("Follow its decisions", () => _followed == View, Follow), new DebugText(() => string.Join("\n", _decisions.Lines.TakeLast(LastLines))),
        new DebugHeading("Live match"), .. View?.Initialization.StartingGameMode is SyncPvpGameModeSource live
            ? [new DebugButton("PvP Server Disconnect", live.GetSynchronousRunner().Debug_ServerSideDisconnect) { Note = "The server cuts it." },
                new DebugButton("Copy all of its lines", () => Copy(string.Join("\n", live.GetSynchronousRunner().GetDebugData()))),
                new DebugText(() => string.Join("\n\n", live.GetSynchronousRunner().GetDebugData().TakeLast(LastLines)))] : (DebugElement[])[new DebugText(() => "Not initialised.")],
    ];

    private static void Follow(bool isOn)
    {
        if (isOn) View?.RegisterAiLogger(_decisions);
        else View?.UnregisterAiLogger(_decisions);
        // Keeps the view instead of a flag. The next battle has another view, so the toggle then
        // reads as off until the log is registered there too.
        _followed = isOn ? View : null;
    }

    /// <summary>
    /// Has three endings: "not there" if nothing was found, "3, 1 still played" if one of three is
    /// still playing, and just "3" if none is.
    /// </summary>
    private static string Describe(EffectTriggeredData asked) =>
        $"{asked.Name} - {asked.Source}: {(asked.Found == 0 ? "not there" : asked.StillPlaying > 0 ? $"{asked.Found}, {asked.StillPlaying} still played" : $"{asked.Found}")}";

    /// <summary>Describes each unit with its effects.</summary>
    private static string DescribeUnits(MatchState state)
    {
        // Collected once, as each unit searches the whole list. An effect with several targets is
        // listed under each of them. The title "Effects:" comes with the first match, so units
        // without effects get none.
        var effects = state.GetPool(EntityPool.PlayingEffects).ConvertAll(it => it.GetComponent<EffectComponent>());
        return string.Join("\n", state.GetPool(EntityPool.AllUnits).Select(unit =>
            $"{unit.GetComponent<UnitComponent>().Id} ({unit.Id})\n{string.Concat(effects.Where(it => it.AppliedTargetIds.Contains(unit.Id)).Select((it, i) => $"{(i == 0 ? "Effects:\n" : "")}{it.EffectType}\n"))}"));
    }

    private void Copy(string text) => Menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, text);
}

public static class ReplayViewHelper
{
    /// <summary>Returns the recording of the current battle; null without one.</summary>
    public static Replay? GetCurrentReplay() => SceneObject.FindAll<KalnMainView>().FirstOrDefault()?.GetRecordedReplay();
}

/// <summary>Logs each decision of the computer, with the units that it had considered in the turn until then.</summary>
public sealed class DecisionLog : IAILogger
{
    private readonly List<string> _lines = [];
    private IMatchState? _state;

    public IReadOnlyList<string> Lines => _lines;

    /// <summary>Sets the battle. The log is emptied when another one begins.</summary>
    public void SetState(IMatchState state)
    {
        // Compares the objects, not their contents: setting the same battle again keeps the lines.
        if (_state != state) _lines.Clear();
        _state = state;
    }

    public void StartCalculationForPlayer()
    {
        // Nothing is logged before SetState has been called, or while no player has the turn.
        if (_state is not { } state || state.GetCurrentPlayer() is not { } player) return;
        var thought = state.GetPool(EntityPool.AliveUnits).Select(unit => unit.GetComponent<UnitComponent>()).Where(unit => unit.NumAICalculationsThisTurn > 0)
            .Select(unit => $"{unit.Id} {unit.NumAICalculationsThisTurn}");
        // Gives lines such as "Turn 3 of Computer: tank 4, healer 2", where the numbers count the
        // calculations of this turn. Units with a count of 0 are left out.
        var line = $"Turn {state.TurnsStartedByCurrentPlayer()} of {player.GetPlayerComponent()!.Name}: {string.Join(", ", thought)}";
        // Some decisions are reported twice: by the part that decides for the player, and by the one that then picks the unit.
        if (_lines is not [.., var last] || last != line) _lines.Add(line);
    }
}
