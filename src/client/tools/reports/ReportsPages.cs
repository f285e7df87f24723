/*
 * Names three pages of the report tools, each of which first goes to the home page and then opens
 * the report form, the drawing surface or the debug menu's list of reports.
 */
using Engine;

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
        ("Drawing", menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            new SceneObject("Shutter").Add<InMemoryScreenCapture>().Take(picture =>
            {
                menus.reportsPopup.Get()!.Show(picture);
                // Runs after the popup's Show, which gives the painter its picture but leaves it
                // inactive, hence the search among inactive objects.
                SceneObject.FindAll<TextureTouchPainter>(inactive: true)[0].Show();
            });
        }),
        ("Menu", menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.debugSettingsMenu.Get()!.Show<ReportsPanel>();
        }),
    ];
}
