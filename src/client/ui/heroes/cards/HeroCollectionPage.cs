/*
 * Offers the hero collection screen in four prepared states. Each entry pairs a name with an
 * action that may first change the player's progress and then calls Open. New and Factions leave
 * the progress alone and differ only in sorting, while Grown adds shards and All unlocks the
 * heroes that are still locked.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>The collection of a new player, of an advanced one, and with all heroes.</summary>
internal sealed class HeroCollectionPage : MenuPage
{
    internal const string New = "New", Grown = "Grown", Factions = "Factions", All = "All";

    public override string Name => "herocollection";
    protected override (string Name, Action<MenuSystems> Open)[] States =>
    [
        (New, menus => Open(menus, KalnHeroCollectionScreen.SortMode.ByPower)),
        (Grown, menus =>
        {
            var (units, resources) = (menus.Player.UnitProgression, menus.Player.resourceProgression);
            // Spreads the amounts over three groups, so that neighbours differ clearly: the first
            // five heroes get 0, 61, 122, 3 and 64 shards.
            foreach (var (i, unit) in units.GetAllUnitsForCollectionScreen().Index())
                resources.AddResourceLocally(ResourceCategory.Shards, unit.Id, i % 3 * 60 + i);
            MadeUpPlayer.Claim(menus.Player);
            Open(menus, KalnHeroCollectionScreen.SortMode.ByPower);
        }),
        (Factions, menus => Open(menus, KalnHeroCollectionScreen.SortMode.ByFaction)),
        (All, menus =>
        {
            var (units, resources) = (menus.Player.UnitProgression, menus.Player.resourceProgression);
            foreach (var unit in units.GetAllUnitsForCollectionScreen().Where(unit => unit.IsLocked()))
            {
                // The pending unlock is added first, so that it is there when the next call
                // unlocks the hero.
                resources.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, unit.Id, 1);
                units.AscentOrEvolveOrUnlockUnit(unit.Id);
            }
            Open(menus, KalnHeroCollectionScreen.SortMode.ByPower);
        }),
    ];

    private static void Open(MenuSystems menus, KalnHeroCollectionScreen.SortMode mode)
    {
        // The sort mode is chosen before the command that leads to the tab.
        menus.heroCollection.Get()!.SwitchSortMode(mode);
        menus.viewCommandExecutor.ToHeroCollectionTab(true);
    }
}
