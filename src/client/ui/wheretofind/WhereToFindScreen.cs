using System.Globalization;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A list of the places that give something, in a page or popup. Places that can be used now come first.</summary>
internal sealed class WhereToFindScreen : Behaviour, IWidgetOwner
{
    private readonly List<WhereToFindLocationWidget> _rows = [];
    private IWidgetOwner _owner = null!;
    private MenuSystems _menus = null!;
    private WidgetList<WhereToFindLocationWidget> _locations = null!;
    private ScrollRect? _scroll;
    private TextLabel _noLocations = null!;
    private Action? _hideParent;
    private Action _fill = () => { };
    private readonly IntervalScheduler _everySecond = new(1);
    private SceneObject _cheats = null!;
    private InputField _cheatAmount = null!;

    /// <summary>For developers: read and change the player's amount of the sought thing.</summary>
    private Func<int> _getAmount = () => 0;
    private Action<int> _changeAmount = _ => { };

    public IWidgetPool WidgetPool => _owner.WidgetPool!;
    public GuiId GuiId => _owner.GuiId;
    public ITooltipManager? TooltipManager => _owner.TooltipManager;
    private IViewCommandExecutor Commands => _menus.viewCommandExecutor;

    /// <param name="isScrolled">Whether the list scrolls by itself; false inside a page that scrolls.</param>
    public static WhereToFindScreen Create(IWidgetOwner owner, MenuSystems? menus, EngineObject parent, bool isScrolled = false)
    {
        var stack = Stack(parent, 12);
        var it = stack.SceneObject.Add<WhereToFindScreen>();
        (it._owner, it._menus) = (owner, menus!);
        var cheats = Row(stack, 12);
        it._cheats = cheats.SceneObject;
        foreach (var change in (ReadOnlySpan<int>)[-10, -1, 1, 10])
        {
            var by = change;
            Act($"{by:+#;-#}", "button", cheats, () => it.HandleOnCheatChangeAmountTapped(by));
        }
        it._cheatAmount = Shape.New<InputField>("Amount", "input", cheats).Hint("Amount").Grow();
        Act("Set", "button", cheats, it.HandleOnCheatSetAmountTapped);
        it._noLocations = Text("UI/WhereToFind_Nowhere", "body", stack).In("muted+20");
        var list = isScrolled ? (Component)Scroll(stack) : Stack(stack, 12);
        if (isScrolled) it._scroll = list.Transform.Parent!.Get<ScrollRect>();
        it._locations = new(it, list);
        return it;
    }

    /// <param name="unit">The hero who needs the upgrade; null if it is sought for itself.</param>
    /// <param name="hideParent">Closes the page or popup that holds the list.</param>
    /// <param name="craftableUpgradeIngredientPath">The path to the upgrade that the sought one is a part of; null without one.</param>
    /// <param name="most">The largest number of places; the nearest ones come first.</param>
    public void ShowForUpgrade(IUnitModel? unit, IUpgradeModel upgrade, Action? hideParent, CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath, int most = int.MaxValue)
    {
        _hideParent = hideParent;
        ShowCheats(upgrade.GetAmount, change => _menus.Player.UpgradeProgression.CheatAddUpgrade(upgrade.Id, change));
        AddWhereToFindLocations(upgrade.Id, null, unit, data => GoTo(data, unit, upgrade, craftableUpgradeIngredientPath, null), most);
    }

    /// <inheritdoc cref="ShowForUpgrade"/>
    public void ShowForResource(
        ShowWhereToFindPopupCommand.WhereToFindOrigin origin, ResourceCategory resourceCategory, string resourceId, Action? hideParent, int most = int.MaxValue)
    {
        _hideParent = hideParent;
        var owned = _menus.Player.resourceProgression;
        ShowCheats(
            () => owned.GetResourceAmount(resourceCategory, resourceId),
            change => owned.Cheat_UpdateResourceAmount(resourceCategory, resourceId, Math.Max(0, owned.GetResourceAmount(resourceCategory, resourceId) + change)));
        AddWhereToFindLocations(resourceId, resourceCategory, origin.Unit, data => GoTo(data, origin.Unit, null, null, (origin, resourceCategory, resourceId)), most);
    }

    /// <inheritdoc cref="ShowForUpgrade"/>
    public void ShowForItem(IUnitModel unit, ItemConfigId item, Action? hideParent, int most = int.MaxValue)
    {
        _hideParent = hideParent;
        _cheats.SetActive(false);
        var id = item.GetStringValue()!;
        AddWhereToFindLocations(id, null, unit, data => GoTo(data, unit, null, null, (ShowWhereToFindPopupCommand.WhereToFindOrigin.ForUnit(unit), ResourceCategory.Unknown, id)), most);
    }

    /// <summary>Fits the height of the list to its rows. It must be called once the list is visible.</summary>
    /// <param name="most">The largest height; a longer list scrolls.</param>
    public void Fit(float most) => _scroll?.FitHeight(most);

    /// <summary>The scroll position, to be restored after the list is filled anew.</summary>
    public Vector2 Scrolled
    {
        get => _scroll?.Content.AnchoredPosition ?? default;
        set
        {
            if (_scroll != null) _scroll.Content.AnchoredPosition = value;
        }
    }

