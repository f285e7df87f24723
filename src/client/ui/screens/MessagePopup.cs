using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<MessagePopup> messagePopup => field ??= Create<MessagePopup>();
}

/// <summary>A message with one or two buttons.</summary>
public sealed class MessagePopup : PanelPopup
{
    private const int Corner = 40;

    private TextLabel _title = null!, _description = null!;
    private Button _okButton = null!, _cancelButton = null!;
    private Action? _onOkPressed, _onCancelPressed;

    protected override float Width => 860;
    protected override int Order => 900;

    /// <param name="ok">Whether there is a button to agree. okText is its text; null for OK.</param>
    /// <param name="cancel">Whether there is a button to refuse.</param>
    /// <param name="blocking">Whether only a button closes the popup. If there is only one, the back button presses it.</param>
    public void Show(
        string text, bool cancel = false, Action? okCallback = null, Action? cancelCallback = null, bool ok = true, string? okText = null, string? cancelText = null,
        bool immediately = false, string? titleText = null, bool blocking = false)
    {
        _description.Say(text);
        _description.Style(titleText == null ? StyleOf(_description) : "body.center");
        _title.SceneObject.SetActive(titleText != null);
        if (titleText != null) _title.Say(titleText);
        (_onOkPressed, _onCancelPressed, ShouldCloseOnBackButtonTap) = (okCallback, cancelCallback, !blocking);
        Offer(_okButton, ok, okText ?? "UI/UI_Message_Popup_Button_Okay");
        Offer(_cancelButton, cancel, cancelText ?? "UI/UI_Message_Popup_Button_Cancel");
        CloseButton.SceneObject.SetActive(!blocking);
        _okButton.Transform.Parent!.SceneObject.SetActive(ok || cancel);
        if (immediately) ImmediatelyShow();
        else AnimateShow();
    }

    /// <summary>The style of the text. A short one without a title looks like a title.</summary>
    internal static string StyleOf(TextLabel words) => words.Text.Length is > 0 and <= 36 ? "title.center" : "body.center";

    public void OnOk() => Answer(_onOkPressed);
    public void OnCancel() => Answer(_onCancelPressed);

    public void OnClose()
    {
        if (ShouldCloseOnBackButtonTap) OnCancel();
    }

    /// <summary>The popup is kept even when memory is short, as it can be needed at any moment.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public void ClearCallbacks() => (_onOkPressed, _onCancelPressed) = (null, null);
    public override void HandleOnCloseTapped() => OnClose();

    protected override void Build()
    {
        var words = Stack(Body, 24);
        // Keeps the corner free for the button to close.
        words.Padding = new(Corner, Corner, 0, 0);
        _title = Text("", "title.center", words);
        _description = Text("", "body.center", words);
        var answers = Row(Body, 32);
        answers.ExpandWidth = true;
        _cancelButton = Act("UI/UI_Message_Popup_Button_Cancel", "button", answers, OnceRead(OnCancel));
        _okButton = Act("UI/UI_Message_Popup_Button_Okay", "button.primary", answers, OnceRead(OnOk));
    }

    private static void Offer(Button button, bool isOffered, string text)
    {
        button.SceneObject.SetActive(isOffered);
        if (isOffered) button.GetInChildren<TextLabel>(inactive: true)[0].Say(text);
    }

    /// <summary>The callback is cleared first, as it may show the next question in the same popup.</summary>
    private void Answer(Action? then)
    {
        ClearCallbacks();
        AnimateHide();
        then?.Invoke();
    }
}
