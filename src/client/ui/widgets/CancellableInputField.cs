using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Gets what is written into a field.</summary>
public interface CancellableInputFieldDelegate
{
    void HandleOnConfirmedInputFieldText(string text);
    void HandleOnInputFieldTextChanged(string text) { }

    /// <summary>With the part that somebody has begun to select.</summary>
    void HandleOnInputFieldSelected(string text) { }
}

/// <summary>The enter key sends its text. For a moment that can still be taken back.</summary>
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

    /// <summary>The text of the first time counts.</summary>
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
        // Whether it closes is known once the text is sent.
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

    /// <summary>It would be sent when the page opens again.</summary>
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
