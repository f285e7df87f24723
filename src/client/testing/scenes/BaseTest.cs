using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The base of scenes that show a part of the game with made-up heroes and answers, without a player. Each scene is a page of the gallery and adjusts the stand-ins to its needs.</summary>
public abstract partial class BaseTest : GalleryPage
{
    private static GameContent? _content;

    protected internal TestUnitProgression _unitProgression = null!;
    protected TestWavesProgression _wavesProgression = null!;
    protected TestItemProgression _itemProgression = null!;
    protected TestUpgradeProgression _upgradeProgression = null!;
    protected MenuSystems _menus = null!;

    public override int Order => 75;

    protected internal static GameContent Content => _content ??= GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);
    protected internal static GameConfigDto GameConfig => Content.Config;

    public sealed override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        // The displays of battles need the whole screen.
        sheet.Bare = true;
        ResetAllProgressions();
        Show(sheet);
    }

    /// <summary>Replaces all stand-ins by new ones, without the scene's changes.</summary>
    public void ResetAllProgressions()
    {
        UnitArt.Know(GameConfig.units.lineup.Select(it => new UnitConfiguration { Id = it.Key, Faction = it.Value.FactionId }));
        Dictionary<string, IUnitModel> known = [];
        _unitProgression = TestDouble.New<TestUnitProgression>(it =>
        {
            // Units are remembered by id, so a scene that changes a unit meets the same changed
            // object at the next question. Both questions share this memory, which starts empty at
            // each reset. An id without an additional configuration passes null to GetUnit.
            it._GetUnit = it._GetUnitOfAnyKind = id => known.TryGetValue(id, out var unit) ? unit : known[id] = GetUnit(id, _additionUnitConfigs.GetValueOrDefault(id)).Object;
            // Has to follow the line above, since it already asks _GetUnit for each supported id.
            it.AllUnits = [.. GameConfig.globalValues.supportedUnits.Select(it._GetUnit)];
            (it._GetActiveAbilityConfig, it._GetPassiveAbilityConfig) = (_ => AbilityOf("RockForm"), _ => AbilityOf("Electrified"));
        });
        _wavesProgression = TestDouble.New<TestWavesProgression>(it => it.SetTest(this));
        _itemProgression = TestDouble.New<TestItemProgression>(it => (it._GetItemByConfigId, it._RarityOfItem) = (id =>
        {
            // Unlike units, items are not remembered: asking twice for one id builds two items
            // with equal stats.
            var item = GetItem(id, new ItemInventoryId(id, new(1)));
            item._StatsAsDictionary = new() { [UnitStats.CritChanceStat] = 5, [UnitStats.ArmorStat] = 17 };
            item._Stats = UnitDynamicStats.FromDictionary(item._StatsAsDictionary);
            return item.Object;
        }, _ => (ItemRarity)SomeRandomRarity()));
        _upgradeAmounts.Clear();
        _upgradeProgression = TestDouble.New<TestUpgradeProgression>(it => (it._GetUpgrade, it._GetRarityOf, it._HasUpgrade) = (id => GetUpgrade(id).Object, _ => (UpgradeRarity)SomeRandomRarity(), _ => true));
        _menus = CreateMenus();
        _menus.Settings = GetSettings();
    }

    private static StatefulAbilityConfiguration AbilityOf(string id) => GameConfig.units.abilities[id].ToAbilityConfiguration(new AbilityState(1));

    /// <summary>Creates a screen and sets it up as the menus would.</summary>
    protected T InitScreen<T>() where T : Screen
    {
        // The screen receives the menus before its visibility events are connected. A screen that
        // isn't an IScreenVisibility keeps its rendering untouched.
        var screen = new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>();
        screen.Init(_menus);
        if (screen is IScreenVisibility it) SubscribeToScreenVisibiltyEvents(it);
        return screen;
    }

    protected IWidgetPool _widgetPool => _menus.WidgetPool;
    protected ITooltipManager _tooltipManager => _menus.TooltipManager;
    protected FlyoutManager _flyoutManager => (FlyoutManager)_menus.FlyoutManager;

    protected abstract void Show(GallerySheet sheet);
}
