using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A place as players know it, and the way there.</summary>
/// <param name="Face">Whoever waits there, in place of a sign.</param>
internal sealed record WhereToFindPlace(string Sign, Action<Localize> Title, Action Go, Action<Localize>? Description = null, string? Face = null, double Chance = 0, bool IsOpen = true)
{
    public WhereToFindPlace(string sign, string title, Action go, string description = "") : this(sign, text => text.Show(title), go, description == "" ? null : text => text.Show(description)) { }

    /// <returns>None for a place that tells the player nothing.</returns>
    public static WhereToFindPlace? Of(WhereToFindData data, MenuSystems menus)
    {
        var commands = menus.viewCommandExecutor;
        var place = data.Source() switch
        {
            WhereToFind_CampaignBattleLocation_Data it => OfBattle(it.Location, menus),
            WhereToFind_CampaignChestLocation_Data it => new(
                "box",
                text => text.Show("UI/LootLocation_Campaign_Crate_Title", ("PART_NUM", it.PartIndex + 1), ("CAMPAIGN_NAME", KalnLocalization.Ui.CampaignTitleTerm(it.CampaignId, it.CampaignType))),
                () => commands.ToCampaign(true, it.CampaignType, it.CampaignId), text => text.Show("UI/LootLocation_Campaign_Crate_Description")),
            WhereToFind_OfferLocation_Data it => new("store", "UI/LootLocation_Shop_Title", () => commands.ToStoreTab(it.ShopProductWhereToFindResult.shopProduct)),
            WhereToFind_SummoningPortalLocation => new("magic", "UI/LootLocation_SummoningPortal_Title", commands.GoToSummoningPortalFromWhereToFindResourcePopup, "UI/LootLocation_SummoningPortal_Shards_Description"),
            WhereToFind_SummoningPortalProgressLocation => new("magic", "UI/LootLocation_SummoningPortalProgressRewards_Title", commands.GoToSummoningPortalFromWhereToFindResourcePopup, "UI/LootLocation_SummoningPortalProgressRewards_Description"),
            WhereToFind_ElderShopLocation_Data => new("cart", "UI/LootLocation_ElderShop_Title", () => commands.GoToElderShop(true), "UI/LootLocation_ElderShop_Description"),
            WhereToFind_QuestLocation_Data it => new("quest", "UI/LootLocation_Quests_Title", () => commands.ToQuests(true, it.QuestModel)),
            WhereToFind_BattlePassRewardLocation_Data => new("medal", "UI/LootLocation_BattlePass_Title", () => commands.ToBattlePass(true)),
            WhereToFind_GuildQuestsLocation_Data => new("guild", "UI/LootLocation_GuildMissions_Title", () => commands.ToGuildTab(true, GuildScreenTabType.Quests)),
            WhereToFind_WavesLocation_Data it => new("wall", "UI/LootLocation_WavesGameMode_Title", () => commands.ToWaves(true, WhereToFindSource.Upgrades, it.TrackIndex)),
            WhereToFind_TreasureBeachLocation_Data it => new("chest", "UI/LootLocation_TreasureBeachGameMode_Title", () => commands.ToTreasureBeach(true, WhereToFindSource.Upgrades, it.TrackIndex)),
            WhereToFind_PvpLocation_Data or WhereToFind_PvpGeneralRewardLocation_Data or WhereToFind_PvpProgressChestLocation_Data or WhereToFind_PvpSeasonChestLocation_Data =>
                new("trophy", "UI/LootLocation_PvpGameMode_Title", () => commands.ToPvp(true)),
            WhereToFind_GuildBossLocation_Data or WhereToFind_GuildBossCrateLocation_Data or WhereToFind_GuildBossGeneralRewardLocation_Data or WhereToFind_GuildBossSeasonCrateLocation_Data =>
                new("devil", "UI/LootLocation_GuildBossGameMode_Title", () => commands.ToGuildBoss(true)),
            WhereToFind_HeroReleaseEventLocation_Data or WhereToFind_HeroReleaseEventCrateLocation_Data => new("star", "UI/LootLocation_HeroReleaseEvent_Title", () => commands.ToHeroReleaseEvent(true, false)),
            WhereToFind_LegendaryEventLocation_Data or WhereToFind_LegendaryEventOfSpecificUnitLocation_Data => new("crown", "MissionQuickLinks/link_legendaryEvent_title", () => commands.ToLegendaryEvent(true)),
            WhereToFind_MachineOfWarEvent_Location_Data => new("engine", "UI/LootLocation_MachinesOfWarEvent_Title", () => commands.ToMachinesOfWarEvent(true)),
            WhereToFind_ItemBurning_Data => new("fire", "UI/NotEnoughResources_Button_Burn", () => commands.ToInventoryTab(true)),
            _ => default(WhereToFindPlace),
        };
        // What many summons bring is told as a share, and comes for certain.
        return place == null ? null : place with { Chance = data.Source() is WhereToFind_SummoningPortalProgressLocation ? 0 : data.Probability(), IsOpen = data.IsUnlocked(menus.Player.FeatureUnlocker) };
    }

