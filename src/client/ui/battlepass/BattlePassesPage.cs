/*
 * A debug page that opens the battle pass screen in a set of prepared states and offers controls
 * to change the running pass. Each state goes through Open, which starts the event, sets its
 * points and purchases and only then shows the screen. States that need collected rewards or a
 * popup add those steps afterwards. The controls go through Change, which acts on the visible pass
 * and refreshes the menus.
 */
using KalnMeta;

namespace KalnClient;

public sealed class BattlePassesPage : MenuPage
{
    public const string New = "New", Climbing = "Climbing", Bought = "Bought", Quests = "Quests", Endless = "Endless", AllCollected = "All collected",
        Starter = "Starter", StarterDone = "Starter done", LastChance = "Last chance";

    private string _points = "100";

    public override string Name => "battlepassscreen";

    protected override DebugElement[] Controls =>
    [
        new DebugInput("Points", () => _points, to => _points = to),
        new DebugButton("Add points", () =>
        {
            // Text that isn't a whole number, or is too large for an int, changes nothing.
            if (int.TryParse(_points, out var points)) Change(pass => Player.Progression.BattlePassProgression.CheatAddScorePoints(pass, points));
        }),
        new DebugButton("Unlock the paid lane", () => Change(Player.Progression.BattlePassProgression.UnlockPremiumLocally)),
    ];

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Climbing, menus => Open(menus, points: 330)),
        (Bought, menus => Open(menus, points: 330, hasPremium: true)),
        (Quests, menus => Open(menus, points: 100, showsQuests: true)),
        (New, menus => Open(menus, points: 0)),
        (Endless, menus => Open(menus, points: 1500, hasPremium: true, hasExtraPremium: true)),
        (AllCollected, menus =>
        {
            Open(menus, points: 1500, hasPremium: true, hasExtraPremium: true);
            // The claim command takes the Transform of the open screen, so Open has to run first.
            menus.viewCommandExecutor.ClaimAllBattlePassRewards(menus.battlePassScreen.Get()!.Transform);
        }),
        (Starter, menus => Open(menus, points: 80, name: "battlePassStarter")),
        (StarterDone, menus => OpenDone(menus)),
        (LastChance, menus =>
        {
            OpenDone(menus);
            menus.viewCommandExecutor.ShowBattlePassLastChancePopup();
        }),
    ];

    private void Change(Action<LiveEventId> change)
    {
        // Without a visible pass there is nothing to change, and the menus aren't refreshed
        // either.
        if (Player.Progression.BattlePassProgression.GetModelOfCurrentlyVisibleEvent() is not { } pass) return;
        change(pass.GetLiveEventId());
        MadeUp.Menus.Refresh();
    }

    /// <summary>Opens a pass of which all free rewards were collected.</summary>
    private void OpenDone(MenuSystems menus)
    {
        Open(menus, points: 250, name: "battlePassStarter");
        // The id of the free lane limits the claims below to that lane.
        var free = menus.Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent()!.GetNormalTieredProgressLiveEventProgressionDataComponent()!.uuid;
        // ToList takes a copy first, because each claim can change which rewards are claimable
        // while the loop runs.
        foreach (var tier in menus.Player.TieredProgressRewardsProgression.GetClaimableRewards(free).ToList()) menus.Player.TieredProgressRewardsProgression.Claim(free, tier, _ => { });
        // Open has already shown the screen, so it needs a refresh to display the claims.
        menus.Refresh();
    }

    private void Open(MenuSystems menus, int points, bool hasPremium = false, bool hasExtraPremium = false, bool showsQuests = false, string name = "battlePass")
    {
        Grow(battles: 16);
        var pass = MadeUpPlayer.BeginLiveEvent(Player, name, daysAgo: 2);
        // Sets the total, unlike the "Add points" button, which adds to it.
        pass.GetComponent<BattlePassEventModuleData>()!.points = points;
        var passes = menus.Player.BattlePassProgression;
        // The two purchases are independent here, so a state that wants both lanes has to ask for
        // both.
        if (hasPremium) passes.UnlockPremiumLocally(pass.liveEventId);
        if (hasExtraPremium) passes.UnlockExtraPremiumLocally(pass.liveEventId);
        // Completes only the first quest, by setting each of its tasks to its maximum. Without
        // quests the pattern doesn't match and nothing happens.
        if (showsQuests && passes.GetQuestModels(pass.liveEventId) is [var first, ..])
            for (var i = 0; i < first.Tasks().Count; i++) menus.Player.questProgression.CheatSetQuestTaskProgress(first.Id, i, first.Tasks()[i].MaxProgress());
        // Comes last, so that the screen opens on the finished state.
        menus.viewCommandExecutor.ToBattlePass(true, fromMissions: showsQuests);
    }
}
