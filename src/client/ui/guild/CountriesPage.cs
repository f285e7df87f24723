/*
 * Offers three states of a menu page: the country picker, opened with either of two codes, and the
 * emblem picker. Each state first calls ToHome, then shows its picker with a callback that ignores
 * the choice, so confirming has no effect on a guild.
 */
namespace KalnClient;

/// <summary>The choice of a guild's country and emblem.</summary>
public sealed class CountriesPage : MenuPage
{
    public const string Own = "Own", World = "World", Emblem = "Emblem";

    public override string Name => "countries";

    protected override (string, Action<MenuSystems>)[] States { get; } = [(Own, menus => Open(menus, "de")), (World, menus => Open(menus, "")), (Emblem, OpenEmblems)];

    private static void OpenEmblems(MenuSystems menus)
    {
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowEmblemPickerScreen("emblem_14", _ => { });
    }

    private static void Open(MenuSystems menus, string country)
    {
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowCountryPickerScreen(country, _ => { });
    }
}
