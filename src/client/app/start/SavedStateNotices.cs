using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells the player that his progress can't be saved, for as long as this is the case. It also reports once what has happened to a damaged file or to a battle that was left.</summary>
public sealed class SavedStateNotices : Behaviour
{
    private const int Order = 930;

    /// <summary>The frames until the loading screen has disappeared from the picture. The message waits for them.</summary>
    private const int FramesToDraw = 3;

    private MenuSystems _menus = null!;
    private Func<bool> _isSavingFailing = null!;
    private SavedStateRecovery? _recovery;
    private LeftBattle? _leftBattle;
    private int _framesSeen;
    private SceneObject _notice = null!;

    internal static SavedStateNotices Create(MenuSystems menus, Func<bool> isSavingFailing, SavedStateRecovery? recovery, LeftBattle? leftBattle)
    {
        var layer = Layer("SavedState", Order);
        layer.KeepAcrossScenes = true;
        var it = layer.Add<SavedStateNotices>();
        (it._menus, it._isSavingFailing, it._recovery, it._leftBattle) = (menus, isSavingFailing, recovery, leftBattle);
        var notice = Row(layer, 16, "line.enemy");
        At(notice, Align.UpperCenter, 0, -120, 980, 110).Padding = new(24, 24, 12, 12);
        Sign("info", "gold", notice, 56);
        Text("UI/SavedState_NotSaved", "body", notice).Grow().Wrap = true;
        it._notice = notice.SceneObject;
        it._notice.SetActive(false);
        return it;
    }

    protected override void OnFrame()
    {
        if (_notice.ActiveSelf != _isSavingFailing()) _notice.SetActive(!_notice.ActiveSelf);
        // A player who is already in the next battle needs no message about the last one.
        if (RunningBattle.IsBattleActive) _leftBattle = null;
        // The message waits until there is a page or a battle behind it. A player who has lost his progress starts with a battle.
        if (_recovery == null && _leftBattle == null || Loader.IsLoading() || _menus.IsPopupOpen || !RunningBattle.IsBattleActive && _menus.PageOnTop == null)
        {
            _framesSeen = 0;
            return;
        }
        if (++_framesSeen < FramesToDraw) return;
        if (_recovery is { } recovery)
        {
            _recovery = null;
            _menus.viewCommandExecutor.ShowSimpleMessagePopup(text => Tell(text, recovery));
            return;
        }
        // The message also names the effect on the rating, with the same text as for a surrender.
        var told = _leftBattle switch
        {
            { Mode: GameMode.PvP } => "UI/SavedState_LeftArena",
            { Mode: GameMode.SyncPVP } => "UI/SavedState_LeftMatch",
            { Mode: GameMode.MachinesOfWarEvent } => "UI/SavedState_LeftRun",
            // Units are exhausted only when the battle has begun.
            { Mode: GameMode.GuildWars, HasBegun: true } => "UI/SavedState_LeftWar",
            { Mode: GameMode.GuildBoss or GameMode.Survival or GameMode.Waves or GameMode.LegendaryEvent, HasBegun: true, IsGivenUp: true } => "UI/SavedState_LeftWithGains",
            _ => "UI/SavedState_LeftBattle",
        };
        _leftBattle = null;
        _menus.viewCommandExecutor.ShowSimpleMessagePopup(text => text.Show(told));
    }

    private static void Tell(Localize text, SavedStateRecovery recovery)
    {
        if (recovery.From is { } from) text.Show($"UI/SavedState_{recovery.Fault}", ("TIME", $"{Numbers.Write(from)}, {from:HH:mm}"));
        else text.Show("UI/SavedState_Lost");
    }
}
