using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The campaigns of an event, from the choice to a battle that was won.</summary>
public sealed class CampaignEventPage : MenuPage
{
    public const string Selection = "Choice", Preview = "Looking around", Confirm = "Last question", Map = "Map", Battle = "Before a battle", Won = "A battle was won", Extremis = "The hard road", Offers = "Offers";

    public override string Name => "campaignevent";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Selection, menus => Begin(menus)),
        (Preview, menus =>
        {
            Begin(menus);
            Tap("CampaignEvents/Ce_Screen_Preview");
        }),
        (Confirm, menus =>
        {
            Begin(menus);
            menus.campaignEventConfirmSelection.Get()!.Show("deep", () => { });
        }),
        (Map, menus => Begin(menus, won: 4)),
        (Battle, menus =>
        {
            Begin(menus, won: 2);
            menus.viewCommandExecutor.ShowCampaignEventPreviewPopup(Player.Progression.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, 1), null)!, _ => { }, () => { });
        }),
        (Won, menus => Begin(menus, won: 2, isLastNew: true)),
        (Extremis, menus =>
        {
            Begin(menus, won: 7);
            menus.viewCommandExecutor.ToCampaignEvent(true, new CampaignEventBattleLocation(CampaignEventDifficultyMode.Extremis, 0));
        }),
        (Offers, menus =>
        {
            Begin(menus, won: 1);
            Engine.SceneObject.FindAll<CampaignEventScreen>()[0].GetInChildren<TabRow>()[0].Choose((int)CampaignEventScreen.Content.Offer);
        }),
    ];

    /// <param name="won">Battles of the chosen campaign; none chooses none.</param>
    /// <param name="isLastNew">The map has not shown it yet.</param>
    private void Begin(MenuSystems menus, int won = 0, bool isLastNew = false)
    {
        Grow();
        MadeUpPlayer.BeginLiveEvent(Player, "campaignEvent", 2);
        var campaignEvent = Player.Progression.CampaignEventProgression;
        if (won > 0) campaignEvent.SelectCampaignEvent(campaignEvent.GetSelectableCampaigns()[0], null);
        if (won > 0) Player.Services.Settle();
        for (var i = 0; i < won; i++)
        {
            CampaignEventBattleLocation at = new(CampaignEventDifficultyMode.Standard, i);
            if (isLastNew && i == won - 1) menus.CampaignEventMap.SaveBeforeBattleData(new ShowCampaignEventBattlePreviewPopupCommand(menus).Describe(campaignEvent.GetBattle(at, null)!, wasRaiding: false));
            campaignEvent.StartBattle(at, new(), null);
            campaignEvent.CompleteBattle(
                new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), at, 3 - i % 2, i % 2 == 0, false, 0, campaignEvent.GetBattle(at, null)!.LiveEventId, 3 - i % 3, 0);
        }
        if (!isLastNew && campaignEvent.GetTieredRewardEventModuleDataComponent() is { } track)
            foreach (var reward in Player.Progression.TieredProgressRewardsProgression.GetClaimableRewards(track.uuid)) Player.Progression.TieredProgressRewardsProgression.Claim(track.uuid, reward, _ => { });
        MadeUpPlayer.Claim(Player.Progression);
        menus.viewCommandExecutor.ToCampaignEvent(true);
    }

    private static void Tap(string button) => Engine.SceneObject.FindAll<Engine.Button>().First(it => it.SceneObject.Name == button).Clicked.Send();
}
