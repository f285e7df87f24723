/*
 * Puts the hero page into named situations, so that it can be checked from a debug menu. A state
 * first gives the player what the situation needs, such as gold, books, XP, shards or upgrades,
 * then opens the page, mostly through Open or OpenBeforeNextRank; some go on to run one of the
 * page's handlers. The gifts come first so that the page finds them when it opens. ShowAbility
 * works apart from the states and fills the ability popup directly. The slider's speed is shared
 * with Turning, which Open adds to the scene.
 */
using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A hero's page in all its states: a new, advanced or locked hero, with books, ready for a star; and the places where missing things are found.</summary>
internal sealed class HeroDetailsPage : MenuPage
{
    internal const string New = "New", Grown = "Grown", Locked = "Locked", Books = "Books", Ready = "Ready", Rank = "Rank", RankAndStar = "Rank and star", Promoted = "Promoted", LastRank = "Last rank", Ability = "Ability", Machine = "Machine",
        Find = "Find";

    public override string Name => "herodetails";

    /// <summary>
    /// Degrees in a second, written by the slider and read by Turning in every frame, so a change
    /// acts at once. It starts at 0, which leaves the heroes standing still.
    /// </summary>
    private int _turnSpeed;

    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Degrees that heroes turn in a second", -360, 360, () => _turnSpeed, to => _turnSpeed = to),
        new DebugHeading("What can be said of an ability"), .. Enum.GetValues<UpgradeAbilityPopupState>().Select(it => new DebugButton($"{it}", () => ShowAbility(it))),
    ];

    protected override (string Name, Action<MenuSystems> Open)[] States =>
    [
        (New, menus => Open(menus, unit => !unit.IsLocked())),
        (Grown, menus =>
        {
            Grow();
            Open(menus, unit => !unit.IsLocked());
        }),
        (Locked, menus => Open(menus, unit => unit.IsLocked() && !unit.IsMachineOfWar())),
        (Books, menus =>
        {
            menus.Player.resourceProgression.AddResourceLocally(ResourceType.gold, 2_000);
            // The number falls along the list: 5 of the first book, 4 of the second, 3 of the
            // third.
            foreach (var (i, book) in menus.Player.consumablesProgression.GetAllXpBooks().Index()) menus.Player.consumablesProgression.AddXpBookLocally(book.Id, 5 - i);
            Open(menus, unit => !unit.IsLocked());
            menus.heroDetails.Get()!.OnOpenXpBooks();
        }),
        (Ready, menus =>
        {
            var units = menus.Player.UnitProgression;
            // Adds the whole price of the hero's next step, whatever the player owns already. A
            // hero without costs may return null, and then nothing is added.
            foreach (var cost in units.GetUnlockedUnits()[0].GetUnitProgressionChangeCosts() ?? [])
                menus.Player.resourceProgression.AddResourceLocally(cost.Category, cost.Id!, cost.Amount);
            // Finds the hero by Id because Open searches another list, sorted by power, where the
            // first unlocked hero may stand at any place.
            Open(menus, unit => unit.Id == units.GetUnlockedUnits()[0].Id);
        }),
        (Rank, OpenBeforeNextRank),
        (RankAndStar, menus =>
        {
            var hero = menus.Player.UnitProgression.GetUnlockedUnits()[0];
            // The star's price is added here because OpenBeforeNextRank ends by opening the page.
            // That method also takes the first unlocked hero, so star and rank belong to the same
            // one.
            foreach (var cost in hero.GetUnitProgressionChangeCosts() ?? []) menus.Player.resourceProgression.AddResourceLocally(cost.Category, cost.Id!, cost.Amount);
            OpenBeforeNextRank(menus);
        }),
        (Promoted, menus =>
        {
            OpenBeforeNextRank(menus);
            // Runs the promote button's handler without a tap. The call before it has supplied XP,
            // gold and upgrades and has opened the page that is fetched here.
            menus.heroDetails.Get()!.HandleOnPromoteTapped();
        }),
        (LastRank, menus =>
        {
            var units = menus.Player.UnitProgression;
            var hero = units.GetUnlockedUnitIds()[0];
            units.Cheat_MaxOutAll();
            // Sets the hero one rank below the highest that its progression index allows, so the
            // promotion that follows reaches the last rank: with a limit of 9 it is set to 8. The
            // index is read after Cheat_MaxOutAll, so the limit fits the hero's state after that
            // call.
            units.Cheat_UnitStatRank(hero, units.GetMaxRankForProgressionIndex(units.GetCurrentProgressionIndex(hero), hero) - 1);
            OpenBeforeNextRank(menus);
            menus.heroDetails.Get()!.HandleOnPromoteTapped();
        }),
        (Ability, menus =>
        {
            var unit = menus.Player.UnitProgression.GetUnlockedUnits()[0];
            menus.Player.UnitProgression.GrantXpLocally(unit.Id, 5_000);
            menus.Player.resourceProgression.AddResourceLocally(ResourceType.gold, 100_000);
            foreach (var cost in unit.AbilityUpgradeCosts(true).Resources) menus.Player.resourceProgression.AddResourceLocally(cost.Category, cost.Id!, cost.Amount);
            Open(menus, it => it.Id == unit.Id);
            menus.viewCommandExecutor.ShowAbilityPopup(unit, unit.GetPrimaryAbility());
        }),
        (Machine, menus =>
        {
            Grow();
            // The list has one entry, so the index is 0. This way goes past Open, so no Turning is
            // added here.
            menus.navigation.ToHeroDetails([new MadeUpMachine(menus.Player.UnitProgression.GetUnlockedUnits()[0])], 0);
        }),
        (Find, menus =>
        {
            Open(menus, unit => !unit.IsLocked());
            var hero = menus.heroDetails.Get()!;
            hero.ShowWhereToFindResourcePopup(ResourceCategory.Shards, hero.GetCurrentUnit().Id);
        }),
    ];

    /// <summary>A machine of war made from a hero, as players only get a real one from events.</summary>
    private sealed class MadeUpMachine(IUnitModel hero) : AWrapperUnitModel(hero)
    {
        public override bool IsMachineOfWar() => true;
    }

    /// <summary>
    /// Overwrites the ability's level, lock and next-level flag before building the data, as both
    /// configs are looked up by that level. MaxLevel gives level 5 and a null next config;
    /// MissingXpLevel gives level 2 with the config of level 3 as the next; the other states
    /// compare level 1 with level 2.
    /// </summary>
    private void ShowAbility(UpgradeAbilityPopupState state)
    {
        var (popup, hero) = (MadeUp.Menus.upgradeAbility.Get()!, MadeUp.Menus.Player.UnitProgression.GetUnlockedUnits()[0]);
        var ability = hero.GetPrimaryAbility();
        (ability.Level, ability.IsLocked, ability.HasNextLevel) = (new(state switch { UpgradeAbilityPopupState.MaxLevel => 5, UpgradeAbilityPopupState.MissingXpLevel => 2, _ => 1 }), state == UpgradeAbilityPopupState.Locked, state != UpgradeAbilityPopupState.MaxLevel);
        List<ResourceAmount> costs = [new(ResourceType.gold, 1200), new(ResourceCategory.abilityTokenEpic, "Dominion", 5)];
        UpgradeAbilityPopup.AbilityData data = new(
            ability, hero.GetAbilityConfig(ability.Id!, new(ability.Level)), ability.HasNextLevel ? hero.GetAbilityConfig(ability.Id!, new(ability.Level + 1)) : null, hero.Id, IsReleased: true, IsMachineOfWar: false);
        switch (state)
        {
            case UpgradeAbilityPopupState.Locked: popup.ShowLocked(data, unitIsLocked: false, UnitRarity.Rare, costs); break;
            case UpgradeAbilityPopupState.MaxLevel: popup.ShowMaxLevel(data); break;
            case UpgradeAbilityPopupState.MissingXpLevel: popup.ShowMissingXpLevel(data, new(3), costs, popup.ExecuteVisualUpgrade); break;
            default: popup.ShowUpgradeable(data, costs, popup.ExecuteVisualUpgrade); break;
        }
    }

    private void OpenBeforeNextRank(MenuSystems menus)
    {
        var (unit, player) = (menus.Player.UnitProgression.GetUnlockedUnits()[0], menus.Player);
        player.UnitProgression.GrantXpLocally(unit.Id, 5_000);
        player.resourceProgression.AddResourceLocally(ResourceType.gold, 100_000);
        foreach (var upgrade in unit.GetUpgrades())
        {
            // One piece of the upgrade is added to the player's stock before it is applied to the
            // hero under its Index.
            player.UpgradeProgression.AddUpgradeLocally(upgrade.UpgradeId!, 1);
            player.UnitProgression.ApplyUpgrade(unit.Id, upgrade.Index);
        }
        Open(menus, it => it.Id == unit.Id);
    }

    private void Open(MenuSystems menus, Predicate<IUnitModel> isWanted)
    {
        // Uses the collection screen's order by power. The page gets the whole list and opens at
        // the first hero in that order that isWanted accepts.
        var units = menus.Player.UnitProgression.GetAllUnitsForCollectionScreen().Order(Comparer<IUnitModel>.Create(KalnHeroCollectionScreen.CompareByPower)).ToList();
        menus.navigation.ToHeroDetails(units, units.FindIndex(isWanted));
        new SceneObject("Turning").Add<Turning>().Page = this;
    }

    /// <summary>Shows all heroes one after the other, to check their models.</summary>
    private sealed class Turning : Behaviour
    {
        internal HeroDetailsPage Page { private get; set; } = null!;

        protected override void OnFrame()
        {
            if (Page._turnSpeed == 0) return;
            // Turns the parent of each UnitMid around the vertical axis. Multiplying by the
            // frame's time keeps the pace independent of the frame rate: 90 degrees a second over
            // a frame of 0.02 seconds gives 1.8 degrees. A negative speed turns the other way.
            foreach (var unit in SceneObject.FindAll<UnitMid>()) unit.Transform.Parent!.LocalAngles += new Vector3(0, Page._turnSpeed * Clock.Delta, 0);
        }
    }
}
