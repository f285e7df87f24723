using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Every place that gives something, and the ways there: what can be done now comes first. It is part of a page or popup.</summary>
internal sealed class WhereToFindScreen : Behaviour, IWidgetOwner
{
    private readonly List<WhereToFindLocationWidget> _rows = [];
    private IWidgetOwner _owner = null!;
    private MenuSystems _menus = null!;
    private WidgetList<WhereToFindLocationWidget> _locations = null!;
    private ScrollRect? _scroll;
    private TextLabel _noLocations = null!;
    private Action? _hideParent;

    public IWidgetPool WidgetPool => _owner.WidgetPool;
    public GuiId GuiId => _owner.GuiId;
    public ITooltipManager? TooltipManager => _owner.TooltipManager;
    private IViewCommandExecutor Commands => _menus.viewCommandExecutor;

    /// <param name="isScrolled">Not where it lies in a page that is.</param>
    public static WhereToFindScreen Create(IWidgetOwner owner, MenuSystems menus, EngineObject parent, bool isScrolled = false)
    {
        var stack = Stack(parent, 12);
        var it = stack.SceneObject.Add<WhereToFindScreen>();
        (it._owner, it._menus) = (owner, menus);
        it._noLocations = Text("UI/WhereToFind_Nowhere", "body", stack).In("muted+20");
        var list = isScrolled ? (Component)Scroll(stack) : Stack(stack, 12);
        if (isScrolled) it._scroll = list.Transform.Parent!.Get<ScrollRect>();
        it._locations = new(it, list);
        return it;
    }

    /// <param name="unit">Who needs it, if anybody.</param>
    /// <param name="hideParent">Closes what the list is part of.</param>
    /// <param name="craftableUpgradeIngredientPath">What it is a part of, if anything.</param>
    /// <param name="most">Of the places; the first ones are the nearest.</param>
    public void ShowForUpgrade(IUnitModel? unit, IUpgradeModel upgrade, Action? hideParent, CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath, int most = int.MaxValue)
    {
        _hideParent = hideParent;
        AddWhereToFindLocations(upgrade.Id, null, unit, data => GoTo(data, unit, upgrade, craftableUpgradeIngredientPath, null), most);
    }

    /// <inheritdoc cref="ShowForUpgrade"/>
    public void ShowForResource(
        ShowWhereToFindPopupCommand.WhereToFindOrigin origin, ResourceCategory resourceCategory, string resourceId, Action? hideParent, int most = int.MaxValue)
    {
        _hideParent = hideParent;
        AddWhereToFindLocations(resourceId, resourceCategory, origin.Unit, data => GoTo(data, origin.Unit, null, null, (origin, resourceCategory, resourceId)), most);
    }

    /// <inheritdoc cref="ShowForUpgrade"/>
    public void ShowForItem(IUnitModel unit, ItemConfigId item, Action? hideParent, int most = int.MaxValue)
    {
        _hideParent = hideParent;
        var id = item.GetStringValue()!;
        AddWhereToFindLocations(id, null, unit, data => GoTo(data, unit, null, null, (ShowWhereToFindPopupCommand.WhereToFindOrigin.ForUnit(unit), ResourceCategory.Unknown, id)), most);
    }

    /// <summary>To be called when it is seen.</summary>
    /// <param name="most">From there on the list scrolls.</param>
    public void Fit(float most) => _scroll?.FitHeight(most);

    /// <summary>For automated play.</summary>
    public bool Debug_PressFirstRaidableLocation()
    {
        if (_rows.Find(row => row.Debug_IsCampaignAndAvailable()) is not { } found) return false;
        found.OnGoButtonPressed(found.SceneObject);
        return true;
    }

