using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<ReportBattleIssuePopup> reportBattleIssue => field ??= Create<ReportBattleIssuePopup>();
}

/// <summary>Lets the player report a problem with a battle. The battle's recording is sent with the text.</summary>
public sealed class ReportBattleIssuePopup : PanelPopup
{
    protected override string Title => "UI/ReportBattleIssue_Title";

    public void Show() => AnimateShow();
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    protected override void Build()
    {
        Text("UI/ReportBattleIssue_Text", "body.center", Body);
        Act("UI/Settings_Help", "button.primary", Body, () =>
        {
            HandleOnCloseTapped();
            ViewCommandExecutor.ContactCustomerSupport();
        }, "help").Main();
    }
}
