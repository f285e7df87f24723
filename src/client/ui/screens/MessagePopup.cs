#nullable disable annotations
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A message with at most two answers.</summary>
public sealed class MessagePopup : KalnBasePopup
{
    private const int Order = 900;
    private const float Width = 820, ButtonHeight = 112;

    internal TextLabel okButtonText, cancelButtonText, title, description;
    internal Button okButton, cancelButton;
    internal SceneObject TitleContainer;
    private Image _panel;
    private Action _onOkPressed, _onCancelPressed;
    private bool _blocking;

    /// <param name="ok">Offers to agree, in these words or with OK.</param>
    /// <param name="cancel">Offers to refuse.</param>
    /// <param name="blocking">Only an answer closes it.</param>
    public void Show(
        string text, bool cancel = false, Action okCallback = null, Action cancelCallback = null, bool ok = true, string okText = null, string cancelText = null, bool immediately = false,
        string titleText = null, bool blocking = false)
    {
        description.Text = text;
        okButton.SceneObject.SetActive(ok);
        cancelButton.SceneObject.SetActive(cancel);
        TitleContainer.SetActive(titleText != null);
        title.Text = titleText?.ToUpperInvariant() ?? "";
        (_onOkPressed, _onCancelPressed, _blocking) = (okCallback, cancelCallback, blocking);
        if (ok) okButtonText.Text = (okText ?? HudTexts.Get("UI/UI_Message_Popup_Button_Okay")).ToUpperInvariant();
        if (cancel) cancelButtonText.Text = (cancelText ?? HudTexts.Get("UI/UI_Message_Popup_Button_Cancel")).ToUpperInvariant();
        Arrange(titleText != null, ok, cancel);
        if (immediately) ImmediatelyShow();
        else AnimateShow();
    }

    public void OnOk() => Answer(_onOkPressed);
    public void OnCancel() => Answer(_onCancelPressed);

    public void OnClose()
    {
        if (!_blocking) OnCancel();
    }

    public void ClearCallbacks() => (_onOkPressed, _onCancelPressed) = (null, null);
    public override void HandleOnCloseTapped() => OnClose();

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        Shape.New<Image>("Scrim", "scrim", this).Stretch().RaycastTarget = true;
        _panel = Panel("panel", this, Align.MiddleCenter, 0, 0, Width, 400);
        (Content, _panel.RaycastTarget) = (_panel.RectTransform, true);
        title = Text("", "title.center", _panel, Align.UpperCenter, 0, -28, Width - 60, 76, Align.MiddleCenter);
        TitleContainer = title.SceneObject;
        description = Text("", "body.center", _panel, Align.UpperCenter, 0, 0, Width - 80, 100, Align.MiddleCenter);
        (description.Wrap, description.FontSize) = (true, 34);
        (okButton, okButtonText) = Choice("Ok", "button.primary", OnOk);
        (cancelButton, cancelButtonText) = Choice("Cancel", "button", OnCancel);
        SceneObject.SetActive(false);

        (Button, TextLabel) Choice(string name, string style, Action onTap)
        {
            var button = At(Shape.New<Button>(name, style, _panel).Text(" "), Align.LowerCenter, 0, 32, 340, ButtonHeight);
            button.Clicked.Add(onTap);
            return (button, button.GetInChildren<TextLabel>(inactive: true)[0]);
        }
    }

    /// <summary>As high as the text needs.</summary>
    private void Arrange(bool hasTitle, bool ok, bool cancel)
    {
        var (above, below) = (hasTitle ? 118f : 44, ok || cancel ? ButtonHeight + 68 : 44);
        var height = description.PreferredFor(description.Text, Width - 80).Y + 8;
        At(description, Align.UpperCenter, 0, -above, Width - 80, height);
        _panel.RectTransform.SizeDelta = new(Width, above + height + below);
        var apart = ok && cancel ? 188 : 0;
        okButton.RectTransform.AnchoredPosition = new(apart, 32);
        cancelButton.RectTransform.AnchoredPosition = new(-apart, 32);
    }

    private void Answer(Action then)
    {
        ClearCallbacks();
        AnimateHide();
        then?.Invoke();
    }
}