    private void AddWhereToFindLocations(string rewardId, ResourceCategory? resourceCategory, IUnitModel? fromUnit, Action<WhereToFindLocationWidgetData> onGoToTapped, int most)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        _rows.Clear();
        List<WhereToFindData> places = [];
        _menus.Player.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, rewardId, resourceCategory, fromUnit);
        WhereToFindUtil.SortAvailableLocationsFirst(places, _menus.Player.FeatureUnlocker);
        foreach (var (i, place) in places.Take(most).Index())
        {
            var row = _locations.Add();
            row.Show(new(place, onGoToTapped, WhereToFindDataSource.WhereToFind), isBest: i == 0);
            _rows.Add(row);
        }
        _noLocations.SceneObject.SetActive(places.Count == 0);
        if (_scroll != null) _scroll.NormalizedPosition = Vector2.One;
    }

    /// <summary>Battles and crafting lie over what the player came from. All else is another page, before which it closes.</summary>
    /// <param name="upgrade">What is sought, if it is one.</param>
    /// <param name="resource">What is sought otherwise.</param>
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
        if (WayTo(data.WhereToFindData.Source(), upgrade != null) is not { } go) return;
        _hideParent?.Invoke();
        go();
    }

    /// <returns>None for places that only quests lead to.</returns>
    private Action? WayTo(IWhereToFindData place, bool isUpgrade) => place switch
    {
        WhereToFind_BattlePassRewardLocation_Data => () => Commands.ToBattlePass(true),
        WhereToFind_CampaignChestLocation_Data it => () =>
            Commands.ToCampaign(false, it.CampaignType, it.CampaignId, new CampaignAddress(CampaignAddress.GetBossLocationIndex(it.PartIndex, it.CampaignType), it.CampaignType, it.CampaignId)),
        WhereToFind_GuildBossCrateLocation_Data or WhereToFind_GuildBossGeneralRewardLocation_Data or WhereToFind_GuildBossLocation_Data =>
            () => Commands.GoToGuildBossGameModeFromWhereToFindResourcePopup(),
        WhereToFind_GuildBossSeasonCrateLocation_Data => () => Commands.GoToGuildBossGameModeFromWhereToFindResourcePopup(forceShowLeaderboardTab: true),
        WhereToFind_HeroReleaseEventCrateLocation_Data or WhereToFind_HeroReleaseEventLocation_Data => () => Commands.ToHeroReleaseEvent(true, false),
        WhereToFind_HeroReleaseEventLeaderboardCrateLocation_Data => () => Commands.ToHeroReleaseEvent(true, true),
        WhereToFind_LegendaryEventOfSpecificUnitLocation_Data => () => Commands.ToLegendaryEvent(true),
        WhereToFind_LinearHeroEventLocation_Data => () => Commands.GoToLinearHeroEvent(true),
        WhereToFind_OfferLocation_Data { ShopProductWhereToFindResult: var result } => isUpgrade
            ? () => Commands.GoToShopFromFindUpgradePopup(result.shopProduct) : () => Commands.GoToSomewhereFromWhereToFindResourcePopup(result),
        WhereToFind_PvpProgressChestLocation_Data or WhereToFind_PvpGeneralRewardLocation_Data => Commands.GoToPvpGameModeFromWhereToFindResourcePopup,
        WhereToFind_PvpSeasonChestLocation_Data => Commands.GoToPvpGameModeLeaderboardsFromWhereToFindResourcePopup,
        WhereToFind_QuestLocation_Data { WhereToFindQuestLocation: WhereToFindQuestLocation.BattlePassQuest } it => () => Commands.ToBattlePass(true, false, it.QuestModel),
        WhereToFind_QuestLocation_Data it => () => Commands.ToQuests(true, it.QuestModel),
        WhereToFind_SummoningPortalLocation or WhereToFind_SummoningPortalProgressLocation =>
            isUpgrade ? Commands.GoToSummoningPortalFromFindUpgradePopup : Commands.GoToSummoningPortalFromWhereToFindResourcePopup,
        WhereToFind_CampaignEventCrate => () => Commands.ToCampaignEvent(false),
        WhereToFind_WavesProgressChestReward_Data => () => Commands.GoToWavesGameModeFromWhereToFindResourcePopup(),
        WhereToFind_WavesLocation_Data it => () => Commands.GoToWavesGameModeFromWhereToFindResourcePopup(it.TrackIndex),
        WhereToFind_TreasureBeachGeneralRewardLocation_Data => () => Commands.ToTreasureBeach(true),
        WhereToFind_TreasureBeachLocation_Data it => () => Commands.ToTreasureBeach(true, WhereToFindSource.DidNotComeFromWhereToFind, it.TrackIndex),
        WhereToFind_GenericLocation_Data it => () => Commands.ToDeepLink(it.OnGoToLink!),
        WhereToFind_MachineOfWarEvent_Location_Data => () => Commands.ToMachinesOfWarEvent(true),
        WhereToFind_ItemBurning_Data => () => Commands.ShowItemBurningPopup(null!, null!),
        WhereToFind_SummoningPortalEventLocation => Commands.GoToSummoningPortalEventFromWhereToFindResourcePopup,
        WhereToFind_HomeScreenEventLocation => () => Commands.ToHome(true),
        WhereToFind_GuildQuestsLocation_Data => Commands.GoToGuildQuestsFromWhereToFindResourcePopup,
        WhereToFind_SyncPvpSeasonChestLocation_Data or WhereToFind_SyncPvpAllChestsLocation_Data or WhereToFind_SyncPvpProgressChestLocation_Data =>
            Commands.GoToSyncPvpGameModeFromWhereToFindResourcePopup,
        _ => null,
    };
}
