using KalnMeta;

namespace KalnClient;

public sealed class MessagePopupPage : MenuPage
{
    public const string LongText = "A long text", Ways = "Two ways";

    public override string Name => "messagepopups";

    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        ("A question", menus => menus.viewCommandExecutor.ShowMessagePopup("UI/Home_Quit", null, showCancel: true)),
        ("A hint", menus => menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/SyncPvp_Error_FailedToStartGame")),
        ("A price", menus => menus.viewCommandExecutor.ShowGenericMessagePopup(
            label => label.Show("UI/RewardPopup_Title"), label => label.Show("UI/BattlePreviewPopup_RaidHint"), null,
            GenericMessagePopup.ButtonConfig.TappableGreenButton(
                new() { ResourceType = ResourceType.gems, ResourceAmount = 250 }, label => label.Show("UI/QuestScreen_Claim"), menus.viewCommandExecutor.CloseGenericMessagePopup),
            GenericMessagePopup.ButtonConfig.TappableRedButton(null, label => label.Show("UI/BattleResult_Map"), menus.viewCommandExecutor.CloseGenericMessagePopup))),
        (Ways, menus => menus.viewCommandExecutor.ShowGenericMessagePopup(
            label => label.Show("UI/QuestsTitle"), label => KalnLocalization.Ui.Pvp_RatingChangeOnDefeat(label, -12), label => label.Show("UI/DownloadScreen_Downloading_Description"),
            GenericMessagePopup.ButtonConfig.TappableRedButton(null, label => label.Show("UI/Button_Cancel"), menus.viewCommandExecutor.CloseGenericMessagePopup),
            GenericMessagePopup.ButtonConfig.TappableGreenButton(null, label => label.Show("UI/Button_OK"), menus.viewCommandExecutor.CloseGenericMessagePopup))),
        (LongText, menus => menus.viewCommandExecutor.ShowGenericMessagePopup(
            label => label.Show("UI/RewardPopup_Title"), label => label.SetRawText(string.Join("\n", Enumerable.Repeat(HudTexts.Get("UI/BattlePreviewPopup_RaidHint"), 14))), null,
            GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, null, menus.viewCommandExecutor.CloseGenericMessagePopup))),
    ];
}
