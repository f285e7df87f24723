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

    /// <summary>Closes the loading popup after a moment, so that it can be read even when the answer comes at once. The action runs first, so that its result appears behind the popup.</summary>
    public static void HideLoadingPopupAfter(this IViewCommandExecutor commands, Action show) => Tween.Pause(SecondsToRead).OnDone(() =>
    {
        show();
        commands.HideLoadingPopup();
    });
}

/// <summary>Base class for popups that block all input for a limited time, while an answer is awaited.</summary>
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
        // The time also runs while another popup covers this one.
        _timeout = Tween.Pause(seconds).OnDone(onTimeout);
    }

    /// <summary>Makes a row for the loading sign in the middle of the popup.</summary>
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

/// <summary>Waits for something that the caller does, who also closes the popup.</summary>
public sealed class GenericSpinnerPopup : PanelPopup
{
    private TextLabel _title = null!, _text = null!;

    protected override bool HasCloseButton => false;
    protected override bool ClosesBesidePanel => false;

    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    /// <param name="titleLocalize">The title; null for none. The same holds for the text.</param>
    /// <param name="canBeLeft">Whether the back button closes the popup.</param>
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

    /// <summary>Popups that open meanwhile stay below this one.</summary>
    public override bool ShouldBeAlwaysOnTop => true;

    /// <param name="onClosed">Called when the popup was closed in any way, also by the player. Null when it can't be closed by the player.</param>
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
