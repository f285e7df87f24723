using Engine;

namespace KalnClient;

/// <summary>Where names of players are typed. A tap clears it for a new name; what no name may hold does not even appear.</summary>
public sealed class KalnPlayerNameInputField : InputField
{
    private bool _isListening;

    public override void OnSelect(PointerEvent e)
    {
        if (ReadOnly) return;
        if (!_isListening) Changed.Add(HandleOnValueChanged);
        _isListening = true;
        base.OnSelect(e);
        SetSilently("");
    }

    private void HandleOnValueChanged(string text)
    {
        var allowed = KalnLocalization.Validation.AllowedPlayerAndGuildNamesUnicodeRangeSelection;
        if (allowed.GetFilteredString(text, UnicodeRangeSelection.Filter.StripNewLines | UnicodeRangeSelection.Filter.StripSpaces, out var result)) Text = result;
    }
}
