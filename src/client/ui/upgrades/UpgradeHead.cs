using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The heading of an upgrade: its large picture between the hero who gets it and its effect.</summary>
internal sealed class UpgradeHead : Behaviour
{
    public const float Height = 216;
    private const float TileSize = 196, Side = 236;

    private ThingTile _tile = null!;
    private Image _light = null!;
    private TextLabel _for = null!, _below = null!, _stat = null!, _value = null!;

    public static UpgradeHead Create(EngineObject parent)
    {
        var it = Shape.New<RectTransform>("Upgrade", "", parent).Size(0, Height).SceneObject.Add<UpgradeHead>();
        it._light = Light("epic/50", it, Align.MiddleCenter, 0, 0, 560, 460);
        it._tile = ThingTile.On(At(Shape.New<RectTransform>("Thing", "", it), Align.MiddleCenter, 0, 0, TileSize, TileSize), TileSize);
        it._for = Word("body", -1, 24, 44).In("muted+30");
        // The text takes two lines in languages that need them.
        it._below = Word("heading", -1, -44, 88);
        (it._below.Alignment, it._below.Wrap) = (Align.UpperRight, true);
        it._stat = Word("body", 1, 24, 44);
        it._value = Word("title", 1, -30, 66).In("green+20");
        return it;

        TextLabel Word(string style, int side, float y, float height) =>
            Text("", style, it, Align.MiddleCenter, side * (TileSize / 2 + 24 + Side / 2), y, Side, height, side < 0 ? Align.MiddleRight : Align.MiddleLeft);
    }

    /// <param name="unit">The hero who gets the upgrade; null where it is only made.</param>
    /// <param name="neededAmount">The needed amount of a part, which is then shown in place of the effect.</param>
    public void Show(UserProgression player, IUpgradeModel upgrade, IUnitModel? unit, int upgradeIndex, int? neededAmount = null)
    {
        _tile.Show(upgrade);
        _tile.Explain(player, () => Reward.ForUpgrade(upgrade.Id, 1));
        _light.Color = Theme.Color($"{upgrade.GetRarity()}".ToLowerInvariant() + "/55");
        if (unit == null) _for.Say(KalnLocalization.Ui.CraftableUpgradesOwnedAmount, upgrade.GetAmount());
        else _for.Say("UI/Upgrade_For", ("UNIT_NAME", KalnLocalization.Units.UnitShortNameTerm(unit.Id)));
        _below.SceneObject.SetActive(unit != null || neededAmount != null);
        if (neededAmount is { } needed) _below.Say(KalnLocalization.Ui.CraftableUpgradesNeededAmount, needed);
        else if (unit != null) _below.Say(KalnLocalization.Upgrades.ColouredRarityNameWithUpgrade, upgrade.GetRarity());
        if (neededAmount != null)
        {
            _stat.Say("");
            _value.Say("");
            return;
        }
        var name = StatChange.LookOf(upgrade.GetItemStat()).Name;
        _stat.Say(name);
        foreach (var part in (TextLabel[])[_stat, _value]) part.Explain(name, StatChange.TextOf(name));
        // How much the upgrade adds depends on the hero.
        var values = unit != null ? [unit.GetUpgradeStat(upgradeIndex)] : player.UnitProgression.GetUnlockedUnits().SelectMany(hero => hero.GetUpgrades().Where(it => it.UpgradeId == upgrade.Id).Select(it => hero.GetUpgradeStat(it.Index))).ToList();
        values.RemoveAll(static it => it <= 0);
        _value.Text = values.Count > 0 ? $"+{HudTexts.Range(values.Min(), values.Max())}" : "";
    }
}

/// <summary>A hero who could use an upgrade, with a note below.</summary>
internal sealed class UpgradeUserWidget : PoolableWidget
{
    public const float Width = 150, Height = Width * WrappedHeroWidget.Shape;

    private TextLabel _words = null!;
    private WidgetList<WrappedHeroWidget> _card = null!;

    /// <param name="words">Writes the note below the hero; null leaves it empty.</param>
    public void Show(IUnitModel unit, Action<IUnitModel>? onSelected, Action<TextLabel>? words)
    {
        _card.Add().Load(unit, onSelected);
        _words.ExplainNothing().Text = "";
        words?.Invoke(_words);
    }

