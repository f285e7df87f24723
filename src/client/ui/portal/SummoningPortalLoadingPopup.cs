using Engine;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<SummoningPortalLoadingPopup> summoningLoading => field ??= Create<SummoningPortalLoadingPopup>();
}

/// <summary>Shows the opening gate while the server's answer is awaited.</summary>
public sealed class SummoningPortalLoadingPopup : ALoadingPopup
{
    /// <summary>The resource bar is hidden, as its amounts only change with the answer.</summary>
    public override void AnimateShow()
    {
        ViewCommandExecutor.HideResourceBar();
        base.AnimateShow();
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        Menus.ShowBarsOfPage();
    }

    protected override void Build()
    {
        Light("violet", Middle(), Align.MiddleCenter, 0, 0, 300, 300, "rays").Flow().Spin(60);
        Text("UI/Portal_Opening", "heading.center", Body);
    }
}
