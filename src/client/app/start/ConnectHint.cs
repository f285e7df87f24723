using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Reminds players of linking their account, which protects their progress. They can do that in the settings of the menus and of battles.</summary>
public sealed class ConnectHint : Behaviour
{
    private TextLabel _text = null!;

    internal static ConnectHint Create(EngineObject parent)
    {
        var row = Row(parent, 24, "pill.low");
        (row.Padding, row.ChildAlignment) = (new(28, 28, 24, 24), Align.MiddleLeft);
        Sign("person", "gold", row, 56);
        var it = row.SceneObject.Add<ConnectHint>();
        it._text = Text("", "body", row).Grow();
        return it;
    }

    public void Show()
    {
        SceneObject.SetActive(true);
        _text.Say(KalnLocalization.Ui.LoadingViewConnectHint, OperatingSystem.IsIOS() ? DevicePlatform.Ios : DevicePlatform.Desktop);
    }
}
