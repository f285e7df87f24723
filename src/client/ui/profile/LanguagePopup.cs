/*
 * Offers the supported languages as buttons and switches the game to the tapped one. Build keeps
 * each button with its code, and Mark restyles them from Terms.Language when the popup opens or a
 * change calls back.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<LanguagePopup> languagePopup => field ??= Create<LanguagePopup>();
}

/// <summary>The choice of the language. Each is written in its own language, so that everybody can find it.</summary>
public sealed class LanguagePopup : PanelPopup
{
    private readonly List<(string Code, Button Button)> _languages = [];

    protected override string Title => "UI/Settings_Language_Title";
    protected override float Width => 760;

    public override void AnimateShow()
    {
        Mark();
        base.AnimateShow();
    }

    protected override void Build()
    {
        foreach (var language in KalnLocalization.Languages.GetSupportedLanguages())
        {
            // Declared before it is assigned because the lambda captures the variable; it is read
            // on a tap, when the button exists.
            Button button = null!;
            button = Act(language.LanguageNameInItsOwnLocalFormat, "button", Body, () => Choose(language.LanguageCode, button));
            _languages.Add((language.LanguageCode, button));
        }
    }

    private void Choose(string code, Button button)
    {
        KalnLocalization.Languages.ChangeLanguage(code, Mark);
        // The popup closes only if the change took effect; otherwise it stays open with a message
        // at the tapped button.
        if (code == Terms.Language) AnimateHide();
        else FlyoutManager.ShowGenericMessage("UI/Settings_Language_Unreadable", button.SceneObject);
    }

    private void Mark()
    {
        foreach (var (code, button) in _languages) button.Style(code == Terms.Language ? "button.chosen" : "button");
    }
}
