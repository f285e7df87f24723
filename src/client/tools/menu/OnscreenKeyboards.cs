using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

public enum TouchScreenKeyboardOpenResult
{
    Success,
    NotSupported,
    KeyboardIsAlreadyOnScreen,
}

/// <summary>Shows a keyboard for a page, and reports the typed text to it.</summary>
public sealed class QuillmarkTouchScreenKeyboard : Behaviour
{
    /// <summary>The height in canvas units of the page's own field above the keyboard.</summary>
    public const int TextFieldAboveKeyboardHeight = 171;
    private const int TestCharacterLimit = 100, Order = DebugSettingsCheatMenu.Above + 1;

    private Button _blocker = null!;
    private ScreenKeyboard? _keyboard;
    private EditorOnscreenKeyboard? _editorOnscreenKeyboard;
    private int _lastHeight, _characterLimit;
    private string _lastText = "";

    public event Action onOpen = () => { };
    /// <summary>Called at the end, with whether the input was cancelled, and with the text.</summary>
    public event Action<bool, string> onClose = (_, _) => { };
    /// <summary>Returns the text that is shown in place of the typed one.</summary>
    public Func<string, string> onTextChanged = text => text;
    public event Action<int> onHeightChanged = _ => { };

    public static QuillmarkTouchScreenKeyboard Create()
    {
        var layer = Layer("Keyboard", Order);
        var it = layer.Add<QuillmarkTouchScreenKeyboard>();
        it._blocker = Shape.New<Button>("Blocker", "scrim", layer).Stretch();
        it._blocker.Clicked.Add(() => it.Hide(wasCancelled: true));
        it._blocker.SceneObject.SetActive(false);
        return it;
    }

    /// <param name="characterLimit">The greatest length of the text; 0 for no limit.</param>
    public TouchScreenKeyboardOpenResult Open(string text, bool multiline = false, bool secure = false, int characterLimit = 0)
    {
        if (!ScreenKeyboard.Supported) return TouchScreenKeyboardOpenResult.NotSupported;
        if (ScreenKeyboard.Shown || _editorOnscreenKeyboard != null && _editorOnscreenKeyboard.Status == TypingState.Visible) return TouchScreenKeyboardOpenResult.KeyboardIsAlreadyOnScreen;
        (_lastHeight, _lastText, _characterLimit) = (0, text, characterLimit);
        _keyboard = ScreenKeyboard.Open(text, multiline, secure);
        _blocker.SceneObject.SetActive(true);
        onOpen();
        return TouchScreenKeyboardOpenResult.Success;
    }

    public void Hide(bool wasCancelled)
    {
        if (_blocker != null) _blocker.SceneObject.SetActive(false);
        if (_keyboard is not { } open) return;
        (_lastText, _keyboard) = (open.Text, null);
        open.Close();
        onHeightChanged(0);
        onClose(wasCancelled, _lastText);
    }

    /// <summary>Returns the height in canvas units, with room for the page's own field; 0 if no keyboard is shown.</summary>
    public int GetHeight() => ScreenKeyboard.Shown ? (int)(ScreenKeyboard.Area.Height * RectTransform.Rect.Width / Display.Size.X + TextFieldAboveKeyboardHeight) : 0;

    /// <summary>Creates a keyboard on the screen, as devices without real keys have it.</summary>
    public EditorOnscreenKeyboard CreateTestEditorKeyboard() => CreateEditorKeyboard(TestCharacterLimit);

    public EditorOnscreenKeyboard CreateEditorKeyboard(int characterLimit)
    {
        if (_editorOnscreenKeyboard != null) _editorOnscreenKeyboard.Hide();
        _editorOnscreenKeyboard = EditorOnscreenKeyboard.Create(this);
        _editorOnscreenKeyboard.SetCharacterLimit(characterLimit);
        return _editorOnscreenKeyboard;
    }

    protected override void OnFrame()
    {
        if (_editorOnscreenKeyboard != null && _editorOnscreenKeyboard.Status != TypingState.Visible)
        {
            onClose(_editorOnscreenKeyboard.Status == TypingState.Cancelled, _editorOnscreenKeyboard.Text);
            _editorOnscreenKeyboard.Hide();
            _editorOnscreenKeyboard = null;
        }
        if (_keyboard is not { } open) return;
        if (_characterLimit > 0 && open.Text.Length > _characterLimit) open.Text = open.Text[..(char.IsHighSurrogate(open.Text[_characterLimit - 1]) ? _characterLimit - 1 : _characterLimit)];
        if (open.Text != _lastText) open.Text = _lastText = onTextChanged(open.Text);
        if (GetHeight() is var height && height != _lastHeight) onHeightChanged(_lastHeight = height);
        if (open.State != TypingState.Visible) Hide(open.State != TypingState.Done);
    }

    protected override void OnDisabled() => Hide(wasCancelled: true);
}

/// <summary>Replaces a device's keyboard by a field and two buttons on the lower half of the screen.</summary>
public sealed class EditorOnscreenKeyboard : Behaviour
{
    private InputField _input = null!;

    public TypingState Status { get; private set; }
    public string Text { get => _input.Text; set => _input.Text = value; }
    public float Height => RectTransform.Rect.Height;

    public static EditorOnscreenKeyboard Create(EngineObject parent)
    {
        var it = Stack(parent, 20, "sheet").SceneObject.Add<EditorOnscreenKeyboard>();
        it._input = Shape.New<InputField>("Text", "input", it);
        var row = Row(it);
        Act("OK", "button.primary", row, it.OnOkPressed).Grow();
        Act("Close", "button", row, it.OnClosePressed).Grow();
        return it;
    }

    public void SetCharacterLimit(int limit) => _input.Limit = limit;
    public void OnOkPressed() => Status = TypingState.Done;
    public void OnClosePressed() => Status = TypingState.Cancelled;
    public void Hide() => Destroy(SceneObject);

    protected override void OnStarted()
    {
        var it = RectTransform;
        (it.AnchorMin, it.AnchorMax, it.Pivot) = (default, new(1, 0.5f), new(0.5f));
        (it.OffsetMin, it.OffsetMax, it.AnchoredPosition, it.SizeDelta) = (default, default, default, default);
    }
}
