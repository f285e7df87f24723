using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<LoadingPopup> loadingPopup => field ??= Create<LoadingPopup>();
    public IMenu<GenericSpinnerPopup> genericSpinner => field ??= Create<GenericSpinnerPopup>();
}

public sealed partial class ViewCommandExecutor
{
    public void ShowLoadingPopupWithTimeout(string term, float seconds, Action onTimeout) => menus.loadingPopup.Get()!.Show(term, seconds, onTimeout);
    public void ShowLoadingPopupWithTimeout(string term, float seconds, Action onTimeout, Action onClosed) => menus.loadingPopup.Get()!.Show(term, seconds, onTimeout, onClosed);
    public void HideLoadingPopup() => menus.loadingPopup.Try(it => it.AnimateHide());

    public void ShowLoadingErrorPopup(string term, Action? onClose)
    {
        HideLoadingPopup();
        ShowSimpleMessagePopup(term, onClose);
    }
}

internal static class LoadingExtensions
{
    private const float SecondsToRead = 1;

    /// <summary>For answers that mostly come at once: the popup stays until it can be read, and what it waited for appears behind it.</summary>
    public static void HideLoadingPopupAfter(this IViewCommandExecutor commands, Action show) => Tween.Pause(SecondsToRead).OnDone(() =>
    {
        show();
        commands.HideLoadingPopup();
    });
}

/// <summary>Nobody can do anything while an answer is on its way, but not for long.</summary>
public abstract class ALoadingPopup : PanelPopup
{
    private Tween? _timeout;

    protected override float Width => 620;
    protected override bool HasCloseButton => false;

    public void Show(float seconds, Action onTimeout)
    {
        ShouldCloseOnBackButtonTap = false;
        AnimateShow();
        _timeout?.Destroy();
        // Also while another popup covers it.
        _timeout = Tween.Pause(seconds).OnDone(onTimeout);
    }

    /// <summary>The sign that something goes on stands in the middle of it.</summary>
    protected HorizontalLayout Middle()
    {
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        return place;
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        _timeout?.Destroy();
    }

    protected override void OnDestroyed() => _timeout?.Destroy();
}

/// <summary>Waits for something that happens elsewhere. Whoever began that closes it.</summary>
public sealed class GenericSpinnerPopup : PanelPopup
{
    private TextLabel _title = null!, _text = null!;

    protected override bool HasCloseButton => false;
    protected override bool ClosesBesidePanel => false;

    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    /// <param name="titleLocalize">None leaves the line out, as for the text.</param>
    /// <param name="canBeLeft">The back key closes it, for those who know what they give up.</param>
    public void Show(KalnLocalization.LocalizeCallback? titleLocalize, KalnLocalization.LocalizeCallback? textLocalize, bool canBeLeft = false)
    {
        ShouldCloseOnBackButtonTap = canBeLeft;
        foreach (var (label, say) in (ReadOnlySpan<(TextLabel, KalnLocalization.LocalizeCallback?)>)[(_title, titleLocalize), (_text, textLocalize)])
        {
            label.SceneObject.SetActive(say != null);
            say?.Invoke(label.GetOrAddComponent<Localize>());
        }
        AnimateShow();
    }

    protected override void Build()
    {
        _title = Text("", "title.center", Body);
        Sign("again", "cyan", Body, 96).SceneObject.Add<Turning>();
        _text = Text("", "body.center", Body);
    }
}

public sealed class LoadingPopup : ALoadingPopup
{
    private const float SignSize = 96;

    private TextLabel _words = null!;
    private Action? _onClosed;

    /// <summary>What opens meanwhile has to wait too.</summary>
    public override bool ShouldBeAlwaysOnTop => true;

    /// <param name="onClosed">Nobody waits any longer, whoever closed it. Without it there is no way out but the answer.</param>
    public void Show(string term, float seconds, Action onTimeout, Action? onClosed = null)
    {
        _words.Say(term);
        Show(seconds, onTimeout);
        _onClosed = onClosed;
        CloseButton.SceneObject.SetActive(ShouldCloseOnBackButtonTap = onClosed != null);
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        var onClosed = _onClosed;
        _onClosed = null;
        onClosed?.Invoke();
    }

    protected override void Build()
    {
        Sign("again", "muted+30", Middle(), SignSize).SceneObject.Add<Turning>();
        _words = Text("", "heading.center", Body);
    }
}
