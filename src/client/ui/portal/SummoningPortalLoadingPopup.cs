using System.Collections;
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<SummoningPortalLoadingPopup> summoningLoading => field ??= Create<SummoningPortalLoadingPopup>();
}

/// <summary>Nobody can do anything while the answer of a server is on its way, but not for long.</summary>
public sealed class SummoningPortalLoadingPopup : PanelPopup
{
    private Routine? _timeout;

    protected override float Width => 620;
    protected override bool HasCloseButton => false;
    protected override bool ClosesBesidePanel => false;

    public void Show(float seconds, Action onTimeout)
    {
        ShouldCloseOnBackButtonTap = false;
        AnimateShow();
        Stop(_timeout);
        _timeout = Run(End());

        IEnumerator End()
        {
            yield return new WaitSeconds(seconds);
            _timeout = null;
            onTimeout();
        }
    }

    protected override void Build()
    {
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        Light("violet", place, Align.MiddleCenter, 0, 0, 300, 300, "rays").Flow().Spin(60);
        Text("UI/Portal_Opening", "heading.center", Body);
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        Stop(_timeout);
        _timeout = null;
    }
}
