using Engine;

namespace KalnClient;

/// <summary>The field for the player's name. A tap clears it for a new name.</summary>
public sealed class KalnPlayerNameInputField : InputField
{
    private bool _isListening;

    /// <summary>A long name ends with dots, except while it is being typed.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        Label.Ellipsis = !Focused;
    }

    public override void OnSelect(PointerEvent e)
    {
        if (ReadOnly) return;
        if (!_isListening) this.KeepToNames(UnicodeRangeSelection.Filter.StripNewLines | UnicodeRangeSelection.Filter.StripSpaces);
        _isListening = true;
        base.OnSelect(e);
        SetSilently("");
        SoundPlayer.Instance?.OnSmallButtonClicked();
    }
}
