namespace KalnClient;

public sealed class ReportsPages : MenuPage
{
    public const string Form = "Form";

    public override string Name => "reports";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Form, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowBugReportWindow();
        }),
        ("Menu", menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.debugSettingsMenu.Get()!.Show<ReportsPanel>();
        }),
    ];
}
