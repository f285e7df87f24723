/*
 * Opens and closes the message popups of the menus, where the simple variants are built on the
 * generic popup by filling in a single button.
 */
using Engine;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    /// <summary>Without a button to refuse, closing the message counts as confirming it.</summary>
    public void ShowMessagePopup(string text, Action? onConfirm, bool showCancel) => menus.messagePopup.Get()!.Show(text, showCancel, onConfirm, showCancel ? null : onConfirm);

    /// <summary>
    /// Colours, title, texts and buttons may be null; ShowSimpleMessagePopup leaves out most of
    /// them.
    /// </summary>
    public void ShowGenericMessagePopup(
        KalnLocalization.LocalizeCallback? titleLocalize, KalnLocalization.LocalizeCallback? text1Localize, KalnLocalization.LocalizeCallback? text2Localize,
        GenericMessagePopup.ButtonConfig? button1Config, GenericMessagePopup.ButtonConfig? button2Config, Action? onCloseTapped, Color? text1Color, Color? text2Color,
        Color? titleColor, bool showCloseButtons, bool usePlainTextComponent, bool canCloseSelf) =>
        menus.genericMessagePopup.Get()!.Show(
            titleLocalize, text1Localize, text2Localize, button1Config, button2Config, onCloseTapped, text1Color, text2Color, titleColor, showCloseButtons, canCloseSelf);

    public void CloseGenericMessagePopup() => menus.genericMessagePopup.Try(it => it.AnimateHide());

    /// <summary>
    /// Wraps the term in a callback, so that the text is set when the callback is given its label.
    /// </summary>
    public void ShowSimpleMessagePopup(string term, Action? onClose) => ShowSimpleMessagePopup(label => label.Show(term), onClose);

    /// <summary>
    /// Only the second button is filled in. With canCloseSelf false, its action closes the popup
    /// itself.
    /// </summary>
    public void ShowSimpleMessagePopup(KalnLocalization.LocalizeCallback localizeCallback, Action? onClose) => ShowGenericMessagePopup(
        null, localizeCallback, null, null, GenericMessagePopup.ButtonConfig.TappableGreenButton(null, null, () =>
        {
            // Closed before onClose runs, so that a message which onClose opens in the same popup
            // is not closed again.
            CloseGenericMessagePopup();
            onClose?.Invoke();
        }), null, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: false);
}