    /// <summary>For automatic players that test the game.</summary>
    public bool Debug_PressFirstRaidableLocation()
    {
        if (_rows.Find(row => row.Debug_IsCampaignAndAvailable()) is not { } found) return false;
        found.OnGoButtonPressed(found.SceneObject);
        return true;
    }

    /// <summary>Fills the list anew when an announced event has begun or a running one has ended.</summary>
    protected override void OnFrame()
    {
        if (!_everySecond.IsScheduled() || !_rows.Exists(static row => row.IsOutdated)) return;
        var scrolled = Scrolled;
        _fill();
        Scrolled = scrolled;
    }

    private void ShowCheats(Func<int> getAmount, Action<int> changeAmount)
    {
        (_getAmount, _changeAmount) = (getAmount, changeAmount);
        _cheats.SetActive(_menus.Settings.IsCheatModeEnabled());
        _cheatAmount.Text = $"{getAmount()}";
    }

    private void HandleOnCheatChangeAmountTapped(int change)
    {
        _changeAmount(change);
        _cheatAmount.Text = $"{_getAmount()}";
        _menus.Refresh();
    }

    /// <summary>Negative amounts count as 0.</summary>
    private void HandleOnCheatSetAmountTapped()
    {
        if (int.TryParse(_cheatAmount.Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var target)) HandleOnCheatChangeAmountTapped(Math.Max(0, target) - _getAmount());
    }

    private void AddWhereToFindLocations(string rewardId, ResourceCategory? resourceCategory, IUnitModel? fromUnit, Action<WhereToFindLocationWidgetData> onGoToTapped, int most)
    {
        _fill = () => AddWhereToFindLocations(rewardId, resourceCategory, fromUnit, onGoToTapped, most);
        WidgetPool.ReturnAllTrackedInstances(this, forceDestroy: MemoryGameConfigToggles.disposeWhereToFindResources);
        _rows.Clear();
        List<WhereToFindData> places = [];
        _menus.Player.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, rewardId, resourceCategory, fromUnit);
        places = [.. places.DistinctBy(WhatIsRead)];
        WhereToFindUtil.SortAvailableLocationsFirst(places, _menus.Player.FeatureUnlocker);
        // A resource that cannot be crafted yet is not the best way.
        var best = places.Find(place => place.Source() is not WhereToFind_ResourceCraftingLocation_Data it
            || _menus.Player.resourceProgression.CanCraft(new(it.ResourceCategory, it.ResourceId, 1)) is SuccessCraftResourceResult);
        foreach (var place in places.Take(most))
        {
            var row = _locations.Add();
            row.Show(new(place, onGoToTapped, WhereToFindDataSource.WhereToFind), isBest: place == best);
            _rows.Add(row);
        }
        _noLocations.SceneObject.SetActive(places.Count == 0);
        if (places.Count == 0 && resourceCategory == null && _menus.Player.whereToFindUtil.GetPowerLevelThatBrings(rewardId) is { } level) _noLocations.Say("UI/WhereToFind_Later", ("POWER_LEVEL", level));
        else _noLocations.Say("UI/WhereToFind_Nowhere");
        // The list starts at the top again, however far it was scrolled before.
        if (_scroll != null) (_scroll.Content.AnchoredPosition, _scroll.NormalizedPosition) = (default, Vector2.One);

        // Rows name only the track of the waves, so several battles of one track would look the same.
        object WhatIsRead(WhereToFindData place) => place.Source() switch
        {
            WhereToFind_WavesLocation_Data { LocationType: WhereToFindWavesLocationType.WaveReward } waves => waves.TrackIndex,
            _ => place,
        };
    }

    /// <summary>Battles and crafting open over the current page. All other places are pages of their own, so the popup closes first.</summary>
    /// <param name="upgrade">The sought upgrade; null if a resource is sought.</param>
    /// <param name="resource">The sought resource; null if an upgrade is sought.</param>
    private void GoTo(
        WhereToFindLocationWidgetData data, IUnitModel? unit, IUpgradeModel? upgrade, CraftableUpgradeIngredientPath? path,
        (ShowWhereToFindPopupCommand.WhereToFindOrigin Origin, ResourceCategory Category, string Id)? resource)
    {
        switch (data.WhereToFindData.Source())
        {
            case WhereToFind_CampaignBattleLocation_Data { Source: WhereToFindDataSource_Campaigns.GeneralWhereToFind, Location: var battle }:
                if (upgrade != null) Commands.GoToBattlePreviewPopupFromFindUpgradePopup(unit?.Id ?? "", upgrade, battle, path);
                else if (resource is var (_, category, id)) Commands.GoToBattlePreviewPopupFromWhereToFindResourcePopup(unit?.Id, category, id, battle);
                return;
            case WhereToFind_CampaignEventLocation it:
                Commands.GoToCampaignEventBattlePreviewPopupFromFindUpgradePopup(unit?.Id ?? "", it.BattleData, upgrade, path);
                return;
            case WhereToFind_ResourceCraftingLocation_Data when resource is var (origin, category, id):
                Commands.ShowCraftResourcesPopup(category, id, origin);
                return;
        }
        if (Commands.GetWayTo(data.WhereToFindData.Source(), isUpgrade: upgrade != null) is not { } go) return;
        _hideParent?.Invoke();
        go();
    }
}