    private static WhereToFindPlace? OfBattle(CampaignBattleRewardLocation it, MenuSystems menus)
    {
        if (menus.Player.campaignProgressions.GetCampaign(it.CampaignType, it.CampaignId) is not { } campaign) return null;
        var info = campaign.GetBattleInfo(it.LocationIndex);
        return new(
            "sword", text => text.Show($"UI/LootLocation_{it.CampaignType}_Battle_Title", ("INDEX", it.LocationIndex + 1)),
            () => menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(it.CampaignId, it.LocationIndex, it.CampaignType),
            text => text.Show(KalnLocalization.Ui.CampaignTitleTerm(it.CampaignId, it.CampaignType)), (info.Boss ?? info.Enemies.FirstOrDefault())?.VisualId);
    }
}

/// <summary>Where a resource can be found: what can be done now comes first.</summary>
internal sealed class WhereToFindScreen : Behaviour
{
    private WidgetList<WhereToFindPlaceWidget> _rows = null!;
    private TextLabel _nowhere = null!;

    public static WhereToFindScreen Create(IWidgetOwner owner, EngineObject parent)
    {
        var stack = Stack(parent, 12);
        var it = stack.SceneObject.Add<WhereToFindScreen>();
        it._nowhere = Text("UI/WhereToFind_Nowhere", "body", stack).In("muted+20");
        it._rows = new(owner, stack);
        return it;
    }

    /// <param name="unit">Who needs it, if anybody.</param>
    /// <param name="leave">Called before the player goes to a place.</param>
    public void Show(MenuSystems menus, IUnitModel? unit, ResourceCategory category, string resourceId, int most, Action? leave = null)
    {
        List<WhereToFindData> found = [];
        menus.Player.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(found, resourceId, category, unit);
        HashSet<Type> seen = [];
        // Each battle is a place of its own; of the others one of a kind is enough.
        var places = found.Where(it => it.Source() is WhereToFind_CampaignBattleLocation_Data or WhereToFind_CampaignChestLocation_Data || seen.Add(it.Source().GetType()))
            .OrderByDescending(it => it.IsUnlocked(menus.Player.FeatureUnlocker)).ThenByDescending(it => it.Priority).ThenBy(AheadOf).ThenByDescending(it => it.Probability())
            .Select(it => WhereToFindPlace.Of(it, menus)).OfType<WhereToFindPlace>().Take(most).ToList();
        _nowhere.SceneObject.SetActive(places.Count == 0);
        foreach (var (i, place) in places.Index()) _rows.Add().Show(place, isBest: i == 0 && place.IsOpen, leave);

        // What can be reached soonest.
        static int AheadOf(WhereToFindData it) => it.Source() is WhereToFind_CampaignBattleLocation_Data { Location: { IsReached: false } location } ? location.LocationIndex + 1 : 0;
    }
}

/// <summary>A place that gives what is sought.</summary>
internal sealed class WhereToFindPlaceWidget : PoolableWidget
{
    private const float Size = 96;
    private Image _sign = null!;
    private Localize _title = null!, _description = null!;
    private TextLabel _chance = null!;
    private Button _go = null!;
    private WhereToFindPlace _place = null!;
    private Action? _leave;

    public void Show(WhereToFindPlace place, bool isBest, Action? leave)
    {
        (_place, _leave) = (place, leave);
        this.Style(!place.IsOpen ? "line.off" : isBest ? "line.gold" : "line");
        _sign.Sprite = place.Face is { } face ? RewardWidget.PictureOf(face) : Engine.Views.Theme.Icon(place.Sign);
        _sign.Color = !place.IsOpen ? new(0.45f, 0.48f, 0.6f) : place.Face != null ? Color.White : Engine.Views.Theme.Color("own+45");
        place.Title(_title);
        _description.SceneObject.SetActive(place.Description != null);
        place.Description?.Invoke(_description);
        _chance.Text = place.Chance > 0 ? $"{Math.Clamp(Math.Round(place.Chance), 1, 100)}%" : "";
        _go.SceneObject.SetActive(place.IsOpen);
        _go.Style(isBest ? "button.primary" : "button");
    }

    protected override void Build()
    {
        var row = this.AsRow(18, "line");
        _sign = Shape.New<Image>("Sign", "", row).Size(Size, Size);
        var words = Stack(row, 2).Grow();
        _title = Text("", "heading", words).SceneObject.Add<Localize>();
        _description = Text("", "caption", words).In("muted+20").SceneObject.Add<Localize>();
        _chance = Text("", "number", row).In("green+20");
        _go = Act("UI/WhereToFind_Go", "button", row, Go);
        this.Tap(Go);
    }

    private void Go()
    {
        if (!_place.IsOpen)
        {
            FlyoutManager?.ShowGenericMessage("UI/ApplyUnitUpgradePopup_FindLocation_NotReachedFlyout", SceneObject);
            return;
        }
        _leave?.Invoke();
        _place.Go();
    }
}
