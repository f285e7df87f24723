using System.Globalization;
using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells the player when progress cannot be saved, for as long as that lasts, and once what became of a saved game that was not whole.</summary>
public sealed class SavedStateNotices : Behaviour
{
    private const int Order = 930;

    private MenuSystems _menus = null!;
    private Func<bool> _isSavingFailing = null!;
    private SavedStateRecovery? _recovery;
    private SceneObject _notice = null!;

    internal static SavedStateNotices Create(MenuSystems menus, Func<bool> isSavingFailing, SavedStateRecovery? recovery)
    {
        var layer = Layer("SavedState", Order);
        layer.KeepAcrossScenes = true;
        var it = layer.Add<SavedStateNotices>();
        (it._menus, it._isSavingFailing, it._recovery) = (menus, isSavingFailing, recovery);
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
        // Not before there is something to go back to.
        if (_recovery is not { } recovery || Loader.IsLoading() || !_menus.home.IsInstantiated() || _menus.home.Get()!.IsHidden() || _menus.IsPopupOpen) return;
        _recovery = null;
        _menus.viewCommandExecutor.ShowSimpleMessagePopup(text => Tell(text, recovery));
    }

    private static void Tell(Localize text, SavedStateRecovery recovery)
    {
        if (recovery.From is { } from) text.Show($"UI/SavedState_{recovery.Fault}", ("TIME", from.ToString("yyyy-MM-dd, HH:mm", CultureInfo.InvariantCulture)));
        else text.Show("UI/SavedState_Lost");
    }
}
