
namespace KalnClient;

/// <summary>Tells that a battle can't start, and leaves it.</summary>
public static class StartBattleErrorPopup
{
    public static void ShowErrorPopup(
        IViewCommandExecutor viewCommandExecutor, KalnMainView mainView, string reason = "UI/Battle_UnitDeployment_LoadBattleError_Description")
    {
        // The battle doesn't count, even if the player closes the game while the message is open.
        mainView.CountForNobody();
        viewCommandExecutor.ShowGenericMessagePopup(
            text1Localize: text => text.Show(reason),
            button1Config: new()
            {
                TextLocalize = KalnLocalization.Ui.Battle_UnitDeployment_LoadBattleError_ConfirmButton, ButtonColor = ButtonColor.Green, OnButtonTapped = mainView.EndBattleAndGoToMeta,
            },
            showCloseButtons: false, canCloseSelf: false);
    }
}
