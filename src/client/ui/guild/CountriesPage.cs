namespace KalnClient;

/// <summary>Where the founder of a guild tells where it is at home.</summary>
public sealed class CountriesPage : MenuPage
{
    public const string Own = "Own", World = "World";

    public override string Name => "countries";

    protected override (string, Action<MenuSystems>)[] States { get; } = [(Own, menus => Open(menus, "de")), (World, menus => Open(menus, ""))];

    private static void Open(MenuSystems menus, string country)
    {
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowCountryPickerScreen(country, _ => { });
    }
}
