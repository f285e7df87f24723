using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Tells what goes on in the battle that is fought.</summary>
public sealed class DebugBattlePanel : DebugPanel
{
    private const int LastLines = 40;

    public override string Name => "Battle";
    public override int Order => -10;
    public override bool IsThere => Runner != null;

    private static KalnMainView? View => SceneObject.FindAll<KalnMainView>().FirstOrDefault();
    private static KalnRunner? Runner => View?.Runner;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugButton("Copy the replay", () => Copy(View?.GetRecordedReplay() is { } replay ? ReplaySerializer.SerializeReplay(replay, false) : "")),
        new DebugHeading("Units"), new DebugText(() => Runner is { } runner ? DescribeUnits((MatchState)runner.Match.GetState()) : ""),
        new DebugHeading("Last effects"), new DebugText(() => string.Join(", ", EffectPool.Last.Select(it => it.IsNew ? $"{it.Name} (new)" : it.Name))),
        .. View?.Initialization.StartingGameMode is SyncPvpGameModeSource live
            ? [new DebugHeading("Live match"), new DebugButton("Lose the connection", live.GetSynchronousRunner().Debug_ServerSideDisconnect) { Note = "The server cuts it." },
                new DebugText(() => string.Join("\n", live.GetSynchronousRunner().GetDebugData().TakeLast(LastLines)))] : Array.Empty<DebugElement>(),
    ];

    /// <summary>Each with what lies on it.</summary>
    private static string DescribeUnits(MatchState state)
    {
        var effects = state.GetPool(EntityPool.PlayingEffects).ConvertAll(it => it.GetComponent<EffectComponent>());
        return string.Join("\n", state.GetPool(EntityPool.AllUnits).Select(unit =>
            $"{unit.GetComponent<UnitComponent>().Id} ({unit.Id}): {string.Join(", ", effects.Where(it => it.AppliedTargetIds.Contains(unit.Id)).Select(it => it.EffectType))}"));
    }

    private void Copy(string text) => Menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, text);
}
