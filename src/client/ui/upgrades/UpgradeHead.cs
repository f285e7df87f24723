using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An upgrade, large, between whom it is for and what it does.</summary>
internal sealed class UpgradeHead : Behaviour
{
    public const float Height = 216;
    private const float TileSize = 196, Side = 300;

    private ThingTile _tile = null!;
    private Image _light = null!;
    private TextLabel _for = null!, _below = null!, _stat = null!, _value = null!;

    public static UpgradeHead Create(EngineObject parent)
    {
        var it = Shape.New<RectTransform>("Upgrade", "", parent).Size(0, Height).SceneObject.Add<UpgradeHead>();
        it._light = Light("epic/50", it, Align.MiddleCenter, 0, 0, 560, 460);
        it._tile = ThingTile.On(At(Shape.New<RectTransform>("Thing", "", it), Align.MiddleCenter, 0, 0, TileSize, TileSize), TileSize);
        it._for = Word("body", -1, 24, 44).In("muted+30");
        it._below = Word("heading", -1, -26, 52);
        it._stat = Word("body", 1, 24, 44);
        it._value = Word("title", 1, -30, 66).In("green+20");
        return it;

        TextLabel Word(string style, int side, float y, float height) =>
            Text("", style, it, Align.MiddleCenter, side * (TileSize / 2 + 24 + Side / 2), y, Side, height, side < 0 ? Align.MiddleRight : Align.MiddleLeft);
    }

    /// <param name="unit">None where it is only made.</param>
    /// <param name="isIngredient">Then it matters how many there are, and not what it does.</param>
    public void Show(UserProgression player, IUpgradeModel upgrade, IUnitModel? unit, int upgradeIndex, bool isIngredient)
    {
        _tile.Show(upgrade);
        _tile.Explain(player, () => Reward.ForUpgrade(upgrade.Id, 1));
        _light.Color = Theme.Color($"{upgrade.GetRarity()}".ToLowerInvariant() + "/55");
        if (unit == null) _for.Say(KalnLocalization.Ui.CraftableUpgradesOwnedAmount, upgrade.GetAmount());
        else _for.Say("UI/Upgrade_For", ("UNIT_NAME", KalnLocalization.Units.UnitShortNameTerm(unit.Id)));
        _below.Say(unit == null ? "" : KalnLocalization.Units.RankNameTerm(unit.GetRank()));
        if (isIngredient && unit != null)
        {
            _stat.Say(KalnLocalization.Ui.CraftableUpgradesOwnedAmount, upgrade.GetAmount());
            _value.Say("");
            return;
        }
        var name = StatChange.LookOf(upgrade.GetItemStat()).Name;
        _stat.Say(name);
        foreach (var part in (TextLabel[])[_stat, _value]) part.Explain(name, StatChange.TextOf(name));
        _value.Text = unit == null ? "" : $"+{Numbers.Write(unit.GetUpgradeStat(upgradeIndex))}";
    }
}

/// <summary>Heroes who lack an upgrade; a tap leads to one of them.</summary>
internal sealed class UpgradeUsers : Behaviour
{
    private const float CardWidth = 150, CardHeight = CardWidth * WrappedHeroWidget.Shape;
    private const int Most = 5;

    private readonly TextLabel[] _levels = new TextLabel[Most], _amounts = new TextLabel[Most];
    private WidgetList<WrappedHeroWidget> _heroes = null!, _makers = null!;
    private SceneObject _wearers = null!, _levelsRow = null!, _parts = null!;

    public static UpgradeUsers Create(EngineObject parent, IWidgetOwner owner)
    {
        var whole = Stack(parent, 18);
        var it = whole.SceneObject.Add<UpgradeUsers>();
        (it._wearers, it._heroes, it._levelsRow) = Group("UI/ApplyUnitUpgradePopup_CanAlsoBeUsedBy", it._levels);
        (it._parts, it._makers, _) = Group("UI/ApplyUnitUpgradePopup_NeededAsPart", it._amounts);
        return it;

        (SceneObject, WidgetList<WrappedHeroWidget>, SceneObject) Group(string title, TextLabel[] words)
        {
            var stack = Stack(whole, 10);
            Text(title, "caption", stack);
            WidgetList<WrappedHeroWidget> heroes = new(owner, Row(stack, 12), CardWidth, CardHeight);
            var below = Row(stack, 12);
            for (var i = 0; i < Most; i++) words[i] = Text("", "caption.center", below).Size(CardWidth, 32);
            return (stack.SceneObject, heroes, below.SceneObject);
        }
    }

