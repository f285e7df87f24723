namespace KalnClient;

/// <summary>Shows the developers' menu, one panel on each sheet.</summary>
public sealed class DebugMenuPage : MenuPage
{
    public override string Name => "developers";

    protected override (string, Action<MenuSystems>)[] States { get; } =
        [("All", menus => menus.viewCommandExecutor.ToDebugMenu()), .. DebugPanel.Names.Select(name => (name, (Action<MenuSystems>)(menus => menus.debugSettingsMenu.Get()!.Show(name))))];
}
