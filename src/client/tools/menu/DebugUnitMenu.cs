/*
 * Builds a panel that narrows the heroes to a group and grows them all at once, with finer
 * controls when the group is exactly one hero. Callbacks in Elements write the choices to fields,
 * from which Chosen works out the heroes at each read. The upper choices reach no hero until Apply
 * combines them into one HeroGrowth, whereas the other buttons and numbers act at once through Do
 * or Look.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Gives many heroes the level, rank and items that a test needs.</summary>
public sealed class DebugUnitMenu : DebugPanel
{
    private const string Everybody = "All", None = "None";
    private const int More = 10;

    private static readonly UnitRarity[] _rarities = Enum.GetValues<UnitRarity>();

    /// <summary>
    /// The index is the distance from a rarity's lowest step, so NameOf needs rarities of at most
    /// four steps. Distance 2 gives " II".
    /// </summary>
    private static readonly string[] _numbers = ["", " I", " II", " X"];

    /// <summary>
    /// 0 is the first entry of each list, everybody or none, so _step 1 means progression step 0. A
    /// new step sets _items back to 0, as its list of items might end before the old index.
    /// </summary>
    private int _filter, _step, _items;
    private bool _byFirstRarity, _withLocked;
    /// <summary>
    /// Step and Items stay null here and are filled in by Apply. Rank counts from 0, though the
    /// panel shows it from 1.
    /// </summary>
    private HeroGrowth _growth = new(Step: null, Level: 8, Rank: 0, Items: null, ItemLevel: 1);

    public override string Name => "Heroes";
    public override int Order => 12;
    public override bool IsThere => !IsInBattle;

    private IUnitProgression Units => Menus.Player.UnitProgression;

    /// <summary>
    /// The number of HighestOfItems cuts the list of item rarities, so both enums must rank alike
    /// from 0. The part for a single hero also appears when a rarity leaves just one, and a locked
    /// hero gets no numbers there.
    /// </summary>
    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugChoice("Whom", [Everybody, .. _rarities.Select(it => $"{it}"), .. Ids], () => _filter, index => _filter = index),
        new DebugToggle("By the rarity that they join with", () => _byFirstRarity, isOn => _byFirstRarity = isOn),
        new DebugToggle("Also those who have not joined", () => _withLocked, isOn => _withLocked = isOn),
        new DebugChoice("Rarity and stars", [None, .. Enumerable.Range(0, Units.GetMaxHeroProgressionLevel() + 1).Select(NameOf)], () => _step, index => (_step, _items) = (index, 0)),
        new DebugToggle("Also down to it", () => _growth.MayFall, isOn => _growth = _growth with { MayFall = isOn }) { Note = "Otherwise whoever has more stars keeps them" },
        new DebugNumber("Level, also of abilities", 1, 50, () => _growth.Level, level => _growth = _growth with { Level = level }),
        new DebugNumber("Rank", 1, 18, () => _growth.Rank + 1, rank => _growth = _growth with { Rank = rank - 1 }),
        new DebugChoice("Items", [None, .. Enum.GetNames<ItemRarity>().Take((int)HighestOfItems + 1)], () => _items, index => _items = index),
        new DebugNumber("Level of items", 1, 11, () => _growth.ItemLevel, level => _growth = _growth with { ItemLevel = level }),
        new DebugText(() => $"{Chosen.Count} heroes"),
        new DebugButton("Apply", Apply) { Note = "Nobody gets more than his rarity allows." },
        new DebugHeading("All whom the player has"),
        new DebugButton("One star more", () => Do(Units.Cheat_EvolveAll)), new DebugButton("As good as can be", () => Do(Units.Cheat_MaxOutAll)),
        new DebugButton("All others join", () => Do(Units.Cheat_UnlockAll)),
        .. Chosen is not [var only] ? Array.Empty<DebugElement>() :
        [
            .. Units.HasUnitUnlocked(only) ? NumbersOf(only) : [],
            new DebugHeading("What he rises by"), new DebugButton("Ten shards more", () => Do(() => Menus.viewCommandExecutor.Cheat_AddResource(ResourceCategory.Shards, only, More))),
            new DebugButton("Ten orbs more", () => Do(() => AddOrbs(only))) { Note = "Of each kind that his next step takes." },
            new DebugHeading("What players see of it"), new DebugButton("How he joins", () => Look(() => Menus.viewCommandExecutor.CheatShowUnlockUnitScreen(Units.GetUnit(only)))),
            new DebugButton("How he rises", () => Look(() => Menus.viewCommandExecutor.CheatShowEvolveUnitScreen(Units.GetUnit(only)))),
            new DebugButton("Begin anew without a token", () => Look(() => Menus.viewCommandExecutor.ResetUnit(only, null!, null!, null!, isCheat: !Menus.Settings.IsFeatureToggleEnabled(FeatureToggle.ForceResetValidation)))),
        ],
    ];

    private IEnumerable<DebugElement> NumbersOf(string id)
    {
        // Read once when the elements are built, this step sets the upper limits below, while the
        // callbacks read the current values anew.
        var step = Units.GetCurrentProgressionIndex(id);
        return
        [
            new DebugHeading("He alone"), new DebugNumber("His step", 0, Units.GetMaxProgressionLevel(id), () => Units.GetCurrentProgressionIndex(id), to => Do(() => Units.Cheat_UnitStatProgressionIndex(id, to))),
            // Machines of war have no level, rank or upgrades.
            .. Units.IsMachineOfWar(id) ? Array.Empty<DebugElement>() :
            [
                new DebugNumber("His level", 1, Units.GetMaxXpLevelForProgressionIndex(step, id).GetValue(), () => Units.GetXpForUnit(id).CurrentLevel.GetValue(), to => Do(() => Units.Cheat_UnitStatXpLevel(id, to))),
                new DebugNumber("His rank", 1, Units.GetMaxRankForProgressionIndex(step, id) + 1, () => Units.GetRank(id) + 1, to => Do(() => Units.Cheat_UnitStatRank(id, to - 1))),
                new DebugButton("His next upgrade", () => Do(() => Units.Cheat_ApplyUpgrade(id, Units.GetUpgradesForUnit(id).FindIndex(it => !it.Applied)))),
            ],
            new DebugNumber("His active ability", 1, Most(), () => AbilityOf(true), to => Do(() => Units.Cheat_UnitStatActiveAbility(id, to))),
            new DebugNumber("His passive ability", 1, Most(), () => AbilityOf(false), to => Do(() => Units.Cheat_UnitStatPassiveAbility(id, to))),
        ];

        int Most() => Units.GetMaxAbilityLevelForProgressionIndex(step, id).GetValue();
        int AbilityOf(bool isPrimary) => Units.GetAbilityLevel(id, isPrimary, allowLockedLevelIfUnitIsUnlocked: true).GetValue();
    }

    private void AddOrbs(string id)
    {
        // Null costs count as none. A kind of orb found in several costs is added once, and ToList
        // completes the list before the first resource changes.
        foreach (var cost in (Units.GetUnitProgressionChangeOrUnlockCosts(id) ?? []).SelectMany(costs => costs).Where(cost => cost.Category.IsHeroAscensionOrb()).DistinctBy(cost => cost.Category).ToList())
            Menus.viewCommandExecutor.Cheat_AddResource(cost.Category, cost.Id!, More);
    }

    private void Do(Action change)
    {
        change();
        Menus.Refresh();
    }

    /// <summary>The ids of all heroes, and then those of the machines of war, both by name.</summary>
    private List<string> Ids =>
        [.. Units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: false).OrderBy(Units.IsMachineOfWar).ThenBy(id => id, StringComparer.Ordinal)];

    /// <summary>
    /// The menu is hidden first, so that what opens is seen without it.
    /// </summary>
    private void Look(Action open)
    {
        Menus.debugSettingsMenu.Hide();
        open();
    }

    /// <summary>
    /// Locked heroes count only if the toggle is on or one is picked by name.
    /// </summary>
    private List<string> Chosen => [.. Ids.Where(id => (_withLocked || _filter > _rarities.Length || Units.HasUnitUnlocked(id)) && IsWanted(id))];

    private bool IsWanted(string id)
    {
        // Ids follow the rarities in the choice list. With five rarities, 6 would give Ids[6 - 1 -
        // 5], the first id.
        if (_filter > _rarities.Length) return id == Ids[_filter - 1 - _rarities.Length];
        // Machines of war are matched only by their own id, not by "All" or a rarity.
        return !Units.IsMachineOfWar(id) && (_filter == 0 || (_byFirstRarity ? Units.GetBaseRarity(id) : Units.GetRarity(id)) == _rarities[_filter - 1]);
    }

    /// <summary>Returns the name of a step: its rarity and the number of the step in it.</summary>
    private string NameOf(int step)
    {
        // The first unlocked unit is the sample for all steps, so at least one must be unlocked.
        var anybody = Units.GetUnlockedUnitIds()[0];
        var rarity = Units.GetRarityForProgressionIndex(step, anybody);
        return rarity + _numbers[step - Units.GetMinProgressionLevelForRarity(rarity, anybody)];
    }

    /// <summary>The highest rarity of items that heroes of the chosen step can wear.</summary>
    private UnitRarity HighestOfItems => _step == 0 ? UnitRarity.Common : Units.GetRarityForProgressionIndex(_step - 1, Units.GetUnlockedUnitIds()[0]);

    private void Apply()
    {
        // Index 0 becomes null and others go down by one, so _step 3 asks for step 2.
        var growth = _growth with { Step = _step == 0 ? null : _step - 1, Items = _items == 0 ? null : Enum.GetValues<ItemRarity>()[_items - 1] };
        if (Local.Services.IsBelieved)
        {
            // Local takes the whole growth, items included, and the menus refresh without waiting
            // for a sync.
            Local.Grow(Chosen, growth);
            Menus.Refresh();
            return;
        }
        // The ids are fixed before anything grows, as Chosen read again after Units.Grow could
        // miss heroes whose new rarity no longer fits the filter.
        string[] heroes = [.. Chosen];
        Units.Grow(heroes, growth);
        if (growth.Items is { } rarity) Units.Cheat_GenerateItemsToUnits([.. heroes.Where(id => !Units.IsMachineOfWar(id))], rarity, growth.ItemLevel);
        MadeUpPlayer.Claim(Menus.Player);
        WaitForServer();
        // Only the server knows the items that the heroes wear now.
        Local.AfterNextSync(error => End(error, Menus.Refresh));
    }
}
