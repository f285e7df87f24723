namespace KalnClient;

/// <summary>The developers' menu, a panel a sheet.</summary>
public sealed class DebugMenuPage : MenuPage
{
    public override string Name => "developers";

    protected override (string, Action<MenuSystems>)[] States { get; } =
        [("All", menus => menus.viewCommandExecutor.ToDebugMenu()), .. DebugPanel.Names.Select(name => (name, (Action<MenuSystems>)(menus => menus.debugSettingsMenu.Get()!.Show(name))))];
}
