using System.Collections;
using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<LoadingPopup> loadingPopup => field ??= Create<LoadingPopup>();
}

public sealed partial class ViewCommandExecutor
{
    public void ShowLoadingPopupWithTimeout(string term, float seconds, Action onTimeout) => menus.loadingPopup.Get()!.Show(term, seconds, onTimeout);
    public void HideLoadingPopup() => menus.loadingPopup.Try(it => it.AnimateHide());
}

/// <summary>Nobody can do anything while an answer is on its way, but not for long.</summary>
public sealed class LoadingPopup : PanelPopup
{
    private const float SignSize = 96;

    private TextLabel _words = null!;
    private Routine? _timeout;

    protected override float Width => 620;
    protected override bool HasCloseButton => false;
    protected override bool ClosesBesidePanel => false;

    public void Show(string term, float seconds, Action onTimeout)
    {
        ShouldCloseOnBackButtonTap = false;
        _words.Say(term);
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
        Sign("again", "muted+30", place, SignSize).SceneObject.Add<Turning>();
        _words = Text("", "heading.center", Body);
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        Stop(_timeout);
        _timeout = null;
    }
}
