using Engine;
using Engine.Views;
using KalnBattle;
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
    public void Show(IUpgradeModel upgrade, IUnitModel? unit, int upgradeIndex, bool isIngredient)
    {
        _tile.Show(upgrade);
        _light.Color = Theme.Color($"{upgrade.GetRarity()}".ToLowerInvariant() + "/55");
        if (unit == null) _for.Say("");
        else _for.Say("UI/Upgrade_For", ("UNIT_NAME", KalnLocalization.Units.UnitShortName(unit.Id)));
        _below.Say(unit == null ? KalnLocalization.Upgrades.RarityNameTerm(upgrade.GetRarity()) : KalnLocalization.Units.RankNameTerm(unit.GetRank()));
        if (isIngredient || unit == null)
        {
            _stat.Say("UI/CraftableUpgrades_Owned_Amount", ("AMOUNT", upgrade.GetAmount()));
            _value.Say("");
            return;
        }
        _stat.Say(StatChange.LookOf(upgrade.GetItemStat()).Name);
        _value.Text = $"+{Numbers.Write(unit.GetUpgradeStat(upgradeIndex))}";
    }
}

/// <summary>Where an upgrade can be won, the nearest way first.</summary>
internal sealed class UpgradeSources : Behaviour
{
    private const int Most = 3;
    private const float ColumnWidth = 700, PanelWidth = 940, WidePanelWidth = 1560;

    private TextLabel _title = null!, _nowhere = null!;
    private WidgetList<UpgradeSourceWidget> _rows = null!;
    private MenuSystems _menus = null!;

    /// <summary>For an upgrade and the ways to it: below each other, or where the window is wide side by side.</summary>
    public static ColumnLayout Columns(EngineObject panel) => Grid(panel, ColumnWidth, 40);

    /// <summary>Gives the panel of a popup room for as many columns as it has.</summary>
    public static void Fit(RectTransform panel, bool hasWays) => panel.SizeDelta = new(hasWays && PageLayout.IsWide ? WidePanelWidth : PanelWidth, panel.SizeDelta.Y);

    public static UpgradeSources Create(EngineObject parent, IWidgetOwner owner, MenuSystems menus)
    {
        var stack = Stack(parent, 12);
        var it = stack.SceneObject.Add<UpgradeSources>();
        it._menus = menus;
        it._title = Text("", "heading", stack);
        it._nowhere = Text("UI/Upgrade_NowhereYet", "body", stack).In("muted+20");
        it._rows = new(owner, stack);
        return it;
    }

    /// <param name="leave">Closes what lies before the battle that the player has chosen.</param>
    public void Show(IUpgradeModel upgrade, int missing, CraftableUpgradeIngredientPath? path, Action leave)
    {
        SceneObject.SetActive(true);
        if (missing > 0) _title.Say("UI/Upgrade_Missing", ("AMOUNT", missing), ("UPGRADE", KalnLocalization.Upgrades.UpgradeNameTerm(upgrade.Id)));
        else _title.Say("UI/ApplyUnitUpgradePopup_FindLocation_Title");
        var places = _menus.Player.whereToFindUtil.GetLocationsForRewardId(upgrade.Id, null)
            .OrderByDescending(it => it.IsReached && it.HasAttempts).ThenByDescending(it => it.IsReached).ThenByDescending(it => it.IsReached ? it.Probability : -it.LocationIndex).Take(Most).ToList();
        _nowhere.SceneObject.SetActive(places.Count == 0);
        foreach (var (i, place) in places.Index())
            _rows.Add().Show(_menus, place, isFirst: i == 0, () =>
            {
                leave();
                _menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(
                    place.CampaignId, place.LocationIndex, place.CampaignType, WhereToFindSource.Upgrades, upgrade: upgrade, craftableUpgradeIngredientPath: path);
            });
    }

    public void Hide() => SceneObject.SetActive(false);
}

/// <summary>A battle that gives an upgrade, and how likely.</summary>
internal sealed class UpgradeSourceWidget : PoolableWidget
{
    private const float Face = 104;
    private Image _face = null!, _lock = null!;
    private TextLabel _title = null!, _campaign = null!, _chance = null!;
    private Button _go = null!;
    private Action _onGo = null!;
    private bool _isReached;

    public void Show(MenuSystems menus, CampaignBattleRewardLocation place, bool isFirst, Action onGo)
    {
        (_onGo, _isReached) = (onGo, place.IsReached);
        var campaign = menus.Player.campaignProgressions.GetCampaign(place.CampaignType, place.CampaignId)!;
        var info = campaign.GetBattleInfo(place.LocationIndex);
        this.Style(!place.IsReached ? "line.off" : isFirst ? "line.gold" : "line");
        var enemy = info.Boss ?? info.Enemies.FirstOrDefault();
        _face.Sprite = enemy != null ? RewardWidget.PictureOf(enemy.VisualId) : null;
        _face.Color = place.IsReached ? Color.White : new(0.35f, 0.38f, 0.5f);
        _lock.SceneObject.SetActive(!place.IsReached);
        _title.Say($"UI/LootLocation_{place.CampaignType}_Battle_Title", ("INDEX", place.LocationIndex + 1));
        _campaign.Say(KalnLocalization.Ui.CampaignTitleTerm(place.CampaignId, place.CampaignType));
        _chance.Text = $"{Math.Clamp(MathF.Round((float)place.Probability), 1, 100)}%";
        _go.SceneObject.SetActive(place.IsReached);
        _go.Style(isFirst ? "button.primary" : "button").Breathe(isFirst ? 0.015f : 0);
    }

    protected override void Build()
    {
        var row = this.AsRow(18, "line");
        _face = Shape.New<Image>("Face", "", row).Size(Face, Face);
        _lock = Sign("lock", "text", _face, Align.MiddleCenter, 0, 0, 54);
        var middle = Stack(row, 2).Grow();
        _title = Text("", "heading", middle);
        _campaign = Text("", "caption", middle).In("muted+20");
        _chance = Text("", "number", row).In("green+20");
        _go = Act("UI/WhereToFind_Go", "button", row, Go);
        this.Tap(Go);
    }

    private void Go()
    {
        if (_isReached) _onGo();
        else FlyoutManager?.ShowGenericMessage("UI/ApplyUnitUpgradePopup_FindLocation_NotReachedFlyout", SceneObject);
    }
}
