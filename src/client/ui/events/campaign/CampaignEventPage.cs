/*
 * Puts a made-up player into the typical situations of a campaign event and opens the matching
 * screen, for looking at them without playing. Each state starts with Begin, directly or through
 * ShowBattle, which starts the event, wins the wanted number of battles and opens the page. Choose
 * has to come before the first Win, since battles belong to the chosen campaign. Remember has to
 * come right before the victory that is to be animated, because the page compares the saved state
 * with the present one.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The campaigns of an event, from the choice of a campaign to a won battle.</summary>
public sealed class CampaignEventPage : MenuPage
{
    /// <summary>
    /// Each constant names one entry of States.
    /// </summary>
    public const string Selection = "Choice", Preview = "Looking around", Confirm = "Last question", Map = "Map", Battle = "Before a battle", Won = "A battle was won", Extremis = "The hard road", Offers = "Offers", NewBattle = "Before a new battle", BattleLater = "Before a battle that was won often", MedalLater = "A medal after all stars";

    /// <summary>The results of the first battle, before and after it is repeated.</summary>
    private static readonly (int Stars, int NewStars, bool IsLightning, Medal? Medal, Medal NewMedal)[] _improvements =
        [(0, 1, false, null, Medal.Bronze), (0, 2, false, null, Medal.Silver), (0, 3, true, null, Medal.Gold), (1, 3, false, null, Medal.Silver), (2, 3, false, Medal.Bronze, Medal.Gold)];

    public override string Name => "campaignevent";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Selection, menus => Begin(menus)),
        (Preview, menus =>
        {
            Begin(menus);
            // Finds the button by its text term, which is also the name of its object. It can only
            // work after Begin has opened the page.
            Tap("CampaignEvents/Ce_Screen_Preview");
        }),
        (Confirm, menus =>
        {
            Begin(menus);
            menus.campaignEventConfirmSelection.Get()!.Show("deep", () => { });
        }),
        (Map, menus => Begin(menus, won: 4)),
        (Battle, menus => ShowBattle(menus, 1)),
        (NewBattle, menus => ShowBattle(menus, 2)),
        (BattleLater, menus => ShowBattle(menus, 0, hasWins: false)),
        (Won, menus => Begin(menus, won: 2, isLastNew: true)),
        (MedalLater, menus =>
        {
            Begin(menus);
            Choose();
            // The two victories before Remember bring three stars, lightning and a bronze medal
            // between them. The gold medal is therefore all that the last victory adds.
            Win(0, 3, false, Medal.Bronze);
            Win(0, 2, true, null);
            Remember(menus, 0);
            Win(0, 3, true, Medal.Gold);
            // The page reads the saved state only when it is shown, so it is left and opened anew.
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ToCampaignEvent(true);
        }),
        (Extremis, menus =>
        {
            Begin(menus, won: 7);
            // The location selects the extremis tab. It has an effect because Begin saved no
            // battle here; the road of a saved battle would take precedence.
            menus.viewCommandExecutor.ToCampaignEvent(true, new CampaignEventBattleLocation(CampaignEventDifficultyMode.Extremis, 0));
        }),
        (Offers, menus =>
        {
            // One victory is enough to have a campaign chosen, without which the tab of the offers
            // is locked.
            Begin(menus, won: 1);
            Engine.SceneObject.FindAll<CampaignEventScreen>()[0].GetInChildren<UI_Tabs>()[0].SetActiveTab((int)CampaignEventScreen.Content.Offer);
        }),
    ];

    /// <summary>
    /// Each button replays the first battle in a campaign that has been reset. "From 1 to 3 stars"
    /// wins it with one star and no medal, saves that state, then wins it with three stars and
    /// silver and opens the page again.
    /// </summary>
    protected override DebugElement[] Controls => [.. _improvements.Select(it => new DebugButton($"From {it.Stars} to {it.NewStars} stars", () =>
    {
        var (menus, campaignEvent) = (MadeUp.Menus, Player.Progression.CampaignEventProgression);
        if (!campaignEvent.HasSelectedCampaign()) Choose();
        campaignEvent.CheatResetCampaignState(campaignEvent.GetEventCampaignId()!);
        // With 0 stars there is no earlier victory, so the saved state is that of a battle never
        // won.
        if (it.Stars > 0) Win(0, it.Stars, false, it.Medal);
        Remember(menus, 0);
        Win(0, it.NewStars, it.IsLightning, it.NewMedal);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ToCampaignEvent(true);
    }))];

    /// <param name="won">The number of won battles in the chosen campaign; with 0 no campaign is chosen.</param>
    /// <param name="isLastNew">Whether the map has not shown the last victory yet.</param>
    private void Begin(MenuSystems menus, int won = 0, bool isLastNew = false)
    {
        Grow();
        MadeUpPlayer.BeginLiveEvent(Player, "campaignEvent", 2);
        if (won > 0) Choose();
        for (var i = 0; i < won; i++)
        {
            // Rewards are claimed and the state is saved before the last victory. Its points and
            // rewards are then still new when the page opens.
            if (isLastNew && i == won - 1)
            {
                ClaimRewards();
                Remember(menus, i);
            }
            // The results vary with the index: battle 0 gets 3 stars, lightning and gold, battle 1
            // gets 2 stars and one medal lower, battle 2 gets 3 stars, lightning and two medals
            // lower. Battle 3 starts again with gold, but has 2 stars.
            Win(i, 3 - i % 2, i % 2 == 0, Medal.Gold - i % 3);
        }
        if (!isLastNew) ClaimRewards();
        MadeUpPlayer.Claim(Player.Progression);
        menus.viewCommandExecutor.ToCampaignEvent(true);
    }

    private void ClaimRewards()
    {
        var (rewards, track) = (Player.Progression.TieredProgressRewardsProgression, Player.Progression.CampaignEventProgression.GetTieredRewardEventModuleDataComponent());
        if (track == null) return;
        foreach (var reward in rewards.GetClaimableRewards(track.uuid)) rewards.Claim(track.uuid, reward, _ => { });
    }

    /// <summary>
    /// Battles 0 and 1 are won by Begin, so index 2 is the first new one. With hasWins false the
    /// battle's tokens are spent until no further attempt can be paid.
    /// </summary>
    private void ShowBattle(MenuSystems menus, int battle, bool hasWins = true)
    {
        Begin(menus, won: 2);
        var (campaignEvent, at) = (Player.Progression.CampaignEventProgression, new CampaignEventBattleLocation(CampaignEventDifficultyMode.Standard, battle));
        while (!hasWins && campaignEvent.GetCampaignTokenProgression(at) is { } wins && wins.CanSpendDefaultAmount()) wins.SpendDefaultAmount();
        menus.viewCommandExecutor.ShowCampaignEventPreviewPopup(campaignEvent.GetBattle(at, null)!, _ => { }, () => { });
    }

    private void Choose()
    {
        var campaignEvent = Player.Progression.CampaignEventProgression;
        // Takes the first campaign on offer. Callers go on at once with battles or with the
        // campaign's id, so the services settle before this returns.
        campaignEvent.SelectCampaignEvent(campaignEvent.GetSelectableCampaigns()[0], null);
        Player.Services.Settle();
    }

    /// <summary>Saves the state before the battle, so that the map shows what the battle changes.</summary>
    private void Remember(MenuSystems menus, int battle) => menus.CampaignEventMap.SaveBeforeBattleData(
        new ShowCampaignEventBattlePreviewPopupCommand(menus).Describe(Player.Progression.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, battle), null)!, wasRaiding: false));

    /// <summary>
    /// No fight takes place: the battle is started and completed at once with the given result, on
    /// the standard road.
    /// </summary>
    private void Win(int battle, int stars, bool isLightning, Medal? medal)
    {
        var (campaignEvent, at) = (Player.Progression.CampaignEventProgression, new CampaignEventBattleLocation(CampaignEventDifficultyMode.Standard, battle));
        campaignEvent.StartBattle(at, new(), null);
        campaignEvent.CompleteBattle(
            new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), at, stars, isLightning, false, 0, campaignEvent.GetBattle(at, null)!.LiveEventId,
            CampaignEventExtensions.GetMasteryLevelFromCampaignEventMedal(medal), 0);
    }

    /// <summary>
    /// Sends the click directly to the first button of that name, and throws if none is found.
    /// </summary>
    private static void Tap(string button) => Engine.SceneObject.FindAll<Engine.Button>().First(it => it.SceneObject.Name == button).Clicked.Send();
}
