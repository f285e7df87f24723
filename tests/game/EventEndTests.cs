/*
 * Plays each kind of live event up to a chosen moment, moves the player's clock 60 days on so that
 * nothing is left of it, and looks for the way back to the battle tab. Cases pairs events with
 * moments; the test walks the event's taps to the preview and then as far as the moment asks.
 * Except for Closing, all moments end in one loop that taps onward until the battle tab stays in
 * reach, and fails on too many rounds or a logged error.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public sealed class EventEndTests
{
    /// <summary>
    /// The order counts, because the test compares moments with &gt;: Battle, Surrender, Result and
    /// Closing all take the steps beyond Deployment.
    /// </summary>
    public enum Moment { Preview, Deployment, Battle, Surrender, Result, Closing }

    /// <summary>
    /// Rest names no button. Where the walk meets it, SeeRewards runs instead of a tap.
    /// </summary>
    private const string Confirm = "UI/MoW_Event_StartConfirmationPopup_Button_Confirm", Fight = "UI/BattlePreviewPopup_Battle", Rest = "";

    /// <summary>
    /// Five events with six moments would be 30 cases; Result leaves out two events and Closing
    /// four, so 24 remain.
    /// </summary>
    public static TheoryData<string, Moment> Cases
    {
        get
        {
            TheoryData<string, Moment> cases = [];
            foreach (string name in (string[])["machines", "campaignEvent", "legendary", "linearHero", "season"])
                foreach (Moment moment in Enum.GetValues<Moment>())
                    if (moment switch { Moment.Result => name is not ("legendary" or "season"), Moment.Closing => name == "season", _ => true }) cases.Add(name, moment);
            return cases;
        }
    }

    /// <summary>Somebody leaves the game open on the way into a battle, or in it, and comes back when nothing is left of the event.</summary>
    [Theory, MemberData(nameof(Cases)), Trait("Category", "Slow")]
    public void WhoeverOutstaysAnEventComesBackToTheMenus(string name, Moment moment)
    {
        var (button, way) = name switch
        {
            "machines" => (nameof(MachinesOfWarEventGameModeButton), (string[])["UI/MoW_Event_Begin", Confirm, Rest, "UI/MoW_Event_ToMap", "NextStep", "NextStep", Rest, "NextStep"]),
            "campaignEvent" => (nameof(CampaignEventGameModeButton), ["CampaignEvents/Ce_Screen_Preview", "CampaignEvents/Ce_Screen_Start", "CampaignEvents/Ce_ConfirmPopup_Confirm", Rest, "UI/LinearHeroEvent_BattleContainer_Title"]),
            "legendary" => (nameof(LegendaryEventGameModeButton), [Rest, "UI/LegendaryEvent_ES_Alpha", Fight]),
            "linearHero" => (nameof(LinearHeroEventGameModeButton), [Rest, Fight]),
            _ => (nameof(SeasonalEventGameModeButton), ["UI/Survival_ToBattle"]),
        };
        using EventGame game = new(GameContent.Load(Folders.Content), name, button);
        // The ways of legendary and linearHero tap Fight themselves, and beyond Preview it is
        // tapped once more for the battle.
        foreach (string tap in way)
            if (tap == Rest) game.SeeRewards();
            else game.Tap(tap);
        string start = name == "machines" ? "StartBattleWithMachine" : "StartBattle";

        if (moment > Moment.Preview) game.Tap(Fight);
        if (moment == Moment.Deployment) game.Await(start);
        if (moment > Moment.Deployment)
        {
            game.Tap(start);
            game.Await("Pause");
        }
        if (moment == Moment.Result)
        {
            game.End(BattleEndReason.EnemyWon);
            game.Await("Retry");
        }
        game.Player.Travel(TimeSpan.FromDays(60));
        game.Pass(90);
        if (moment == Moment.Closing)
        {
            // Nothing counts any more, and the next start says so.
            game.Close();
            Assert.True(game.Progression.BattleReconciliationProgression.IsBattleOpen);
            return;
        }
        if (moment == Moment.Deployment) game.Tap(start);
        // The road offers no battle of an event that is over.
        else if (moment == Moment.Result && name == "linearHero") Assert.False(game.Has("Retry"));
        else if (moment == Moment.Result) game.Tap("Retry");
        else if (moment > Moment.Deployment) game.End(moment == Moment.Battle ? BattleEndReason.PlayerWon : BattleEndReason.Surrender);

        string[] onward = [Fight, start, "UI/UI_Message_Popup_Button_Okay", "Continue", "UI/RewardPopup_Continue"];
        // A disturbed round sets calm to 0 and the loop's increment makes it 1, so five calm
        // rounds in a row must follow before 6 ends it.
        for (int calm = 0, patience = 0; calm < 6; calm++, patience++)
        {
            Assert.True(patience < 200, $"No way back. {string.Join(", ", Reach.Controls().Select(it => it.Name))}\n{string.Join("\n", game.Errors)}");
            game.Pass(10);
            if (!RunningBattle.IsActive && game.Has("UI/Tabs_Battle")) continue;
            calm = 0;
            // The first button of the list that is there wins. From round 20 on Fight is no longer
            // tapped, so a preview that keeps coming back is left by Escape.
            if (Array.Find(onward, game.Has) is { } next && (patience < 20 || next != Fight)) game.Tap(next);
            else if (!RunningBattle.IsActive)
            {
                Devices.Simulate(Key.Escape, true);
                Devices.Simulate(Key.Escape, false);
            }
            else if (game.Has("Pause") && moment < Moment.Battle && patience % 20 == 19) game.End(BattleEndReason.PlayerWon);
        }
        Assert.True(game.Errors.Count == 0, string.Join("\n", game.Errors));
    }
}