    protected override void Build()
    {
        var stack = this.AsStack(10);
        var place = Row(stack);
        (place.ChildAlignment, _card) = (Align.MiddleCenter, new(this, place, Width, Height));
        _words = Text("", "caption.center", stack).Size(Width, 32);
    }
}

/// <summary>Lists the heroes who need an upgrade. A tap leads to the tapped hero.</summary>
internal sealed class UpgradeUsers : Behaviour
{
    /// <summary>The height of the list. A second row is partly visible, to tell that the list scrolls.</summary>
    private const float MostHeight = UpgradeUserWidget.Height * 1.6f;

    private (SceneObject Place, ScrollRect List, WidgetList<UpgradeUserWidget> Heroes) _wearers, _makers;
    private TextLabel _last = null!;

    public static UpgradeUsers Create(EngineObject parent, IWidgetOwner owner)
    {
        var whole = Stack(parent, 18);
        var it = whole.SceneObject.Add<UpgradeUsers>();
        it._last = Text("", "body.center", whole).In("gold");
        it._wearers = Group(TermOf(KalnLocalization.Ui.ApplyUnitUpgradePopup_CanAlsoBeUsedBy));
        it._makers = Group("UI/ApplyUnitUpgradePopup_NeededAsPart");
        return it;

        (SceneObject, ScrollRect, WidgetList<UpgradeUserWidget>) Group(string title)
        {
            var stack = Stack(whole, 10);
            Text(title, "caption", stack);
            var list = Scroll(stack, UpgradeUserWidget.Width);
            return (stack.SceneObject, list.Transform.Parent!.Get<ScrollRect>()!, new(owner, list));
        }
    }

    /// <param name="wearer">The hero who is about to get the upgrade.</param>
    public void Show(UserProgression player, IUpgradeModel upgrade, IUnitModel? wearer, Action<IUnitModel>? onSelected)
    {
        var units = player.UnitProgression.GetUnitsWithUpgradeAvailable(upgrade.Id).ToList();
        // Heroes who need this upgrade as a part of a better one. The wearer comes first if this upgrade is also a part of another one for the same hero.
        var makers = player.UnitProgression.GetUnlockedUnits().OrderBy(unit => unit.Id != wearer?.Id)
            .Select(unit => (Unit: unit, Amount: unit.GetUpgrades().Where(it => !it.Applied && !player.UpgradeProgression.HasUpgrade(it.UpgradeId!))
                .Sum(it => AmountFor(player.UpgradeProgression, it.UpgradeId!, upgrade.Id, [])))).Where(it => it.Amount > 0).ToList();
        SceneObject.SetActive(units.Count + makers.Count > 0);
        // The player may have all parts of the upgrade without having made it yet.
        var (owned, parts) = (upgrade.GetAmount(), upgrade.GetCraftableIngredients());
        var made = parts is { Count: > 0 } ? parts.Min(it => player.UpgradeProgression.GetAmount(it.Id) / Math.Max(1, it.Amount)) : 0;
        _last.SceneObject.SetActive(wearer != null && units.Exists(unit => unit.Id != wearer.Id) && owned + made == 1);
        _last.ExplainNothing().Say(owned == 1 ? "UI/ApplyUnitUpgradePopup_LastOne" : "UI/ApplyUnitUpgradePopup_LastMade");
        // Warns the player if applying the upgrade here uses up a part of a better one.
        if (wearer != null && owned > 0 && makers is [var (maker, _), ..])
        {
            var (left, better) = (owned - 1, maker.GetUpgrades().Where(it => !it.Applied && !player.UpgradeProgression.HasUpgrade(it.UpgradeId!)).Select(it => it.UpgradeId!)
                .Select(id => (Id: id, Needed: AmountFor(player.UpgradeProgression, id, upgrade.Id, []))).First(it => it.Needed > 0));
            // When the same hero needs both upgrades, the warning matters only if the better one could be made now.
            if (left < better.Needed && (maker.Id != wearer.Id || owned >= better.Needed))
            {
                _last.SceneObject.SetActive(true);
                _last.Explain("UI/ApplyUnitUpgradePopup_NeededAsPart").Say(
                    "UI/ApplyUnitUpgradePopup_UsesUpPart", ("HERO", KalnLocalization.Units.UnitShortNameTerm(maker.Id)), ("NEEDED", better.Needed),
                    ("UPGRADE", KalnLocalization.Upgrades.UpgradeNameTerm(better.Id)), ("LEFT", left));
            }
        }
        _wearers.Place.SetActive(units.Count > 0);
        _makers.Place.SetActive(makers.Count > 0);
        foreach (var unit in units)
        {
            // Some heroes have to reach a higher level first.
            var level = unit.GetUpgrades().Where(it => it.UpgradeId == upgrade.Id && !it.Applied).Select(it => unit.GetUpgradeLevelRequirement(it.Index)).Min();
            _wearers.Heroes.Add().Show(unit, onSelected, level > unit.GetXp().CurrentLevel ? words => words.Say("UI/ApplyUnitUpgradePopup_UsableFrom", ("LEVEL", level)) : null);
        }
        foreach (var (unit, amount) in makers)
            _makers.Heroes.Add().Show(unit, onSelected, words => words.Explain("UI/ApplyUnitUpgradePopup_NeededAsPart").Say("UI/ApplyUnitUpgradePopup_PartsNeeded", ("AMOUNT", amount)));
        _wearers.List.FitHeightOnceSeen(MostHeight);
        _makers.List.FitHeightOnceSeen(MostHeight);
    }

