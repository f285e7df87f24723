using KalnMeta;

namespace KalnClient;

/// <summary>A hero in all its states: as it comes, grown, ready for more, not there yet, and a machine of war.</summary>
internal sealed class HeroDetailsPage : MenuPage
{
    internal const string New = "New", Grown = "Grown", Locked = "Locked", Machine = "Machine";

    public override string Name => "herodetails";
    protected override (string Name, Action<MenuSystems> Open)[] States =>
    [
        (New, menus => Open(menus, unit => !unit.IsLocked())),
        (Grown, menus =>
        {
            Grow();
            Open(menus, unit => !unit.IsLocked());
        }),
        (Locked, menus => Open(menus, unit => unit.IsLocked() && !unit.IsMachineOfWar())),
        (Machine, menus =>
        {
            menus.Player.UnitProgression.Cheat_UnlockAll();
            Open(menus, unit => unit.IsMachineOfWar());
        }),
    ];

    private static void Open(MenuSystems menus, Predicate<IUnitModel> isWanted)
    {
        var units = menus.Player.UnitProgression.GetAllUnitsForCollectionScreen().Order(Comparer<IUnitModel>.Create(KalnHeroCollectionScreen.CompareByPower)).ToList();
        menus.navigation.ShowScreenAndHideOthers(ScreenType.HeroDetails, new HeroDetailsPlace(units, units.FindIndex(isWanted)));
    }
}