    /// <param name="except">Whom it is about already.</param>
    public void Show(UserProgression player, IUpgradeModel upgrade, IUnitModel? except, Action<IUnitModel>? onSelected)
    {
        var units = player.UnitProgression.GetUnitsWithUpgradeAvailable(upgrade.Id).Where(unit => unit.Id != except?.Id).Take(Most).ToList();
        // Whoever puts it in here may take it from somebody who needs several for something better, which may be the same hero, who then comes first.
        var makers = player.UnitProgression.GetUnlockedUnits().OrderBy(unit => unit.Id != except?.Id)
            .Select(unit => (Unit: unit, Amount: unit.GetUpgrades().Where(it => !it.Applied && !player.UpgradeProgression.HasUpgrade(it.UpgradeId!))
                .Sum(it => AmountFor(player.UpgradeProgression, it.UpgradeId!, upgrade.Id, [])))).Where(it => it.Amount > 0).Take(Most).ToList();
        SceneObject.SetActive(units.Count + makers.Count > 0);
        _wearers.SetActive(units.Count > 0);
        _parts.SetActive(makers.Count > 0);
        foreach (var (unit, _) in makers) _makers.Add().Load(new() { unitModel = unit, onHeroTapped = (_, tapped) => onSelected?.Invoke(tapped) });
        foreach (var (i, label) in _amounts.Index())
        {
            label.SceneObject.SetActive(i < makers.Count);
            if (i < makers.Count) label.Explain("UI/ApplyUnitUpgradePopup_NeededAsPart").Say("UI/ApplyUnitUpgradePopup_PartsNeeded", ("AMOUNT", makers[i].Amount));
        }
        foreach (var unit in units) _heroes.Add().Load(new() { unitModel = unit, onHeroTapped = (_, tapped) => onSelected?.Invoke(tapped) });
        // Some have to learn more first.
        var needed = units.ConvertAll(unit => unit.GetUpgrades().Where(it => it.UpgradeId == upgrade.Id && !it.Applied).Select(it => unit.GetUpgradeLevelRequirement(it.Index)).Min() is var level
            && level > unit.GetXp().CurrentLevel ? level : default(Level?));
        _levelsRow.SetActive(needed.Exists(level => level != null));
        foreach (var (i, label) in _levels.Index())
        {
            label.SceneObject.SetActive(i < units.Count);
            label.Say(needed.ElementAtOrDefault(i) is { } level ? "UI/ApplyUnitUpgradePopup_UsableFrom" : "", ("LEVEL", needed.ElementAtOrDefault(i)));
        }
    }

    public void Hide() => SceneObject.SetActive(false);

    /// <summary>How many parts of a kind it takes to make an upgrade.</summary>
    /// <param name="making">A recipe that leads back to itself is never finished.</param>
    private static int AmountFor(IUpgradeProgression upgrades, string made, string part, HashSet<string> making)
    {
        if (!making.Add(made)) return 0;
        var amount = (upgrades.GetCraftableIngredients(made) ?? []).Sum(it => it.Id == part ? it.Amount : Math.Max(0, it.Amount - upgrades.GetAmount(it.Id)) * AmountFor(upgrades, it.Id, part, making));
        making.Remove(made);
        return amount;
    }
}

/// <summary>Where an upgrade can be had, the nearest way first.</summary>
internal sealed class UpgradeSources : Behaviour
{
    private const float ColumnWidth = 700, PanelWidth = 940, WidePanelWidth = 1560, ListHeight = 470;

    private TextLabel _title = null!;
    private WhereToFindScreen _places = null!;

    /// <summary>For an upgrade and the ways to it: below each other, or where the window is wide side by side.</summary>
    public static ColumnLayout Columns(EngineObject panel) => Grid(panel, ColumnWidth, 40);

    /// <summary>Gives the panel of a popup room for as many columns as it has.</summary>
    public static void Fit(RectTransform panel, bool hasWays) => panel.SizeDelta = new(hasWays && PageLayout.IsWide ? WidePanelWidth : PanelWidth, panel.SizeDelta.Y);

    public static UpgradeSources Create(EngineObject parent, IWidgetOwner owner, MenuSystems menus)
    {
        var stack = Stack(parent, 12);
        var it = stack.SceneObject.Add<UpgradeSources>();
        // Whoever applies upgrade after upgrade by key is not to end up in a battle.
        stack.SceneObject.Add<TapsOnly>();
        it._title = Text("", "heading", stack);
        it._places = WhereToFindScreen.Create(owner, menus, stack, isScrolled: true);
        return it;
    }

    /// <param name="unit">Who needs it, if anybody.</param>
    /// <param name="leave">Closes the popup before the player goes to another page.</param>
    public void Show(IUnitModel? unit, IUpgradeModel upgrade, int missing, CraftableUpgradeIngredientPath? path, Action leave)
    {
        SceneObject.SetActive(true);
        if (missing > 0) _title.Say("UI/Upgrade_Missing", ("AMOUNT", missing), ("UPGRADE", KalnLocalization.Upgrades.UpgradeNameTerm(upgrade.Id)));
        else _title.Say(KalnLocalization.Ui.ApplyUnitUpgradePopup_FindLocation_Title);
        _places.ShowForUpgrade(unit, upgrade, leave, path);
        _places.Fit(ListHeight);
    }

    /// <summary>For automated play.</summary>
    public bool Debug_PressFirstRaidableLocation() => _places.Debug_PressFirstRaidableLocation();

    public void Hide() => SceneObject.SetActive(false);
}