    public void Hide() => SceneObject.SetActive(false);

    /// <summary>The number of parts of one kind that an upgrade takes.</summary>
    /// <param name="making">The upgrades that are being counted, so that a recipe that contains itself does not count forever.</param>
    private static int AmountFor(IUpgradeProgression upgrades, string made, string part, HashSet<string> making)
    {
        if (!making.Add(made)) return 0;
        var amount = (upgrades.GetCraftableIngredients(made) ?? []).Sum(it => it.Id == part ? it.Amount : Math.Max(0, it.Amount - upgrades.GetAmount(it.Id)) * AmountFor(upgrades, it.Id, part, making));
        making.Remove(made);
        return amount;
    }
}

/// <summary>Lists the places that give an upgrade, the nearest first.</summary>
internal sealed class UpgradeSources : Behaviour
{
    private const float ColumnWidth = 700, PanelWidth = 940, WidePanelWidth = 1560, ListHeight = 470;

    private TextLabel _title = null!;
    private WhereToFindScreen _places = null!;

    /// <summary>A layout for an upgrade and its places: below each other, or side by side in a wide window.</summary>
    public static ColumnLayout Columns(EngineObject panel) => Grid(panel, ColumnWidth, 40);

    /// <summary>Makes the panel of a popup wide enough for its columns.</summary>
    public static void Fit(RectTransform panel, bool hasWays) => panel.SizeDelta = new(hasWays && PageLayout.IsWide ? WidePanelWidth : PanelWidth, panel.SizeDelta.Y);

    public static UpgradeSources Create(EngineObject parent, IWidgetOwner owner, MenuSystems? menus)
    {
        var stack = Stack(parent, 12);
        var it = stack.SceneObject.Add<UpgradeSources>();
        // A player who applies upgrades one after the other by key must not start a battle by accident.
        stack.SceneObject.Add<TapsOnly>();
        it._title = Text("", "heading", stack);
        it._places = WhereToFindScreen.Create(owner, menus, stack, isScrolled: true);
        return it;
    }

    /// <param name="unit">The hero who needs the upgrade; null if it is sought for itself.</param>
    /// <param name="missing">The missing amount of the sought part; 0 if the popup is only about this upgrade.</param>
    /// <param name="leave">Closes the popup before the player leaves for another page.</param>
    public void Show(IUnitModel? unit, IUpgradeModel upgrade, int missing, CraftableUpgradeIngredientPath? path, Action leave)
    {
        SceneObject.SetActive(true);
        if (missing > 0) _title.Say("UI/Upgrade_Missing", ("AMOUNT", missing), ("UPGRADE", KalnLocalization.Upgrades.UpgradeNameTerm(upgrade.Id)));
        else _title.Say(KalnLocalization.Ui.ApplyUnitUpgradePopup_FindLocation_Title);
        _places.ShowForUpgrade(unit, upgrade, leave, path);
        _places.Fit(ListHeight);
    }

    /// <inheritdoc cref="WhereToFindScreen.Scrolled"/>
    public Vector2 Scrolled { get => _places.Scrolled; set => _places.Scrolled = value; }

    /// <summary>For automatic players that test the game.</summary>
    public bool Debug_PressFirstRaidableLocation() => _places.Debug_PressFirstRaidableLocation();

    public void Hide() => SceneObject.SetActive(false);
}
