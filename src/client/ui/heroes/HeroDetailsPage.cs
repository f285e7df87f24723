using KalnMeta;

namespace KalnClient;

/// <summary>A hero in all its states: as it comes, grown, ready for more, not there yet, and a machine of war.</summary>
internal sealed class HeroDetailsPage : MenuPage
{
    internal const string New = "New", Grown = "Grown", Locked = "Locked", Machine = "Machine", Books = "Books", Ready = "Ready";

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
            // They have to be recruited like anybody else.
            foreach (var unit in menus.Player.UnitProgression.GetAllUnitsForCollectionScreen())
                if (unit.IsMachineOfWar()) menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, unit.Id, 500);
            menus.Player.UnitProgression.UnlockAllPendingUnits();
            Open(menus, unit => unit.IsMachineOfWar() && !unit.IsLocked());
        }),
        (Books, menus =>
        {
            menus.Player.resourceProgression.AddResourceLocally(ResourceType.gold, 2_000);
            foreach (var (i, book) in menus.Player.consumablesProgression.GetAllXpBooks().Index()) menus.Player.consumablesProgression.AddXpBookLocally(book.Id, 5 - i);
            Open(menus, unit => !unit.IsLocked());
            menus.heroDetails.Get()!.OnOpenXpBooks();
        }),
        (Ready, menus =>
        {
            var units = menus.Player.UnitProgression;
            foreach (var cost in units.GetUnlockedUnits()[0].GetUnitProgressionChangeCosts() ?? [])
                menus.Player.resourceProgression.AddResourceLocally(cost.Category, cost.Id!, cost.Amount);
            Open(menus, unit => unit.Id == units.GetUnlockedUnits()[0].Id);
        }),
    ];

    private static void Open(MenuSystems menus, Predicate<IUnitModel> isWanted)
    {
        var units = menus.Player.UnitProgression.GetAllUnitsForCollectionScreen().Order(Comparer<IUnitModel>.Create(KalnHeroCollectionScreen.CompareByPower)).ToList();
        menus.navigation.ShowScreenAndHideOthers(ScreenType.HeroDetails, new HeroDetailsPlace(units, units.FindIndex(isWanted)));
    }
}
