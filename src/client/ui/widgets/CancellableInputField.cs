using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Receives the text of an input field.</summary>
public interface CancellableInputFieldDelegate
{
    void HandleOnConfirmedInputFieldText(string text);
    void HandleOnInputFieldTextChanged(string text) { }

    /// <summary>Called with the selected part of the text when the player begins to select.</summary>
    void HandleOnInputFieldSelected(string text) { }
}

/// <summary>An input field that sends its text with the enter key. For two frames the sending can still be cancelled.</summary>
public sealed class CancellableInputField : InputField
{
    private const int AmountOfFramesUntilConfirmation = 2;

    private CancellableInputFieldDelegate? _delegate;
    private string? _textToConfirm;
    private int _remainingFramesUntilConfirmation;
    private bool _deactivateAfterSubmit = true, _hadSelection;

    public bool HasSelection => Caret != SelectionStart;
    public string GetSelectedString() => Text[Math.Min(Caret, SelectionStart)..Math.Max(Caret, SelectionStart)];

    public void SetDelegate(CancellableInputFieldDelegate owner) => _delegate = owner;
    public void SetDeactivateAfterConfirm(bool deactivate) => _deactivateAfterSubmit = deactivate;

    /// <summary>Starts to send the text. If another text is being sent already, that one counts.</summary>
    public void StartConfirmation()
    {
        if (_textToConfirm == null) (_textToConfirm, _remainingFramesUntilConfirmation) = (Text.Replace('\v', '\n'), AmountOfFramesUntilConfirmation);
    }

    public void CancelConfirmation() => _textToConfirm = null;

    public void FinishConfirmation()
    {
        if (_textToConfirm is not { } text) return;
        _textToConfirm = null;
        _delegate?.HandleOnConfirmedInputFieldText(text);
        if (_deactivateAfterSubmit) Deactivate();
        else Activate();
    }

    public void Reset()
    {
        CancelConfirmation();
        SetSilently("");
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // Whether the field closes is decided only after the text is sent.
        StaysOpen = true;
        Submitted.Add(_ =>
        {
            QMLogger.LogDebug("KEYBOARD: OnSubmit");
            StartConfirmation();
        });
        Ended.Add(_ =>
        {
            QMLogger.LogDebug($"KEYBOARD: OnEndEdit canceled: {Cancelled}");
            CancelConfirmation();
        });
        Changed.Add(text => _delegate?.HandleOnInputFieldTextChanged(text));
    }

    /// <summary>A text that is still being sent would otherwise be sent when the page opens again.</summary>
    protected override void OnDisabled()
    {
        CancelConfirmation();
        base.OnDisabled();
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (_textToConfirm != null && --_remainingFramesUntilConfirmation <= 0) FinishConfirmation();
        var began = HasSelection && !_hadSelection;
        _hadSelection = HasSelection;
        if (began) _delegate?.HandleOnInputFieldSelected(GetSelectedString());
    }
}
